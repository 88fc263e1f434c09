import { defineConfig } from 'vitest/config'

export default defineConfig({
  test: { include: ['**/*.test.ts'], env: { TZ: 'Asia/Shanghai' }, testTimeout: 30_000 },
})
