import { readdir } from 'node:fs/promises'
import { join } from 'node:path'
import { readFontFileName } from '@vellora/records/drawing/font-file-names.ts'

/** The letters that each subset's files cover. */
export const FONT_SUBSET_RANGES = {
  latin:
    'U+0000-00FF,U+0131,U+0152-0153,U+02BB-02BC,U+02C6,U+02DA,U+02DC,U+0304,U+0308,U+0329,U+2000-206F,U+20AC,U+2122,U+2191,U+2193,U+2212,U+2215,U+FEFF,U+FFFD',
  'latin-ext':
    'U+0100-02BA,U+02BD-02C5,U+02C7-02CC,U+02CE-02D7,U+02DD-02FF,U+0304,U+0308,U+0329,U+1D00-1DBF,U+1E00-1E9F,U+1EF2-1EFF,U+2020,U+20A0-20AB,U+20AD-20C0,U+2113,U+2C60-2C7F,U+A720-A7FF',
  hebrew: 'U+0307-0308,U+0590-05FF,U+200C-2010,U+20AA,U+25CC,U+FB1D-FB4F',
} as const

/** A family's shipped files, in every subset and weight. */
export async function postFontFiles(shippedFonts: string, family: string): Promise<readonly string[]> {
  const folder = join(shippedFonts, 'post')
  const names = await readdir(folder).catch(() => [])
  return names.filter(name => readFontFileName(name, family)).map(name => join(folder, name))
}
