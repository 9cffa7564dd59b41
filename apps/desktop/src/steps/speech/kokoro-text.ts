/** A stretch of words, or the punctuation between two. */
export type Section = { readonly text: string; readonly isWords: boolean }

type Rule = readonly [RegExp, string | ((match: string, ...groups: string[]) => string)]

const CURRENCIES: Readonly<Record<string, readonly [whole: string, part: string]>> = {
  $: ['dollars', 'cents'],
  '£': ['pounds', 'pence'],
  '€': ['euros', 'cents'],
}

const MARKS: readonly Rule[] = [
  [/[‘’]/g, "'"],
  [/[“”«»]/g, '"'],
  [/[()[\]{}]/g, ', '],
  [/–|\s-\s/g, ' — '],
  [/\.\.\./g, '…'],
  [/[^\S\r\n]+/g, ' '],
  [/([.!?…:;"]?)\s*[\r\n]\s*/g, (_, stop) => `${stop || '.'} `],
]

/** In other languages eSpeak NG reads these itself, in the voice's own words. */
const ENGLISH_WORDS: readonly Rule[] = [
  [/\bDr\.(?=\s+[A-Z])/g, 'Doctor'],
  [/\bMr\.(?=\s+[A-Z])/g, 'Mister'],
  [/\bMrs\.(?=\s+[A-Z])/g, 'Missus'],
  [/\bMs\.(?=\s+[A-Z])/g, 'Miss'],
  [/\bvs\.(?=\s)/gi, 'versus'],
  [/\be\.g\.(?=[\s,])/gi, 'for example'],
  [/\bi\.e\.(?=[\s,])/gi, 'that is'],
  [/(?<=\d),(?=\d{3}\b)/g, ''],
  [/([$£€])(\d+)(?:\.(\d+))?( (?:thousand|million|billion|trillion)\b)?/gi, moneyWords],
  [/(\d+)\.(\d+)/g, (_, whole, fraction = '') => `${whole} point ${[...fraction].join(' ')}`],
  [/(?<=\d) *%/g, ' percent'],
  [/(?<=\d)-(?=\d)/g, ' to '],
  [/\s*&\s*/g, ' and '],
]

const SPACES: readonly Rule[] = [
  [/\s+(?=[,;:.!?…])/g, ''],
  [/,(?=\s*[.!?…;:])/g, ''],
  [/ +/g, ' '],
]

/** A point or comma between two digits is part of the number. */
const PUNCTUATION = /((?:\s*(?:[;:!?¡¿—…"]|(?<!\d)[.,]|[.,](?!\d))+\s*)+)/

/** Writes a narration the way it is read aloud. */
export function normalizeText(text: string, isEnglish = true): string {
  return [...MARKS, ...(isEnglish ? ENGLISH_WORDS : []), ...SPACES].reduce(applyRule, text.trim()).trim()
}

/** eSpeak NG drops punctuation, which Kokoro needs for its pauses; so only the words between are sent. */
export function narrationSections(text: string): readonly Section[] {
  return text
    .split(PUNCTUATION)
    .map((part, index) => ({ text: part, isWords: index % 2 === 0 }))
    .filter(section => section.text.trim() !== '')
}

function applyRule(text: string, [pattern, replacement]: Rule): string {
  return text.replace(pattern, typeof replacement === 'string' ? () => replacement : replacement)
}

function moneyWords(_: string, sign = '', whole = '', decimals = '', scale = ''): string {
  const [unit, part] = CURRENCIES[sign] ?? []
  if (scale || decimals.length !== 2) return `${whole}${decimals && `.${decimals}`}${scale} ${unit}`
  return decimals === '00' ? `${whole} ${unit}` : `${whole} ${unit} and ${Number(decimals)} ${part}`
}
