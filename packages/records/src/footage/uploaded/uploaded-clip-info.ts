import { isBoolean, isNotNegative, isPositive, isText, isWholePositive } from '../../core/parsed.ts'
import { milliseconds } from '../../core/rounding.ts'
import { needs, oneOf, optional, type Read, resultReaderOf } from '../../core/shape.ts'
import { t } from '../../core/words.ts'
import type { HeardWord } from '../../timings/word-timings.ts'
import { FIT_KINDS, type FitKind, isUpright } from './uploaded-fit.ts'

const NO_SIZE = "The video's picture size is not a width and a height."

/** The note on the video that a person handed in, as it was taken in. */
export const readClipInfo = resultReaderOf(
  {
    name: needs(isText, () => t('The video has no name.')),
    seconds: needs(isPositive, () => t("The video's length is not a number of seconds above 0.")),
    bytes: needs(isWholePositive, () => t("The video's size is not a number of bytes.")),
    width: needs(isWholePositive, () => t(NO_SIZE)),
    height: needs(isWholePositive, () => t(NO_SIZE)),
    hasSound: needs(isBoolean, () => t('The note on the video does not say whether it has sound.')),
    /** The moment of the first cover. */
    coverSeconds: needs(isNotNegative, () => t('The moment of the first cover is not a number of seconds.')),
    /** The shape that it had when it was not upright. */
    fitted: optional(
      needs(oneOf(FIT_KINDS), () =>
        t(
          'The note on the video says it was fitted from a shape that is not wide, square, tall or taller than 9:16.',
        ),
      ),
    ),
    soundConverted: optional(
      needs(oneOf([true]), () =>
        t('The note on the video says its sound was converted, but not with a yes.'),
      ),
    ),
  },
  () => t('The note on the video is not an object.'),
)
export type ClipInfo = Read<typeof readClipInfo>

export type ClipFact = { readonly label: string; readonly value: string; readonly note?: string }

/** A silence this long begins a new line of a transcript. */
const LINE_PAUSE = 0.8
const LINE_LONGEST = 140

const FITTED_WORDS: Readonly<Record<FitKind, string>> = {
  wide: 'It was wide, so Vellora put it over a blurred copy of itself.',
  square: 'It was square, so Vellora put it over a blurred copy of itself.',
  tall: 'It was tall but wider than 9:16, so Vellora put it over a blurred copy of itself.',
  taller: 'It was taller than 9:16, so Vellora cropped a little from its top and bottom.',
}

/** Seconds as a player shows them: 1:01, or 1:02:05 from an hour on. */
export function clockLength(seconds: number): string {
  const whole = Math.max(0, Math.round(seconds))
  const hours = Math.floor(whole / 3600)
  const minutes = Math.floor(whole / 60) % 60
  const rest = `${whole % 60}`.padStart(2, '0')
  return hours > 0 ? `${hours}:${`${minutes}`.padStart(2, '0')}:${rest}` : `${minutes}:${rest}`
}

/** The video in one line. */
export function clipLine({ name, seconds, width, height, fitted }: ClipInfo, size: string): string {
  const line = [`\u2068${name}\u2069`, clockLength(seconds), `${width}×${height}`, size].join(' · ')
  return fitted ? `${line}. ${t(FITTED_WORDS[fitted])}` : line
}

export function clipFacts(info: ClipInfo, size: string): readonly ClipFact[] {
  const { name, seconds, width, height, fitted, hasSound, soundConverted } = info
  const picture = `${width} × ${height}`
  return [
    { label: t('File'), value: name },
    { label: t('Length'), value: clockLength(seconds) },
    {
      label: t('Picture'),
      value: isUpright(width, height) ? t('{picture}, upright', { picture }) : picture,
      ...(fitted && { note: t(FITTED_WORDS[fitted]) }),
    },
    { label: t('Size'), value: size },
    {
      label: t('Sound'),
      value: hasSound ? t('Yes') : t('None'),
      ...(soundConverted && { note: t('Vellora converted it so every platform plays it.') }),
    },
  ]
}

/** What is said in a video, a line for each stretch of speech. */
export function transcriptLines(words: readonly HeardWord[], withTimes: boolean): readonly string[] {
  const lines: { readonly start: number; text: string }[] = []
  let lastEnd = 0
  for (const { word, start, end } of words) {
    const text = word.trim()
    if (text === '') continue
    const line = lines.at(-1)
    const isJoined =
      line !== undefined &&
      milliseconds(start - lastEnd) < LINE_PAUSE &&
      line.text.length + 1 + text.length <= LINE_LONGEST
    if (isJoined) line.text += ` ${text}`
    else lines.push({ start, text })
    lastEnd = end
  }
  return lines.map(({ start, text }) => (withTimes ? `[${clockLength(Math.floor(start))}] ${text}` : text))
}
