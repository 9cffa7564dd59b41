import { cutText, textStart } from '../core/cut-text.ts'
import { hasHebrew } from '../core/has-hebrew.ts'
import { oneLine } from '../core/line-fitting.ts'
import { saidInBoth, type Wording } from '../core/sentence.ts'
import { spokenIn, t, wordsLanguage } from '../core/words.ts'
import { FAILURE_WHY_MAX } from '../posts/post-states.ts'
import { stepName } from '../recipes/step-name.ts'
import { aiAccountSignedOutIn } from './ai/ai-signed-out.ts'
import { inLanguage, isHalfEnglish, stoppedReason, translated } from './failure-words.ts'

export const NO_WHY = 'The step did not say why.'

const STOP_REASON_FALLBACK =
  'This step did not work. Try again, and if it stops again, open the Post to see more.'
const TITLE = 'Making stopped at {step}'
const ENGLISH_LINE = /^Making stopped at (.+?): (.*)$/s
const FAILURE_LINE_MAX = 300
const STEP_NAME_MAX = 100

const TOOLS = [
  'ElevenLabs',
  'Higgsfield',
  'HeyGen',
  'Grok',
  'Claude',
  'Kling',
  'Runway',
  'OpenAI',
  'Gemini',
  'TikTok',
  'Instagram',
  'Facebook',
  'YouTube',
]

/** How a reason's words tell the kind of stop; the first that matches counts. */
const SIGNS = [
  ['credit_cap', /credit cap/i],
  [
    'credits',
    /out of credits|quota|too few credits|not enough credits|no credits left|insufficient (?:credits|balance|funds)|payment required|\b402\b|balance is (?:empty|too low)/i,
  ],
  ['rate_limit', /rate.?limit|too many requests|\b429\b|(?<!\bto )slow down/i],
  [
    'key',
    /api.?key|\bkey\b[^.]*(?:invalid|expired|revoked|wrong|refused)|invalid[^.]*\bkey\b|unauthori[sz]ed|\b40[13]\b|forbidden|sign-?in (?:expired|ended|failed|was refused)|not signed in|token (?:expired|invalid|was refused)/i,
  ],
  ['timeout', /timed? ?out|had not answered after|did not answer in time|took too long/i],
  [
    'network',
    /network|could not reach|couldn't reach|enotfound|econnreset|econnrefused|eai_again|fetch failed|socket hang up|no internet|did not answer|offline/i,
  ],
  [
    'footage',
    /footage|\bclips? (?:is|are) (?:no longer|missing|not)|no clips?\b|enoent|no such file|missing file|file not found|is missing(?! from (?:this computer|it)\b)/i,
  ],
  ['again', /making this step again usually fixes it/i],
] as const

export type StopKind = 'ai_signed_out' | (typeof SIGNS)[number][0] | 'other'
export type StopReason = { readonly kind: StopKind; readonly tool?: string }

/** What only a programmer reads: code, constants, call stacks. */
const LOOKS_RAW =
  /[{}<>\\]|\.(?:dll|exe|json|[cm]?[jt]sx?)\b|\b[A-Z][A-Z_]{3,}\b|exit code|ended with|undefined|\bnull\b|stack/

const WORDS: Readonly<Record<StopKind, { readonly ofTool?: string; readonly any: string }>> = {
  ai_signed_out: {
    any: '{tool} is signed out on your computer. Sign in to it again, then press Retry step.',
  },
  credit_cap: {
    any: "The Pipeline's Credit cap was reached. Raise it in Autonomy and credits, then try again.",
  },
  credits: {
    ofTool: '{tool} is out of credits. Top it up, then try again.',
    any: 'A paid tool is out of credits. Top it up, then try again.',
  },
  rate_limit: {
    ofTool: '{tool} is getting too many requests right now. Wait a few minutes, then try again.',
    any: 'A tool is getting too many requests right now. Wait a few minutes, then try again.',
  },
  key: {
    ofTool: '{tool} did not accept its key or sign-in. Sign in again on Connections, then try again.',
    any: 'A tool did not accept its key or sign-in. Sign in again on Connections, then try again.',
  },
  timeout: {
    ofTool: '{tool} took too long to answer. Try again: it usually works the next time.',
    any: 'A tool took too long to answer. Try again: it usually works the next time.',
  },
  network: {
    ofTool: 'Vellora could not reach {tool}. Check the internet connection, then try again.',
    any: 'Vellora could not reach the internet. Check the connection, then try again.',
  },
  footage: { any: 'The footage this step needs is missing. Add it to the Library, then try again.' },
  again: { any: 'This step stopped before it was done. Making it again usually fixes it.' },
  other: { any: STOP_REASON_FALLBACK },
}

export function stopReasonOf(reason: string): StopReason {
  const account = aiAccountSignedOutIn(reason)
  if (account) return { kind: 'ai_signed_out', tool: account === 'claude' ? 'Claude' : 'Codex' }
  const kind = SIGNS.find(([, sign]) => sign.test(reason))?.[0] ?? 'other'
  const words = reason.toLowerCase()
  const tool = TOOLS.find(name => words.includes(name.toLowerCase()))
  return tool === undefined ? { kind } : { kind, tool }
}

/** What a Maker reads about a stop, and what to do about it. */
export function stopReasonWords(reason: string): string {
  const { kind, tool } = stopReasonOf(reason)
  const isPlainReason = kind === 'credit_cap' || kind === 'again'
  if (isPlainReason && wordsLanguage() === 'en' && !LOOKS_RAW.test(reason)) return reason
  const { ofTool, any } = WORDS[kind]
  // A sentence of our own says more than its kind, which its words may hit by chance.
  const mayBeKnown = kind === 'other' || (kind !== 'ai_signed_out' && wordsLanguage() !== 'en')
  const known = mayBeKnown ? stepSentenceInLanguage(reason) : undefined
  return known ?? (tool === undefined ? t(any) : t(ofTool ?? any, { tool }))
}

/** A reason in the language in force; `undefined` when it has no translation or is not meant for people. */
export function stepSentenceInLanguage(reason: string): string | undefined {
  // "JPEG" looks raw too, and a sentence that has a translation of its own was written for people.
  if (t(reason) !== reason) return t(reason)
  const isHebrew = wordsLanguage() === 'he'
  // An English sentence may name a Hebrew file.
  const known = isHebrew ? inLanguage(reason) : undefined
  if (known !== undefined && !isHalfEnglish(known)) return known
  const isSaid = hasHebrew(reason) === isHebrew && !LOOKS_RAW.test(reason) && !isHalfEnglish(reason)
  return isSaid ? reason : undefined
}

/** A reason as people read it. `inHebrew` is what its Maker's Vellora said of it, which a new one always does. */
export function whyInLanguage(reason: string, inHebrew?: string): string {
  const said = wordsLanguage() === 'en' ? reason : inHebrew
  return said === undefined || stopReasonOf(reason).kind === 'ai_signed_out' ? stopReasonWords(reason) : said
}

/** A reason in Hebrew. A tool's own words stand in it as they are; `undefined` when others are not known. */
export function whyInHebrew(reason: Wording): string | undefined {
  return spokenIn('he', () => {
    if (typeof reason === 'string') return stepSentenceInLanguage(reason)
    const said = oneLine(translated(reason))
    const whole = /[.!?]\u2069?$/.test(said) ? said : `${said}.`
    return hasHebrew(said) ? cutText(whole, FAILURE_WHY_MAX) : undefined
  })
}

/** Why a step that was made by hand stopped. What a step throws is English, and so it stands in the journal. */
export function manualStopWords(stop: Wording): string {
  if (typeof stop === 'string' && isMakingStoppedLine(stop)) return sayMakingStoppedLine(stop)
  return stoppedReason(stop, stopReasonWords)
}

export function makingStoppedTitle(step: string): string {
  return t(TITLE, { step: step && stepName(step) })
}

/** One line that says where making stopped and why, short enough for a Notification. */
export function makingStoppedLine(step: string, reason: string, inHebrew?: string): string {
  const title = makingStoppedTitle(textStart(step, STEP_NAME_MAX))
  const why = cutText(whyInLanguage(reason, inHebrew), FAILURE_LINE_MAX - title.length - 2)
  return `${title}: ${why || t(NO_WHY)}`
}

/** `makingStoppedLine` for whoever reads it later, in either language. */
export function makingStoppedWording({
  step,
  why,
  whyHe,
}: {
  readonly step: { readonly name: string }
  readonly why: string
  readonly whyHe?: string
}): Wording {
  const line = () => makingStoppedLine(step.name, why, whyHe)
  return whyHe === undefined ? spokenIn('en', line) : saidInBoth(line)
}

export function isMakingStoppedLine(detail: string): boolean {
  return ENGLISH_LINE.test(detail) || detail.startsWith(t(TITLE).replace(/\{step\}.*/, ''))
}

/** Translates the English line of `makingStoppedLine` that the online service stored. */
export function sayMakingStoppedLine(detail: string, inHebrew?: string): string {
  const [, step, reason] = ENGLISH_LINE.exec(detail) ?? []
  if (wordsLanguage() === 'en' || step === undefined || reason === undefined) return detail
  return makingStoppedLine(step, reason, inHebrew)
}
