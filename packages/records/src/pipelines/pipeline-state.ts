import { entryAccess } from '../actions/action-list.ts'
import type { ChannelState } from '../channels/channel.ts'
import { holdsNoLogin, RESUME_NO_CHANNEL_TEXT } from '../channels/pipeline-channel-pause.ts'
import { isOneOf, type RuleResult } from '../core/parsed.ts'
import { t } from '../core/words.ts'
import type { PipelineState } from './pipeline.ts'
import { GO_LIVE_RULES, goLiveProblemText } from './trial-post.ts'

export type PipelineStateChange = 'pause' | 'resume' | 'delete' | 'go_live'

const STATE_RULE_TEXTS = {
  not_live: 'Only a live Pipeline can be paused.',
  not_paused: 'Only a paused Pipeline can be resumed.',
  not_draft: 'Only a draft can be deleted. A Pipeline that has been live keeps its Posts and their stats.',
  draft_has_work: 'This draft has a Post someone has started making, so it cannot be deleted.',
  changed: 'Someone just changed this Pipeline. Look at it again and try once more.',
  no_channel: RESUME_NO_CHANNEL_TEXT,
}

/** Why a Pipeline does not change its state. */
export const STATE_RULES = [
  'not_live',
  'not_paused',
  'not_draft',
  'draft_has_work',
  'changed',
  'no_channel',
  ...GO_LIVE_RULES,
] as const
export type StateRule = (typeof STATE_RULES)[number]

/** Whom the agent's Action list lets change a Pipeline's state. */
export const STATE_CHANGE_ACCESS = {
  pause: entryAccess('pause_pipeline'),
  resume: entryAccess('resume_pipeline'),
  go_live: entryAccess('go_live'),
}

type Move = { readonly from: PipelineState; readonly to: PipelineState; readonly refusedBy: StateRule }

/** A Pipeline is deleted from any state, as far as this side knows. */
const MOVES: Readonly<Record<Exclude<PipelineStateChange, 'delete'>, Move>> = {
  pause: { from: 'live', to: 'paused', refusedBy: 'not_live' },
  resume: { from: 'paused', to: 'live', refusedBy: 'not_paused' },
  go_live: { from: 'trial', to: 'live', refusedBy: 'not_trial' },
}

/** The state that a change leads to, null for none. The online service has more rules than these. */
export function checkStateChange(
  change: PipelineStateChange,
  state: PipelineState,
  channelStates?: readonly ChannelState[],
): RuleResult<PipelineState | null, StateRule> {
  if (change === 'delete') return { ok: true, value: null }
  const { from, to, refusedBy } = MOVES[change]
  if (state !== from) return { ok: false, rule: refusedBy }
  if (change === 'resume' && channelStates && holdsNoLogin(channelStates)) {
    return { ok: false, rule: 'no_channel' }
  }
  return { ok: true, value: to }
}

export function stateProblemText(rule: StateRule): string {
  return isOneOf(GO_LIVE_RULES, rule) ? goLiveProblemText(rule) : t(STATE_RULE_TEXTS[rule])
}
