import { type Fields, fieldsOf, isOneOf, isText, isTime, isWholePositive } from '../core/parsed.ts'
import { isCostTool } from '../costs/cost-tools.ts'
import { BUILD_TRIES_MAX, type BuildComputer, type PriceLine } from '../planning/build-terms.ts'
import type { PipelineFormat } from '../posts/pipeline-format.ts'
import type { BuildOutcome, BuildStart, SavedTerms } from './build-folder.ts'
import { readBuildOutcome } from './build-record-shape.ts'
import { BUILD_WAIT_WHYS, type BuildWait } from './build-turn.ts'

/** For `t`; {name} is the test Post's name for the Pipeline's Format. */
export const BUILD_RESULT_WORDS = {
  ready: 'Your {name} is ready',
  closest: 'The closest I got',
  nothing: 'Vellora could not make a draft',
  nothingLine: 'Nothing was posted or paid for. Tell the agent what to change, and it builds again.',
  stopped: 'You stopped the Build',
  stoppedLine: 'Nothing was made or paid for yet.',
  buildAgain: 'Build again',
} as const

export const STOPPED_BEFORE_A_TRY = 'The Build was stopped before a try was made.'

const ADD_SONGS =
  "Nothing was posted or paid for. Add a few songs (mp3 or wav files) to your Library's Music folder and link it to this Pipeline, then try again."

/** For `t`: why a Build made nothing, and what to do about it. {tool} is the name of a cost tool. */
export const BUILD_NOTHING_WORDS = {
  noMusicFolder: {
    why: 'This Pipeline has no Music folder, so there was no music to put under the Post.',
    line: ADD_SONGS,
    button: 'Add music',
  },
  noSongs: {
    why: 'The Music folder has no songs to put under the Post.',
    line: ADD_SONGS,
    button: 'Add music',
  },
  notLinked: {
    why: 'The Posts are made from your own files, and some of those are not linked to this Pipeline yet.',
    line: 'Nothing was posted or paid for. Link them on the Ideas and assets tab, then try again.',
    button: 'Link files',
  },
  noScreens: {
    why: 'The film shows screens of your product, and Vellora got none.',
    line: "Nothing was posted or paid for. Type the product's web address in the Recipe, under Screens, or link screenshots of it to this Pipeline, then try again.",
    button: 'Edit the Recipe',
  },
  screensNotReached: {
    why: "Vellora couldn't get your product's screens from its web address.",
    line: 'Nothing was posted or paid for. Check the web address and its demo sign-in in the Recipe, under Screens, then try again.',
    button: 'Edit the Recipe',
  },
  signInEnded: {
    why: "Vellora couldn't use {tool}, because its sign-in has ended.",
    line: 'Nothing was posted or paid for. Sign in again, then try again.',
    button: 'Sign in to {tool} again',
  },
  hiccup: {
    why: 'Something got in the way for a moment, such as the connection or a busy service.',
    line: 'Nothing was posted or paid for. It usually works the next time.',
    button: 'Try again',
  },
  other: {
    why: "Something in how this Post is made didn't work, so no draft came out.",
    line: BUILD_RESULT_WORDS.nothingLine,
    button: 'Tell the agent what to change',
  },
} as const

/** What a Build tells as it goes. */
export type BuildEvent =
  | ({ readonly kind: 'waiting' } & BuildWait)
  | { readonly kind: 'carrying_on' }
  | { readonly kind: 'try_started'; readonly n: number; readonly of: number }
  /** The product's site went away under a try, which keeps trying it, or is back. */
  | { readonly kind: 'drafting'; readonly n: number; readonly siteAway: boolean }
  | {
      readonly kind: 'try_judged'
      readonly n: number
      readonly mustFix: number
      readonly passed: boolean
      readonly reel?: string
    }
  | { readonly kind: 'fixing'; readonly n: number; readonly repairs: number }
  | { readonly kind: 'making_in_full'; readonly n: number }
  | { readonly kind: 'ended'; readonly outcome: BuildOutcome }

export type BuildDoing =
  | { readonly kind: 'starting' }
  | { readonly kind: 'drafting'; readonly n: number; readonly siteAway?: true }
  | { readonly kind: 'fixing' | 'making_in_full'; readonly n: number }
  | { readonly kind: 'judged'; readonly n: number; readonly passed: boolean }
  | ({ readonly kind: 'waiting' } & Partial<BuildWait>)

export type BuildFacts = Pick<BuildStart, 'start'> & {
  readonly pageId: string
  readonly pipelineId: string
  readonly name: string
  readonly format: PipelineFormat
  readonly computer: BuildComputer
  /** What the Member agreed to. */
  readonly price: readonly PriceLine[]
  /** The terms of a change, when the Build makes one. */
  readonly change?: SavedTerms
  readonly startedBy?: string
}

/** What the window shows of a Pipeline's Build on this Computer. Times are epoch milliseconds. */
export type BuildView = BuildFacts & {
  readonly startedAt: number
  /** The time spent in finished waits. */
  readonly waitedMs: number
  readonly doing: BuildDoing
  /** The try begun last, and the most tries. */
  readonly n: number
  readonly of: number
  readonly judged: readonly number[]
  /** The last judged try that has a video, with the video's address. */
  readonly draft?: { readonly n: number; readonly reel: string }
  readonly waitingSince?: number
  /** What the Build was doing when the present wait began. */
  readonly before?: BuildDoing
  readonly usesPlanUp?: true
  readonly stopping: boolean
  readonly ended?: { readonly outcome: BuildOutcome; readonly stopped: boolean }
  /** Who is signed in on this Computer; added on the way to the window. */
  readonly viewer?: string
}

export function startBuildView(facts: BuildFacts, at: number): BuildView {
  return {
    ...facts,
    price: facts.price.map(line => ({ ...line })),
    startedAt: at,
    waitedMs: 0,
    doing: { kind: 'starting' },
    n: 0,
    of: facts.change?.tries ?? BUILD_TRIES_MAX,
    judged: [],
    stopping: false,
  }
}

/** The view after an event from the making process; the same view when the event says nothing usable. */
export function nextBuildView(view: BuildView, event: unknown, at: number): BuildView {
  if (view.ended) return view
  const { kind, n, of, siteAway, passed, reel, outcome } = fieldsOf(event)
  const doing = (next: BuildDoing): BuildView => ({ ...afterWait(view, at), doing: next })
  if (kind === 'ended') {
    const ended = readBuildOutcome(outcome)
    return ended ? endBuildView(view, ended, at) : view
  }
  if (kind === 'waiting') return waitingView(view, fieldsOf(event), at)
  if (kind === 'carrying_on') {
    return view.doing.kind === 'waiting' ? doing(view.before ?? { kind: 'starting' }) : view
  }
  if (!isWholePositive(n)) return view
  switch (kind) {
    case 'try_started':
      return { ...doing({ kind: 'drafting', n }), n, of: isWholePositive(of) ? of : view.of }
    case 'drafting':
      return doing({ kind, n, ...(siteAway === true && { siteAway }) })
    case 'try_judged':
      return {
        ...doing({ kind: 'judged', n, passed: passed === true }),
        judged: view.judged.includes(n) ? view.judged : [...view.judged, n],
        ...(isText(reel) && { draft: { n, reel } }),
      }
    case 'fixing':
    case 'making_in_full':
      return doing({ kind, n })
    default:
      return view
  }
}

export function endBuildView(view: BuildView, outcome: BuildOutcome, at: number): BuildView {
  if (view.ended) return view
  const stopped = view.stopping || (outcome.kind === 'closest' && outcome.why === 'stopped')
  return { ...afterWait(view, at), stopping: false, ended: { outcome, stopped } }
}

/** Only the Member who started a Build may let it use the last of the AI plan. */
export function mayCarryOn(view: BuildView, member: string | undefined): boolean {
  const { ended, stopping, doing, usesPlanUp, startedBy } = view
  const waitsForPlan = doing.kind === 'waiting' && doing.why === 'plan_nearly_used'
  return waitsForPlan && !ended && !stopping && !usesPlanUp && member !== undefined && member === startedBy
}

export function carriedOnBuildView(view: BuildView): BuildView {
  return view.ended ? view : { ...view, usesPlanUp: true }
}

export function stoppingBuildView(view: BuildView): BuildView {
  return view.ended ? view : { ...view, stopping: true }
}

function waitingView(view: BuildView, { why, until, tool }: Fields, at: number): BuildView {
  const doing: BuildDoing = {
    kind: 'waiting',
    ...(isOneOf(BUILD_WAIT_WHYS, why) && { why }),
    ...(isTime(until) && { until }),
    ...(isCostTool(tool) && { tool }),
  }
  return view.doing.kind === 'waiting'
    ? { ...view, doing }
    : { ...view, doing, waitingSince: at, before: view.doing }
}

function afterWait({ waitingSince, before: _, ...view }: BuildView, at: number): BuildView {
  return { ...view, waitedMs: view.waitedMs + Math.max(0, at - (waitingSince ?? at)) }
}
