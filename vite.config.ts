import { defineConfig } from 'vite'

export default defineConfig({
  // The server hands out what lies in `public/` by itself.
  build: { copyPublicDir: false, target: 'es2023', chunkSizeWarningLimit: 2000 },
  server: { port: 5173 },
})
