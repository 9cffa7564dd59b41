/*
 * Writes the two texts about a song that go into the line plan prompt: its lyrics as numbered
 * rows, and the notes on which parts may be taken. Both are pure functions of the timings and of
 * the choices already worked out.
 */
import { isNotBlank, isText } from '@vellora/records/core/parsed.ts'
import type { TimedLyricLine } from '@vellora/records/footage/lyric/lyric-timings.ts'
import { clockTime } from './fill-places.ts'
import type { SongChoices } from './song-choices.ts'

/**
 * Limits only what the prompt lists. The answer is checked against the full list of parts, so one
 * beyond the twelfth can still be accepted.
 */
const CHOICES_SHOWN = 12

/** The lyrics as the AI reads them, each part of the song named where it begins. */
export function lyricRows(lines: readonly TimedLyricLine[]): string {
  return lines
    .map((line, index) => {
      const times = `${clockTime(line.start)} to ${clockTime(line.end)}`
      return `${line.n} [${times}] ${headingOf(line, lines[index - 1])}${line.text}`
    })
    .join('\n')
}

/** What the AI is told of this Post's choice, with an empty line after it; empty when there is nothing to say. */
export function choiceNotes({ parts, used, footageSeconds }: SongChoices, idea: string | undefined): string {
  // Notes that do not apply are `false` or an empty list; the spread drops the lists and the
  // filter drops the rest.
  const notes = [
    ...listed(
      "Take exactly one of these parts of the song, with its first and last line as from and to. Each starts and ends on whole lines and fits the clip's length; the first are closest to the length wanted:",
      parts.slice(0, CHOICES_SHOWN).map(({ from, to, seconds, names }) => {
        const spanned = names.length > 0 ? ` (${names.join(', ')})` : ''
        return `- lines ${from} to ${to}, ${seconds} s${spanned}`
      }),
    ),
    footageSeconds !== undefined &&
      `The performance video ends at ${clockTime(footageSeconds)} in the song: take a part whose lines are all sung by then.`,
    ...listed(
      'These parts of the song were already made into Posts. Do not repeat or overlap them, not even by one line:',
      used.map(({ from, to, title }) => `- lines ${from} to ${to}${title ? `, "${title}"` : ''}`),
    ),
    isNotBlank(idea) &&
      `A Member asked for this, so take the part of the song it points to if it names one: ${idea.trim()}`,
  ].filter(isText)
  // The closing empty line lets `{notes}` stand directly before the next sentence of the prompt
  // without leaving a gap when there are no notes.
  return notes.length > 0 ? `${notes.join('\n')}\n\n` : ''
}

/**
 * The lead sentence goes in only when it has rows to introduce.
 */
function listed(lead: string, rows: readonly string[]): readonly string[] {
  return rows.length > 0 ? [lead, ...rows] : []
}

function headingOf(line: TimedLyricLine, before: TimedLyricLine | undefined): string {
  const { section, part, instrumentalBefore = [] } = line
  // A heading appears where `part`, or `section` when there is no part, differs from the line
  // before. Two choruses in a row with different parts therefore each get one.
  if (section === undefined || (before && (part ?? section) === (before.part ?? before.section))) return ''
  // With a solo before the chorus this gives "(Solo, then Chorus) ", its last space parting it
  // from the words.
  return `(${[...instrumentalBefore, section].join(', then ')}) `
}
