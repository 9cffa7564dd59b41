import { isEffortOf, isModelOf } from '@vellora/records/accounts/ai-accounts.ts'
import { ownValue } from '@vellora/records/core/own-value.ts'
import { isBoolean } from '@vellora/records/core/parsed.ts'
import { asSentence, sentence, sentenceBy, type Wording } from '@vellora/records/core/sentence.ts'
import { blankLine, blankRequired } from '@vellora/records/making/manual/manual-fields.ts'
import type { ManualResult } from '@vellora/records/making/manual/manual-making-state.ts'
import { okStep } from '@vellora/records/making/manual/manual-record.ts'
import { changedSince } from '@vellora/records/post-sheet/changes/seen-post.ts'
import { planChangedText } from '@vellora/records/post-sheet/upload-finish.ts'
import { readJournal } from '../runner/journal-file.ts'
import {
  type ChannelsDeps,
  finishCardOf,
  finishFactsOf,
  NO_UPLOAD,
  planStampOf,
  readPlan,
  seenPlanOf,
  uploadStepOf,
} from './finish-card.ts'
import { writeManualRecord } from './manual-record-file.ts'
import {
  DONE,
  FINISHED_ALREADY,
  NOT_NOW,
  type OpenPost,
  orRefused,
  pickedChoice,
  refused,
} from './open-post.ts'
import { type BalanceDeps, offerOf, paidAskOf, readBalance } from './paid-card.ts'
import type { PostFlow } from './post-flow.ts'
import { choiceOf } from './session-record.ts'
import type { TypedChoice } from './window-calls.ts'

const NOT_ITS_BUTTON = refused('That step is not the one waiting for its button.')
const NOT_FINISHED = refused("Finish and schedule comes when every step is OK'd.")

/** The presses that move a Post forward. Each runs in a turn of the keeper and never rejects. */
export function manualPresses(flow: PostFlow, deps: BalanceDeps & ChannelsDeps) {
  /** A refusal that the card shows too, from what the press has just read. */
  function refusedAndShown(post: OpenPost, wording: Wording) {
    flow.publish(post)
    return refused(wording)
  }

  async function looksGood(post: OpenPost, stepId: string): Promise<ManualResult> {
    const { next } = post.view
    if (post.running) return NOT_NOW
    if (next.kind !== 'judge' || next.step !== stepId) {
      return refused('That step is not the one waiting for your OK.')
    }
    const blanks = blankRequired(ownValue(post.cards, stepId)?.fields ?? [])
    if (blanks.length > 0) return refused(sentenceBy(() => blankLine(blanks)))
    return orRefused('keep your OK', async () => {
      await writeManualRecord(post, okStep(post.record, stepId))
      post.problem = null
      await flow.advance(post)
      return DONE
    })
  }

  async function tryAgain(post: OpenPost): Promise<ManualResult> {
    const step = post.view.steps[post.view.frontier]
    if (post.running) return NOT_NOW
    if (step?.state !== 'failed') return refused('Nothing failed, so there is nothing to try again.')
    if (step.run !== 'free') {
      return refused(
        sentence('{name} is made again by its own button, which shows what it costs first.', {
          name: asSentence(step.name),
        }),
      )
    }
    await flow.startStep(post, step.id)
    return DONE
  }

  async function makePaid(post: OpenPost, stepId: string, amount: number): Promise<ManualResult> {
    if (post.running) return NOT_NOW
    if (post.paidAsk?.step !== stepId) return NOT_ITS_BUTTON
    return orRefused(sentence('start {name}', { name: stepId }), async () => {
      const ask = await paidAskOf(post, await readJournal(post.folder))
      if (ask?.step !== stepId) return NOT_ITS_BUTTON
      post.paidAsk = ask
      const look = ask.tool && (await readBalance(ask.tool, deps))
      if (ask.tool && look) post.balances.set(ask.tool, look)
      if (look?.kind === 'unread') return refusedAndShown(post, look.message)
      const offer = offerOf(ask, look)
      if (offer.kind === 'unpriced') return refused(offer.message)
      if (offer.kind === 'blocked')
        return refusedAndShown(
          post,
          sentence('{lead} {rest}', { lead: asSentence(offer.lead), rest: asSentence(offer.rest) }),
        )
      if (offer.amount !== amount) {
        return refusedAndShown(
          post,
          sentence(
            'The price changed to {cost} since the button was drawn, so nothing was spent. Look at the button, then press it again.',
            { cost: asSentence(offer.cost) },
          ),
        )
      }
      await flow.startStep(post, stepId, { paid: { approved: offer.approved } })
      return DONE
    })
  }

  async function runChecks(post: OpenPost, stepId: string): Promise<ManualResult> {
    const step = post.view.steps[post.view.frontier]
    if (post.running) return NOT_NOW
    const waits = step?.state === 'waiting' || step?.state === 'failed'
    if (!waits || step.id !== stepId || step.run !== 'checks') return NOT_ITS_BUTTON
    await flow.startStep(post, stepId, { checks: true })
    return DONE
  }

  /** `saw` is the stamp of the card that was pressed. */
  async function finish(post: OpenPost, saw: string): Promise<ManualResult> {
    const upload = uploadStepOf(post)
    if (post.running) return NOT_NOW
    if (post.finished) return FINISHED_ALREADY
    if (post.view.next.kind !== 'finish') return NOT_FINISHED
    if (!upload) return refused(NO_UPLOAD)
    const aiMadeLabel = finishCardOf(post)?.aiMadeLabel
    return orRefused('schedule the Post', async () => {
      await readPlan(post, deps)
      post.finishFacts = await finishFactsOf(post)
      const blocked = finishCardOf(post)?.blocked
      if (blocked) return refusedAndShown(post, blocked)
      const changed = changedSince(saw, planStampOf(post))
      if (changed.length > 0) {
        return refusedAndShown(
          post,
          sentenceBy(() => planChangedText(changed)),
        )
      }
      await flow.startStep(post, upload.id, {
        finish: seenPlanOf(post),
        ...(isBoolean(aiMadeLabel) && { aiMadeLabel }),
      })
      return DONE
    })
  }

  async function recheck(post: OpenPost, wait = false): Promise<ManualResult> {
    const looking = flow.look(post, 'again')
    flow.publish(post)
    if (wait) await looking
    return DONE
  }

  async function pick(post: OpenPost, typed: TypedChoice): Promise<ManualResult> {
    if (post.running) return NOT_NOW
    const picked = pickedChoice(post)
    const { model = picked.model, effort = picked.effort } = typed
    if (!isModelOf(post.account, model) || !isEffortOf(post.account, effort)) {
      return refused('That is not a Model or effort of this AI Account.')
    }
    const { own } = choiceOf(post)
    if (own !== undefined) {
      return refused(
        sentence(
          "{own} names its own Model and effort in the Recipe, so it is made with those. Change them in the Recipe's step.",
          { own: asSentence(own) },
        ),
      )
    }
    return orRefused('keep your choice of Model and effort', async () => {
      await writeManualRecord(post, { ...post.record, choice: { model, effort } })
      flow.publish(post)
      return DONE
    })
  }

  return { looksGood, tryAgain, makePaid, runChecks, finish, recheck, pick }
}
