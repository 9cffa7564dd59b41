/** Holds every import to the way dependencies may point, and prints the ones that do not. */
import { globSync, readFileSync } from 'node:fs'
import { dirname, join, relative, resolve } from 'node:path'

type Layer = { readonly folder: string; readonly mayImport: readonly string[]; readonly packages?: RegExp }

const root = resolve(import.meta.dirname, '..')
const desktop = 'apps/desktop/src'
const shared = ['packages/records', 'packages/examples', 'packages/hebrew', 'packages/design-system']

/** The first layer that holds a file decides; a folder always may import itself. */
const layers: readonly Layer[] = [
  { folder: 'packages/records', mayImport: [], packages: /^$/ },
  { folder: 'packages/hebrew', mayImport: ['packages/records'], packages: /^$/ },
  { folder: 'packages/design-system', mayImport: ['design/system'], packages: /^$/ },
  { folder: 'packages/examples', mayImport: ['packages/records'], packages: /^$/ },
  { folder: 'apps/online-service', mayImport: shared },
  { folder: `${desktop}/renderer`, mayImport: [...shared, `${desktop}/bridge`], packages: /^[^:]+$/ },
  { folder: `${desktop}/bridge`, mayImport: [...shared, desktop] },
  {
    folder: `${desktop}/runtime`,
    mayImport: [...shared, `${desktop}/in-turn.ts`, `${desktop}/error-message.ts`],
  },
  // They play the world around a making, the online service included.
  { folder: `${desktop}/runner/stand-ins`, mayImport: [...shared, desktop, 'apps/online-service'] },
  { folder: `${desktop}/main`, mayImport: [...shared, desktop] },
  { folder: desktop, mayImport: shared },
]

const importPattern =
  /(?:^|\n)\s*(?:import|export)\b[^'"\n;]*(?:\n[^'"\n;]*)*?from\s+'([^']+)'|import\('([^']+)'\)|(?:^|\n)import\s+'([^']+)'/g

const problems = globSync('{packages,apps}/**/*.{ts,tsx}', {
  cwd: root,
  exclude: ['**/node_modules/**', '**/dist/**'],
})
  .filter(file => !/\.test\.tsx?$/.test(file))
  .flatMap(problemsOf)

for (const problem of problems) console.error(problem)
process.exitCode = problems.length > 0 ? 1 : 0

function problemsOf(file: string): string[] {
  const layer = layers.find(({ folder }) => isIn(file, folder))
  if (!layer || /(^|\/)(vite\.config|build)\.ts$/.test(file)) return []
  return importsOf(file).flatMap(name => {
    if (name.endsWith('.json')) return []
    const target = fileOf(name, file)
    if (target === undefined) {
      return layer.packages && !layer.packages.test(name)
        ? [`${file} imports ${name}, which ${layer.folder} may not.`]
        : []
    }
    if (isIn(target, layer.folder)) return areasApart(file, target)
    const allowed = layer.mayImport.some(folder => isIn(target, folder))
    return allowed ? [] : [`${file} imports ${target}, which ${layer.folder} may not.`]
  })
}

/** Areas of the application meet freely, but none looks up to the main process's wiring or at the window. */
function areasApart(file: string, target: string): string[] {
  const looksUp = ['main', 'renderer', 'bridge'].some(
    upper => isIn(target, `${desktop}/${upper}`) && !isIn(file, `${desktop}/${upper}`),
  )
  return looksUp ? [`${file} imports ${target}, which lies above it.`] : []
}

function importsOf(file: string): string[] {
  const source = readFileSync(join(root, file), 'utf8')
  return [...source.matchAll(importPattern)].flatMap(
    ([, from, dynamic, plain]) => from ?? dynamic ?? plain ?? [],
  )
}

/** The project's own file that an import names, or nothing for a package. */
function fileOf(name: string, importer: string): string | undefined {
  if (name.startsWith('.')) return relative(root, join(root, dirname(importer), name))
  const own = /^@vellora\/([^/]+)\/(.+)$/.exec(name)
  if (!own) return undefined
  const place = ['desktop', 'online-service'].includes(own[1] ?? '') ? 'apps' : 'packages'
  return `${place}/${own[1]}/src/${own[2]}`
}

function isIn(file: string, folder: string): boolean {
  return file === folder || file.startsWith(`${folder}/`)
}
