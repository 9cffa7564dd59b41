/*
 * Lets the person tick the Channels of a Pipeline and saves the ticks as a draft. The Channels on
 * offer come from a read that refreshes on focus and on PAGE_CHANGED, the stored ticks come from
 * the Pipeline itself, and useDraft holds the edited ids. Tiles and words are made by matching
 * those ids against the offer, so without a ready read there are no tiles and no labels.
 */
import type { WizardChannel } from '@vellora/records/channels/wizard-channels.ts'
import { t } from '@vellora/records/core/words.ts'
import { pipelineChannelsRefusalText } from '@vellora/records/pipelines/pipeline-channels.ts'
import type { PipelineFormat } from '@vellora/records/posts/pipeline-format.ts'
import { answered } from '../kit/state/reader.ts'
import { type ReadState, useRead } from '../kit/state/use-read.ts'
import { labelAmong } from '../logic/pipelines/cadence.ts'
import {
  channelsSavedWords,
  channelsSummaryWords,
  formatReasonFor,
  postsKeepingChannels,
} from '../logic/pipelines/saved-words.ts'
import { PAGE_CHANGED } from '../shared/change-notices.ts'
import type { EditorDeps } from './use-cadence-editor.ts'
import { type BarLine, useDraft } from './use-draft.ts'

export type PickerTile = WizardChannel & {
  readonly ticked: boolean
  /**
   * Set when the Pipeline's format speaks against this Channel's platform. It blocks ticking, but
   * not unticking.
   */
  readonly formatReason: string | undefined
}

export type ChannelPicker = {
  readonly format: PipelineFormat
  readonly reading: ReadState<readonly WizardChannel[]>
  readonly tiles: readonly PickerTile[]
  readonly dirty: boolean
  readonly moved: boolean
  readonly saving: boolean
  readonly bar: BarLine
  readonly canSave: boolean
  readonly toggle: (channelId: string) => void
  readonly discard: () => void
  readonly save: () => Promise<boolean>
}

type Ids = readonly string[]

export function useChannelPicker({ list, head, onChanged, onToast }: EditorDeps): ChannelPicker {
  const { pageId } = list
  const { channelPicker } = window.vellora
  const reading = useRead(() => channelPicker.pageChannels(pageId), pageId, {
    refreshOnFocus: true,
    refreshOn: PAGE_CHANGED,
  })
  // Empty while loading or after a failure. The ticked ids are held apart from it, so an edit
  // outlives a read that fails.
  const offered = reading.phase === 'ready' ? reading.value : []
  // Labels come in the order of the offer, not of the ids, and an id that is not on offer gets
  // none.
  const labelsOf = (ids: Ids) =>
    offered.filter(({ id }) => ids.includes(id)).map(channel => labelAmong(channel, offered))
  // Looks at the Channels left out: with a, b and c on offer and only a in ids, b and c are handed
  // on.
  const keeping = (ids: Ids) =>
    postsKeepingChannels(
      head.entry.posts,
      offered
        .filter(({ id }) => !ids.includes(id))
        .map(channel => ({ id: channel.id, label: labelAmong(channel, offered) })),
    )
  const draft = useDraft<Ids, { readonly channelIds: Ids }>({
    list,
    listed: head.channels.map(({ id }) => id),
    // Order doesn't count, because toggle adds at the end: unticking a in "a, b" and ticking it
    // again gives "b, a", which must not be dirty. Comparing lengths this way relies on ids
    // without duplicates.
    same: (first, second) => first.length === second.length && first.every(id => second.includes(id)),
    send: (basedOn, channelIds) =>
      answered(
        () => channelPicker.save(pageId, head.id, { basedOn, channelIds }),
        value => t('Vellora could not save the Channels: {problem}', { problem: value }),
      ),
    notSaved: t('The Channels were not saved.'),
    onSaved({ channelIds }) {
      // Worded from the ids that the save answered, not from the ticks, which may have changed
      // while it ran.
      onToast(channelsSavedWords(head.name, labelsOf(channelIds), keeping(channelIds)))
      return channelIds
    },
    onChanged,
  })
  const { value: ticked, dirty, moved, saving, save } = draft
  const tiles = offered.map(channel => ({
    ...channel,
    ticked: ticked.includes(channel.id),
    formatReason: formatReasonFor(head.format, channel.platform),
  }))
  const problem = draft.problem ?? (moved ? pipelineChannelsRefusalText('stale') : undefined)

  return {
    ...{ format: head.format, reading, tiles, dirty, moved, saving, save },
    bar: {
      text: problem ?? channelsSummaryWords(labelsOf(ticked), keeping(ticked)),
      isProblem: problem !== undefined,
    },
    canSave: dirty && !moved && !saving,
    toggle(channelId) {
      const tile = tiles.find(({ id }) => id === channelId)
      // A Channel that doesn't suit the format but is already ticked can still be taken out; after
      // that it can't be ticked again.
      if (tile?.formatReason && !tile.ticked) return
      draft.edit(ids => (ids.includes(channelId) ? ids.filter(id => id !== channelId) : [...ids, channelId]))
    },
    discard() {
      draft.discard()
      // Fetches the offer afresh as well, which also retries a failed read. One that is still
      // loading is left to finish.
      if (reading.phase !== 'loading') reading.reload()
    },
  }
}
