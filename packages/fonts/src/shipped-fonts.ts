import { copyFileSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import { POST_FONTS } from '@vellora/records/text-style/post-fonts.ts'
import { forLibass } from './for-libass.ts'
import { subsetFiles, variableFontFile, wholeFontFile } from './packaged-files.ts'
import { withCaptionLine, writeWordCloudFonts } from './stand-in-fonts.ts'

/** The faces of captions that libass draws, as whole TrueType files. */
const CAPTION_FACES = [
  { file: 'Anton-Regular.ttf', family: 'Anton', style: '400Regular' },
  { file: 'BricolageGrotesque-Bold.ttf', family: 'Bricolage Grotesque', style: '700Bold' },
  { file: 'SpaceGrotesk-Bold.ttf', family: 'Space Grotesk', style: '700Bold' },
  { file: 'Rubik-Bold.ttf', family: 'Rubik', style: '700Bold' },
  // The caption look that marks key words by bold alone needs a lighter weight for the other words.
  { file: 'BricolageGrotesque-Regular.ttf', family: 'Bricolage Grotesque', style: '400Regular' },
  { file: 'Rubik-Regular.ttf', family: 'Rubik', style: '400Regular' },
]

const REEL_CAPTION_FACE = { family: 'Archivo Narrow', weight: 500 }

/** Replaces `folder` with the fonts that ship: those for libass at its top, those for the drawings in "post". */
export function writeShippedFonts(folder: string): void {
  const post = join(folder, 'post')
  rmSync(folder, { recursive: true, force: true })
  mkdirSync(post, { recursive: true })

  writeWordCloudFonts(folder)
  for (const { file, family, style } of CAPTION_FACES) {
    writeFileSync(join(folder, file), withCaptionLine(readFileSync(wholeFontFile(family, style)), family))
  }
  for (const { family, weight } of [...POST_FONTS, REEL_CAPTION_FACE]) {
    for (const file of subsetFiles(family, weight, 'woff2')) {
      writeFileSync(join(post, basename(file)), forLibass(readFileSync(file), family))
    }
  }
  for (const subset of ['latin', 'latin-ext']) {
    const file = variableFontFile('Bricolage Grotesque', subset, 'opsz')
    copyFileSync(file, join(post, basename(file)))
  }
}
