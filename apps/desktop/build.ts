/**
 * Builds the window's page, its bridge script, the main and the making process, the AI's stand-in, and the video
 * bundles, unless nothing has changed since they were built. Builds take turns, and a Vellora that is running keeps
 * finding the files of the build it started with.
 */
import { mkdirSync, readdirSync, renameSync, rmSync, statSync, utimesSync, writeFileSync } from 'node:fs'
import { dirname, join, relative } from 'node:path'
import type { InlineConfig } from 'vite'
import { mainProcessBundle, makingProcessBundle, nodeBundle } from './build-main.ts'
import { BUILT_AT_FILE, lastBuild, sourcesChangedAt } from './build-sources.ts'

/** How long a running Vellora may still load the screens of a replaced build. */
const OLD_FILES_STAY_MS = 24 * 60 * 60_000

const folder = import.meta.dirname
const dist = join(folder, 'dist')

const made = join(dist, 'being-built')

const aiStandIn = join(folder, 'testing/stand-ins/ai')

/** One plain script: it is put into the page before the page's own. */
const bridgeScript: InlineConfig = {
  configFile: false,
  root: folder,
  logLevel: 'warn',
  build: {
    outDir: made,
    emptyOutDir: false,
    target: 'chrome120',
    reportCompressedSize: false,
    lib: {
      entry: join(folder, 'src/bridge/bridge.ts'),
      formats: ['iife'],
      name: 'velloraBridge',
      fileName: () => 'bridge.js',
    },
  },
}

const changedAt = sourcesChangedAt()
if (changedAt > lastBuild()) {
  await buildInTurn().catch((error: Error) => {
    console.error(`Vellora's window could not be built.\n${error.message}`)
    process.exitCode = 1
  })
}

async function buildInTurn(): Promise<void> {
  const { withFileLock } = await import('./src/files/folder-lock.ts')
  mkdirSync(dist, { recursive: true })
  await withFileLock(join(dist, 'build.lock'), async () => {
    if (changedAt > lastBuild()) await build()
  })
}

async function build(): Promise<void> {
  const startedAt = Date.now()
  const vite = await import('vite')
  rmSync(made, { recursive: true, force: true })
  await Promise.all([
    vite.build({ configFile: join(folder, 'vite.config.ts'), build: { outDir: join(made, 'renderer') } }),
    vite.build(bridgeScript),
    vite.build(mainProcessBundle(join(made, 'main'))),
    vite.build(makingProcessBundle(join(made, 'making'))),
    vite.build(nodeBundle([join(aiStandIn, 'play.ts')], join(made, 'stand-ins'))),
    import('./build-video.ts').then(({ buildVideoBundles }) => buildVideoBundles()),
  ])
  moveIntoPlace()
  removeOldFiles(startedAt)
  // What Node compiled of the replaced files. A running Vellora may be adding to it.
  rmSync(join(dist, 'compiled'), { recursive: true, force: true, maxRetries: 5 })
  writeFileSync(BUILT_AT_FILE, String(startedAt))
}

/** The page and the main scripts go last, so that all they name is there. The others have their content's hash in their names. */
function moveIntoPlace(): void {
  const entries = ['renderer/index.html', 'main/main.js', 'making/worker-main.js', 'stand-ins/play.js'].map(
    name => join(made, name),
  )
  for (const file of [...filesIn(made).filter(file => !entries.includes(file)), ...entries]) {
    const place = join(dist, relative(made, file))
    mkdirSync(dirname(place), { recursive: true })
    renameSync(file, place)
  }
  rmSync(made, { recursive: true })
}

/** A file's age counts from the build that replaced it. */
function removeOldFiles(startedAt: number): void {
  const previousAt = lastBuild()
  const justBefore = new Date(startedAt - 1000)
  for (const file of ['renderer', 'main', 'making', 'stand-ins'].flatMap(name => filesIn(join(dist, name)))) {
    const { mtimeMs } = statSync(file)
    if (mtimeMs >= previousAt && mtimeMs < startedAt) utimesSync(file, justBefore, justBefore)
    else if (mtimeMs < startedAt - OLD_FILES_STAY_MS) rmSync(file)
  }
}

function filesIn(path: string): readonly string[] {
  return readdirSync(path, { recursive: true, withFileTypes: true })
    .filter(entry => entry.isFile())
    .map(({ parentPath, name }) => join(parentPath, name))
}
