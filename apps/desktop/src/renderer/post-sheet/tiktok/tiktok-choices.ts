/*
 * Keeps the unsaved TikTok choices of a Post, by Channel, and what each account answered. Edits
 * are stored with the saved choices they started from; every render lays them over the choices
 * saved now to get the drafts, and from the drafts come the entries, the save plan and the
 * approval problem. `save` sends the planned edits one by one and closes the form of each one
 * stored. Requests about accounts are numbered, so a slow older answer cannot replace a newer one.
 */
import { rebasedEdit } from '@vellora/records/core/rebased-edit.ts'
import { t } from '@vellora/records/core/words.ts'
import type {
  TiktokChoicesSave,
  TiktokCreatorAnswer,
} from '@vellora/records/post-sheet/changes/tiktok-choices-answers.ts'
import { channelLabel, type PostChannel } from '@vellora/records/posts/post-channels.ts'
import type { TiktokChannelChoices } from '@vellora/records/posts/tiktok-choices.ts'
import type { WindowCallAnswer } from '@vellora/records/window/window-call.ts'
import { useState } from 'react'
import {
  ASKING_TIKTOK,
  readTiktokEdits,
  savedInHand,
  type TiktokCreator,
  type TiktokEdit,
  type TiktokInHand,
  type TiktokState,
  tiktokApproveProblem,
  tiktokEdits,
  tiktokEntries,
  tiktokNotSavedText,
  withTiktokChoices,
} from '../../logic/posts/tiktok.ts'
import { useTypedWords } from '../../shared/frame/typed-words.ts'
import { type SheetContext, useSheetAction } from '../actions/use-sheet-action.ts'
import { askService } from '../ask-service.ts'

export type TiktokChoicesState = ReturnType<typeof useTiktokChoices>

/** `channels` are the Post's as they would be saved. A Channel with a draft shows as a form. */
export function useTiktokChoices(sheet: SheetContext, channels: readonly PostChannel[]) {
  const { postSheet } = window.vellora
  const { post } = sheet
  const { pageId, id, pipelineName } = post
  const { working, run } = useSheetAction(sheet)
  // The map is replaced and not changed in place, since React skips a render when it is given the
  // same object.
  const [edits, setEdits] = useState<ReadonlyMap<string, TiktokEdit>>(new Map())
  const [creators, setCreators] = useState<TiktokState['creators']>(new Map())
  // The initialiser runs once, so one asker and its request counts live as long as the component,
  // and `ask` is stable enough for effects to depend on. It also holds on to the `pageId` and `id`
  // of the first render, so another Post needs a fresh mount.
  const [ask] = useState(() =>
    tiktokCreatorAsker(
      channelId => postSheet.readTiktokCreator(pageId, id, channelId),
      (channelId, creator) => setCreators(before => new Map(before).set(channelId, creator)),
    ),
  )

  const savedOf = (entry: TiktokChannelChoices) => savedInHand(post.tiktok ?? { rule: 'preset' }, entry)
  // Worked out on each render and not stored, so a draft follows choices that were saved elsewhere
  // meanwhile. An edit whose Channel is no longer among `post.tiktok.channels` gives no draft.
  const drafts: TiktokState['drafts'] = new Map(
    post.tiktok?.channels.flatMap(entry => {
      const edit = edits.get(entry.channelId)
      return edit ? [[entry.channelId, rebasedEdit(edit.basedOn, edit.value, savedOf(entry))]] : []
    }),
  )
  const state = { drafts, creators }
  // The length of the last version, or null when there is no version or no known length.
  const seconds = post.versions.at(-1)?.lengthSeconds ?? null
  const entries = tiktokEntries({ ...post, channels }, channelId => drafts.has(channelId))
  const shown = entries.map(({ channel }) => channel)
  const plan = tiktokEdits(post.tiktok, state, seconds, post.state === 'needs_approval', shown)
  // Words are handed over only while the plan holds a real change; opening a form without altering
  // it leaves nothing to keep.
  useTypedWords({
    place: `post/${id}/tiktok`,
    words: plan.changed ? Object.fromEntries(edits) : undefined,
    giveBack: words => setEdits(readTiktokEdits(words)),
  })
  const draftOf = (entry: TiktokChannelChoices) => drafts.get(entry.channelId) ?? savedOf(entry)
  // Dropping the edit is what closes the form: the draft goes with it, and the Channel falls back
  // to its saved choices.
  const close = (channelId: string) =>
    setEdits(before => new Map([...before].filter(([key]) => key !== channelId)))

  function labelOf({ channelId }: TiktokChoicesSave): string {
    const channel = post.channels.find(one => one.channelId === channelId)
    return channel ? channelLabel(channel, post.channels) : t('a TikTok Channel')
  }

  /** Only a Channel whose choices were stored leaves its form. */
  async function save(quiet: boolean, withChannels: boolean): Promise<boolean> {
    // Returns false so that a caller can show the toast and end the save in one statement.
    const refuse = (text: string) => {
      sheet.showToast({ tone: 'error', title: t('Vellora did not save the TikTok choices'), text })
      return false
    }
    if (plan.problem) return refuse(plan.problem)
    // Taken before the first call, in the order of `plan.edits`, so that a position in the loop
    // also fits the labels.
    const labels = plan.edits.map(labelOf)
    // One at a time, stopping at the first failure. With three edits and a refusal at `place` 1,
    // `slice(0, 1)` names the one stored and `slice(1)` the two that were not.
    for (const [place, { channelId, choices }] of plan.edits.entries()) {
      const answer = await run({
        call: () => postSheet.saveTiktokChoices(pageId, id, channelId, choices),
        overlay: withTiktokChoices,
      })
      // Without an answer the save ends here and adds no toast of its own. Channels stored earlier
      // in the loop stay stored and closed.
      if (!answer) return false
      if (!answer.ok)
        return refuse(tiktokNotSavedText(answer.message, labels.slice(0, place), labels.slice(place)))
      close(channelId)
    }
    if (!quiet && plan.changed) {
      const title = withChannels
        ? t('Saved the Channels and the TikTok choices of "{pipelineName}".', { pipelineName })
        : t('Saved the TikTok choices of "{pipelineName}".', { pipelineName })
      sheet.showToast({ tone: 'success', title, text: '' })
    }
    // Also reached when the plan has no edits, so "nothing to save" counts as success.
    return true
  }

  return {
    entries,
    seconds,
    plan,
    approveProblem: tiktokApproveProblem({ ...post, channels }, state, seconds),
    saving: working,
    draftOf,
    // A Channel nobody has asked about reads as being asked, so callers need no separate empty
    // case.
    creatorOf: (channelId: string) => creators.get(channelId) ?? ASKING_TIKTOK,
    isChanging: (channelId: string) => drafts.has(channelId),
    ask,
    // Each change takes the choices saved now as its new base and starts from the draft, which was
    // already rebased on them. Without `changed`, the edit equals what is shown, which just opens
    // the form.
    change: (entry: TiktokChannelChoices, changed: Partial<TiktokInHand> = {}) =>
      setEdits(before =>
        new Map(before).set(entry.channelId, {
          basedOn: savedOf(entry),
          value: { ...draftOf(entry), ...changed },
        }),
      ),
    close,
    save,
    discard: () => setEdits(new Map()),
  }
}

/** Asks what a Channel's account allows. An answer overtaken by a later ask is dropped. */
function tiktokCreatorAsker(
  read: (channelId: string) => Promise<WindowCallAnswer<TiktokCreatorAnswer>>,
  set: (channelId: string, creator: TiktokCreator) => void,
): (channelId: string) => Promise<void> {
  const counts = new Map<string, number>()
  return async channelId => {
    // If a second ask starts while the first is waiting, the count goes to 2. The first answer
    // then finds 2 where it expects 1 and is dropped. Channels are counted apart, so they do not
    // cancel each other.
    const request = (counts.get(channelId) ?? 0) + 1
    counts.set(channelId, request)
    // Set before the wait, so an earlier answer is not shown as current while the new one is on
    // its way.
    set(channelId, ASKING_TIKTOK)
    const answer = await askService(() => read(channelId))
    if (counts.get(channelId) === request) set(channelId, creatorFrom(answer))
  }
}

/**
 * Failure can come at two levels. A failed call is `unavailable`; a call that worked may still
 * carry a problem, which is `blocked` or `unavailable`. The form offers "Try again" for
 * `unavailable` alone.
 */
function creatorFrom(answer: WindowCallAnswer<TiktokCreatorAnswer>): TiktokCreator {
  if (!answer.ok) return { kind: 'unavailable', text: answer.message }
  const { value } = answer
  return value.ok
    ? { kind: 'ready', info: value.creator }
    : { kind: value.blocked ? 'blocked' : 'unavailable', text: value.problem }
}
