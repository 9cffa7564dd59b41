import { readdirSync, readFileSync, statSync } from 'node:fs'
import { join, resolve } from 'node:path'

const folder = import.meta.dirname
const root = resolve(folder, '../..')

/** What the application is built from. */
const SOURCES = [
  join(folder, 'src'),
  join(folder, 'testing/stand-ins/ai'),
  join(folder, 'build.ts'),
  join(folder, 'build-main.ts'),
  join(folder, 'build-sources.ts'),
  join(folder, 'build-video.ts'),
  join(folder, 'vite.config.ts'),
  join(root, 'packages'),
  join(root, 'design'),
  join(root, 'package-lock.json'),
]

/** When the last build began: what was saved while it ran is newer. */
export const BUILT_AT_FILE = join(folder, 'dist/built-at')

export function sourcesChangedAt(): number {
  return Math.max(...SOURCES.map(lastChange))
}

export function lastBuild(): number {
  try {
    const builtAt = Number(readFileSync(BUILT_AT_FILE, 'utf8'))
    // The clock has been set back: by that time, no change would count.
    return builtAt > Date.now() ? 0 : builtAt
  } catch {
    return 0
  }
}

/** A folder changes too when something in it is taken away. */
function lastChange(path: string): number {
  const entry = statSync(path, { throwIfNoEntry: false })
  if (!entry?.isDirectory()) return entry?.mtimeMs ?? 0
  const inside = readdirSync(path).filter(name => name !== 'node_modules')
  return Math.max(entry.mtimeMs, ...inside.map(name => lastChange(join(path, name))))
}
