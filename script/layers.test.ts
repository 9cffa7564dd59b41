import { expect, test } from 'vitest'
import { layerProblems } from './layers.ts'

/** Files of the desktop application, each with the one thing that it imports. */
function problemsOf(imports: Readonly<Record<string, string>>): readonly string[] {
  const files = Object.entries(imports)
  return layerProblems(
    new Map(files.map(([file, name]) => [`apps/desktop/src/${file}`, `import {\n  a,\n} from '${name}'`])),
  )
}

test.each([
  ['home/a.ts', '../main/b.ts', 'lies above it'],
  ['home/a.ts', './fixtures/b.ts', 'for tests only'],
  ['main/a.ts', '../../testing/stand-ins/b.ts', 'for tests only'],
  ['home/a.ts', '@vellora/online-service/service.ts', 'may not'],
  ['renderer/A.tsx', '../home/b.ts', 'may not'],
  ['renderer/A.tsx', 'node:fs', 'may not'],
])('%s may not import %s', (file, name, why) => {
  expect(problemsOf({ [file]: name })).toEqual([expect.stringContaining(why)])
})

test('a circle of folders is told once, also where no file is part of a circle', () => {
  const imports = { 'home/a.ts': '../stats/b.ts', 'stats/c.ts': '../base/d.ts', 'base/e.ts': '../home/f.ts' }
  expect(problemsOf(imports)).toEqual([expect.stringContaining('circle: base, home, stats.')])
})

test('tests may import anything', () => {
  expect(problemsOf({ 'home/a.test.ts': '../main/fixtures/b.ts' })).toEqual([])
})
