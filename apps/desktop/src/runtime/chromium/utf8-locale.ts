import { spawnSync } from 'node:child_process'

const NOT_ASCII = /[^\p{ASCII}]/u

/**
 * Where the person's locale has no letters for a path, as on a bare server, Chromium's storage crashes over it again and
 * again, and leaves a report each time. Only the system knows which locale a `LANG` of its own comes to.
 */
export function localeFor(path: string): NodeJS.ProcessEnv {
  if (!NOT_ASCII.test(path)) return {}
  const letters = spawnSync('locale', ['charmap'], { encoding: 'utf8' }).stdout?.trim()
  return letters && letters !== 'UTF-8' ? { LC_ALL: 'C.UTF-8' } : {}
}
