import { globSync } from 'node:fs'
import { resolve, sep } from 'node:path'

export const ROOT = resolve(import.meta.dirname, '..')

/** The project's own files that match, by their paths from its root. */
export function projectFiles(patterns: string | readonly string[], exclude: readonly string[] = []) {
  const found = globSync(patterns, { cwd: ROOT, exclude: ['**/node_modules', '**/dist', ...exclude] })
  return found.map(withSlashes)
}

/** A path as every system but Windows writes it. */
export function withSlashes(path: string): string {
  return path.replaceAll(sep, '/')
}
