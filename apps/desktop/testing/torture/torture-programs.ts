import { mkdirSync, mkdtempSync, rmSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { build } from 'vite'
import { nodeBundle } from '../../build-main.ts'

/** What is started and killed hundreds of times. */
export type TorturePrograms = {
  readonly making: string
  readonly service: string
  readonly remove: () => void
}

const DIST = resolve(import.meta.dirname, '../../dist')

/** Bundled, and with their compiled code kept, they start in a third of the time. */
export async function bundlePrograms(): Promise<TorturePrograms> {
  mkdirSync(DIST, { recursive: true })
  const folder = mkdtempSync(join(DIST, 'torture-'))
  const sources = ['tortured-making.ts', 'tortured-service.ts'].map(name => join(import.meta.dirname, name))
  await build(nodeBundle(sources, folder))
  process.env.NODE_COMPILE_CACHE = join(folder, 'compiled')
  return {
    making: join(folder, 'tortured-making.js'),
    service: join(folder, 'tortured-service.js'),
    remove() {
      delete process.env.NODE_COMPILE_CACHE
      rmSync(folder, { recursive: true, force: true })
    },
  }
}
