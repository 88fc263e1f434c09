import { defineConfig } from 'vite'
import { pages } from './tools/pages.ts'

export default defineConfig({
  plugins: [pages()],
  // The server hands out what lies in `public/` by itself.
  build: { copyPublicDir: false, target: 'es2023', chunkSizeWarningLimit: 2000 },
  server: { port: 5173 },
})
