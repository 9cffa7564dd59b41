import { t } from '@vellora/records/core/words.ts'
import type { FirstRun } from '@vellora/records/people/first-run.ts'

/** What the wizard knows beside its record. */
export type FirstRunFacts = { readonly aiConnected: boolean; readonly channelsConnected: number }

export const RAIL_STEPS = ['signup', 'ai', 'page', 'channels', 'pipeline'] as const
export type RailStep = (typeof RAIL_STEPS)[number]

/** A step on the rail beside the start screens and the wizard. */
export type RailEntry = {
  readonly step: RailStep
  readonly name: string
  readonly state: 'now' | 'done' | 'todo' | 'skip' | 'off'
}

/** The rail's five steps; without a record the person has not signed up yet. */
export function firstRunRail(run?: FirstRun, facts: FirstRunFacts = NOTHING_CONNECTED): RailEntry[] {
  return RAIL_STEPS.map(step => ({ step, name: t(RAIL_NAMES[step]), state: railState(step, run, facts) }))
}

const NOTHING_CONNECTED: FirstRunFacts = { aiConnected: false, channelsConnected: 0 }

const RAIL_NAMES: Readonly<Record<RailStep, string>> = {
  signup: 'Your account',
  ai: 'AI Account',
  page: 'Your Page',
  channels: 'Channels',
  pipeline: 'First Pipeline',
}

function railState(step: RailStep, run: FirstRun | undefined, facts: FirstRunFacts): RailEntry['state'] {
  if (!run) return step === 'signup' ? 'now' : 'todo'
  if (step === 'signup') return 'done'
  if (run.route === 'joined' && (step === 'channels' || step === 'pipeline')) return 'off'
  if (run.step === step) return 'now'
  if (wasSkipped(step, run, facts)) return 'skip'
  return run.step === 'done' || RAIL_STEPS.indexOf(step) < RAIL_STEPS.indexOf(run.step) ? 'done' : 'todo'
}

function wasSkipped(step: RailStep, run: FirstRun, facts: FirstRunFacts): boolean {
  const isFulfilled = {
    signup: true,
    ai: facts.aiConnected,
    page: run.pageId !== undefined,
    channels: facts.channelsConnected > 0,
    pipeline: run.pipelineId !== undefined,
  }
  return !isFulfilled[step] && run.skipped.some(skipped => skipped === step)
}
