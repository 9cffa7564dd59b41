import { accessAtLeast } from '@vellora/records/people/page.ts'
import type { PostChannel } from '@vellora/records/posts/post-channels.ts'
import { postHasSlot } from '@vellora/records/posts/post-slot.ts'
import type { PostSheet } from '@vellora/records/posts/sheet/post-sheet.ts'
import type { TiktokChoices } from '@vellora/records/posts/tiktok-choices.ts'
import type { TiktokChoicesSave } from '@vellora/records/posts/tiktok-choices-answers.ts'
import { useRef, useState } from 'react'
import { channelCanChange } from '../../logic/posts/post-approval.ts'
import {
  choicesInHand,
  type TiktokCreator,
  type TiktokInHand,
  tiktokProblem,
} from '../../logic/posts/tiktok.ts'
import { askService } from '../ask-service.ts'

export type TiktokEntry = {
  readonly channel: PostChannel
  readonly kind: 'form' | 'draft' | 'summary' | 'summary_readonly'
  readonly inHand: TiktokInHand
  readonly creator: TiktokCreator
  readonly problem: string | null
  /** The choices to save; undefined while they are as stored. */
  readonly edit: TiktokChoices | undefined
}

export type TiktokEdits = {
  readonly entries: readonly TiktokEntry[]
  readonly edits: readonly TiktokChoicesSave[]
  readonly problem: string | null
  readonly ask: (channelId: string) => void
  /** Also turns a summary into the form. */
  readonly set: (channelId: string, inHand: TiktokInHand) => void
  readonly drop: (channelId: string) => void
  readonly discard: () => void
}

const CHOICE_KEYS = [
  'privacy',
  'allowComment',
  'allowDuet',
  'allowStitch',
  'yourBrand',
  'brandedContent',
] as const

/** `channels` are the Post's as they would be saved: an unticked one needs no choices. */
export function useTiktokChoices(post: PostSheet, channels: readonly PostChannel[]): TiktokEdits {
  const [drafts, setDrafts] = useState<ReadonlyMap<string, TiktokInHand>>(new Map())
  const [creators, setCreators] = useState<ReadonlyMap<string, TiktokCreator>>(new Map())
  const latestAsks = useRef(new Map<string, object>())
  const { tiktok, state } = post
  const approving = state === 'needs_approval'
  const seconds = post.versions.at(-1)?.lengthSeconds ?? null

  const entries = (tiktok && postHasSlot(post.slotAt) ? tiktok.channels : []).flatMap(
    ({ channelId, choices, picked }): TiktokEntry[] => {
      const channel = channels.find(one => one.channelId === channelId)
      if (!channel?.included || !channelCanChange(channel) || !(approving || state === 'scheduled')) return []
      const draft = drafts.get(channelId)
      const needsPick = choices.privacy === null || (tiktok?.rule === 'ask' && !picked)
      const kind = entryKind(post, needsPick || draft !== undefined)
      const inHand = draft ?? choicesInHand(needsPick ? { ...choices, privacy: null } : choices)
      const creator = creators.get(channelId) ?? { kind: 'loading' }
      const { commercialOn: _, ...typed } = inHand
      const isChanged =
        draft !== undefined && (needsPick || CHOICE_KEYS.some(key => typed[key] !== choices[key]))
      const isForm = kind === 'form'
      return [
        {
          channel,
          kind,
          inHand,
          creator,
          problem: isForm ? tiktokProblem(inHand, creator, seconds, approving) : null,
          edit: isForm && isChanged ? typed : undefined,
        },
      ]
    },
  )

  async function ask(channelId: string): Promise<void> {
    const mine = {}
    const note = (creator: TiktokCreator) => setCreators(before => new Map(before).set(channelId, creator))
    latestAsks.current.set(channelId, mine)
    note({ kind: 'loading' })
    const answer = await askService(() =>
      window.vellora.postSheet.readTiktokCreator(post.pageId, post.id, channelId),
    )
    if (latestAsks.current.get(channelId) !== mine) return
    if (!answer.ok) note({ kind: 'unavailable', text: answer.message })
    else if (answer.value.ok) note({ kind: 'ready', info: answer.value.creator })
    else note({ kind: answer.value.blocked ? 'blocked' : 'unavailable', text: answer.value.problem })
  }

  return {
    entries,
    edits: entries.flatMap(({ channel, edit }) =>
      edit ? { channelId: channel.channelId, choices: edit } : [],
    ),
    problem: entries.find(({ problem }) => problem)?.problem ?? null,
    ask,
    set: (channelId, inHand) => setDrafts(before => new Map(before).set(channelId, inHand)),
    drop: channelId => setDrafts(before => new Map([...before].filter(([id]) => id !== channelId))),
    discard: () => setDrafts(new Map()),
  }
}

function entryKind({ tiktok, access }: PostSheet, isBeingPicked: boolean): TiktokEntry['kind'] {
  if (tiktok?.posting === 'inbox_draft') return 'draft'
  if (!accessAtLeast(access, 'editor')) return 'summary_readonly'
  return isBeingPicked ? 'form' : 'summary'
}
