import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { type Language, spokenIn, t, type WordValues } from '@vellora/records/core/words.ts'
import { translated } from '@vellora/records/making/failure-words.ts'

/** Titles, buttons and file-type names of the main process's own dialogs. Pass them through `said`. */
export const DIALOG_WORDS = {
  addFiles: 'Add files to the Library',
  finishedVideo: 'Choose your finished video',
  video: 'Video',
  picture: 'Picture',
  saveVideo: 'Save the video',
  savePost: 'Save the Post',
  picturesFolder: "Choose a folder for the Post's pictures",
  saveHere: 'Save here',
  handoffFolder: 'Choose the Handoff folder',
  useFolder: 'Use this folder',
  saveStats: 'Save the Stats',
  upToDate: 'Vellora {version} is up to date.',
  noLook: 'Vellora could not look for updates.',
  checkOnline: 'Check that this computer is online, and try again.',
  ok: 'OK',
} as const

let language: Language = 'en'

/** Sets, once at start, the language in which the main process answers the window. */
export function windowSpeaks(spoken: Language): void {
  language = spoken
}

export function windowsLanguage(): Language {
  return language
}

/** Runs work whose texts come out in the window's language, for the main process's own boxes and menus. */
export function inWindowsWords<Result>(work: () => Result): Result {
  return spokenIn(language, work)
}

/** Translates a text into the window's language. */
export function said(english: string, values?: WordValues): string {
  return saidIn(language, english, values)
}

export function saidIn(spoken: Language, english: string, values?: WordValues): string {
  return spokenIn(spoken, () => t(english, values))
}

/** Translates the message of a refusal; every other answer stays as it is. */
export function answerInWindowsWords(answer: unknown, spoken: Language): unknown {
  return spokenIn(spoken, () => {
    const { ok, message, value } = fieldsOf(answer)
    if (ok === false && typeof message === 'string') {
      return { ...fieldsOf(answer), message: translated(message) }
    }
    // A rule that refused, as when somebody saved meanwhile.
    const { refused, text } = fieldsOf(value)
    if (refused === undefined || typeof text !== 'string') return answer
    return { ...fieldsOf(answer), value: { ...fieldsOf(value), text: translated(text) } }
  })
}
