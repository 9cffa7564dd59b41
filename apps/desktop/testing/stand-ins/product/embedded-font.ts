import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'

const SUBSETS = { latin: 'U+0000-00FF, U+2000-206F', hebrew: 'U+0590-05FF' }

/** Style rules that carry the font "Loaf" inside a page, so that it looks the same on every machine. */
export function embeddedFont(): string {
  const faces = Object.entries(SUBSETS).map(([subset, range]) => {
    const file = `@fontsource-variable/rubik/files/rubik-${subset}-wght-normal.woff2`
    const bytes = readFileSync(createRequire(import.meta.url).resolve(file), 'base64')
    return `@font-face { font-family: Loaf; font-weight: 300 900; unicode-range: ${range}; src: url(data:font/woff2;base64,${bytes}); }`
  })
  return faces.join('\n')
}
