import { isNumber, isOneOf, isPositiveShare, isRecord, isWholePositive, jsonText } from '../../core/parsed.ts'
import { type Read, readerOf } from '../../core/shape.ts'
import { isTextColour } from '../../text-style/text-look.ts'
import { PICTURE_SIZES, type PictureBox, type PictureSize, readPictureBox } from './post-pictures.ts'

/** The colours of a picture of words, each #rrggbb. */
const readColours = readerOf({ background: isTextColour, text: isTextColour, accent: isTextColour })
export type PictureLookColours = Read<typeof readColours>
export type PictureLooks = Readonly<Record<string, PictureLookColours>>

export const WORDS_PLACES = ['top', 'middle', 'bottom'] as const
export type WordsPlace = (typeof WORDS_PLACES)[number]

/** What every picture of words is set by. */
export type PictureSettings = PictureSize & {
  /** Where the words stay. */
  readonly safe: PictureBox
  /** Where in the safe box they stand. No Recipe says it: the making takes it from the Recipe's chart. */
  readonly place?: WordsPlace
  readonly looks: PictureLooks
}

const readTypeSizes = readerOf({
  maxSize: isWholePositive,
  minSize: isWholePositive,
  lineHeight: isLineHeight,
})
/** The type of the main words: the sizes to try, in pixels, and a line's step as a multiple of its size. */
export type MainType = Read<typeof readTypeSizes>

/** The type of the smaller words: their size as a share of the main words', and the least in pixels. */
export const SMALLER_TYPE = { ratio: isPositiveShare, minSize: isWholePositive }
export const readSmallerType = readerOf(SMALLER_TYPE)
export type SmallerType = Read<typeof readSmallerType>

const LOOK_NAME = /^[a-z][a-z0-9_]{0,23}$/

/** Reads the settings that all pictures of words share, and adds what is wrong to the problems. */
export function readPictureSettings(
  settings: Readonly<Record<string, unknown>>,
  problems: string[],
): PictureSettings | undefined {
  const size = readSize(settings, problems)
  const safe = readSafeBox(settings, problems)
  const looks = readLooks(settings.looks, problems)
  const { place } = settings
  if (place !== undefined && !isOneOf(WORDS_PLACES, place)) {
    problems.push(`has the place ${jsonText(place)}, which is not one of ${WORDS_PLACES.join(', ')}.`)
  }
  return size && safe && looks && { ...size, safe, looks, ...(isOneOf(WORDS_PLACES, place) && { place }) }
}

export function readMainType(value: unknown): MainType | undefined {
  const type = readTypeSizes(value)
  return type && type.minSize <= type.maxSize ? type : undefined
}

/** Whether an answer names one of the looks. */
export function isLook(look: unknown, looks: PictureLooks): look is string {
  return typeof look === 'string' && Object.hasOwn(looks, look)
}

function isLineHeight(value: unknown): value is number {
  return isNumber(value) && value >= 1 && value <= 2
}

function readSize(
  { width, height }: Readonly<Record<string, unknown>>,
  problems: string[],
): PictureSize | undefined {
  if (!isWholePositive(width) || !isWholePositive(height)) {
    problems.push("needs the picture's width and height in pixels.")
    return undefined
  }
  const size = Object.values(PICTURE_SIZES).find(known => known.width === width && known.height === height)
  if (!size) {
    problems.push(`makes pictures of 1080x1350 (4:5) or 1080x1920 (9:16), not ${width}x${height}.`)
  }
  return size
}

function readSafeBox(
  { safe, width, height }: Readonly<Record<string, unknown>>,
  problems: string[],
): PictureBox | undefined {
  const box = readPictureBox(safe)
  if (!box || box.x < 0 || box.y < 0) {
    problems.push('needs a safe box: where the words stay, as x, y, width and height in pixels.')
    return undefined
  }
  const isOutside =
    isWholePositive(width) &&
    isWholePositive(height) &&
    (box.x + box.width > width || box.y + box.height > height)
  if (isOutside) problems.push('has a safe box that goes outside the picture.')
  return isOutside ? undefined : box
}

function readLooks(value: unknown, problems: string[]): PictureLooks | undefined {
  const entries = isRecord(value) ? Object.entries(value) : []
  if (entries.length === 0) {
    problems.push('needs looks: at least one, by name, each with a background, text and accent colour.')
    return undefined
  }
  return Object.fromEntries(
    entries.flatMap(([name, colours]) => {
      const look = readColours(colours)
      if (!LOOK_NAME.test(name)) {
        problems.push(
          `has a look called ${jsonText(name)}, which is not a name (lower case letters, digits and _, starting with a letter).`,
        )
      } else if (!look) {
        problems.push(`has a look "${name}" whose background, text and accent are not all #rrggbb.`)
      } else return [[name, look]]
      return []
    }),
  )
}
