import { isRecord } from '@vellora/records/core/parsed.ts'
import { type Language, spokenIn, t } from '@vellora/records/core/words.ts'
import { STOPPED_REASON_FALLBACK, stoppedReason } from '@vellora/records/making/failure-words.ts'

let language: Language = 'en'

/** Sets, once at start, the language in which the main process answers the window. */
export function windowSpeaks(spoken: Language): void {
  language = spoken
}

export function windowsLanguage(): Language {
  return language
}

/** Says texts in the window's language, for the main process's own boxes and menus. */
export function inWindowsWords<Said>(say: () => Said): Said {
  return spokenIn(language, say)
}

/** Gives a refusal its message in a language; every other answer stays as it is. */
export function answerInWindowsWords(answer: unknown, spoken: Language): unknown {
  if (!isRecord(answer) || answer.ok !== false || typeof answer.message !== 'string') return answer
  return { ...answer, message: failureSaidIn(spoken, answer.message) }
}

/** A sentence that the word tables do not hold stays English: better than one that says nothing. */
function failureSaidIn(spoken: Language, message: string): string {
  return spokenIn(spoken, () => {
    const words = stoppedReason(message)
    return words === t(STOPPED_REASON_FALLBACK) ? message : words
  })
}
