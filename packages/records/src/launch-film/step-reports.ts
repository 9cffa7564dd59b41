import { textStart } from '../core/cut-text.ts'
import { fieldsOf, isCount, isNumber, isRecord, trimmedText } from '../core/parsed.ts'

/** What is under a launch film. */
export type LaunchFilmSound = {
  readonly music?: { readonly title: string; readonly licence: string }
  /** Whether taps are heard under the typed letters. */
  readonly keyTaps: boolean
  readonly note: string
}

/** How a launch film's page came through its self-check, which is not always run. */
export type LaunchFilmSelfCheck =
  | { readonly ran: false; readonly note: string }
  | {
      readonly ran: true
      readonly passed: boolean
      readonly fixed: number
      readonly note: string
      /** What the AI's last look left for the Member to judge. */
      readonly notes?: readonly SelfCheckNote[]
    }

export type SelfCheckNote = { readonly seconds: number | null; readonly problem: string }

/** What stands in the self-check's file when it was not run. */
export const SELF_CHECK_NOT_RUN = {
  ran: false,
  note: 'The self-check is not built yet: nobody went through this film before it was shown.',
} as const

const SOUND_UNKNOWN: LaunchFilmSound = {
  keyTaps: false,
  note: "Nothing is known of the film's sound: its sound file is missing, so no music or key taps are claimed.",
}

const NOTES_MOST = 12
const NOTE_CHARACTERS_MOST = 400

export function readLaunchFilmSound(value: unknown): LaunchFilmSound {
  if (!isRecord(value)) return SOUND_UNKNOWN
  const music = fieldsOf(value.music)
  const title = trimmedText(music.title)
  return {
    ...(title !== '' && { music: { title, licence: trimmedText(music.licence) } }),
    keyTaps: value.keyTaps === true,
    note: trimmedText(value.note),
  }
}

export function readLaunchFilmSelfCheck(value: unknown): LaunchFilmSelfCheck {
  const { ran, passed, fixed, note, notes } = fieldsOf(value)
  if (ran !== true) return { ran: false, note: trimmedText(note) || SELF_CHECK_NOT_RUN.note }
  if (typeof passed !== 'boolean') return SELF_CHECK_NOT_RUN
  const left = readNotes(notes)
  return {
    ran,
    passed,
    fixed: isCount(fixed) ? fixed : 0,
    note: trimmedText(note),
    ...(left.length > 0 && { notes: left }),
  }
}

function readNotes(value: unknown): readonly SelfCheckNote[] {
  if (!Array.isArray(value)) return []
  return value.slice(0, NOTES_MOST).flatMap((entry: unknown) => {
    const { seconds, problem } = fieldsOf(entry)
    const text = textStart(trimmedText(problem), NOTE_CHARACTERS_MOST)
    return text === '' ? [] : [{ seconds: isNumber(seconds) ? seconds : null, problem: text }]
  })
}
