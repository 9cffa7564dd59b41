/** Builds the video bundles that a run from source draws with: a page, the compositions' script, and the fonts. */
import { readdir, readFile, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { writeWhole } from './src/files/write-atomically.ts'
import {
  BUNDLE_FONT_LIST,
  BUNDLE_FONTS,
  BUNDLE_PAGE,
  BUNDLE_SCRIPT,
} from './src/steps/drawing/compositions/bundle-files.ts'
import { VIDEO_CODE_SOURCES } from './src/steps/drawing/video-code-sources.ts'

/**
 * `buildVideoBundles` falls back to this script; a caller can name another entry.
 */
const ENTRY = join(import.meta.dirname, 'src/steps/drawing/compositions/bundle-script.ts')
const FONTS = join(import.meta.dirname, 'resources/fonts/post')

const PAGE = `<!DOCTYPE html>
<html lang="en">
<head><meta charset="utf-8"><title>Vellora</title></head>
<body style="margin: 0; overflow: hidden; background: #000"><script src="${BUNDLE_SCRIPT}"></script></body>
</html>
`

/** The variables that tell Vellora where the bundles are. */
export const VIDEO_ENVIRONMENT: Readonly<Record<string, string>> = Object.fromEntries(
  Object.entries(VIDEO_CODE_SOURCES).map(([id, { variable }]) => [
    variable,
    join(import.meta.dirname, 'dist/video', id),
  ]),
)

/** Each bundle holds all the compositions. Files are replaced one by one, since a render may be reading them. */
export async function buildVideoBundles(
  folders = Object.values(VIDEO_ENVIRONMENT),
  entry = ENTRY,
): Promise<void> {
  // Both are awaited before the first folder is touched, so a script that fails to build leaves
  // the bundles as they were.
  const [script, fonts] = await Promise.all([pageScript(entry), readdir(FONTS)])
  for (const folder of folders) {
    // The page goes last, after the fonts, their list and the script it loads, so a new page does
    // not arrive before what it needs.
    await Promise.all(fonts.map(name => copyIfChanged(join(FONTS, name), join(folder, BUNDLE_FONTS, name))))
    await writeIfChanged(join(folder, BUNDLE_FONT_LIST), JSON.stringify(fonts))
    await writeIfChanged(join(folder, BUNDLE_SCRIPT), script)
    await writeIfChanged(join(folder, BUNDLE_PAGE), PAGE)
  }
}

async function pageScript(entry: string): Promise<string> {
  const { build } = await import('vite')
  // An `iife` is one plain script, which is what the page's script tag without `type="module"` can
  // run.
  const lib = { entry, formats: ['iife' as const], name: 'velloraVideo' }
  // With `write: false`, Vite hands the code back in memory, and `writeIfChanged` can compare it
  // with what each folder holds.
  const built = await build({
    configFile: false,
    root: import.meta.dirname,
    logLevel: 'warn',
    build: { write: false, target: 'chrome120', reportCompressedSize: false, lib },
  })
  // Vite may answer with one result, a list of them or a watcher. `flat` makes the first two
  // alike, and a watcher has no `output`, so it ends in the error below.
  const [result] = [built].flat()
  if (!result || !('output' in result)) throw new Error("The compositions' script was not built.")
  // The bundler puts the entry's chunk first in `output`.
  return result.output[0].code
}

/**
 * Only sizes are compared, so a font is not read unless it is copied. A missing copy has the size
 * `undefined`, which no source has.
 */
async function copyIfChanged(from: string, to: string): Promise<void> {
  const [source, copy] = await Promise.all([stat(from), stat(to).catch(() => undefined)])
  if (copy?.size !== source.size) await writeWhole(to, await readFile(from))
}

/**
 * A file that cannot be read counts as `undefined`. That differs from any text, even an empty one,
 * so the file gets written.
 */
async function writeIfChanged(file: string, text: string): Promise<void> {
  if ((await readFile(file, 'utf8').catch(() => undefined)) !== text) await writeWhole(file, text)
}
