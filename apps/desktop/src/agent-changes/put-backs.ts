import type { AnyShownChange } from '@vellora/records/agent/changes/agent-changes.ts'
import type { WindowCall } from '@vellora/records/window/window-call.ts'
import { addonPutBack } from './addon-changes.ts'
import type { ByAction } from './by-action.ts'
import type { ChangeSteps } from './change-keeper.ts'
import { assetsPutBack } from './prepare-assets.ts'
import { computerPutBack } from './prepare-computer.ts'
import { lessonPutBack } from './prepare-lessons.ts'
import { memberPutBack } from './prepare-member.ts'
import { pagePutBack } from './prepare-page.ts'
import { pipelinePutBack } from './prepare-pipeline.ts'
import { putBackWords } from './prepare-pipeline-words.ts'
import { captionPutBack } from './prepare-post.ts'
import { restoreTimes } from './prepare-post-move.ts'
import type { ChangeWays, PutBack } from './prepared-change.ts'

type Cards = ByAction<AnyShownChange>

const PUT_BACKS: { readonly [Action in keyof Cards]?: PutBack<Cards[Action]> } = {
  move_asset: assetsPutBack,
  move_post: restoreTimes,
  move_channel_time: restoreTimes,
  edit_caption: captionPutBack,
  install_addon: addonPutBack,
  remove_addon: addonPutBack,
  invite_member: memberPutBack,
  change_access: memberPutBack,
  change_page: pagePutBack,
  change_computer_settings: computerPutBack,
  set_making_here: computerPutBack,
  pause_pipeline: pipelinePutBack,
  resume_pipeline: pipelinePutBack,
  save_cadence: pipelinePutBack,
  change_pipeline_settings: pipelinePutBack,
  add_idea: pipelinePutBack,
  move_idea: pipelinePutBack,
  remove_idea: pipelinePutBack,
  change_recipe_in_words: putBackWords,
  edit_lessons: lessonPutBack,
}

/** A card's Undo. The cards of this run and those read from the record are put back the same way. */
export function putBackOf<Action extends keyof Cards>(
  card: Cards[Action] & { readonly action: Action; readonly pageId: string },
  call: WindowCall,
  ways: ChangeWays,
): ChangeSteps['putBack'] {
  const { action, pageId } = card
  const putBack: PutBack<Cards[Action]> | undefined = PUT_BACKS[action]
  return putBack && (steps => putBack({ action, pageId, steps }, card, call, ways))
}
