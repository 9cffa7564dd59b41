import { createHash } from 'node:crypto'
import {
  copyFileSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs'
import { join } from 'node:path'
import { fail, IS_WINDOWS, ROOT, run, say } from './commands.mjs'
import { nodeForPackages, pathWith } from './newer-node.mjs'

/** The Node.js that Vellora and its tests run with. On Windows `.bin/node` is a text file. */
export const PROJECT_NODE = join(ROOT, 'node_modules/node/bin', IS_WINDOWS ? 'node.exe' : 'node')

const FONTS = 'packages/fonts'
const FONTS_LAID_OUT = 'apps/desktop/resources/fonts'

export async function installPackages() {
  await onceFor('vellora-packages', ['package-lock.json'], existsSync(PROJECT_NODE), async () => {
    const forPackages = await nodeForPackages()
    const { npm } = forPackages
    const node = moveProjectNodeAside() ?? forPackages.node
    say("Installing npm's packages (about 1 GB)...")
    const how = existsSync(join(ROOT, 'node_modules')) ? 'install' : 'ci'
    // ONNX Runtime's installer would go for CUDA files, which Vellora does not use.
    const env = { ...pathWith(node), ONNXRUNTIME_NODE_INSTALL: 'skip' }
    if (run(node, [npm, how, '--no-audit', '--no-fund', '--no-update-notifier', '--loglevel=error'], { env }))
      return
    fail(
      "npm's packages could not be installed; see the lines above. EAI_AGAIN and ENOTFOUND mean: no internet. EPERM and EBUSY mean: quit Vellora first.",
    )
  })
}

/**
 * Windows replaces no program that runs, and npm may have to replace this one: a Vellora in the tray runs on it, and so
 * does this start when it comes from the Start menu or with the computer. What runs may be renamed, though.
 */
function moveProjectNodeAside() {
  if (!IS_WINDOWS || !existsSync(PROJECT_NODE)) return undefined
  const cache = join(ROOT, 'node_modules/.cache/vellora-node')
  mkdirSync(cache, { recursive: true })
  for (const name of readdirSync(cache)) removeUnlessInUse(join(cache, name))
  const folder = mkdtempSync(join(cache, 'in-use-'))
  const [copy, moved] = [join(folder, 'copy.exe'), join(folder, 'node.exe')]
  copyFileSync(PROJECT_NODE, copy)
  renameSync(PROJECT_NODE, moved)
  renameSync(copy, PROJECT_NODE)
  return moved
}

function removeUnlessInUse(folder) {
  try {
    rmSync(folder, { recursive: true })
  } catch {
    // Its program runs still.
  }
}

export async function layOutFonts() {
  const sources = readdirSync(join(ROOT, FONTS, 'src')).filter(file => file.endsWith('.ts'))
  const files = [
    `${FONTS}/package.json`,
    ...sources.map(file => `${FONTS}/src/${file}`),
    'packages/records/src/text-style/post-fonts.ts',
  ]
  await onceFor('vellora-fonts', files, existsSync(join(ROOT, FONTS_LAID_OUT, 'post')), () => {
    if (run(PROJECT_NODE, [`${FONTS}/src/lay-out.ts`, FONTS_LAID_OUT])) return
    fail('The fonts could not be laid out; see the lines above.')
  })
}

/** Where an installed Vellora has its transcriber folder, a run from source has npm's copies of HyperFrames and its speech runtime. */
export function linkTranscriber() {
  const folder = join(ROOT, 'apps/desktop/transcriber/node_modules')
  mkdirSync(folder, { recursive: true })
  for (const name of ['hyperframes', 'sherpa-onnx-node']) {
    const link = join(folder, name)
    if (existsSync(link)) continue
    rmSync(link, { recursive: true, force: true })
    // A junction needs no administrator, but a whole path.
    if (IS_WINDOWS) symlinkSync(join(ROOT, 'node_modules', name), link, 'junction')
    else symlinkSync(`../../../../node_modules/${name}`, link)
  }
}

/** Does the work when its result is not there, or what it is made from has changed since. */
async function onceFor(name, files, isThere, work) {
  const hash = createHash('sha256')
  for (const file of files) hash.update(readFileSync(join(ROOT, file)))
  const wanted = hash.digest('hex')
  const mark = join(ROOT, 'node_modules', `.${name}`)
  if (isThere && existsSync(mark) && readFileSync(mark, 'utf8') === wanted) return
  rmSync(mark, { force: true })
  await work()
  writeFileSync(mark, wanted)
}
