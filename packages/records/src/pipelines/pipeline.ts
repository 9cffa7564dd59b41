import type { RuleResult } from '../core/parsed.ts'
import { t } from '../core/words.ts'
import { hasHiddenCharacter, type MemberAccess } from '../people/page.ts'

/** A draft was never live; a trial has its test Post; a live Pipeline's Posts are made for its Cadence. */
export const PIPELINE_STATES = ['draft', 'trial', 'live', 'paused', 'ended'] as const
export type PipelineState = (typeof PIPELINE_STATES)[number]

export const SAVE_PIPELINES_ACCESS = 'editor' satisfies MemberAccess
export const PIPELINE_NAME_MAX = 60
export const PIPELINE_GOAL_MAX = 500

export type PipelineNameRule = 'required' | 'invalid' | 'characters' | 'too_long'

export function checkPipelineName(typed: unknown): RuleResult<string, PipelineNameRule> {
  if (typed === undefined || typed === null) return { ok: false, rule: 'required' }
  if (typeof typed !== 'string') return { ok: false, rule: 'invalid' }
  const name = typed.trim()
  if (name === '') return { ok: false, rule: 'required' }
  if (hasHiddenCharacter(name)) return { ok: false, rule: 'characters' }
  return name.length > PIPELINE_NAME_MAX ? { ok: false, rule: 'too_long' } : { ok: true, value: name }
}

export function pipelineNameProblemText(rule: PipelineNameRule): string {
  if (rule === 'too_long') {
    return t("A Pipeline's name can be at most {most} characters.", { most: PIPELINE_NAME_MAX })
  }
  if (rule === 'characters') {
    return t("A Pipeline's name can't hold a line break or a character that does not show.")
  }
  return t('Give the Pipeline a name.')
}
