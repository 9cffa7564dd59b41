/*
 * Checks the goal typed for a first Pipeline and derives a name from it, then reads the Pipeline
 * that the online service answers with.
 */
import { capitalised } from '../core/capitalised.ts'
import { cutAtWord } from '../core/line-fitting.ts'
import {
  fieldsOf,
  isRecord,
  isString,
  isText,
  type ReadResult,
  type RuleResult,
  trimmedText,
  unreadable,
} from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { type Read, readerOf } from '../core/shape.ts'
import { t } from '../core/words.ts'
import { EVERY_HIDDEN_CHARACTER } from '../people/page.ts'
import { PIPELINE_GOAL_MAX, PIPELINE_NAME_MAX } from './pipeline.ts'

/**
 * A mark ends a clause only before a space, so '3.5' and '10:30' stay whole. A hyphen needs space
 * on both sides, but a longer dash cuts anywhere.
 */
const CLAUSE_END = /[,;:.]\s|\s-\s|[–—]/

/**
 * Also takes off '!' and '?', which do not end a clause above.
 */
const LOOSE_END = /[\s.,;:!?-]+$/

export type FirstPipeline = { readonly goal: string; readonly name: string }

const readMade = readerOf({ id: isRecordId, name: isText, goal: isString })
export type MadePipeline = Read<typeof readMade>

/** Names the first Pipeline by the first clause of its goal. */
export function pipelineNameFromGoal(goal: string): string {
  // Trimming first keeps leading blank lines from giving an empty name.
  const [line = ''] = goal.trim().split(/\r?\n/, 1)
  // A space, not nothing, takes a hidden character's place, so the words around it do not run
  // together.
  const shown = line.replace(EVERY_HIDDEN_CHARACTER, ' ').trim()
  const [clause = ''] = shown.split(CLAUSE_END, 1)
  const name = clause.replace(LOOSE_END, '')
  return name === '' ? t('First Pipeline') : cutAtWord(capitalised(name), PIPELINE_NAME_MAX)
}

export function checkFirstPipelineGoal(typed: unknown): RuleResult<FirstPipeline, 'required' | 'too_long'> {
  const goal = trimmedText(typed)
  if (goal === '') return { ok: false, rule: 'required' }
  if (goal.length > PIPELINE_GOAL_MAX) return { ok: false, rule: 'too_long' }
  return { ok: true, value: { goal, name: pipelineNameFromGoal(goal) } }
}

export function readMadePipeline(body: unknown, pageId: string): ReadResult<MadePipeline> {
  const { pipeline } = fieldsOf(body)
  if (!isRecord(pipeline)) {
    return unreadable(t("The online service's answer is not a Pipeline."))
  }
  // Compared before the fields are read, so a Pipeline of another Page is never handed on.
  if (pipeline.pageId !== pageId) {
    return unreadable(
      t('The online service answered with a Pipeline of another Page than the one asked for.'),
    )
  }
  const made = readMade(pipeline)
  return made
    ? { ok: true, value: made }
    : unreadable(t("The online service's answer does not say what the Pipeline is."))
}
