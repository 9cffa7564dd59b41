import type { Repair, RepairAction, RepairCost } from '@vellora/records/checks/fixes/repairs.ts'
import { problemInPlace } from '@vellora/records/checks/words/check-words.ts'
import { t, tn } from '@vellora/records/core/words.ts'
import { COST_TOOL_NAMES } from '@vellora/records/costs/cost-tools.ts'
import { costQuantity } from '@vellora/records/costs/cost-words.ts'
import { type RemakeFacts, remakeLines, remakePlaceLine } from '@vellora/records/making/remake-place.ts'
import type { StartedRedo } from '@vellora/records/post-sheet/changes/redo-answers.ts'
import type { PostSheet } from '@vellora/records/post-sheet/post-sheet.ts'
import type { PostVersion } from '@vellora/records/post-sheet/post-version.ts'
import { comesBackLine, postHasSlot } from '@vellora/records/posts/post-slot.ts'
import type { OutcomeWords } from './post-retries.ts'

type RemadePost = Pick<PostSheet, 'pipelineName' | 'slotAt' | 'format'>

const REPAIR_WORDS: Readonly<Record<RepairAction, (plates: number) => string>> = {
  captions: () => t('Matched the captions to the voice again'),
  remade: () => t('Made that part of the video again'),
  rewrote: () => t('Wrote that part again with what was wrong'),
  repainted: plates => tn(plates, 'Painted the picture again', 'Painted {count} pictures again'),
  voice: () => t('Recorded the Voice again'),
  paid: () => t('Made that part again'),
}

export function redoSentWords(post: RemadePost, remake: RemakeFacts): OutcomeWords {
  return {
    title: t('Sent "{pipelineName}" back with your note.', { pipelineName: post.pipelineName }),
    text: remakeText(post, remake),
  }
}

export function startOverWords(post: RemadePost, remake: RemakeFacts): OutcomeWords {
  return {
    title: t('"{pipelineName}" is being made again from scratch.', { pipelineName: post.pipelineName }),
    text: remakeText(post, remake),
  }
}

/** What people chose of a Version that a new one may be without. Their own cover picture stays. */
export function redoLossLines({ cover, picturesChanged }: PostVersion): readonly string[] {
  return [
    ...(cover?.source === 'frame' ? [t('The agent picks the cover of the new version.')] : []),
    ...(picturesChanged
      ? [t('If the pictures are drawn anew, the changes that were made to them by hand are lost.')]
      : []),
  ]
}

/** After a fix was started, or the Maker said OK to a Redo. Told where it is made when that is not here. */
export function remakingWords(
  { pipelineName, slotAt, format }: RemadePost,
  { at, maker }: RemakeFacts,
): OutcomeWords {
  const comes = comesBackLine(postHasSlot(slotAt), 'made', format)
  return {
    title: t('Making "{pipelineName}" again.', { pipelineName }),
    text: at === 'here' && maker === 'you' ? comes : `${remakePlaceLine(at, maker)} ${comes}`,
  }
}

export function withRedoVersion(post: PostSheet, started: StartedRedo, userId: string): PostSheet {
  if (post.versions.some(({ number }) => number === started.version)) return post
  const { maker, redoId, startedBy, ok } = started
  const whose = maker?.id === userId ? 'you' : 'other'
  const version: PostVersion = {
    number: started.version,
    madeBy: maker,
    redoNote: started.note,
    createdAt: started.startedAt,
    lengthSeconds: null,
    captions: {},
    editedCaptions: {},
    checks: null,
    fix: null,
    recipeChange: null,
    redo: { id: redoId, by: startedBy, waits: null, ok, maker: maker ? whose : 'gone' },
  }
  return { ...post, state: started.state, versions: [...post.versions, version] }
}

export function fixDoneWords({
  finding,
  action,
  plates,
  cost,
}: Repair): Readonly<Record<'wrong' | 'did' | 'cost', string>> {
  return {
    wrong: problemInPlace(finding.check, finding.problem, finding.where, finding.he),
    did: REPAIR_WORDS[action](plates?.length || 1),
    cost: repairCostWords(cost),
  }
}

function repairCostWords(cost: RepairCost): string {
  if ('free' in cost) return t('Free')
  const tool = COST_TOOL_NAMES[cost.tool]
  return cost.amount === null
    ? t('Paid with {tool}', { tool })
    : `${tool} · ${costQuantity(cost.tool, cost.amount)}`
}

function remakeText({ slotAt, format }: RemadePost, remake: RemakeFacts): string {
  return [...remakeLines(remake), comesBackLine(postHasSlot(slotAt), 'made', format)].join(' ')
}
