import { copyFile, mkdir, readdir } from 'node:fs/promises'
import { basename, extname, join } from 'node:path'
import { ownValue } from '@vellora/records/core/own-value.ts'
import { readFontFileName } from '@vellora/records/drawing/font-file-names.ts'
import type { CaptionFonts } from '@vellora/records/drawing/talking-caption-paint.ts'
import { PLAIN_EMOJI_FONT } from '@vellora/records/text-style/emoji-font.ts'
import { postFont, postFontHasHebrew } from '@vellora/records/text-style/post-fonts.ts'
import { postFontFiles } from '../../drawing/post-font-files.ts'

/** The faces that lie at the top of the shipped fonts folder; the Latin ones by Post font id. */
const TALKING_CAPTION_FACES = {
  latin: {
    anton: 'Anton',
    bricolage: 'Bricolage Grotesque',
    'space-grotesk': 'Space Grotesk',
  },
  hebrew: 'Rubik',
} as const

/** The captions' faces, and the one folder in which libass finds them all. */
export async function captionFonts(
  fontId: string,
  shipped: string,
  work: string,
): Promise<{ readonly fonts: CaptionFonts; readonly fontsDir: string }> {
  const { latin, hebrew } = TALKING_CAPTION_FACES
  const { family, weight } = postFont(fontId)
  const face = ownValue<string>(latin, fontId)
  // A family may ship in another weight, too, for the drawings alone.
  const isOfPosts = (file: string) => readFontFileName(basename(file), family)?.weight === weight
  const files = face ? [] : (await postFontFiles(shipped, family)).filter(isOfPosts)
  if (files.length === 0) return { fonts: { latin: face ?? latin.bricolage, hebrew }, fontsDir: shipped }

  const fontsDir = join(work, 'fonts')
  await mkdir(fontsDir)
  const hasHebrew = postFontHasHebrew(fontId)
  // Not the other shipped faces: some have a chosen font's name and another size.
  const hebrewFaces = (await readdir(shipped)).filter(name => !hasHebrew && name.startsWith(hebrew))
  const needed = [
    ...files.map(file => forLibass(shipped, file)),
    ...[...hebrewFaces, PLAIN_EMOJI_FONT.file].map(name => join(shipped, name)),
  ]
  await Promise.all(needed.map(file => copyFile(file, join(fontsDir, basename(file)))))
  return { fonts: { latin: family, hebrew: hasHebrew ? family : hebrew }, fontsDir }
}

/** A Post font's file as one that every FFmpeg reads. */
export function forLibass(shipped: string, file: string): string {
  return join(shipped, 'captions', `${basename(file, extname(file))}.ttf`)
}
