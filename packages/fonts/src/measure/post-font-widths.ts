import { POST_FONTS, type PostFont } from '@vellora/records/text-style/post-fonts.ts'
import { type Face, readFace, widthInEms } from './faces.ts'

/** For capitals, lyrics, promos, lyrics and promos in capitals, and the Hebrew letters of lyrics. */
type Widths = readonly [number, number, number, number, number, number]

/** What the other faces are measured against. */
const LATIN_UNIT = { family: 'Archivo Narrow', weight: 700, widths: [1, 1, 0.94, 1.39, 1.29, 1.44] } as const
const HEBREW_UNIT = { family: 'Noto Sans Hebrew', weight: 800, width: 1.47 } as const
/** The same face as it stands in for a lighter one that has no Hebrew letters. */
const LIGHTER_HEBREW_WIDTH = 1.44

/** Layouts in use count on these widths, so they are not measured again. */
const SETTLED = new Map<string, Widths>([
  ['bricolage', [1, 1.18, 1.03, 1.45, 1.34, 1.47]],
  ['archivo', LATIN_UNIT.widths],
  ['playfair', [1.26, 1.3, 1.21, 1.78, 1.64, 1.47]],
  ['pacifico', [1.53, 1.57, 1.46, 2.09, 1.93, 1.44]],
  ['marker', [1.38, 1.55, 1.43, 1.92, 1.78, 1.44]],
  ['bungee', [1.47, 1.94, 1.79, 1.94, 1.79, 1.44]],
  ['rubik', [1.26, 1.33, 1.2, 1.67, 1.54, 1.44]],
  ['fredoka', [1.13, 1.2, 1.08, 1.59, 1.47, 1.35]],
  ['league-gothic', [0.64, 0.69, 0.64, 0.9, 0.83, 1.44]],
  ['rubik-mono-one', [2.17, 2.49, 2.3, 2.49, 2.3, 1.44]],
  ['syne', [2.11, 2.16, 2.02, 2.87, 2.65, 1.47]],
  ['amatic-sc', [0.76, 0.9, 0.84, 0.97, 0.89, 0.78]],
  ['alef', [1.51, 1.53, 1.41, 1.97, 1.81, 1.36]],
  ['noto-sans-hebrew', [1.51, 1.56, 1.45, 1.94, 1.78, 1.47]],
  ['rubik-glitch', [1.53, 1.62, 1.5, 2.01, 1.85, 1.47]],
  ['varela-round', [1.53, 1.49, 1.45, 1.98, 1.82, 1.43]],
])

/** Rubik's display faces are cut from one another, so that their letters are as wide. */
const DISPLAY_RUBIK = /^Rubik (?!Mono)/
const DISPLAY_RUBIK_MODEL = 'rubik-glitch'

/** The share of words that are drawn no wider than their factor says. */
const WORDS_FIT = 0.9

const ENGLISH =
  `the of and to in is it you that he was for on are with as his they be at one have this from or had by hot but
  some what there we can out other were all your when up use word how said an each she which do their time if will way
  about many then them would write like so these her long make thing see him two has look more day could go come did my
  sound no most number who over know water than call first people may down side been now find any new work part take get
  place made live where after back little only round man year came show every good me give our under name very through
  just form much great think say help low line before turn cause same mean move right boy old too does tell want air well
  also play small end put home read hand large spell add even land here must big high such follow act why ask men change
  went light kind off need house picture try us again animal point mother world near build self earth father`.split(
    /\s+/,
  )

const HEBREW =
  'של את על לא זה הוא היא אני כל יש גם אבל כי אם מה רק עם עוד היום אחד שלום בית ילד ספר אור לב מים שמיים אהבה חיים זמן עולם דרך טוב גדול קטן יפה חדש לילה בוקר ירושלים'

/** How wide each Post font draws, by its id. */
export function measurePostFonts(): Readonly<Record<string, Widths>> {
  const latin = readFace(LATIN_UNIT.family, LATIN_UNIT.weight)
  const hebrew = readFace(HEBREW_UNIT.family, HEBREW_UNIT.weight)
  return Object.fromEntries(
    POST_FONTS.map(font => [font.id, settledWidths(font) ?? measuredWidths(font, latin, hebrew)]),
  )
}

function settledWidths({ id, family }: PostFont): Widths | undefined {
  return SETTLED.get(DISPLAY_RUBIK.test(family) ? DISPLAY_RUBIK_MODEL : id)
}

function measuredWidths({ family, weight, hebrew }: PostFont, latinUnit: Face, hebrewUnit: Face): Widths {
  const face = readFace(family, weight)
  const capitalWords = ENGLISH.map(word => word.toUpperCase())
  const written = widerThan(latinUnit, face, ENGLISH)
  const raised = widerThan(latinUnit, face, capitalWords)
  const hasSmallLetters = ENGLISH.some(
    (word, index) => widthOf(face, word) !== widthOf(face, capitalWords[index]),
  )
  const [capitals, lyric, promo, lyricCaps, promoCaps] = LATIN_UNIT.widths
  return [
    rounded(raised * capitals),
    rounded(written * lyric),
    rounded(written * promo),
    rounded(hasSmallLetters ? raised * lyricCaps : written * lyric),
    rounded(hasSmallLetters ? raised * promoCaps : written * promo),
    rounded(hebrew ? hebrewWidth(face, hebrewUnit) : standInWidth(weight)),
  ]
}

/** How much wider than in another face nearly all words are at most. */
function widerThan(unit: Face, face: Face, words: readonly string[]): number {
  const ratios = words
    .map(word => widthOf(face, word) / widthOf(unit, word))
    .sort((one, other) => one - other)
  return ratios[Math.ceil(ratios.length * WORDS_FIT) - 1] ?? NaN
}

function hebrewWidth(face: Face, unit: Face): number {
  return (widthOf(face, HEBREW) / widthOf(unit, HEBREW)) * HEBREW_UNIT.width
}

function standInWidth(weight: number): number {
  return weight < HEBREW_UNIT.weight ? LIGHTER_HEBREW_WIDTH : HEBREW_UNIT.width
}

function widthOf(face: Face, text = ''): number {
  const width = widthInEms(face, text)
  if (width === undefined) throw new Error(`A face lacks a letter of "${text}".`)
  return width
}

function rounded(width: number): number {
  return Math.round(width * 100) / 100
}
