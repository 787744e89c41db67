import { defineConfig } from 'vitest/config'

export default defineConfig({
  test: {
    include: ['flows/**/*.test.ts'],
    // On a busy machine all takes several times as long.
    testTimeout: 180_000,
    hookTimeout: 180_000,
    // The same timeout as that of Playwright in the flows.
    expect: { poll: { timeout: 20_000 } },
    // Flows spend half of their time waiting, so there can be one for each core.
    maxWorkers: '100%',
    // On a busy machine a browser misses a tap now and then; what is wrong with the app fails twice.
    retry: 1,
    silent: 'passed-only',
  },
})
