import { globSync, readFileSync } from 'node:fs'
import { availableParallelism } from 'node:os'
import { join } from 'node:path'
import { defineConfig } from 'vitest/config'

/** Tests that drive a real browser: one after another, once the others are through, so that none waits too long. */
const WITH_A_BROWSER = [
  'apps/desktop/src/runtime/**/*.test.ts',
  'apps/desktop/src/renderer/kit/kit.test.ts',
  'packages/examples/src/launch-film/film-runtime-script.test.ts',
]

/** Each starts a whole Vellora of its own, or two. */
const JOURNEYS = ['apps/desktop/testing/journeys/**/*.test.ts']

/** Whole makings, which take minutes. Projects start in the order of their names, so these do not end last, alone. */
const EXAMPLES = ['apps/desktop/testing/examples/*.test.ts']

/** These nest values until a reader runs out of room, which takes a thread's larger stack many times as long. */
const WITH_A_SMALL_STACK = [
  'packages/records/src/odd-values.test.ts',
  'packages/records/src/recipes/step-types.test.ts',
]

/**
 * Tests of plain functions share their modules, since loading those takes far longer than the tests do. One that
 * changes what the others would see (the words, a module, a global, the clock) gets a process of its own.
 */
const SHARING_MODULES = globSync(
  ['{packages,script}/**/*.test.ts', 'apps/desktop/src/renderer/logic/**/*.test.ts'],
  { cwd: import.meta.dirname, exclude: ['**/node_modules', ...WITH_A_BROWSER, ...WITH_A_SMALL_STACK] },
).filter(
  file =>
    !/addWords|speakAlways|process\.env|\bvi\./.test(readFileSync(join(import.meta.dirname, file), 'utf8')),
)

export default defineConfig({
  test: {
    setupFiles: ['script/no-leftovers.ts', 'script/patient-waits.ts'],
    projects: [
      {
        test: {
          name: 'functions',
          include: SHARING_MODULES,
          pool: 'threads',
          isolate: false,
          testTimeout: 30_000,
        },
      },
      {
        test: { name: 'all-examples', include: EXAMPLES, pool: 'forks', testTimeout: 180_000 },
      },
      {
        test: {
          name: 'apps',
          include: ['{apps,packages,script}/**/*.test.{ts,tsx}'],
          exclude: ['**/node_modules/**', ...WITH_A_BROWSER, ...JOURNEYS, ...EXAMPLES, ...SHARING_MODULES],
          pool: 'forks',
          // A test that starts FFmpeg twenty times takes a minute on a crowded machine.
          testTimeout: 180_000,
          expect: { poll: { timeout: 30_000 } },
        },
      },
      {
        test: {
          name: 'browser',
          include: WITH_A_BROWSER,
          pool: 'forks',
          maxWorkers: 1,
          sequence: { groupOrder: 1 },
          testTimeout: 60_000,
          expect: { poll: { timeout: 30_000 } },
        },
      },
      {
        test: {
          name: 'journeys',
          include: JOURNEYS,
          pool: 'forks',
          maxWorkers: Math.max(1, Math.floor(availableParallelism() / 2)),
          sequence: { groupOrder: 2 },
          testTimeout: 300_000,
          hookTimeout: 120_000,
          expect: { poll: { timeout: 30_000 } },
        },
      },
    ],
  },
})
