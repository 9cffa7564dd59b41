/*
 * Turns pasted lyrics into numbered sung lines that carry their section and any wordless sections
 * before them. Each row is normalised, then read as a heading, a sung line or something to skip,
 * and the result is checked against the limits as a whole. Numbers count sung lines, not rows of
 * the text.
 */
import { oneLine } from '../../core/line-fitting.ts'
import { type ReadResult, unreadable } from '../../core/parsed.ts'
import { t } from '../../core/words.ts'

/** A sung line of a song. */
export type LyricLine = {
  /** Its place among the sung lines, from 1. */
  readonly n: number
  /** The section it is sung in, and which of the song's headings that is, from 1. */
  readonly section?: string
  readonly part?: number
  /** Sections without a word between the line before and this one. */
  readonly instrumentalBefore?: readonly string[]
  readonly text: string
}

/**
 * Also caps the lyrics that sungAsHeard writes out with their repeats. The refusal text in
 * limitProblem spells out 300 itself.
 */
export const LYRIC_LINES_MAX = 300

const WORDS_MAX = 3000
const LINE_CHARS_MAX = 200

/**
 * These are pieces of regex source, so a name with special characters needs escaping.
 */
const PART_NAMES = [
  'verse',
  'chorus',
  'pre[- ]?chorus',
  'post[- ]?chorus',
  'bridge',
  'c[- ]?part',
  'middle 8',
  'solo',
  'guitar solo',
  'instrumental',
  'intro',
  'outro',
  'hook',
  'refrain',
  'interlude',
  'break',
  'breakdown',
  'drop',
  'coda',
  'tag',
  'בית',
  'פזמון',
  'קדם[- ]?פזמון',
  'גשר',
  'סולו',
  'פתיחה',
  'סיום',
  'מעבר',
  'חלק ג',
]
/**
 * One number or one letter, with or without a space: "Hooks" passes as "hook" and "s", while
 * "Break me" stays a sung line.
 */
const WHICH_ONE = String.raw` ?(?:\d+|[a-z]|[א-ת]['’׳]?)`
/**
 * The repeat count stays outside the captured name, so "Verse B x3:" gives "Verse B".
 */
const PART_HEADING = new RegExp(
  String.raw`^\(?((?:${PART_NAMES.join('|')})(?:${WHICH_ONE})?)(?: ?[x×] ?\d+)?\)? ?:?$`,
  'i',
)
const BRACKET_HEADING = /^\[([^\]]+)\]$/
const LABEL = /^(?:lyrics|מילים) ?:?$/i
const HAS_WORDS = /[\p{L}\p{N}]/u

/** Reads a song's lyrics, written line by line under the names of its sections. */
export function parseLyrics(text: string): ReadResult<readonly LyricLine[]> {
  const lines = sungLines(text.split(/\r\n|\r|\n/).map(oneLine))
  const problem = limitProblem(lines)
  return problem === undefined ? { ok: true, value: lines } : unreadable(problem)
}

/** The words of a line as they are written. */
export function wordsOfLine({ text }: Pick<LyricLine, 'text'>): readonly string[] {
  return text.split(' ').filter(word => word !== '')
}

function sungLines(rows: readonly string[]): readonly LyricLine[] {
  const lines: LyricLine[] = []
  let heading: { readonly section: string; readonly part: number } | undefined
  // Whether the current heading has had a sung line yet; if not, the next heading files it as
  // wordless.
  let isHeadingSung = false
  let wordless: string[] = []
  for (const row of rows) {
    const section = headingOf(row)
    if (section !== undefined) {
      if (heading && !isHeadingSung) wordless.push(heading.section)
      heading = { section, part: (heading?.part ?? 0) + 1 }
      isHeadingSung = false
    } else if (HAS_WORDS.test(row) && !LABEL.test(row)) {
      // Music before the first sung line is not reported, yet the list is still emptied below so
      // that it cannot leak into the second line.
      const isAfterMusic = lines.length > 0 && wordless.length > 0
      lines.push({
        n: lines.length + 1,
        ...heading,
        ...(isAfterMusic && { instrumentalBefore: wordless }),
        text: row,
      })
      isHeadingSung = true
      wordless = []
    }
  }
  return lines
}

function headingOf(row: string): string | undefined {
  // Brackets are tried first and accept any name, so "[Chorus x2]" keeps its count where "(Chorus
  // x2)" loses it.
  return (BRACKET_HEADING.exec(row) ?? PART_HEADING.exec(row))?.[1]?.trim()
}

/**
 * Gives only the first problem found, and the limits themselves are still allowed: 300 lines pass,
 * 301 do not.
 */
function limitProblem(lines: readonly LyricLine[]): string | undefined {
  if (lines.length === 0) return t('The lyrics have no sung line in them.')
  if (lines.length > LYRIC_LINES_MAX) {
    return t("The lyrics have {count} lines; a song's lyrics have at most 300.", { count: lines.length })
  }
  const long = lines.find(({ text }) => text.length > LINE_CHARS_MAX)
  if (long) {
    return t('Line {number} is {length} characters; a lyric line has at most 200.', {
      number: long.n,
      length: long.text.length,
    })
  }
  const count = lines.reduce((sum, line) => sum + wordsOfLine(line).length, 0)
  if (count <= WORDS_MAX) return undefined
  return t("The lyrics have {count} words; a song's lyrics have at most 3000.", { count })
}
