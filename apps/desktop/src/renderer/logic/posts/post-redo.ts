import type { Repair, RepairAction, RepairCost } from '@vellora/records/checks/fixes/repairs.ts'
import { problemInPlace } from '@vellora/records/checks/words/check-words.ts'
import { t, tn } from '@vellora/records/core/words.ts'
import { COST_TOOL_NAMES } from '@vellora/records/costs/cost-tools.ts'
import { costQuantity } from '@vellora/records/costs/cost-words.ts'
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

export function redoSentWords(post: RemadePost, makerOked: boolean): OutcomeWords {
  return {
    title: t('Sent "{pipelineName}" back with your note.', { pipelineName: post.pipelineName }),
    text: remakeText(post, makerOked),
  }
}

export function startOverWords(post: RemadePost, makerOked: boolean): OutcomeWords {
  return {
    title: t('"{pipelineName}" is being made again from scratch.', { pipelineName: post.pipelineName }),
    text: remakeText(post, makerOked),
  }
}

/** After a fix was started, or the Maker said OK to a Redo. */
export function remakingWords({ pipelineName, slotAt, format }: RemadePost): OutcomeWords {
  return {
    title: t('Making "{pipelineName}" again.', { pipelineName }),
    text: comesBackLine(postHasSlot(slotAt), 'made', format),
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

function remakeText({ slotAt, format }: RemadePost, makerOked: boolean): string {
  const comes = comesBackLine(postHasSlot(slotAt), 'made', format)
  return makerOked
    ? t('A new version is made on this computer. It may use your ElevenLabs credits. {comes}', { comes })
    : t("The Maker's computer makes a new version. {comes}", { comes })
}
