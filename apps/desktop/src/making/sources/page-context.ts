import { fitLine } from '@vellora/records/core/line-fitting.ts'
import type { PipelineEntry } from '@vellora/records/pipelines/pipelines-list.ts'

const OTHERS_SHOWN = 8
const GOAL_SHOWN = 300

type PageGoals = {
  readonly pageName: string
  readonly pipelines: readonly Pick<PipelineEntry, 'id' | 'name' | 'goal'>[]
}

/** What an AI step is told of the Page and its other Pipelines; `undefined` when neither has a word to say. */
export function pageContextLines({ pageName, pipelines }: PageGoals, pipelineId: string): string | undefined {
  const page = pageName.trim()
  const goal = fitLine(pipelines.find(({ id }) => id === pipelineId)?.goal ?? '', GOAL_SHOWN)
  const others = pipelines
    .filter(({ id }) => id !== pipelineId)
    .map(({ name, goal: its }) => ({ name, goal: fitLine(its, GOAL_SHOWN) }))
    .filter(other => other.goal !== '')
    .slice(0, OTHERS_SHOWN)
  const lines = [
    ...(page === '' ? [] : [`The Page is "${page}".`]),
    ...(goal === '' ? [] : [`This Pipeline's goal as it is now: ${goal}`]),
    ...(others.length === 0 ? [] : ["The Page's other Pipelines:"]),
    ...others.map(other => `- ${other.name}: ${other.goal}`),
  ]
  return lines.length === 0 ? undefined : lines.join('\n')
}
