/** Prints the imports that point the wrong way, and each use of a global that a layer does not have at run time. */
import { spawnSync } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { isIn, layerProblems } from './layers.ts'
import { projectFiles, ROOT } from './project-files.ts'

/** The folders whose tsconfig.json offers only the globals that their code runs with. */
const OWN_TSCONFIG = [
  'packages/records',
  'apps/online-service',
  'apps/online-service/src/routes/phone',
  'apps/desktop/src/renderer',
]

const files = projectFiles('{packages,apps}/**/*.{ts,tsx}')
const sources = new Map(files.map(file => [file, readFileSync(join(ROOT, file), 'utf8')]))
const problems = [...layerProblems(sources), ...OWN_TSCONFIG.flatMap(typeErrorsIn)]

for (const problem of problems) console.error(problem)
process.exitCode = problems.length > 0 ? 1 : 0

/** Only the layer's own errors count: the bridge's types lead the compiler into areas, which do have Node. */
function typeErrorsIn(folder: string): readonly string[] {
  const tsc = join(ROOT, 'node_modules/typescript/bin/tsc')
  const { stdout, error } = spawnSync(process.execPath, [tsc, '-p', folder, '--pretty', 'false'], {
    cwd: ROOT,
    encoding: 'utf8',
  })
  if (error) throw error
  return stdout.split('\n').filter(line => isIn(line, folder) || line.startsWith('error'))
}
