/** Builds the window's page and its bridge script, unless nothing has changed since they were built. */
import { readdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import type { InlineConfig } from 'vite'

const folder = import.meta.dirname
const root = resolve(folder, '../..')
const dist = join(folder, 'dist')

/** When the last build began: what was saved while it ran is newer. */
const builtAtFile = join(dist, 'built-at')

const sources = [
  join(folder, 'src'),
  join(folder, 'build.ts'),
  join(folder, 'vite.config.ts'),
  join(root, 'packages'),
  join(root, 'design'),
  join(root, 'package-lock.json'),
]

/** One plain script: it is put into the page before the page's own. */
const bridgeScript: InlineConfig = {
  configFile: false,
  root: folder,
  logLevel: 'warn',
  build: {
    outDir: dist,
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

if (Math.max(...sources.map(lastChange)) > lastBuild()) {
  await build().catch((error: Error) => {
    console.error(error.message)
    process.exitCode = 1
  })
}

async function build(): Promise<void> {
  const startedAt = Date.now()
  rmSync(builtAtFile, { force: true })
  const vite = await import('vite')
  await Promise.all([buildPage(vite), vite.build(bridgeScript)])
  writeFileSync(builtAtFile, String(startedAt))
}

/** Beside the old page first: a Vellora that is running may be about to read it. */
async function buildPage(vite: typeof import('vite')): Promise<void> {
  const page = join(dist, 'renderer')
  const made = `${page}.${process.pid}`
  try {
    await vite.build({ configFile: join(folder, 'vite.config.ts'), build: { outDir: made } })
    rmSync(page, { recursive: true, force: true })
    renameSync(made, page)
  } finally {
    rmSync(made, { recursive: true, force: true })
  }
}

function lastBuild(): number {
  try {
    return Number(readFileSync(builtAtFile, 'utf8'))
  } catch {
    return 0
  }
}

/** A folder changes too when something in it is taken away. */
function lastChange(path: string): number {
  const entry = statSync(path)
  if (!entry.isDirectory()) return entry.mtimeMs
  const inside = readdirSync(path).filter(name => name !== 'node_modules')
  return Math.max(entry.mtimeMs, ...inside.map(name => lastChange(join(path, name))))
}
