import { hasHebrew } from '../core/has-hebrew.ts'
import { wordsLanguage } from '../core/words.ts'

const LATIN = /[A-Za-z]/

/** Latin text that belongs in a Hebrew sentence: quotes, names of files and names of products. */
const KEPT_LATIN = new RegExp(
  [
    '"[^"]*"',
    '“[^“”]*”',
    '״[^״]*״',
    // The order in which a quote's marks stand when they were typed right to left.
    '”[^“”]*“',
    String.raw`(?<![^\s"“”])[^\s"“”]+\.(?:jpg|jpeg|png|webp|mp4|mov|json|wav|mp3)\b`,
    String.raw`\b(?:Grok|klein|Vellora|Higgsfield|ElevenLabs|HeyGen|Claude|Canva|TikTok|Instagram|YouTube|LUFS|JPEG)\b`,
  ].join('|'),
  'g',
)

/** A quote, with the marks that already set it apart. */
const QUOTE = /\u2068?("[^"]*"|“[^“”]*”)\u2069?/g

/** Whether a text reads in the language in force, not counting what stays Latin in Hebrew. */
export function readsInLanguage(text: string): boolean {
  return wordsLanguage() === 'en' || !LATIN.test(text.replace(KEPT_LATIN, ''))
}

/** Whether a Check's text is shown untranslated: the language is English, or the text is Hebrew already. */
export function needsNoTranslation(text: string): boolean {
  return wordsLanguage() === 'en' || hasHebrew(text)
}

/** Sets quoted English apart, so that it reads from left to right inside a Hebrew sentence. */
export function isolateQuoted(text: string): string {
  if (wordsLanguage() === 'en') return text
  return text.replace(QUOTE, (whole, quote: string) => (LATIN.test(quote) ? `\u2068${quote}\u2069` : whole))
}
