/*
 * Checks the body of a save of a Pipeline's Channels, words what is wrong with it, and reads the
 * online service's answer. The save and the answer both go through `idsOf`, which gives back a
 * list only when all of its entries are record ids; `listProblem` then tells a missing list from
 * an unreadable one. Problems found in the typed body and refusals that come as a code are worded
 * by separate functions.
 */
import {
  type CheckResult,
  checkedFields,
  type FieldProblem,
  fieldsOf,
  type ReadResult,
  unreadable,
} from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { t } from '../core/words.ts'

/** The Channels that a Pipeline is to post to, and those that the edit began with. */
export type PipelineChannelsSave = {
  readonly basedOn: readonly string[]
  readonly channelIds: readonly string[]
}
export type PipelineChannelsProblem = FieldProblem<
  keyof PipelineChannelsSave,
  'required' | 'invalid' | 'unknown_channel'
>

const REFUSAL_TEXTS = {
  stale:
    "Someone changed this Pipeline's Channels since you opened them, so your change was not saved. Open them again, then make the change once more.",
  unchanged: 'The Pipeline posts to these Channels already, so there is nothing to save.',
  channels_not_allowed:
    "This Pipeline's Format cannot post to one of these Channels. Take that Channel out, then save again.",
}
/**
 * Taken from the texts, so a new refusal cannot be added without its sentence.
 */
export type PipelineChannelsRefusal = keyof typeof REFUSAL_TEXTS

/** Holds a save to its form and, where the Page's Channels are given, to those. */
export function checkPipelineChannelsSaveBody(
  typed: unknown,
  pageChannelIds?: readonly string[],
): CheckResult<PipelineChannelsSave, PipelineChannelsProblem> {
  const fields = fieldsOf(typed)
  const basedOn = idsOf(fields.basedOn)
  const channelIds = idsOf(fields.channelIds)
  // Stays falsy when no Page Channels are given or the list did not read, so an unreadable list is
  // reported as such and not also as holding an unknown Channel. An empty list passes here.
  const isStrange = pageChannelIds && channelIds?.some(id => !pageChannelIds.includes(id))
  // `channelIds` has two entries, but at most one of them carries a rule: `listProblem` speaks
  // when the list did not read, `isStrange` needs one that did.
  return checkedFields(
    basedOn && channelIds && { basedOn, channelIds },
    ['basedOn', listProblem(fields.basedOn, basedOn)],
    ['channelIds', listProblem(fields.channelIds, channelIds)],
    ['channelIds', isStrange ? 'unknown_channel' : undefined],
  )
}

export function pipelineChannelsSaveProblemText({ field, rule }: PipelineChannelsProblem): string {
  // Comes first because the sentences below tell only `invalid` from the rest, and would call an
  // unknown Channel a missing list.
  if (rule === 'unknown_channel') return t('One of the Channels is not a Channel of this Page.')
  if (field === 'basedOn') {
    return rule === 'invalid'
      ? t('The Channels it was made from are not a list of Channels.')
      : t('The Channels edit does not say which Channels it was made from.')
  }
  return rule === 'invalid'
    ? t('The Channels to save are not a list of Channels.')
    : t('The Channels edit has no Channels in it.')
}

export function pipelineChannelsRefusalText(code: PipelineChannelsRefusal): string {
  return t(REFUSAL_TEXTS[code])
}

export function readSavedPipelineChannels(
  body: unknown,
): ReadResult<{ readonly channelIds: readonly string[] }> {
  const channelIds = idsOf(fieldsOf(body).channelIds)
  // An empty list is truthy, so an answer with no Channels in it still reads.
  return channelIds
    ? { ok: true, value: { channelIds } }
    : unreadable(t("The online service's answer is not the Channels a Pipeline posts to."))
}

/** The ids of a list, each once. */
function idsOf(value: unknown): readonly string[] | undefined {
  if (!Array.isArray(value)) return undefined
  // `Array.from` turns gaps into `undefined`, which `every` would otherwise skip. Repeats then
  // fall away at their first place: ['a', 'b', 'a'] becomes ['a', 'b'].
  const ids = Array.from<unknown>(value)
  return ids.every(isRecordId) ? [...new Set(ids)] : undefined
}

function listProblem(typed: unknown, ids: readonly string[] | undefined) {
  if (ids) return undefined
  // Only `undefined` counts as missing; `null` or a text is `invalid`.
  return typed === undefined ? 'required' : 'invalid'
}
