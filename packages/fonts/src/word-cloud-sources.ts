import type { FontWidths, WordCloudFont } from '@vellora/records/compositions/word-cloud/word-cloud-widths.ts'

/** What is known of a font, to be measured without its file: by a free one whose letters are as wide. */
export type OwnMetrics = Pick<FontWidths, 'unitsPerEm' | 'ascent' | 'descent' | 'notdef'> & {
  readonly lacks: string
  /** Letters whose width differs from the free font's. */
  readonly widths?: Readonly<Record<string, number>>
  /** Whether it sets pairs of letters closer, as the free font does. */
  readonly kerned?: boolean
}

type FontSource = {
  readonly file: string
  readonly assName: string
  /** The file that npm has: the font's own, or the free one. */
  readonly packaged: { readonly family: string; readonly style: string }
  readonly own?: OwnMetrics
}

const HYPHENS = '\u2010\u2011\u2012'
const GEORGIA = { unitsPerEm: 2048, ascent: 917, descent: 220, notdef: 2048, lacks: HYPHENS }

export const WORD_CLOUD_FONT_SOURCES: Readonly<Record<WordCloudFont, FontSource>> = {
  'arial-black': {
    file: 'ariblk.ttf',
    assName: 'Arial Black',
    packaged: { family: 'Archivo Black', style: '400Regular' },
    own: {
      unitsPerEm: 2048,
      ascent: 1101,
      descent: 310,
      notdef: 1536,
      lacks: HYPHENS,
      widths: { ' ': 683, '\u00a0': 683, '·': 683 },
      kerned: true,
    },
  },
  'georgia-bold-italic': {
    file: 'georgiaz.ttf',
    assName: 'Georgia Bold Italic',
    packaged: { family: 'Gelasio', style: '700Bold_Italic' },
    own: GEORGIA,
  },
  'georgia-italic': {
    file: 'georgiai.ttf',
    assName: 'Georgia Italic',
    packaged: { family: 'Gelasio', style: '400Regular_Italic' },
    own: GEORGIA,
  },
  'courier-new-bold': {
    file: 'courbd.ttf',
    assName: 'Courier New Bold',
    packaged: { family: 'Cousine', style: '700Bold' },
    own: { unitsPerEm: 2048, ascent: 833, descent: 301, notdef: 1229, lacks: '\u2010\u2011' },
  },
  'dm-serif-display': {
    file: 'DMSerifDisplay-Regular.ttf',
    assName: 'DM Serif Display',
    packaged: { family: 'DM Serif Display', style: '400Regular' },
  },
}
