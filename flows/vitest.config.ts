import { defineConfig } from 'vitest/config'

export default defineConfig({
  test: {
    include: ['flows/**/*.test.ts'],
    testTimeout: 40_000,
    hookTimeout: 40_000,
    // As long as a browser waits for what it looks for.
    expect: { poll: { timeout: 8000 } },
    // Browsers wait for half of their time.
    maxWorkers: '100%',
    // On a busy machine a browser misses a tap now and then; what is wrong with the app fails twice.
    retry: 1,
    silent: 'passed-only',
  },
})
