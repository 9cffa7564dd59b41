/*
 * Sets a sample line in each Post font under a small note, and outlines the width reckoned for
 * that line. Comparing the letters with the outline shows how well a font's width factor fits.
 */
import { drawnFont, POST_FONTS, type PostFont } from '@vellora/records/text-style/post-fonts.ts'
import { type LayoutPicture, svgText } from '../layout-picture.ts'

const LINE = 'Hold on to the little light'
const HEBREW_LINE = 'שמרו על האור הקטן'
/** What a lyric counts for each letter and space, in ems. */
const LETTER_EMS = 0.42
const SIZE = 64

/** The Post fonts by tens, each with the width that a lyric in it is taken to have. */
export const pictures: readonly LayoutPicture[] = Array.from(
  { length: Math.ceil(POST_FONTS.length / 10) },
  (_, index) => picture(POST_FONTS.slice(index * 10, index * 10 + 10)),
)

function picture(fonts: readonly PostFont[]): LayoutPicture {
  // Rows are 130 high, so ten fill the picture's 1300. Hebrew lines start at 1780 and run left,
  // which keeps the same margin of 20 as on the other side.
  const rows = fonts.map((font, index) => ({ font, line: font.hebrew ? HEBREW_LINE : LINE, y: index * 130 }))
  return {
    name: `${fonts[0]?.name} to ${fonts.at(-1)?.name}`,
    width: 1800,
    height: 1300,
    drawing: {
      svg: rows
        .map(
          ({ font: { family, weight, note, hebrew }, line, y }) => `
            <text x="20" y="${y + 28}" fill="#fff" font-size="26" font-family="sans-serif">${svgText(`${family}: ${note}`)}</text>
            <text x="${hebrew ? 1780 : 20}" y="${y + 95}" fill="#fff" font-size="${SIZE}" font-weight="${weight}"
              font-family="'${family}'" direction="${hebrew ? 'rtl' : 'ltr'}">${line}</text>`,
        )
        .join(''),
      faces: fonts,
    },
    boxes: rows.map(({ font, line, y }) => {
      const { width, hebrewWidth = width } = drawnFont(font.id, 'lyric')
      // The Latin line has 27 letters and spaces, so at a width factor of 1 it takes 27 × 64 ×
      // 0.42, about 726.
      const letters = line.length * SIZE * LETTER_EMS * (font.hebrew ? hebrewWidth : width)
      return { x: font.hebrew ? 1780 - letters : 20, y: y + 40, width: letters, height: 75 }
    }),
  }
}
