import {
  isNotNegative,
  isOneOf,
  isPositive,
  isRecord,
  isText,
  isWholePositive,
  type ReadResult,
  unreadable,
} from '../../core/parsed.ts'
import { readFields } from '../../core/read-fields.ts'
import { milliseconds } from '../../core/rounding.ts'
import { t } from '../../core/words.ts'
import type { HeardWord } from '../../timings/word-timings.ts'
import { FIT_KINDS, type FitKind, isUpright } from './uploaded-fit.ts'

/** The note on the video that a person handed in, as it was taken in. */
export type ClipInfo = {
  readonly name: string
  readonly seconds: number
  readonly bytes: number
  readonly width: number
  readonly height: number
  readonly hasSound: boolean
  /** The moment of the first cover. */
  readonly coverSeconds: number
  /** The shape that it had when it was not upright. */
  readonly fitted?: FitKind
  readonly soundConverted?: true
}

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

export function readClipInfo(value: unknown): ReadResult<ClipInfo> {
  if (!isRecord(value)) return unreadable(t('The note on the video is not an object.'))
  const { name, seconds, bytes, width, height, hasSound, coverSeconds, fitted, soundConverted } = value
  const read = readFields(addProblem => ({
    name: isText(name) ? name : addProblem(t('The video has no name.')),
    seconds: isPositive(seconds)
      ? seconds
      : addProblem(t("The video's length is not a number of seconds above 0.")),
    bytes: isWholePositive(bytes) ? bytes : addProblem(t("The video's size is not a number of bytes.")),
    size:
      isWholePositive(width) && isWholePositive(height)
        ? { width, height }
        : addProblem(t("The video's picture size is not a width and a height.")),
    hasSound:
      typeof hasSound === 'boolean'
        ? hasSound
        : addProblem(t('The note on the video does not say whether it has sound.')),
    coverSeconds: isNotNegative(coverSeconds)
      ? coverSeconds
      : addProblem(t('The moment of the first cover is not a number of seconds.')),
    shape:
      fitted === undefined || isOneOf(FIT_KINDS, fitted)
        ? { fitted }
        : addProblem(
            t(
              'The note on the video says it was fitted from a shape that is not wide, square, tall or taller than 9:16.',
            ),
          ),
    sound:
      soundConverted === undefined || soundConverted === true
        ? { soundConverted }
        : addProblem(t('The note on the video says its sound was converted, but not with a yes.')),
  }))
  if (!read.ok) return read
  const { size, shape, sound, ...info } = read.value
  return {
    ok: true,
    value: {
      ...info,
      ...size,
      ...(shape.fitted && { fitted: shape.fitted }),
      ...(sound.soundConverted && { soundConverted: true }),
    },
  }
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
  const line = [name, clockLength(seconds), `${width}×${height}`, size].join(' · ')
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
