import { CHANGED_SINCE, notShown } from '@vellora/records/agent/changes/agent-change-frame.ts'
import { postTimesOf } from '@vellora/records/agent/changes/agent-post-offer.ts'
import {
  approvedCard,
  type CaptionShown,
  captionStillAsLeft,
  readCaptionPutBack,
} from '@vellora/records/agent/changes/agent-post-shown.ts'
import {
  type PostSheetAsked,
  type PostSheetStep,
  preparePostSheetChange,
} from '@vellora/records/agent/changes/agent-posts.ts'
import { quoted } from '@vellora/records/core/agent-quoted.ts'
import { englishText } from '@vellora/records/core/sentence.ts'
import type { SeenPost } from '@vellora/records/post-sheet/changes/seen-post.ts'
import { approvalLinkExpired } from '@vellora/records/posts/post-slot.ts'
import { approvalEndsAt } from '@vellora/records/posts/publishing-time.ts'
import type { WindowCall, WindowCallAnswer } from '@vellora/records/window/window-call.ts'
import type { OfPost } from '../post-sheet/post-answers.ts'
import { POST_SHEET_CHANNELS } from '../post-sheet/window-calls.ts'
import { POST_GONE } from '../session/online-calls.ts'
import { cardClock } from './card-clock.ts'
import type { ChangeSteps } from './change-keeper.ts'
import {
  answerValue,
  type ChangePreparer,
  type PrepareContext,
  type PutBack,
  readFirst,
  refusedByList,
  stepAt,
} from './prepared-change.ts'

/** The buttons at the foot of a Post's sheet. */
export const preparePost: ChangePreparer<PostSheetAsked> = async (asked, context) => {
  const { page, call } = context
  const sheet = await sheetOf(asked.post, context)
  if (!sheet.ok) return sheet
  const here = { pageId: page.id, ...(await cardClock(context, asked.post)) }
  const prepared = preparePostSheetChange(asked, sheet.value, here)
  if (!prepared.ok) {
    const maker = sheet.value.making?.username ?? sheet.value.versions.at(-1)?.madeBy?.username
    return prepared.notMaker ? refusedByList(asked.action, prepared, context, maker) : prepared
  }
  const { card, step, putBack } = prepared
  let ended = card
  const endsAt = approvalEndsAt(postTimesOf(sheet.value))
  const steps: ChangeSteps = {
    total: 1,
    async step(_, drawnAt) {
      const post: OfPost = [page.id, asked.post]
      const seen: SeenPost = { version: card.version, stamp: card.stamp }
      if (step.call !== 'approve') {
        await answerValue(postCall(call, post, step, seen))
        return putBack?.steps[0]
      }
      const saidLate = drawnAt === undefined ? undefined : approvalLinkExpired(endsAt, drawnAt)
      const late = card.action === 'post_now' || saidLate
      const approved = await answerValue(call(POST_SHEET_CHANNELS.approve, ...post, { ...seen, late }))
      ended = approvedCard(card, approved)
      return undefined
    },
  }
  return { ok: true, card, steps, planned: putBack?.steps, ended: () => ended }
}

/** `verb` is what was not done when the read fails. */
export async function sheetOf(postId: string, { page, call }: PrepareContext, verb = 'changed') {
  const sheet = await readFirst(
    'that Post',
    answerValue(call(POST_SHEET_CHANNELS.read, page.id, postId)),
    verb,
  )
  if (sheet.ok || !sheet.unread || englishText(sheet.unread) !== POST_GONE) return sheet
  // The online service says the same of a Post that is gone and of one of another Page.
  const why = `The Page ${quoted(page.name)} has no such Post. If it is a Post of another Page, ask again and name that Page; else it was deleted.`
  return { ...sheet, ...notShown(why, `shown or ${verb}`) }
}

export const captionPutBack: PutBack<CaptionShown> = (putBack, card, call) => async index => {
  const { postId, version, key, restore } = stepAt(readCaptionPutBack(putBack, card, 1), index)
  const { versions } = await answerValue(call(POST_SHEET_CHANNELS.read, card.pageId, postId))
  if (!captionStillAsLeft(card, versions)) throw new Error(CHANGED_SINCE)
  const seen: SeenPost = { version, stamp: versions.at(-1)?.stamp }
  await answerValue(call(POST_SHEET_CHANNELS.saveCaptions, card.pageId, postId, seen, { [key]: restore }))
}

function postCall(
  call: WindowCall,
  post: OfPost,
  step: Exclude<PostSheetStep, { readonly call: 'approve' }>,
  seen: SeenPost,
): Promise<WindowCallAnswer<unknown>> {
  switch (step.call) {
    case 'post_now':
      return call(POST_SHEET_CHANNELS.postNow, ...post, seen, step.version !== undefined)
    case 'redo':
      return call(POST_SHEET_CHANNELS.redo, ...post, step.version, step.note)
    case 'save_captions':
      return call(POST_SHEET_CHANNELS.saveCaptions, ...post, seen, step.captions)
    case 'fix':
      return call(POST_SHEET_CHANNELS.fix, ...post, step.version)
    case 'cost_ok':
      return call(POST_SHEET_CHANNELS.costOk, ...post, { tool: step.tool, extra: step.extra })
  }
}
