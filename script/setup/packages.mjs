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
import { fail, flushToDisk, IS_WINDOWS, progressLine, ROOT, run, say } from './commands.mjs'
import { nodeForPackages, pathWith } from './newer-node.mjs'

/** The Node.js that Vellora and its tests run with. On Windows `.bin/node` is a text file. */
export const PROJECT_NODE = join(ROOT, 'node_modules/node/bin', IS_WINDOWS ? 'node.exe' : 'node')

const FONTS = 'packages/fonts'
const FONTS_LAID_OUT = 'apps/desktop/resources/fonts'

export async function installPackages() {
  await onceFor('vellora-packages', ['package-lock.json'], existsSync(PROJECT_NODE), async isWhole => {
    const forPackages = await nodeForPackages()
    const { npm } = forPackages
    const node = (isWhole && moveProjectNodeAside()) || forPackages.node
    say("Installing npm's packages: 1 GB, 1 to 5 minutes...")
    // "install" doesn't look into packages that were left half unpacked.
    const args = [npm, isWhole ? 'install' : 'ci', '--no-audit', '--no-fund', '--no-update-notifier']
    const log = npmLog()
    const isInstalled = await run(node, [...args, '--loglevel=http'], {
      env: {
        ...pathWith(node),
        // ONNX Runtime's installer would go for CUDA files, which Vellora does not use.
        ONNXRUNTIME_NODE_INSTALL: 'skip',
        // npm would leave its compiled code in the temporary folder.
        NODE_DISABLE_COMPILE_CACHE: '1',
      },
      // Else npm takes minutes to undo its work, and the next start begins anew in any case.
      stopWith: 'SIGKILL',
      onLine: log.read,
    })
    if (isInstalled) return log.showEnd()
    fail(
      `\n${log.problems.join('\n')}\nnpm's packages could not be installed; see the lines above. EAI_AGAIN, ENOTFOUND and ENETUNREACH mean: no internet. EPERM and EBUSY mean: quit Vellora first.`,
    )
  })
}

/** Reads npm's log: shows how much has come, and keeps what went wrong. */
function npmLog() {
  const { packages } = JSON.parse(readFileSync(join(ROOT, 'package-lock.json'), 'utf8'))
  const isForUs = ({ os, cpu }) =>
    (!os || os.includes(process.platform)) && (!cpu || cpu.includes(process.arch))
  // npm asks about each package, then gets it unless it has it already.
  const answers = 2 * Object.values(packages).filter(each => each.integrity && isForUs(each)).length
  const show = progressLine()
  const problems = []
  let got = 0
  const read = line => {
    // What failed is asked for again.
    if (/^npm http .* failed with /.test(line)) return
    if (line.startsWith('npm http')) show(++got / answers)
    else if (!line.startsWith('npm warn')) problems.push(line)
  }
  return { read, problems, showEnd: () => show(1) }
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
  await onceFor('vellora-fonts', files, existsSync(join(ROOT, FONTS_LAID_OUT, 'post')), async () => {
    if (await run(PROJECT_NODE, [`${FONTS}/src/lay-out.ts`, FONTS_LAID_OUT])) return
    // Where a package is damaged, that mends it.
    rmSync(markOf('vellora-packages'), { force: true })
    fail("The fonts could not be laid out; see the lines above. The next start installs npm's packages anew.")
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
  const mark = markOf(name)
  const found = isThere && existsSync(mark) ? readFileSync(mark, 'utf8') : ''
  if (found === wanted) return
  rmSync(mark, { force: true })
  await work(found !== '')
  flushToDisk()
  writeFileSync(mark, wanted)
}

function markOf(name) {
  return join(ROOT, 'node_modules', `.${name}`)
}
