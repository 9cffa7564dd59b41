import { entryWords } from '@vellora/records/actions/action-list.ts'
import { t, tn } from '@vellora/records/core/words.ts'
import type { PipelineState } from '@vellora/records/pipelines/pipeline.ts'
import { type PipelineFormat, testPostName } from '@vellora/records/posts/pipeline-format.ts'
import type { Autonomy } from '@vellora/records/posts/post-states.ts'

const GO_LIVE_LINES: Readonly<Record<Autonomy, () => string>> = {
  approve_first: () =>
    t('No Post goes out until an Editor approves it. You can pause the Pipeline at any time.'),
  manual: () =>
    t(
      'An Editor makes each Post with the agent, and finishing it schedules it. You can pause the Pipeline at any time.',
    ),
  autopilot: () =>
    t('Posts that pass their Checks go out by themselves. You can pause the Pipeline at any time.'),
}

export function goLiveWords(pipelineName: string, autonomy: Autonomy) {
  const { button, leave } = entryWords('go_live')
  return {
    title: t('Turn {pipelineName} on?', { pipelineName }),
    line: GO_LIVE_LINES[autonomy](),
    leave,
    confirm: button,
  }
}

export function stopTrialWords(format: PipelineFormat) {
  const test = testPostName(format)
  return {
    title: t('Stop making the {test}?', { test }),
    body: t(
      'The steps that are done are kept, and you can make it again later. Credits already spent are not given back.',
    ),
    keep: t('Keep making it'),
    stop: t('Stop the {test}', { test }),
  }
}

type DeleteFacts = { readonly state: PipelineState; readonly postsAhead: number; readonly published: number }

/** What deleting does, a paragraph for each sentence. */
export function deleteQuestionWords({ state, postsAhead, published }: DeleteFacts): readonly string[] {
  if (state === 'draft') return [t('Its Recipe, Cadence and ideas go with it. This cannot be undone.')]
  return [
    t('It makes no more Posts. This cannot be undone.'),
    ...(postsAhead === 0
      ? []
      : [
          tn(
            postsAhead,
            'Its 1 Post that has not gone out is cancelled.',
            'Its {count} Posts that have not gone out are cancelled.',
          ),
        ]),
    ...(published === 0
      ? []
      : [
          tn(
            published,
            'Its 1 published Post stays, with its stats.',
            'Its {count} published Posts stay, with their stats.',
          ),
        ]),
  ]
}
