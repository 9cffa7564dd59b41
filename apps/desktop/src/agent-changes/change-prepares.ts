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

/** Changes that publish, replace or delete for good what their card shows: made only while it is as shown. */
const HOLD_AS_SHOWN: ReadonlySet<string> = new Set<keyof Asks>([
  'approve_post',
  'change_access',
  'change_computer_settings',
  'change_page',
  'change_pipeline_settings',
  'delete_asset',
  'edit_caption',
  'edit_lessons',
  'move_asset',
  'post_now',
  'remove_page_logo',
  'set_making_here',
])

/** Reads how things stand and makes the card for a change, or refuses it. It changes nothing. */
export async function prepareChange<Action extends keyof Asks>(
  asked: Asks[Action] & { readonly action: Action },
  context: PrepareContext,
): Promise<PreparedChange> {
  const prepare: ChangePreparer<Asks[Action]> = CHANGE_PREPARES[asked.action]
  const prepared = await prepare(asked, context)
  if (!prepared.ok || !HOLD_AS_SHOWN.has(asked.action)) return prepared
  return { ...prepared, steps: unlessChangedMeanwhile(prepared, () => prepare(asked, context)) }
}

/** A card may wait for an hour: its press prepares the change anew, and goes on only if it comes out the same. */
function unlessChangedMeanwhile(
  prepared: PreparedChange & { readonly ok: true },
  prepareAgain: () => Promise<PreparedChange>,
): ChangeSteps {
  const { steps } = prepared
  const changed = ({ planned, card }: typeof prepared) => planned ?? card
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
