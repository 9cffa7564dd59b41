import { firstRead } from '../../core/parsed.ts'
import { addonChangeAgentAnswer, isAddonShown, readAddonChangeAsked, readAddonShown } from './agent-addons.ts'
import type { ChangeEnd, ChangeInputs } from './agent-change-frame.ts'
import {
  channelChangeAgentAnswer,
  isChannelShown,
  readChannelChangeAsked,
  readChannelShown,
} from './agent-channels.ts'
import {
  computerChangeAgentAnswer,
  isComputerShown,
  readComputerAsked,
  readComputerShown,
} from './agent-computer.ts'
import {
  deleteAgentAnswer,
  isDeleteShown,
  moveAgentAnswer,
  readDeleteAsked,
  readDeleteShown,
  readMoveAsked,
  readMoveShown,
} from './agent-files.ts'
import {
  isLessonChangeShown,
  lessonChangeAgentAnswer,
  readLessonChangeShown,
  readLessonEditAsked,
} from './agent-lessons.ts'
import { readManualMakingAsked } from './agent-manual-making.ts'
import { isManualShown, manualAgentAnswer, readManualShown } from './agent-manual-shown.ts'
import {
  isMemberShown,
  memberChangeAgentAnswer,
  readMemberChangeAsked,
  readMemberShown,
} from './agent-members.ts'
import type { OpenManualPost } from './agent-open-manual-post.ts'
import { isPageShown, pageChangeAgentAnswer, readPageChangeAsked, readPageShown } from './agent-page-look.ts'
import {
  isPipelineLiveShown,
  pipelineLiveAgentAnswer,
  readPipelineLiveAsked,
  readPipelineLiveShown,
} from './agent-pipeline-live.ts'
import {
  isPipelineChangeShown,
  pipelineChangeAgentAnswer,
  readPipelineChangeShown,
} from './agent-pipeline-shown.ts'
import {
  isPipelineWordsShown,
  pipelineWordsAgentAnswer,
  readPipelineWordsAsked,
  readPipelineWordsShown,
} from './agent-pipeline-words.ts'
import { readPipelineChangeAsked } from './agent-pipelines.ts'
import {
  isPostChangeShown,
  postChangeAgentAnswer,
  readPostChangeAsked,
  readPostChangeShown,
} from './agent-post-changes.ts'
import { isPostSheetShown, postSheetAgentAnswer, readPostSheetShown } from './agent-post-shown.ts'
import { readPostSheetAsked } from './agent-posts.ts'

/** Each reads the changes of its own area and returns `undefined` for all others. */
const ASKED_READERS = [
  readComputerAsked,
  readPostSheetAsked,
  readChannelChangeAsked,
  readMemberChangeAsked,
  readManualMakingAsked,
  readPipelineChangeAsked,
  readLessonEditAsked,
  readPageChangeAsked,
  readPostChangeAsked,
  readAddonChangeAsked,
  readDeleteAsked,
  readPipelineLiveAsked,
  readPipelineWordsAsked,
  readMoveAsked,
] as const

const SHOWN_READERS = [
  readDeleteShown,
  readPageShown,
  readComputerShown,
  readPostSheetShown,
  readChannelShown,
  readAddonShown,
  readMemberShown,
  readManualShown,
  readPipelineChangeShown,
  readLessonChangeShown,
  readPipelineLiveShown,
  readPipelineWordsShown,
  readPostChangeShown,
  readMoveShown,
] as const

type Given<Reader extends (...given: never) => unknown> = NonNullable<ReturnType<Reader>>

/** What the agent asked for, or problems worded for it. */
export type AskedRead = Given<(typeof ASKED_READERS)[number]>
export type AskedChange = Extract<AskedRead, { readonly ok: true }>['value']

/** A change card of any area. */
export type AnyShownChange = Given<(typeof SHOWN_READERS)[number]>

/** Reads a change that the agent asks for; `undefined` for one that it may not ask for. */
export function readChangeAsked(name: string, given: ChangeInputs): AskedRead | undefined {
  for (const read of ASKED_READERS) {
    const asked = read(name, given)
    if (asked) return asked
  }
  return undefined
}

export function readChangeShown(value: unknown): AnyShownChange | undefined {
  return firstRead<AnyShownChange>(SHOWN_READERS, value)
}

/** What the agent is told once a card has ended. `opened` is the Post that is open to be made by hand. */
export function changeAgentAnswer(card: AnyShownChange, end: ChangeEnd, opened?: OpenManualPost): string {
  if (isDeleteShown(card)) return deleteAgentAnswer(card, end)
  if (isPageShown(card)) return pageChangeAgentAnswer(card, end)
  if (isPostChangeShown(card)) return postChangeAgentAnswer(card, end)
  if (isPostSheetShown(card)) return postSheetAgentAnswer(card, end)
  if (isChannelShown(card)) return channelChangeAgentAnswer(card, end)
  if (isAddonShown(card)) return addonChangeAgentAnswer(card, end)
  if (isComputerShown(card)) return computerChangeAgentAnswer(card, end)
  if (isMemberShown(card)) return memberChangeAgentAnswer(card, end)
  if (isManualShown(card)) return manualAgentAnswer(card, end, opened)
  if (isPipelineChangeShown(card)) return pipelineChangeAgentAnswer(card, end)
  if (isPipelineLiveShown(card)) return pipelineLiveAgentAnswer(card, end)
  if (isPipelineWordsShown(card)) return pipelineWordsAgentAnswer(card, end)
  if (isLessonChangeShown(card)) return lessonChangeAgentAnswer(card, end)
  return moveAgentAnswer(card, end)
}
