import { quoted } from '../agent/agent-quoted.ts'
import { exactPattern } from '../core/exact-pattern.ts'
import { fill, t, type WordValues, wordsLanguage } from '../core/words.ts'

export const STOPPED_REASON_FALLBACK = 'Vellora could not do this one. Look at it again, then try once more.'

const HEBREW_LETTER = /[\u05D0-\u05EA]/

/** The sentences in which failures are worded; a place holds other words, or a value that stays as it is. */
const REFUSALS = [
  "Vellora could not reach the online service to {what}. Check this computer's internet connection, then try again.",
  'Vellora is not signed in on this computer, so it cannot {what}. Sign in again.',
  "The online service no longer accepts this computer's sign-in, so Vellora cannot {what}. Sign in again.",
  'This computer would not give Vellora its sign-in, so it cannot {what}. Try again; if it keeps happening, sign in again.',
  'Vellora could not {what}. {why}',
  '{who}, so Vellora cannot {what}.',
  "That Page's Library is full ({room}), so it has no storage left for the copy.",
  "That Page's Library is over its storage: it {over}, so it takes no copy until it fits.",
  "There is no room on this computer's disk for {file} ({room}): it has {has} free. Free some space, then try again.",
  'holds a little more than the {has} the Plan has',
  'holds {holds} and the Plan has {has}',
  "An Asset's name can be at most {ASSET_NAME_MAX} characters.",
  'Folders go up to {FOLDER_DEPTH_MAX} deep, and this one would go deeper.',
] as const

/** Sizes, counts and file names. */
const KEPT = new Set(['room', 'has', 'holds', 'file', 'ASSET_NAME_MAX', 'FOLDER_DEPTH_MAX'])

const MATCHERS = REFUSALS.map(form => ({ form, pattern: patternOf(form) }))

/** Why something stopped, in the language in force. Says only that it stopped when the words are not known. */
export function stoppedReason(reason: string): string {
  if (wordsLanguage() === 'en' || HEBREW_LETTER.test(reason)) return reason
  return inLanguage(reason) ?? t(STOPPED_REASON_FALLBACK)
}

/** Tells the agent how far a change of many things got before one was refused. The agent reads English. */
export function stoppedPartWayForAgent({
  done,
  total,
  reason,
  at = '',
}: {
  readonly done: number
  readonly total: number
  readonly reason: string
  /** What it stopped at. */
  readonly at?: string
}): string {
  const place = at === '' ? '' : `${quoted(at)}: `
  return `${done} of ${total} done. It stopped at ${place}${quoted(reason)}. The ${done} done stand; the other ${total - done} were not done.`
}

function inLanguage(english: string): string | undefined {
  const whole = t(english)
  if (whole !== english) return whole
  for (const { form, pattern } of MATCHERS) {
    const places = pattern.exec(english)?.groups
    const values = places && valuesInLanguage(places)
    if (values) return fill(t(form), values)
  }
  return undefined
}

function valuesInLanguage(places: Readonly<Record<string, string>>): WordValues | undefined {
  const values: Record<string, string> = {}
  for (const [name, text] of Object.entries(places)) {
    const said = KEPT.has(name) ? text : inLanguage(text)
    if (said === undefined) return undefined
    values[name] = said
  }
  return values
}

function patternOf(form: string): RegExp {
  const parts = form.split(/\{(\w+)\}/)
  const pattern = parts.map((part, index) => (index % 2 === 0 ? exactPattern(part) : `(?<${part}>.+?)`))
  return new RegExp(`^${pattern.join('')}$`, 's')
}
