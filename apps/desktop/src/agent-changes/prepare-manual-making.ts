import {
  type ManualMakingAsked,
  type ManualStep,
  prepareManualChange,
} from '@vellora/records/agent/changes/agent-manual-making.ts'
import type { OpenManualPost } from '@vellora/records/agent/changes/agent-open-manual-post.ts'
import { sentenceBy, type Wording } from '@vellora/records/core/sentence.ts'
import { WordedError } from '../base/worded-error.ts'
import { cardClock } from './card-clock.ts'
import type { ChangeSteps } from './change-keeper.ts'
import type { ManualMakingPort } from './manual-making-port.ts'
import { sheetOf } from './prepare-post.ts'
import { type ChangePreparer, refusedByList } from './prepared-change.ts'

const NO_KEEPER =
  'Making a Post by hand is not available in this build of Vellora. Nothing was shown or changed.'
const NOT_OPEN = 'The Post is not open for making by hand any more.'

type PostIds = { readonly pageId: string; readonly postId: string }

export const prepareManualMaking: ChangePreparer<ManualMakingAsked> = async (asked, context) => {
  const { action, post: postId } = asked
  const pageId = context.page.id
  const keeper = context.ways.manual?.()
  if (!keeper) return { ok: false, agent: NO_KEEPER }
  const sheet = await sheetOf(postId, context)
  if (!sheet.ok) return sheet
  // These two cards show the price and the Channels as they are now.
  const showsLooks = action === 'manual_making_paid' || action === 'manual_making_finish'
  if (showsLooks && keeper.held()) await keeper.recheck(true)

  const here = { pageId, ...(await cardClock(context, postId)) }
  const prepared = prepareManualChange(asked, sheet.value, keeper.held(), here)
  if (!prepared.ok)
    return prepared.notMaker
      ? refusedByList(action, prepared, context, sheet.value.making?.username)
      : prepared
  return { ok: true, card: prepared.card, steps: manualSteps(keeper, { pageId, postId }, prepared.step) }
}

/** The Post that the agent's read shows: the one open for its cards, else the one on the screen. */
export function manualHeldOf(keeper: ManualMakingPort | undefined): OpenManualPost | null {
  if (!keeper) return null
  const screen = keeper.state()
  return keeper.held() ?? (screen.phase === 'open' ? screen.session : undefined) ?? null
}

function manualSteps(keeper: ManualMakingPort, post: PostIds, step: ManualStep): ChangeSteps {
  return {
    total: 1,
    async step() {
      const pressed = await press(keeper, post, step)
      if (!pressed.ok) throw new WordedError(sentenceBy(() => pressed.message))
      // Its first step may stand behind a Build for long. The Member goes on meanwhile.
      await (step.call === 'open' ? keeper.whenIdleOrQueued() : keeper.whenIdle())
      const why = sentenceBy(() => whyNotOver(keeper.held(), post.postId, step))
      if (why !== undefined) throw new WordedError(why)
    },
    stop: keeper.stop,
  }
}

function press(keeper: ManualMakingPort, post: PostIds, step: ManualStep) {
  // The keeper's buttons act on whichever Post is open, and the Member may have opened another since the card.
  if (step.call !== 'open' && keeper.held()?.postId !== post.postId) throw new Error(NOT_OPEN)
  switch (step.call) {
    case 'open':
      return keeper.hold(post.pageId, post.postId)
    case 'looks_good':
      return keeper.looksGood(step.step)
    case 'change':
      return keeper.change(step.step, step.note)
    case 'try_again':
      return keeper.tryAgain()
    case 'run_checks':
      return keeper.runChecks(step.step)
    case 'make_paid':
      return keeper.makePaid(step.step, step.amount)
    case 'finish':
      return keeper.finish(step.saw)
  }
}

function whyNotOver(
  opened: OpenManualPost | undefined,
  postId: string,
  step: ManualStep,
): Wording | undefined {
  if (opened?.postId !== postId) return NOT_OPEN
  const { next } = opened.view
  if (next.kind === 'failed') return next.stopped ? 'It was stopped before it finished.' : next.error
  return step.call === 'finish' && !opened.finished
    ? (opened.problem ?? 'It could not be scheduled.')
    : undefined
}
