import { type ByAction, CHANGED_MEANWHILE } from '@vellora/records/agent/changes/agent-change-frame.ts'
import type { AnyShownChange, AskedChange } from '@vellora/records/agent/changes/agent-changes.ts'
import { sameJson } from '@vellora/records/core/same-json.ts'
import type { WindowCall } from '@vellora/records/window/window-call.ts'
import { WordedError } from '../base/worded-error.ts'
import { addonPutBack, prepareAddon } from './addon-changes.ts'
import type { ChangeSteps } from './change-keeper.ts'
import { prepareChannelChange } from './channel-changes.ts'
import { assetsPutBack, deletingAsset, movingAssets } from './prepare-assets.ts'
import { changingSettings, computerPutBack, settingMaking } from './prepare-computer.ts'
import { lessonPutBack, prepareLessonChange } from './prepare-lessons.ts'
import { prepareManualMaking } from './prepare-manual-making.ts'
import { memberPutBack, prepareMember } from './prepare-member.ts'
import { changingPage, pagePutBack, removingLogo } from './prepare-page.ts'
import { pipelinePutBack, preparePipeline } from './prepare-pipeline.ts'
import { preparePipelineLive } from './prepare-pipeline-live.ts'
import { preparePipelineInWords, putBackWords } from './prepare-pipeline-words.ts'
import { captionPutBack, preparePost } from './prepare-post.ts'
import { deletingPost, movingPost, pullingBack, restoreTimes } from './prepare-post-move.ts'
import type {
  ChangePreparer,
  ChangeWays,
  PrepareContext,
  PreparedChange,
  PutBack,
} from './prepared-change.ts'

type Asks = ByAction<AskedChange>
type Cards = ByAction<AnyShownChange>

/** What holds the press of a card to what it showed, since others may have changed that while it waited. */
type Hold =
  /** It is prepared anew, and made only if it comes out the same: it publishes, replaces or deletes for good. */
  | 'as_shown'
  /** Its call names the step, Version, Recipe, Cadence or cost that it is for, and is refused for another. */
  | 'by_its_call'
  /** Nothing has to: what it does to the thing it names is right whatever else became of that. */
  | 'by_its_name'

type Change<Asked, Card> = {
  readonly prepare: ChangePreparer<Asked>
  /** The card's Undo; null for a card without one. */
  readonly putBack: PutBack<Card> | null
  readonly holds: Hold
}

const CHANGE_PREPARES: { readonly [Action in keyof Asks]: Change<Asks[Action], Cards[Action]> } = {
  add_idea: { prepare: preparePipeline, putBack: pipelinePutBack, holds: 'by_its_name' },
  approve_post: { prepare: preparePost, putBack: null, holds: 'as_shown' },
  cancel_invitation: { prepare: prepareMember, putBack: null, holds: 'by_its_name' },
  change_access: { prepare: prepareMember, putBack: memberPutBack, holds: 'as_shown' },
  change_computer_settings: { prepare: changingSettings, putBack: computerPutBack, holds: 'as_shown' },
  change_page: { prepare: changingPage, putBack: pagePutBack, holds: 'as_shown' },
  change_pipeline_settings: { prepare: preparePipeline, putBack: pipelinePutBack, holds: 'as_shown' },
  change_recipe_in_words: { prepare: preparePipelineInWords, putBack: putBackWords, holds: 'by_its_call' },
  connect_channel: { prepare: prepareChannelChange, putBack: null, holds: 'by_its_name' },
  delete_asset: { prepare: deletingAsset, putBack: null, holds: 'as_shown' },
  delete_post: { prepare: deletingPost, putBack: null, holds: 'as_shown' },
  disconnect_channel: { prepare: prepareChannelChange, putBack: null, holds: 'by_its_name' },
  edit_caption: { prepare: preparePost, putBack: captionPutBack, holds: 'as_shown' },
  edit_lessons: { prepare: prepareLessonChange, putBack: lessonPutBack, holds: 'as_shown' },
  fix_post: { prepare: preparePost, putBack: null, holds: 'by_its_call' },
  go_live: { prepare: preparePipelineLive, putBack: null, holds: 'as_shown' },
  install_addon: { prepare: prepareAddon, putBack: addonPutBack, holds: 'by_its_name' },
  invite_member: { prepare: prepareMember, putBack: memberPutBack, holds: 'by_its_name' },
  manual_making: { prepare: prepareManualMaking, putBack: null, holds: 'by_its_call' },
  manual_making_finish: { prepare: prepareManualMaking, putBack: null, holds: 'as_shown' },
  manual_making_paid: { prepare: prepareManualMaking, putBack: null, holds: 'by_its_call' },
  manual_making_start: { prepare: prepareManualMaking, putBack: null, holds: 'by_its_name' },
  move_asset: { prepare: movingAssets, putBack: assetsPutBack, holds: 'as_shown' },
  move_channel_time: { prepare: movingPost, putBack: restoreTimes, holds: 'by_its_name' },
  move_idea: { prepare: preparePipeline, putBack: pipelinePutBack, holds: 'by_its_name' },
  move_post: { prepare: movingPost, putBack: restoreTimes, holds: 'by_its_name' },
  ok_cost: { prepare: preparePost, putBack: null, holds: 'by_its_call' },
  pause_pipeline: { prepare: preparePipeline, putBack: pipelinePutBack, holds: 'by_its_name' },
  post_now: { prepare: preparePost, putBack: null, holds: 'as_shown' },
  pull_back_post: { prepare: pullingBack, putBack: null, holds: 'by_its_name' },
  redo_post: { prepare: preparePost, putBack: null, holds: 'by_its_call' },
  remove_addon: { prepare: prepareAddon, putBack: addonPutBack, holds: 'by_its_name' },
  remove_idea: { prepare: preparePipeline, putBack: pipelinePutBack, holds: 'by_its_name' },
  remove_member: { prepare: prepareMember, putBack: null, holds: 'by_its_name' },
  remove_page_logo: { prepare: removingLogo, putBack: null, holds: 'as_shown' },
  resend_invitation: { prepare: prepareMember, putBack: null, holds: 'by_its_name' },
  resume_pipeline: { prepare: preparePipeline, putBack: pipelinePutBack, holds: 'by_its_call' },
  save_cadence: { prepare: preparePipeline, putBack: pipelinePutBack, holds: 'by_its_call' },
  set_making_here: { prepare: settingMaking, putBack: computerPutBack, holds: 'as_shown' },
  switch_autopilot_on: { prepare: preparePipelineLive, putBack: null, holds: 'by_its_call' },
  update_addon: { prepare: prepareAddon, putBack: null, holds: 'by_its_call' },
}

/** Reads how things stand and makes the card for a change, or refuses it. It changes nothing. */
export async function prepareChange<Action extends keyof Asks>(
  asked: Asks[Action] & { readonly action: Action },
  context: PrepareContext,
): Promise<PreparedChange> {
  const { prepare, holds }: Change<Asks[Action], Cards[Action]> = CHANGE_PREPARES[asked.action]
  const prepared = await prepare(asked, context)
  if (!prepared.ok || holds !== 'as_shown') return prepared
  return { ...prepared, steps: unlessChangedMeanwhile(prepared, () => prepare(asked, context)) }
}

/** A card's Undo. The cards of this run and those read from the record are put back the same way. */
export function putBackOf<Action extends keyof Cards>(
  card: Cards[Action] & { readonly action: Action; readonly pageId: string },
  call: WindowCall,
  ways: ChangeWays,
): ChangeSteps['putBack'] {
  const { action, pageId } = card
  const { putBack }: Change<Asks[Action], Cards[Action]> = CHANGE_PREPARES[action]
  return putBack ? steps => putBack({ action, pageId, steps }, card, call, ways) : undefined
}

/** A card may wait for an hour: its press prepares the change anew, and goes on only if it comes out the same. */
function unlessChangedMeanwhile(
  prepared: PreparedChange & { readonly ok: true },
  prepareAgain: () => Promise<PreparedChange>,
): ChangeSteps {
  const { steps } = prepared
  const changed = ({ heldTo, planned, card }: typeof prepared) => heldTo ?? planned ?? card
  return {
    ...steps,
    async step(index, drawnAt) {
      const now = index === 0 ? await prepareAgain() : undefined
      if (now?.ok === false) throw new WordedError(now.unread ?? now.reason ?? CHANGED_MEANWHILE)
      if (now && !sameJson(changed(now), changed(prepared))) throw new Error(CHANGED_MEANWHILE)
      return steps.step(index, drawnAt)
    },
  }
}
