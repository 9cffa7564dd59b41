import { t } from '@vellora/records/core/words.ts'
import { captionsMissingCredit } from '@vellora/records/footage/clip/clip-credit.ts'
import type { CostWait } from '@vellora/records/making/paid/cost-wait.ts'
import { START_FROM_SCRATCH_NOTE } from '@vellora/records/making/redo/redo-note.ts'
import type { PullBackWay } from '@vellora/records/posts/post-pull-back.ts'
import type { PostSheet } from '@vellora/records/posts/sheet/post-sheet.ts'
import { localTimeZone } from '../logic/dates.ts'
import {
  approvedWords,
  ownTimesWords,
  savedChannelsWords,
  withApproved,
} from '../logic/posts/post-approval.ts'
import { dayAndTime } from '../logic/posts/post-channels.ts'
import { redoSentWords, remakingWords, startOverWords } from '../logic/posts/post-redo.ts'
import { makingAgainWords, postingNowWords, publishAgainWords } from '../logic/posts/post-retries.ts'
import type { SheetEdits } from './sheet-edits.ts'
import type { SheetRunner } from './sheet-runner.ts'

type ActionsDeps = {
  readonly post: PostSheet
  readonly edits: SheetEdits
  readonly run: SheetRunner['run']
  readonly onApproved: () => void
}

export type SheetActions = ReturnType<typeof sheetActions>

export function isCreditMissing({ clip }: PostSheet, { captions }: SheetEdits): boolean {
  return clip !== undefined && captionsMissingCredit(captions, clip.creator).length > 0
}

/** What the sheet's buttons do. Those that name a Version are only offered on a Post that has one. */
export function sheetActions({ post, edits, run, onApproved }: ActionsDeps) {
  const { postSheet } = window.vellora
  const { pageId, id, pipelineName, slotAt } = post
  const { plan } = edits
  const version = post.versions.at(-1)?.number ?? 1
  const zone = localTimeZone()
  const titled = (title: string) => ({ title, text: '' })

  async function saveChannels(quiet = false): Promise<boolean> {
    if (plan.problem) return false
    if (plan.edits.length === 0) return true
    const answer = await run({
      call: () => postSheet.saveChannels(pageId, id, plan.edits),
      failure: t('Vellora did not save the changes'),
      overlay: () => ({ ...post, channels: plan.channels }),
      words: () =>
        quiet ? undefined : titled(savedChannelsWords(pipelineName, plan.channels, slotAt, zone)),
    })
    if (answer && (answer.ok || !answer.retryable)) edits.discardChannels()
    return answer?.ok ?? false
  }

  /** The Channels, then each TikTok Channel's choices; it stops at the first that fails. */
  async function save(quiet = false): Promise<boolean> {
    if (!(await saveChannels(quiet))) return false
    for (const { channelId, choices } of edits.tiktok.edits) {
      const answer = await run({
        call: () => postSheet.saveTiktokChoices(pageId, id, channelId, choices),
        failure: t('Vellora did not save the TikTok choices'),
        words: () =>
          quiet ? undefined : titled(t('Saved the TikTok choices of "{pipelineName}".', { pipelineName })),
      })
      if (!answer?.ok) return false
      edits.tiktok.drop(channelId)
    }
    return true
  }

  /** A save that fails ends it: the Post would go to Channels that were unticked. */
  async function approveWithSaves(publishAt?: string): Promise<boolean> {
    if (!(await save(true))) return false
    const captions = edits.hasCaptions ? edits.captions : undefined
    const answer = await run({
      listed: 'approve_post',
      call: () =>
        postSheet.approve(
          pageId,
          id,
          version,
          captions,
          publishAt,
          isCreditMissing(post, edits) || undefined,
        ),
      failure: plan.changed
        ? t('Vellora saved the Channels, but did not approve the Post')
        : t('Vellora did not approve the Post'),
      overlay: approved => withApproved({ ...post, channels: plan.channels }, approved),
      words: ({ scheduledFor, postedNow, approvedAt }) =>
        titled(
          approvedWords({
            pipelineName,
            when: dayAndTime(scheduledFor ?? post.publishAt ?? slotAt, Date.now(), zone),
            channels: plan.channels,
            saved: edits.hasCaptions || plan.changed || edits.tiktok.edits.length > 0,
            ownTimes: scheduledFor
              ? ''
              : ownTimesWords(plan.channels, postedNow ? approvedAt : (post.publishAt ?? slotAt), zone),
            postedNow,
            scheduled: scheduledFor !== null,
          }),
        ),
    })
    if (!answer?.ok) return false
    edits.discard()
    onApproved()
    return true
  }

  async function postNow(approving: boolean): Promise<void> {
    const answer = await run({
      listed: 'post_now',
      call: () => postSheet.postNow(pageId, id, approving ? version : undefined),
      failure: t('Vellora did not post the Post now'),
      overlay: ({ state }) => ({ ...post, state }),
      words: ({ posting }) => postingNowWords(pipelineName, posting),
    })
    if (answer?.ok && answer.value.approved) onApproved()
  }

  async function redo(note: string): Promise<boolean> {
    const fromScratch = note === START_FROM_SCRATCH_NOTE
    const answer = await run({
      listed: 'redo_post',
      call: () => postSheet.redo(pageId, id, version, note),
      failure: fromScratch
        ? t('Vellora did not start the Post from scratch')
        : t('Vellora did not send the Post back'),
      overlay: ({ state }) => ({ ...post, state }),
      words: ({ ok }) => (fromScratch ? startOverWords : redoSentWords)(post, ok),
    })
    return answer?.ok ?? false
  }

  const makingAgain = (text: string) => ({
    title: t('Making "{pipelineName}" again.', { pipelineName }),
    text,
  })

  return {
    save,
    approveWithSaves,
    postNow,
    redo,
    makeIt: () =>
      run({
        call: () => postSheet.redoOk(pageId, id, version),
        failure: t('Vellora did not take your OK'),
        words: () => remakingWords(post),
      }),
    fix: () =>
      run({
        call: () => postSheet.fix(pageId, id, version),
        failure: t('Vellora did not send the Post back'),
        overlay: ({ state }) => ({ ...post, state }),
        words: () => remakingWords(post),
      }),
    pullBack: (way: PullBackWay) =>
      run({
        listed: way === 'delete' ? 'delete_post' : 'pull_back_post',
        call: () => postSheet.pullBack(pageId, id, way),
        failure:
          way === 'delete'
            ? t('Vellora did not delete the Post')
            : t('Vellora did not pull the Post from the schedule'),
        words: () =>
          titled(
            way === 'delete'
              ? t('Deleted "{pipelineName}".', { pipelineName })
              : t('Pulled "{pipelineName}" from the schedule.', { pipelineName }),
          ),
      }),
    answerCost: ({ tool, extra }: CostWait, ok: boolean) =>
      run({
        call: () => (ok ? postSheet.costOk(pageId, id, { tool, extra }) : postSheet.costStop(pageId, id)),
        failure: t('Vellora could not take your answer.'),
        words: () =>
          ok
            ? makingAgain(t('It carries on from where it paused.'))
            : titled(t('Stopped making "{pipelineName}".', { pipelineName })),
      }),
    /** To a frame's number, or to a JPEG. */
    changeCover: (to: number | Uint8Array) =>
      run({
        call: () =>
          typeof to === 'number'
            ? postSheet.chooseCover(pageId, id, version, to)
            : postSheet.uploadCover(pageId, id, version, to),
        failure: t('Vellora did not change the cover'),
        words: () => ({
          title: t('Cover changed.'),
          text: t('Each platform is given it when the Post goes out.'),
        }),
      }),
    letGo: () =>
      run({
        call: () => postSheet.letGo(pageId, id),
        failure: t('Vellora did not let the Post go'),
        words: () => titled(t('"{pipelineName}" is Unclaimed again.', { pipelineName })),
      }),
    publishNow: () =>
      run({
        call: () => postSheet.publishNow(pageId, id),
        failure: t('Vellora did not publish the Post now'),
        overlay: ({ state }) => ({ ...post, state }),
        words: ({ publishing }) => postingNowWords(pipelineName, publishing),
      }),
    /** Without Channels, every one that failed; `checked` says that the person saw it is not there yet. */
    retryPublish: (channels?: readonly string[], checked?: boolean) =>
      run({
        call: () => postSheet.retryPublish(pageId, id, channels, checked),
        failure: t('Vellora did not publish the Post again'),
        overlay: ({ state }) => ({ ...post, state }),
        words: retried => publishAgainWords(pipelineName, post, retried.channels),
      }),
    retryMaking: () =>
      run({
        call: () => postSheet.retryMaking(pageId, id),
        failure: t('Vellora did not make the Post again'),
        words: () => makingAgain(t('It carries on from where it paused.')),
      }),
    retryStep: (orderAgain: boolean) =>
      run({
        call: () => postSheet.retryStep(pageId, id, { orderAgain }),
        failure: t('Vellora did not make the step again'),
        words: () =>
          post.failure
            ? makingAgainWords(pipelineName, post.failure.step, post.failure.remake, orderAgain)
            : makingAgain(t('Only the step that stopped is made again.')),
      }),
  }
}
