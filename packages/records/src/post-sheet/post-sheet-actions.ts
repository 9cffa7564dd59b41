import { t } from '../core/words.ts'
import type { SheetFailure } from '../making/making-failure.ts'
import {
  type SheetPause,
  toolPauseRetryNote,
  toolPauseSignInLabel,
  toolPauseSignInNote,
} from '../making/paid/tool-pause.ts'
import { redoWaitsPhrase } from '../making/redo/redo-waits.ts'
import type { RemakeFacts, RemakePlace } from '../making/remake-place.ts'
import {
  canBeTakenOver,
  isMakerAway,
  type PostMaker,
  TAKE_OVER_BUTTON,
  TAKE_OVER_NOTE,
  TAKE_OVER_OWN_NOTE,
} from '../making/take-over.ts'
import { accessAtLeast, type MemberAccess } from '../people/page.ts'
import type { ManualMaker, SheetMaker } from '../posts/maker-words.ts'
import { type MakingOutlook, makingOutlookLine } from '../posts/making-outlook.ts'
import type { PipelineFormat } from '../posts/pipeline-format.ts'
import { loginEnded, type PostChannel } from '../posts/post-channels.ts'
import { comesBackLine } from '../posts/post-slot.ts'
import { BY_HAND_STATES, type PostState } from '../posts/post-states.ts'
import { editFoot, needsApprovalFoot } from './approval-foot.ts'
import { approvalPostsNow } from './changes/clip-slot.ts'
import type { SheetCostWait } from './changes/cost-approval-answers.ts'
import { makeNewPostRefusalText } from './changes/post-pull-back.ts'
import { failedFoot, publishingFoot, scheduledFoot } from './channels-foot.ts'
import { awayNote, remakeFoot } from './elsewhere-foot.ts'
import {
  footButton,
  type PostSheetButtonId,
  type PostSheetFoot,
  primaryButton,
} from './post-sheet-buttons.ts'
import type { PostGoesOut } from './post-sheet-times.ts'
import type { VersionCheck } from './version-checks.ts'
import type { PostSheetFix, PostSheetRecipeChange, PostSheetRedo } from './version-next-steps.ts'

/** What decides the foot of a Post sheet. */
export type PostSheetFootInput = {
  readonly access: MemberAccess
  readonly pageName: string
  readonly state: PostState
  /** The rows of the sheet, those of Stories too. */
  readonly channels: readonly PostChannel[]
  /** The Slot in words; null for a test Post. */
  readonly slotLabel: string | null
  readonly goesOut?: PostGoesOut | null
  /** The time at which `together` of its Channels go out, and those that go out at others, in words. */
  readonly ownTimes?: { readonly postTime: string; readonly others: string }
  /** These four are the latest Version's. */
  readonly checks: readonly VersionCheck[] | null
  readonly fix: PostSheetFix | null
  readonly redo: PostSheetRedo | null
  readonly recipeChange: PostSheetRecipeChange | null
  readonly costWait: SheetCostWait | null
  readonly maker?: SheetMaker
  readonly pause?: SheetPause
  readonly failure?: SheetFailure
  /** Needed to tell whether a failure's working files are gone. */
  readonly now?: number
  readonly manual?: { readonly maker: ManualMaker }
  readonly autopilot?: boolean
  readonly outlook?: MakingOutlook
  readonly heldBack?: boolean
  readonly clip?: boolean
  /** An edited caption no longer names the Clip's Creator. */
  readonly creditMissing?: boolean
  /** What else stops an approval, in words. */
  readonly approvalProblem?: string | null
  /** Null outside the edit mode; the problem stops saving. */
  readonly edit: { readonly problem?: string } | null
  readonly takeOver?: boolean
  /** Who makes it, or makes it again. */
  readonly making?: PostMaker
  readonly remadeAt?: RemakePlace
  /** The most that a remake pays for. */
  readonly redoPrice?: RemakeFacts['price']
  readonly canMakeNew?: boolean
  readonly slotGone?: boolean
  /** The Version on the screen, where it is not the one that would go out. */
  readonly olderShown?: { readonly shown: number; readonly latest: number }
  readonly format?: PipelineFormat
}

/** The same with what follows from it. */
export type FootFacts = PostSheetFootInput & {
  readonly goesOut: PostGoesOut | null
  /** On how many Channels it goes out. */
  readonly included: number
  /** On how many of them it can go out: it passes over each whose login has ended. */
  readonly reached: number
  /** An approval posts it at once. */
  readonly postsNow: boolean
  /** It has a Slot; a test Post is never approved. */
  readonly approvable: boolean
  /** A Check did not pass. */
  readonly anyway: boolean
}

export const NOBODY_TO_OK = 'Its Maker is no longer on this Page, so nobody can OK it.'

/** Each acts on the latest Version. */
const ON_LATEST: readonly PostSheetButtonId[] = [
  'approve',
  'approve_post_now',
  'schedule',
  'save_approve',
  'save_schedule',
  'post_now',
  'redo',
  'start_from_scratch',
]

const NO_FOOT: PostSheetFoot = { buttons: [], note: null }
const ONLY_MAKER_OKS = 'Only its Maker can OK it, on their computer.'
const NOBODY_TO_CARRY_ON = 'Its Maker is no longer on this Page, so nobody can carry it on.'

const FOOT_OF_STATE: Readonly<Record<PostState, (facts: FootFacts) => PostSheetFoot>> = {
  unclaimed: unclaimedFoot,
  creating: creatingFoot,
  waiting_for_ai_usage: () => NO_FOOT,
  waiting_for_tool_credits: toolCreditsFoot,
  waiting_for_tool_sign_in: toolSignInFoot,
  waiting_for_cost_approval: costWaitFoot,
  waiting_for_grok_plates: () => onlyNote(t("It carries on by itself once Grok's plates are ready.")),
  needs_approval: needsApprovalFoot,
  changes_requested: redoFoot,
  scheduled: scheduledFoot,
  publishing: publishingFoot,
  published: () => NO_FOOT,
  failed: failedFoot,
  expired: expiredFoot,
}

/** What a person can do with a Post now. The agent's cards offer only what stands here. */
export function postSheetActions(input: PostSheetFootInput): PostSheetFoot {
  const { access, pageName, state, edit, takeOver, failure, making } = input
  if (!accessAtLeast(access, 'editor')) return onlyNote(t("You're a Viewer on {pageName}.", { pageName }))
  const facts = footFacts(input)
  if (edit) return latestFirst(editFoot(facts, edit), input)
  if (takeOver && canBeTakenOver(state, failure !== undefined)) {
    return {
      buttons: [primaryButton('take_over', t(TAKE_OVER_BUTTON), { icon: 'userPlus' })],
      note: t(making?.you ? TAKE_OVER_OWN_NOTE : TAKE_OVER_NOTE),
    }
  }
  if (making && !making.remake && isMakerAway(making) && BY_HAND_STATES.includes(state)) {
    return onlyNote(awayNote(facts))
  }
  const foot = FOOT_OF_STATE[state](facts)
  return latestFirst(making?.remake ? remakeFoot(foot, making, facts) : foot, input)
}

/** Nobody approves, posts or sends back what is not on the screen. */
function latestFirst(foot: PostSheetFoot, { olderShown }: PostSheetFootInput): PostSheetFoot {
  const others = foot.buttons.filter(({ id }) => !ON_LATEST.includes(id))
  if (!olderShown || others.length === foot.buttons.length) return foot
  return {
    buttons: [
      primaryButton('show_latest', t('Show v{latest}', olderShown)),
      ...others.map(button => ({ ...button, primary: false })),
    ],
    note: t("You're looking at v{shown}. The latest Version is v{latest}.", olderShown),
  }
}

function footFacts(input: PostSheetFootInput): FootFacts {
  const { slotLabel, channels, checks, clip = false } = input
  const slot = slotLabel === null ? null : { label: slotLabel, come: false }
  const goesOut = input.goesOut === undefined ? slot : input.goesOut
  const included = channels.filter(channel => channel.included)
  return {
    ...input,
    goesOut,
    included: included.length,
    reached: included.filter(channel => !loginEnded(channel)).length,
    postsNow: approvalPostsNow({ missed: goesOut?.come ?? false, clip }),
    approvable: slotLabel !== null,
    anyway: checks?.some(({ passed }) => !passed) ?? false,
  }
}

function onlyNote(note: string): PostSheetFoot {
  return { buttons: [], note }
}

function unclaimedFoot({ slotLabel, goesOut, autopilot, manual, checks }: FootFacts): PostSheetFoot {
  if (slotLabel === null) return NO_FOOT
  const expires = { slotLabel: goesOut?.label ?? slotLabel }
  if (autopilot) {
    return onlyNote(
      t(
        "Autopilot picks it up on its Maker's computer. Expires {slotLabel} if that computer is off.",
        expires,
      ),
    )
  }
  return {
    buttons: [
      primaryButton('pick_up', manual ? t('Pick up and start making') : t('Pick up'), { icon: 'userPlus' }),
    ],
    note: checks
      ? t('You become its Maker. If nobody does by {slotLabel}, it needs approval as it was before.', expires)
      : t('You become its Maker. Expires {slotLabel} if nobody does.', expires),
  }
}

function creatingFoot({ approvable, manual, making, slotLabel, format, outlook }: FootFacts): PostSheetFoot {
  if (outlook) return onlyNote(makingOutlookLine(outlook))
  if (!manual || !approvable) {
    return onlyNote(
      t('Nothing to do yet. {comesBackLine}', { comesBackLine: comesBackLine(approvable, 'made', format) }),
    )
  }
  if (manual.maker !== 'you') {
    return onlyNote(t('Its Maker makes it step by step. It is scheduled when they finish it.'))
  }
  const letGo = footButton('let_go', t('Let it go'))
  if (making?.elsewhere) {
    return { buttons: [letGo], note: t('You are making it by hand on your other computer.') }
  }
  return {
    buttons: [primaryButton('continue_making', t('Continue making')), letGo],
    note: t('Let it go and it is Unclaimed again.{more}', {
      more: slotLabel === null ? '' : t(' Expires {slot} if nobody picks it up.', { slot: slotLabel }),
    }),
  }
}

function redoFoot({ redo }: FootFacts): PostSheetFoot {
  if (!redo?.waits || redo.ok) return NO_FOOT
  if (redo.maker === 'gone') return onlyNote(t(NOBODY_TO_OK))
  if (redo.maker === 'other') return onlyNote(t(ONLY_MAKER_OKS))
  return {
    buttons: [primaryButton('redo_ok', t('Make it'), { icon: 'sparkles' })],
    note: t('Uses your ElevenLabs credits for {redoWaitsPhrase}.', {
      redoWaitsPhrase: redoWaitsPhrase(redo.waits),
    }),
  }
}

function costWaitFoot({ costWait }: FootFacts): PostSheetFoot {
  if (!costWait) return NO_FOOT
  if (costWait.maker === 'gone') return onlyNote(t(NOBODY_TO_OK))
  if (costWait.maker === 'other') return onlyNote(t(ONLY_MAKER_OKS))
  return {
    buttons: [primaryButton('cost_review', t('Review'), { icon: 'sparkles' })],
    note: t('Only you can OK it: it is paid with your accounts.'),
  }
}

function toolCreditsFoot({ pause }: FootFacts): PostSheetFoot {
  if (pause?.maker === 'gone') return onlyNote(t(NOBODY_TO_CARRY_ON))
  if (pause?.maker !== 'you') return onlyNote(t('Only its Maker can retry it, on their computer.'))
  return {
    buttons: [primaryButton('retry_making', t('Retry'), { icon: 'redo' })],
    note: toolPauseRetryNote(pause.tool),
  }
}

function toolSignInFoot({ pause }: FootFacts): PostSheetFoot {
  if (pause?.maker === 'gone') return onlyNote(t(NOBODY_TO_CARRY_ON))
  if (pause?.kind !== 'sign_in' || pause.maker !== 'you') {
    return onlyNote(
      t('It carries on by itself once its Maker {verb} the tool on Connections.', {
        verb: pause?.notConnected ? t('connects') : t('signs in to'),
      }),
    )
  }
  return {
    buttons: [primaryButton('sign_in', toolPauseSignInLabel(pause))],
    note: toolPauseSignInNote(pause),
  }
}

function expiredFoot({ canMakeNew, slotGone }: FootFacts): PostSheetFoot {
  if (slotGone) return onlyNote(makeNewPostRefusalText('slot_gone'))
  if (!canMakeNew) return NO_FOOT
  return {
    buttons: [primaryButton('make_new', t('Make a new Post'), { icon: 'sparkles' })],
    note: t('The deleted Post stays deleted. A fresh one is made for its Slot.'),
  }
}
