import { copyFile, mkdir, readdir } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { ownValue } from '@vellora/records/core/own-value.ts'
import type { CaptionFonts } from '@vellora/records/drawing/talking-caption-paint.ts'
import { postFont, postFontHasHebrew } from '@vellora/records/text-style/post-fonts.ts'
import { postFontFiles } from '../../drawing/post-font-files.ts'

/** The faces that lie at the top of the shipped fonts folder; the Latin ones by Post font id. */
const TALKING_CAPTION_FACES = {
  latin: {
    anton: 'Anton',
    bricolage: 'Bricolage Grotesque',
    dmserif: 'DM Serif Display',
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
  const { family } = postFont(fontId)
  const face = ownValue<string>(latin, fontId)
  const files = face ? [] : await postFontFiles(shipped, family)
  if (files.length === 0) return { fonts: { latin: face ?? latin.bricolage, hebrew }, fontsDir: shipped }

  const fontsDir = join(work, 'fonts')
  await mkdir(fontsDir)
  const entries = await readdir(shipped, { withFileTypes: true })
  const faces = entries.filter(entry => entry.isFile()).map(({ name }) => join(shipped, name))
  await Promise.all([...faces, ...files].map(file => copyFile(file, join(fontsDir, basename(file)))))
  return { fonts: { latin: family, hebrew: postFontHasHebrew(fontId) ? family : hebrew }, fontsDir }
}
