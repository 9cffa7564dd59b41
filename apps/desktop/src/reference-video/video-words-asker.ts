import {
  readVideoWords,
  VIDEO_WORDS_SYSTEM_PROMPT,
  type VideoWords,
  videoWordsPrompt,
} from '@vellora/records/planning/reference/video-words.ts'
import { type AskAccountDeps, askAccount, warn } from '../recipe-start/ask-account.ts'

const NEITHER: VideoWords = { current: 'neither', previous: 'neither' }

/** Asks the AI whether a Member's words mean a dropped video as footage, or as a look to follow. Never throws. */
export function videoWordsAsker(deps: AskAccountDeps) {
  return async (words: { readonly current: string; readonly previous: string }): Promise<VideoWords> => {
    if (`${words.current}${words.previous}`.trim() === '') return NEITHER
    const { reply } = await askAccount(deps, {
      prompt: videoWordsPrompt(words),
      system: VIDEO_WORDS_SYSTEM_PROMPT,
      timeoutMs: 60_000,
      couldNot: 'Could not ask the AI Account what the Member said of a video: ',
    })
    const read = readVideoWords(reply ?? '')
    if (!read) warn(deps, "The AI Account's reading of what the Member said of a video could not be used.")
    return read ?? NEITHER
  }
}
