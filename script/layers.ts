/** The rules for what may import what. Paths are relative to the project's root. */
import { dirname, join } from 'node:path/posix'

/** Each source file's text, by its path. */
export type Sources = ReadonlyMap<string, string>

type Layer = { readonly folder: string; readonly mayImport: readonly string[]; readonly packages?: RegExp }
type Import = { readonly file: string; readonly name: string; readonly target: string | undefined }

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
  { folder: `${DESKTOP}/runtime`, mayImport: [...SHARED, `${DESKTOP}/base`, `${DESKTOP}/files`] },
  { folder: `${DESKTOP}/main`, mayImport: [...SHARED, DESKTOP] },
  { folder: DESKTOP, mayImport: SHARED },
]

/**
 * The folders of four places, ground first: each imports only those before it. To let an import in, move its folder
 * behind the one that it imports. Where that turns another import round, a file lies in the wrong folder.
 */
const FOLDER_ORDER = {
  'packages/records/src': `
    core people channels actions text-style timings blueprint recipes posts calendar library
    footage compositions costs accounts checks drawing launch-film steps addons making
    post-sheet home pipelines stats planning builds lessons help agent notifications window`,
  'apps/online-service/src': 'base domain http routes demo',
  [`${DESKTOP}/renderer`]: `
    styles kit logic shared guides
    making library post-sheet viewer build builder pipelines
    connections addons bell start home members calendar stats page-settings settings agent
    frame gallery`,
  [DESKTOP]: `
    base files runtime programs session keepers
    calendar members page-settings pipelines settings stats stats-export demo-sign-in
    home notifications post-sheet cost-ok phone-start handoff
    first-use addons computers ai-accounts tool-accounts library-cache post-media post-upload
    agent-chat library recipe-start planning
    runner steps build reference-video making autopilot manual-making agent-tools agent-changes
    main bridge renderer`,
}

const TEST_SUPPORT = /\.test\.tsx?$|\/(?:fixtures|testing)\//

const IMPORT =
  /(?:^|\n)\s*(?:import|export)\b[^'"\n;]*(?:\n[^'"\n;]*)*?from\s+'([^']+)'|import\('([^']+)'\)|(?:^|\n)import\s+'([^']+)'/g

/** One sentence for each import that points the wrong way, and for each folder that has no place in the order. */
export function layerProblems(sources: Sources): readonly string[] {
  const imports = [...sources]
    .filter(([file]) => !TEST_SUPPORT.test(file))
    .flatMap(([file, source]) => importsOf(file, source))
  const misplaced = Object.entries(FOLDER_ORDER).flatMap(([place, folders]) => {
    const order = folders.trim().split(/\s+/)
    return imports.flatMap(one => orderProblem(place, order, one) ?? [])
  })
  return [...imports.flatMap(one => importProblem(one) ?? []), ...new Set(misplaced)]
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
  return [layer.folder, ...layer.mayImport].some(folder => isIn(target, folder)) ? undefined : forbidden
}

function orderProblem(
  place: string,
  order: readonly string[],
  { file, target = '' }: Import,
): string | undefined {
  const from = folderIn(place, file)
  const to = folderIn(place, target)
  if (!from || !to || from === to) return undefined
  const added = [from, to].find(folder => !order.includes(folder))
  if (added)
    return `${place}/${added} is missing in FOLDER_ORDER (script/layers.ts). Add it behind what it imports.`
  if (order.indexOf(to) < order.indexOf(from)) return undefined
  return `${file} imports ${target}, but ${from} lies below ${to} (FOLDER_ORDER in script/layers.ts).`
}

/** `undefined` for a file that lies elsewhere, or beside the folders. */
function folderIn(place: string, file: string): string | undefined {
  return isIn(file, place) ? /^([^/]+)\//.exec(file.slice(place.length + 1))?.[1] : undefined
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
