import { MAX_CHECK_FIXES } from '../checks/fixes/after-checks.ts'
import { isolateQuoted } from '../checks/said-in-language.ts'
import { checkReasonLine } from '../checks/words/check-reason-words.ts'
import { problemInPlace } from '../checks/words/check-words.ts'
import { wholeSentence } from '../checks/words/finding-sentences.ts'
import { t, tn } from '../core/words.ts'
import { stepSentenceInLanguage } from '../making/stop-reason.ts'
import type { SheetMaker } from '../posts/maker-words.ts'
import type { PostState } from '../posts/post-states.ts'
import { POST_SHEET_CHECKS, type VersionCheck } from './version-checks.ts'
import { fixItLabel, type PostSheetFix } from './version-next-steps.ts'

const RULES_CHECK = 4

/** The places of a Post whose words a person can change on the sheet. */
const CAPTION_PLACES = ['caption', 'hashtags']

const CREDIT_IN_CAPTION =
  /^The Credit is missing: (?:the caption|the YouTube description|a platform's caption|the \S+ caption)/
const AVOIDED_WORDS = /^The Post uses (?:a word|words) the Pipeline avoids: /

/** What is left for a person of a Post that waits for approval. */
export type StuckCard = {
  readonly title: string
  /** How many things the title counts. */
  readonly left: number
  readonly line: string
  readonly things: readonly string[]
  readonly action: { readonly kind: 'caption' | 'fix'; readonly label: string } | null
  readonly note: string | null
}

/** One thing that is left. */
type Thing = {
  readonly sentence: string
  /** It stands in the words that go out with the Post. */
  readonly inCaption: boolean
}

export function stuckCard({
  state,
  checks,
  fix,
}: {
  readonly state: PostState
  readonly checks: readonly VersionCheck[] | null
  readonly fix: PostSheetFix | null
}): StuckCard | null {
  if (state !== 'needs_approval' || fix?.started) return null
  const things = [...thingsToFix(fix), ...thingsNotCovered(checks ?? [], fix)]
  if (!fix && things.length === 0) return null
  const inCaption = things.length > 0 && things.every(thing => thing.inCaption)
  const maker = fix?.maker ?? 'you'
  const sentences = things.map(({ sentence }) => isolateQuoted(sentence))
  const left = Math.max(1, things.length)
  return {
    title: tn(left, 'One thing left for you', '{count} things left for you'),
    left,
    line: [...sentences, inCaption ? captionWhy(fix) : noCaptionWhy(fix)].join(' '),
    things: sentences,
    action: actionOf(inCaption, fix, maker),
    note: inCaption || !fix ? null : makerNote(maker),
  }
}

/** Why Vellora did not run a fix by itself. */
export function fixWhy({ why, voice, reason }: PostSheetFix): string {
  const uses = voice ? ` ${t('Fixing it uses more ElevenLabs credits.')}` : ''
  const translated = reason === null ? undefined : stepSentenceInLanguage(reason)
  const stopped = translated === undefined ? '' : ` ${wholeSentence(translated)}`
  switch (why) {
    case 'fix_needs_voice':
      return t('Vellora has a fix ready but did not run it by itself: it uses more ElevenLabs credits.')
    case 'fix_cap':
      return t(
        'Vellora has a fix ready but did not run it by itself: it costs more than this Pipeline lets Vellora spend on fixes.',
      )
    case 'fixes_used_up':
      return t('Vellora already fixed it {count} times by itself. It has another fix ready.{uses}', {
        count: MAX_CHECK_FIXES,
        uses: uses || t(" It doesn't use ElevenLabs credits."),
      })
    case 'credit_cap':
      return t(
        'Vellora tried a fix and it stopped at the Higgsfield credit cap, so this is the video from before.{stopped} Raise the Higgsfield credit cap, and Fix it carries on from where it stopped.{voice}',
        { stopped, voice: uses },
      )
    case 'no_time':
      return t("Vellora has a fix ready but there wasn't time to make it before the Post's time.{voice}", {
        voice: uses,
      })
    case 'free_allowance':
      return t(
        "Vellora tried a free fix and it stopped at today's free allowance, so this is the video from before.{stopped} Fix it carries on from where it stopped once the allowance is back.{voice}",
        { stopped, voice: uses },
      )
  }
}

/** Whether a Check's problem lies only in the words that go out with the Post. */
export function isCaptionProblem(check: number, problem: string): boolean {
  if (check !== RULES_CHECK) return false
  const sentence = problem.trim()
  if (CREDIT_IN_CAPTION.test(sentence)) return true
  if (!AVOIDED_WORDS.test(sentence)) return false
  const places = sentence.split('(in the ').slice(1).flatMap(placesIn)
  return places.length > 0 && places.every(place => CAPTION_PLACES.includes(place))
}

function placesIn(bracketed: string): readonly string[] {
  const [places = ''] = bracketed.split(')', 1)
  return places.split(/, | and /).map(place => place.trim())
}

function thingsToFix(fix: PostSheetFix | null): readonly Thing[] {
  return (fix?.problems ?? []).map(({ check, problem, where, he }) => ({
    sentence: problemInPlace(check, problem, where, he),
    inCaption: isCaptionProblem(check, problem),
  }))
}

/** The Checks that did not pass and that the fix does not mend. */
function thingsNotCovered(checks: readonly VersionCheck[], fix: PostSheetFix | null): readonly Thing[] {
  const covered = new Set(fix?.problems.map(({ check }) => check))
  return checks.flatMap(({ passed, notRun, reason, he }, index) => {
    const check = index + 1
    if (passed || notRun || covered.has(check)) return []
    const line = reason === null ? t(POST_SHEET_CHECKS[index] ?? '') : checkReasonLine(reason, check, he)
    return [{ sentence: wholeSentence(line), inCaption: reason !== null && isCaptionProblem(check, reason) }]
  })
}

function actionOf(inCaption: boolean, fix: PostSheetFix | null, maker: SheetMaker): StuckCard['action'] {
  if (inCaption) return { kind: 'caption', label: t('Open the caption') }
  return fix && maker === 'you' ? { kind: 'fix', label: fixItLabel(fix) } : null
}

function captionWhy(fix: PostSheetFix | null): string {
  return fix?.why === 'fixes_used_up'
    ? t('Vellora wrote it again {count} times and it came back.', { count: MAX_CHECK_FIXES })
    : t('It is in the words that go out with the Post, which you can change.')
}

function noCaptionWhy(fix: PostSheetFix | null): string {
  return fix ? fixWhy(fix) : t('Vellora could not fix it by itself.')
}

function makerNote(maker: SheetMaker): string | null {
  if (maker === 'you') return null
  return maker === 'gone'
    ? t("Its Maker is no longer on this Page, so it can't be fixed.")
    : t('Only its Maker can fix it, on their computer.')
}
