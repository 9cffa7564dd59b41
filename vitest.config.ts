import { readFileSync } from 'node:fs'
import { availableParallelism } from 'node:os'
import { join } from 'node:path'
import { defineConfig } from 'vitest/config'
import { PATIENCE_MS } from './apps/desktop/testing/journeys/launcher/until.ts'
import { projectFiles, ROOT } from './script/project-files.ts'

/** Tests that drive a real browser. */
const WITH_A_BROWSER = [
  'apps/desktop/src/runtime/**/*.test.ts',
  'apps/desktop/src/renderer/kit/kit.test.ts',
  'packages/examples/src/launch-film/film-runtime-script.test.ts',
]

/** Each starts a whole Vellora of its own, or two. */
const JOURNEYS = ['apps/desktop/testing/journeys/**/*.test.ts']

/** Journeys that wait for one video after another. */
const BUILDS = ['apps/desktop/testing/journeys/{build,liked-video,whole-road-*}.test.ts']

/** A simulated week. It takes a minute, and runs only when it is named: `script/test week`. */
const WEEK = 'apps/desktop/testing/journeys/week.test.ts'
const LEFT_OUT = process.argv.some(word => word.includes('week')) ? [] : [WEEK]

/** They take minutes: whole makings, and one that draws many videos. */
const HEAVY = [
  'apps/desktop/testing/{examples,torture}/*.test.ts',
  'apps/desktop/src/steps/drawing/compositions/film-renderer.test.ts',
]

/** These nest values until a reader runs out of room, which takes a thread's larger stack many times as long. */
const WITH_A_SMALL_STACK = [
  'packages/records/src/odd-values.test.ts',
  'packages/records/src/steps/step-types.test.ts',
]

/**
 * Tests of plain functions share their modules, since loading those takes far longer than the tests do. One that
 * changes what the others would see (the words, a module, a global, the clock) gets a process of its own.
 */
const SHARING_MODULES = projectFiles(
  ['{packages,script}/**/*.test.ts', 'apps/desktop/src/renderer/logic/**/*.test.ts'],
  [...WITH_A_BROWSER, ...WITH_A_SMALL_STACK],
).filter(file => !/addWords|speakAlways|process\.env|\bvi\./.test(readFileSync(join(ROOT, file), 'utf8')))

const PATIENT = { pool: 'forks', expect: { poll: { timeout: 30_000 } } } as const

const JOURNEY = {
  ...PATIENT,
  // Each look asks the window, and takes time from what is waited for.
  expect: { poll: { timeout: PATIENCE_MS, interval: 100 } },
  // Each wait of a journey has its own limit.
  testTimeout: 3_600_000,
  hookTimeout: 120_000,
} as const

export default defineConfig({
  test: {
    setupFiles: ['script/no-leftovers.ts', 'script/patient-waits.ts'],
    // Most tests start programs of their own, and wait for them: a few more workers than cores keep these well used.
    maxWorkers: Math.ceil(availableParallelism() * 1.25),
    // They start in the order of their names: the long ones first, so that the short ones fill the end.
    projects: [
      { test: { ...JOURNEY, name: 'builds', include: BUILDS } },
      {
        test: {
          ...PATIENT,
          name: 'heavy',
          include: HEAVY,
          testTimeout: 180_000,
          hookTimeout: 180_000,
          maxConcurrency: 3,
        },
      },
      { test: { ...JOURNEY, name: 'journeys', include: JOURNEYS, exclude: [...BUILDS, ...LEFT_OUT] } },
      {
        test: {
          ...PATIENT,
          name: 'kit-and-runtime',
          include: WITH_A_BROWSER,
          testTimeout: 120_000,
          hookTimeout: 60_000,
        },
      },
      {
        test: {
          ...PATIENT,
          name: 'modules',
          include: ['{apps,packages,script}/**/*.test.{ts,tsx}'],
          exclude: ['**/node_modules/**', ...WITH_A_BROWSER, ...JOURNEYS, ...HEAVY, ...SHARING_MODULES],
          // A test that starts FFmpeg twenty times takes a minute on a crowded machine.
          testTimeout: 180_000,
          hookTimeout: 180_000,
        },
      },
      {
        test: {
          name: 'plain-functions',
          include: SHARING_MODULES,
          pool: 'threads',
          isolate: false,
          testTimeout: 60_000,
          hookTimeout: 60_000,
        },
      },
    ],
  },
})
