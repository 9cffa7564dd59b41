/** The rules for what may import what. Paths are relative to the project's root. */
import { dirname, join } from 'node:path/posix'

/** Each source file's text, by its path. */
export type Sources = ReadonlyMap<string, string>

type Layer = { readonly folder: string; readonly mayImport: readonly string[]; readonly packages?: RegExp }
type Import = { readonly file: string; readonly name: string; readonly target: string | undefined }
/** For each folder: the folders that it imports, each with the imports that do so. */
type FolderGraph = ReadonlyMap<string, ReadonlyMap<string, readonly Import[]>>

const DESKTOP = 'apps/desktop/src'
const SHARED = ['packages/records', 'packages/examples', 'packages/hebrew', 'packages/design-system']
const NO_PACKAGES = /^$/
const NO_NODE_MODULES = /^[^:]+$/

/** The first layer that holds a file decides; a layer may always import itself. */
const LAYERS: readonly Layer[] = [
  { folder: 'packages/records', mayImport: [], packages: NO_PACKAGES },
  { folder: 'packages/hebrew', mayImport: ['packages/records'], packages: NO_PACKAGES },
  { folder: 'packages/design-system', mayImport: ['design/system'], packages: NO_PACKAGES },
  { folder: 'packages/examples', mayImport: ['packages/records'], packages: NO_PACKAGES },
  { folder: 'packages/fonts', mayImport: ['packages/records'] },
  { folder: 'apps/online-service', mayImport: SHARED },
  { folder: `${DESKTOP}/renderer`, mayImport: [...SHARED, `${DESKTOP}/bridge`], packages: NO_NODE_MODULES },
  { folder: `${DESKTOP}/bridge`, mayImport: [...SHARED, DESKTOP] },
  { folder: `${DESKTOP}/runtime`, mayImport: [...SHARED, `${DESKTOP}/base`] },
  { folder: `${DESKTOP}/main`, mayImport: [...SHARED, DESKTOP] },
  { folder: DESKTOP, mayImport: SHARED },
]

/** No area imports these. */
const ABOVE_THE_AREAS = ['main', 'renderer', 'bridge'].map(folder => `${DESKTOP}/${folder}`)

const TEST_SUPPORT = /\.test\.tsx?$|\/(?:fixtures|testing)\//

const IMPORT =
  /(?:^|\n)\s*(?:import|export)\b[^'"\n;]*(?:\n[^'"\n;]*)*?from\s+'([^']+)'|import\('([^']+)'\)|(?:^|\n)import\s+'([^']+)'/g

/** One sentence for each import that points the wrong way, and for each circle of folders. */
export function layerProblems(sources: Sources): readonly string[] {
  const imports = [...sources]
    .filter(([file]) => !TEST_SUPPORT.test(file))
    .flatMap(([file, source]) => importsOf(file, source))
  return [...imports.flatMap(one => importProblem(one) ?? []), ...circles(folderGraph(imports))]
}

export function isIn(file: string, folder: string): boolean {
  return file === folder || file.startsWith(`${folder}/`)
}

function importProblem({ file, name, target }: Import): string | undefined {
  const layer = LAYERS.find(({ folder }) => isIn(file, folder))
  if (!layer) return undefined
  const forbidden = `${file} imports ${target ?? name}, which ${layer.folder} may not.`
  if (target === undefined) return layer.packages?.test(name) === false ? forbidden : undefined
  if (TEST_SUPPORT.test(target)) return `${file} imports ${target}, which is for tests only.`
  if (target.endsWith('.json')) return undefined
  if (layer.folder === DESKTOP && ABOVE_THE_AREAS.some(folder => isIn(target, folder))) {
    return `${file} imports ${target}, which lies above it.`
  }
  return [layer.folder, ...layer.mayImport].some(folder => isIn(target, folder)) ? undefined : forbidden
}

function folderGraph(imports: readonly Import[]): FolderGraph {
  const between = imports.filter(
    ({ file, target = '' }) =>
      isIn(file, DESKTOP) && isIn(target, DESKTOP) && folderOf(file) !== folderOf(target),
  )
  const byFolder = Map.groupBy(between, ({ file }) => folderOf(file))
  return new Map(
    Array.from(byFolder, ([folder, its]) => [
      folder,
      Map.groupBy(its, ({ target = '' }) => folderOf(target)),
    ]),
  )
}

function folderOf(file: string): string {
  return file.slice(DESKTOP.length + 1).replace(/\/.*/, '')
}

/** The shortest circle through each folder, told by one import for each of its steps. */
function circles(graph: FolderGraph): readonly string[] {
  const found = new Map<string, string>()
  for (const start of graph.keys()) {
    const circle = shortestCircle(graph, start)
    if (!circle) continue
    const steps = circle.map((folder, at) => {
      const imports = graph.get(folder)?.get(circle[at + 1] ?? start) ?? []
      return `\n  ${imports[0]?.file} imports ${imports[0]?.target} (1 of ${imports.length})`
    })
    const folders = circle.toSorted().join(', ')
    found.set(folders, `These folders form a circle: ${folders}.${steps.join('')}`)
  }
  return [...found.values()]
}

function shortestCircle(graph: FolderGraph, start: string): readonly string[] | undefined {
  // A Map's iterator also visits what is added on the way, which makes this a breadth-first search.
  const paths = new Map([[start, [start]]])
  for (const [folder, path] of paths) {
    for (const next of graph.get(folder)?.keys() ?? []) {
      if (next === start) return path
      if (!paths.has(next)) paths.set(next, [...path, next])
    }
  }
  return undefined
}

function importsOf(file: string, source: string): readonly Import[] {
  return Array.from(source.matchAll(IMPORT), ([, from, dynamic, plain]) => {
    const name = from ?? dynamic ?? plain ?? ''
    return { file, name, target: fileOf(name, file) }
  })
}

/** The project's own file that an import names, or `undefined` for a package. */
function fileOf(name: string, importer: string): string | undefined {
  if (name.startsWith('.')) return join(dirname(importer), name)
  const [, workspace, path] = /^@vellora\/([^/]+)\/(.+)$/.exec(name) ?? []
  if (!workspace) return undefined
  const place = ['desktop', 'online-service'].includes(workspace) ? 'apps' : 'packages'
  return `${place}/${workspace}/src/${path}`
}
