import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { remove } from '../../../src/files/move-and-remove.ts'

const cleanUps: (() => void)[] = []

process.on('exit', () => {
  for (const cleanUp of cleanUps.toReversed()) cleanUp()
})
// Without a listener these signals end the process without its exit event.
if (!process.env.VITEST) for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => process.exit(1))

/** For a script that throws or is interrupted before it has ended what it started. Returns what cancels it. */
export function atExit(cleanUp: () => void): () => void {
  cleanUps.push(cleanUp)
  return () => {
    if (cleanUps.includes(cleanUp)) cleanUps.splice(cleanUps.indexOf(cleanUp), 1)
  }
}

export function temporaryFolder(name: string) {
  const path = mkdtempSync(join(tmpdir(), `vellora-${name}-`))
  const cancel = atExit(() => {
    try {
      rmSync(path, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 })
    } catch {
      // A browser that is still ending writes to it. The script's own failure matters more.
    }
  })
  return { path, remove: () => remove(path).then(cancel) }
}
