import { describeFileSize } from '@vellora/records/core/file-size.ts'
import { t, tn } from '@vellora/records/core/words.ts'
import type { PageCounts } from '@vellora/records/people/page-settings.ts'

export type SvgSize = { readonly width: number; readonly height: number }

const SVG_TAG = /<svg\b[^<>]*>/i
const SVG_LENGTH = /^\s*(\d+(?:\.\d+)?|\.\d+)(?:px|pt|pc|mm|cm|in|em|ex)?\s*$/i

const UNSEEN = /\p{Cf}/gu
/** With what joins and colours them, and all else that is unseen. */
const EMOJI = /\p{Extended_Pictographic}|\p{Emoji_Modifier}|\p{Regional_Indicator}|\p{Cf}|\uFE0F|\u20E3/gu

/** One or two letters that stand for a Page or a person where there is no picture. */
export function initialsOf(name: string): string {
  const letters = name.split(/\s+/).flatMap(word => /[\p{L}\p{N}]/u.exec(word) ?? [])
  return letters.slice(0, 2).join('').toUpperCase()
}

/** The size written on an SVG's root: its width and height, whatever their unit, else its view box. */
export function svgSize(text: string): SvgSize | null {
  const tag = SVG_TAG.exec(text)?.[0] ?? ''
  const length = (name: string) => Number(SVG_LENGTH.exec(attribute(tag, name))?.[1])
  const box = attribute(tag, 'viewBox')
    .trim()
    .split(/[\s,]+/)
  const sizes = [
    { width: length('width'), height: length('height') },
    ...(box.length === 4 ? [{ width: Number(box[2]), height: Number(box[3]) }] : []),
  ]
  return sizes.find(({ width, height }) => width > 0 && height > 0) ?? null
}

/**
 * A keyboard has straight apostrophes and quotation marks, one dash, one space and no emoji; a name may have others. One
 * that was copied has unseen direction marks, too.
 */
export function isNameTyped(typed: string, name: string): boolean {
  const isOnlyEmoji = name.replace(EMOJI, '').trim() === ''
  const plain = (text: string) =>
    text
      .replace(isOnlyEmoji ? UNSEEN : EMOJI, '')
      .replace(/[‘’׳]/g, "'")
      .replace(/[“”״]/g, '"')
      .replace(/\p{Pd}/gu, '-')
      .replace(/\s+/g, ' ')
      .trim()
  return plain(typed) === plain(name)
}

export function pageHoldsLines(counts: PageCounts): readonly string[] {
  const words = countWords(counts)
  return [
    t('{first} and {second}', words),
    t('The Library ({size})', words),
    tn(counts.channels, '{count} Channel login', '{count} Channel logins'),
    t('Access for {plural}', { plural: tn(counts.members, '{count} Member', '{count} Members') }),
  ]
}

export function pageDeleteFacts(counts: PageCounts): readonly string[] {
  const { members } = counts
  return [
    t('{first}, {second} and the Library ({size}) are deleted', countWords(counts)),
    t("Scheduled Posts won't publish"),
    t("Its Channels disconnect; what's already published stays on each platform"),
    members === 1
      ? t('1 Member loses access and is told')
      : t('{members} Members lose access and are told', { members }),
  ]
}

function countWords({ posts, pipelines, libraryBytes }: PageCounts) {
  return {
    first: tn(posts, '{count} Post', '{count} Posts'),
    second: tn(pipelines, '{count} Pipeline', '{count} Pipelines'),
    size: describeFileSize(libraryBytes),
  }
}

/** The space before the name keeps "stroke-width" from counting as "width". */
function attribute(tag: string, name: string): string {
  return new RegExp(`\\s${name}\\s*=\\s*(["'])(.*?)\\1`, 'is').exec(tag)?.[2] ?? ''
}
