import { MEMBER_CHANGE_INPUTS } from './member-change-inputs.ts'

/** The most files that one card moves. */
export const CHANGE_ITEMS_MAX = 500

export const COMPUTER_INPUT_NOTE =
  "For change_computer_settings (this Computer's settings) and set_making_here (a Page's making switch on it), one or more of: look (light, dark, system), language (en, he: restarts Vellora), library_layout (grid, list, details), start_with_windows and keep_running_in_tray (true, false), clip_pipeline (a Clip Pipeline's id from read_computer_settings, or null to stop taking Clips); set_making_here takes making_here (true, false)."

/** The changes that the agent may ask for, and what each takes. */
export const AGENT_CHANGES = {
  move_asset: ['page', 'assets', 'folder'],
  delete_asset: ['page', 'asset'],
  delete_post: ['page', 'post'],
  change_page: ['page', 'name', 'colour'],
  remove_page_logo: ['page'],
  move_post: ['page', 'post', 'day', 'time'],
  move_channel_time: ['page', 'post', 'platform', 'day', 'time'],
  pull_back_post: ['page', 'post'],
  approve_post: ['page', 'post', 'version'],
  post_now: ['page', 'post', 'version'],
  redo_post: ['page', 'post', 'version', 'note'],
  edit_caption: ['page', 'post', 'version', 'platform', 'caption'],
  fix_post: ['page', 'post', 'version'],
  ok_cost: ['page', 'post'],
  connect_channel: ['page', 'platform'],
  disconnect_channel: ['page', 'channel'],
  install_addon: ['page', 'addon'],
  update_addon: ['page', 'addon'],
  remove_addon: ['page', 'addon'],
  change_computer_settings: ['computer'],
  set_making_here: ['page', 'computer'],
  ...MEMBER_CHANGE_INPUTS,
  manual_making_start: ['page', 'post'],
  manual_making: ['page', 'post', 'note'],
  manual_making_paid: ['page', 'post'],
  manual_making_finish: ['page', 'post'],
  pause_pipeline: ['page', 'pipeline'],
  resume_pipeline: ['page', 'pipeline'],
  save_cadence: ['page', 'pipeline', 'set'],
  change_pipeline_settings: ['page', 'pipeline', 'set'],
  add_idea: ['page', 'pipeline', 'set'],
  move_idea: ['page', 'pipeline', 'set'],
  remove_idea: ['page', 'pipeline', 'set'],
  edit_lessons: ['page', 'pipeline', 'set'],
  go_live: ['page', 'pipeline'],
  switch_autopilot_on: ['page', 'pipeline'],
  change_recipe_in_words: ['page', 'pipeline', 'set'],
} as const
