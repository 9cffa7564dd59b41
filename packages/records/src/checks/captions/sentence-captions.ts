import { typedText } from '../../core/parsed.ts'

const ABOUT_WORDS = /caption|word|text/i
const ASKS_FOR_SENTENCES =
  /(?:one|single|small|short)[ -]sentence|sentence[ -](?:caption|line)|caption line|(?:big|large) word[ -]by[ -]word|instead of (?:the )?(?:(?:big|large) )?(?:word|text)/i

/** Whether a fail only wants other captions than the video's: whole sentences in place of its large words. */
export function wantsSentenceCaptions(verdict: {
  readonly problem?: unknown
  readonly fix?: unknown
}): boolean {
  const text = `${typedText(verdict.problem)} ${typedText(verdict.fix)}`
  return ABOUT_WORDS.test(text) && ASKS_FOR_SENTENCES.test(text)
}
