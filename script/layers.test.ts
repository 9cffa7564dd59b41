/*
 * Tries the import rules on made-up sources held in memory, one file with one import at a time.
 */
import { expect, test } from 'vitest'
import { layerProblems } from './layers.ts'

/** For a file of the desktop application that imports one thing. */
function problemsOf(file: string, name: string): readonly string[] {
  // The import is spread over lines, so every case also tries the pattern across line breaks.
  return layerProblems(new Map([[`apps/desktop/src/${file}`, `import {\n  a,\n} from '${name}'`]]))
}

test.each([
  ['home/a.ts', '../main/b.ts', 'home lies below main'],
  ['renderer/kit/a.ts', '../frame/b.ts', 'kit lies below frame'],
  ['home/a.ts', '../brand-new/b.ts', 'brand-new is missing in FOLDER_ORDER'],
  ['home/a.ts', './fixtures/b.ts', 'for tests only'],
  ['main/a.ts', '../../testing/stand-ins/b.ts', 'for tests only'],
  ['home/a.ts', '@vellora/online-service/service.ts', 'may not'],
  ['renderer/A.tsx', '../home/b.ts', 'may not'],
  ['renderer/A.tsx', 'node:fs', 'may not'],
])('%s may not import %s', (file, name, why) => {
  // A list of exactly one: a second message from the other rule would fail the case too.
  expect(problemsOf(file, name)).toEqual([expect.stringContaining(why)])
})

test('tests may import anything', () => {
  // From `home/a.ts` this import would break two rules, the one on fixtures and the folder order.
  expect(problemsOf('home/a.test.ts', '../main/fixtures/b.ts')).toEqual([])
})
