import type { ByAction } from '@vellora/records/agent/changes/agent-change-frame.ts'
import type { AnyShownChange } from '@vellora/records/agent/changes/agent-changes.ts'
import type { ReactNode } from 'react'
import { AddonChangeCard, ComputerSettingsCard } from './ComputerChangeCards.tsx'
import { DeleteCard, LibraryMoveCard } from './LibraryChangeCards.tsx'
import {
  ConnectChannelCard,
  DisconnectChannelCard,
  MemberChangeCard,
  PageLookCard,
} from './PageChangeCards.tsx'
import { GoLiveChangeCard, PipelineChangeCard } from './PipelineChangeCards.tsx'
import { ManualMakingChangeCard, PostMoveCard, PostSheetChangeCard } from './PostChangeCards.tsx'

type Cards = ByAction<AnyShownChange>
type Draws<Card> = (props: { readonly block: Card }) => ReactNode

const CARDS: { readonly [Action in keyof Cards]: Draws<Cards[Action]> } = {
  add_idea: PipelineChangeCard,
  approve_post: PostSheetChangeCard,
  cancel_invitation: MemberChangeCard,
  change_access: MemberChangeCard,
  change_computer_settings: ComputerSettingsCard,
  change_page: PageLookCard,
  change_pipeline_settings: PipelineChangeCard,
  change_recipe_in_words: PipelineChangeCard,
  connect_channel: ConnectChannelCard,
  delete_asset: DeleteCard,
  delete_post: DeleteCard,
  disconnect_channel: DisconnectChannelCard,
  edit_caption: PostSheetChangeCard,
  edit_lessons: PipelineChangeCard,
  fix_post: PostSheetChangeCard,
  go_live: GoLiveChangeCard,
  install_addon: AddonChangeCard,
  invite_member: MemberChangeCard,
  manual_making: ManualMakingChangeCard,
  manual_making_finish: ManualMakingChangeCard,
  manual_making_paid: ManualMakingChangeCard,
  manual_making_start: ManualMakingChangeCard,
  move_asset: LibraryMoveCard,
  move_channel_time: PostMoveCard,
  move_idea: PipelineChangeCard,
  move_post: PostMoveCard,
  ok_cost: PostSheetChangeCard,
  pause_pipeline: PipelineChangeCard,
  post_now: PostSheetChangeCard,
  pull_back_post: PostMoveCard,
  redo_post: PostSheetChangeCard,
  remove_addon: AddonChangeCard,
  remove_idea: PipelineChangeCard,
  remove_member: MemberChangeCard,
  remove_page_logo: DeleteCard,
  resend_invitation: MemberChangeCard,
  resume_pipeline: PipelineChangeCard,
  save_cadence: PipelineChangeCard,
  set_making_here: ComputerSettingsCard,
  switch_autopilot_on: GoLiveChangeCard,
  update_addon: AddonChangeCard,
}

/** The card for a change block of any kind. */
export function ChangeCardOf<Action extends keyof Cards>({
  block,
}: {
  readonly block: Cards[Action] & { readonly action: Action }
}) {
  const Card: Draws<Cards[Action]> = CARDS[block.action]
  return <Card block={block} />
}
