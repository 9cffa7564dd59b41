import type { PostState } from '../posts/post-states.ts'

/** Why making waits for a paid tool. */
export const TOOL_PAUSE_KINDS = ['credits', 'sign_in'] as const
export type ToolPauseKind = (typeof TOOL_PAUSE_KINDS)[number]

/** The state in which each pause puts a Post. */
export const TOOL_PAUSE_STATES = {
  credits: 'waiting_for_tool_credits',
  sign_in: 'waiting_for_tool_sign_in',
} as const satisfies Readonly<Record<ToolPauseKind, PostState>>

/** The longest id or name of a step in a report of making. */
export const PAUSE_STEP_MAX = 100
