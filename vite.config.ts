import { defineConfig } from 'vite'
import { pages, scriptTable } from './tools/pages.ts'

export default defineConfig({
  plugins: [scriptTable(), pages()],
  // The server hands out what lies in `public/` by itself.
  build: { copyPublicDir: false, target: 'es2023', chunkSizeWarningLimit: 2000 },
  server: { port: 5173 },
})
