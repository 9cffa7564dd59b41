import { CHANGED_MEANWHILE } from '@vellora/records/agent/changes/agent-change-frame.ts'
import type { AskedChange } from '@vellora/records/agent/changes/agent-changes.ts'
import { sameJson } from '@vellora/records/core/same-json.ts'
import { WordedError } from '../base/worded-error.ts'
import { prepareAddon } from './addon-changes.ts'
import type { ByAction } from './by-action.ts'
import type { ChangeSteps } from './change-keeper.ts'
import { prepareChannelChange } from './channel-changes.ts'
import { ASSET_PREPARES } from './prepare-assets.ts'
import { COMPUTER_PREPARES } from './prepare-computer.ts'
import { prepareLessonChange } from './prepare-lessons.ts'
import { prepareManualMaking } from './prepare-manual-making.ts'
import { prepareMember } from './prepare-member.ts'
import { PAGE_PREPARES } from './prepare-page.ts'
import { preparePipeline } from './prepare-pipeline.ts'
import { preparePipelineLive } from './prepare-pipeline-live.ts'
import { preparePipelineInWords } from './prepare-pipeline-words.ts'
import { preparePost } from './prepare-post.ts'
import { POST_SCHEDULE_PREPARES } from './prepare-post-move.ts'
import type { ChangePreparer, PrepareContext, PreparedChange } from './prepared-change.ts'

type Asks = ByAction<AskedChange>

const CHANGE_PREPARES: { readonly [Action in keyof Asks]: ChangePreparer<Asks[Action]> } = {
  ...COMPUTER_PREPARES,
  ...ASSET_PREPARES,
  ...POST_SCHEDULE_PREPARES,
  ...PAGE_PREPARES,
  invite_member: prepareMember,
  resend_invitation: prepareMember,
  cancel_invitation: prepareMember,
  change_access: prepareMember,
  remove_member: prepareMember,
  manual_making_start: prepareManualMaking,
  manual_making: prepareManualMaking,
  manual_making_paid: prepareManualMaking,
  manual_making_finish: prepareManualMaking,
  go_live: preparePipelineLive,
  switch_autopilot_on: preparePipelineLive,
  change_recipe_in_words: preparePipelineInWords,
  edit_lessons: prepareLessonChange,
  approve_post: preparePost,
  post_now: preparePost,
  redo_post: preparePost,
  edit_caption: preparePost,
  fix_post: preparePost,
  ok_cost: preparePost,
  pause_pipeline: preparePipeline,
  resume_pipeline: preparePipeline,
  save_cadence: preparePipeline,
  change_pipeline_settings: preparePipeline,
  add_idea: preparePipeline,
  move_idea: preparePipeline,
  remove_idea: preparePipeline,
  install_addon: prepareAddon,
  update_addon: prepareAddon,
  remove_addon: prepareAddon,
  connect_channel: prepareChannelChange,
  disconnect_channel: prepareChannelChange,
}

/** What holds the press of a card to what it showed, since others may have changed that while it waited. */
type Hold =
  /** It is prepared anew, and made only if it comes out the same: it publishes, replaces or deletes for good. */
  | 'as_shown'
  /** Its call names the step, Version, Recipe, Cadence or cost that it is for, and is refused for another. */
  | 'by_its_call'
  /** Nothing has to: what it does to the thing it names is right whatever else became of that. */
  | 'by_its_name'

const HOLDS: { readonly [Action in keyof Asks]: Hold } = {
  add_idea: 'by_its_name',
  approve_post: 'as_shown',
  cancel_invitation: 'by_its_name',
  change_access: 'as_shown',
  change_computer_settings: 'as_shown',
  change_page: 'as_shown',
  change_pipeline_settings: 'as_shown',
  change_recipe_in_words: 'by_its_call',
  connect_channel: 'by_its_name',
  delete_asset: 'as_shown',
  delete_post: 'by_its_name',
  disconnect_channel: 'by_its_name',
  edit_caption: 'as_shown',
  edit_lessons: 'as_shown',
  fix_post: 'by_its_call',
  go_live: 'as_shown',
  install_addon: 'by_its_name',
  invite_member: 'by_its_name',
  manual_making: 'by_its_call',
  manual_making_finish: 'as_shown',
  manual_making_paid: 'by_its_call',
  manual_making_start: 'by_its_name',
  move_asset: 'as_shown',
  move_channel_time: 'by_its_name',
  move_idea: 'by_its_name',
  move_post: 'by_its_name',
  ok_cost: 'by_its_call',
  pause_pipeline: 'by_its_name',
  post_now: 'as_shown',
  pull_back_post: 'by_its_name',
  redo_post: 'by_its_call',
  remove_addon: 'by_its_name',
  remove_idea: 'by_its_name',
  remove_member: 'by_its_name',
  remove_page_logo: 'as_shown',
  resend_invitation: 'by_its_name',
  resume_pipeline: 'by_its_call',
  save_cadence: 'by_its_call',
  set_making_here: 'as_shown',
  switch_autopilot_on: 'by_its_call',
  update_addon: 'by_its_call',
}

/** Reads how things stand and makes the card for a change, or refuses it. It changes nothing. */
export async function prepareChange<Action extends keyof Asks>(
  asked: Asks[Action] & { readonly action: Action },
  context: PrepareContext,
): Promise<PreparedChange> {
  const prepare: ChangePreparer<Asks[Action]> = CHANGE_PREPARES[asked.action]
  const prepared = await prepare(asked, context)
  if (!prepared.ok || HOLDS[asked.action] !== 'as_shown') return prepared
  return { ...prepared, steps: unlessChangedMeanwhile(prepared, () => prepare(asked, context)) }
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
