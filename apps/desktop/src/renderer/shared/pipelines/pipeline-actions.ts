/*
 * Carries out what a person can do to one Pipeline: pause, resume, go live, delete, copy and
 * rename. A press goes through `run` to a call on `window.vellora`, and `answered` turns the
 * outcome into a value or a message with a retryable flag. A failure that cannot be retried tells
 * the caller through `onStale` that its list is old, as does a refused move or deletion. Success
 * goes back through the callbacks; the hooks keep just the open questions and the last copy
 * problem.
 */
import { t } from '@vellora/records/core/words.ts'
import type { EndDateChange } from '@vellora/records/pipelines/end-date.ts'
import { checkPipelineName, pipelineNameProblemText } from '@vellora/records/pipelines/pipeline.ts'
import type { NamedPipeline } from '@vellora/records/pipelines/pipeline-answers.ts'
import type { PipelineStateChange } from '@vellora/records/pipelines/pipeline-state.ts'
import type { PipelineEntry } from '@vellora/records/pipelines/pipelines-list.ts'
import { useState } from 'react'
import { answered } from '../../kit/state/reader.ts'
import { type StandingOk, standingOkOf } from '../../logic/pipelines/autopilot.ts'
import { pipelineStateToast } from '../../logic/pipelines/pipeline-state.ts'
import { newNameToast } from '../../logic/pipelines/saved-words.ts'
import { useSignedInUser } from '../frame/frame-context.ts'
import { type ActionPage, runListedAction } from '../listed-action.ts'
import { useOneAtATime } from '../use-one-at-a-time.ts'

/**
 * Deleting is left out: it has a question and a callback of its own, and no row in `MOVES`.
 */
type Move = Exclude<PipelineStateChange, 'delete'>

type ActionDeps = {
  readonly pageId: string
  readonly pipelineId: string
  /** An answer showed that the list is out of date. */
  readonly onStale: () => void
}

export type PipelineActions = {
  readonly running: PipelineStateChange | undefined
  readonly pause: () => void
  readonly resume: () => void
  readonly goLive: () => void
  /** The question before a Pipeline spends a colleague's money again. */
  readonly resuming: {
    readonly asking: boolean
    readonly leave: () => void
    readonly confirm: (standing: StandingOk | undefined) => void
  }
  /** The question before deleting. */
  readonly deletion: {
    readonly asking: boolean
    readonly problem: string | undefined
    readonly ask: () => void
    readonly keep: () => void
    readonly confirm: () => void
  }
}

export type PipelineCopy = {
  readonly copying: boolean
  readonly problem: string | undefined
  readonly copy: () => void
}

/** Resolves to null when the name was kept, else to the problem's words. */
export type RenamePipeline = (typed: string) => Promise<string | null>

/**
 * `action` is the name for `runListedAction`, `call` the method on `window.vellora.pipelines`, and
 * `threw` words a failure. `as const` keeps each `call` a literal type, without which the lookup
 * by name in `move` would not type-check.
 */
const MOVES = {
  pause: {
    action: 'pause_pipeline',
    call: 'pause',
    threw: (value: string) => t('Vellora could not pause the Pipeline: {problem}', { problem: value }),
  },
  resume: {
    action: 'resume_pipeline',
    call: 'resume',
    threw: (value: string) => t('Vellora could not resume the Pipeline: {problem}', { problem: value }),
  },
  go_live: {
    action: 'go_live',
    call: 'goLive',
    threw: (value: string) => t('Vellora could not make the Pipeline live: {problem}', { problem: value }),
  },
} as const

type ActionsDeps = ActionDeps & {
  readonly page: ActionPage
  readonly name: string
  readonly entry: Pick<PipelineEntry, 'madeFrom' | 'autonomy'>
  readonly onChanged: (changed: EndDateChange, move: Move) => void
  readonly onDeleted: (name: string) => void
  readonly onToast: (text: string) => void
}

export function usePipelineActions({
  pageId,
  page,
  pipelineId,
  name,
  entry,
  onChanged,
  onDeleted,
  onStale,
  onToast,
}: ActionsDeps): PipelineActions {
  const { running, run } = useOneAtATime<PipelineStateChange>()
  const { username } = useSignedInUser()
  const [isResuming, setResuming] = useState(false)
  // Undefined while closed, an empty object while open, and with `problem` once a deletion has
  // failed.
  const [question, setQuestion] = useState<{ readonly problem?: string }>()

  // `standing` is not sent with the call; it just words the toast. A refusal arrives as an ok
  // answer with `refused` in its value, so it must be told apart before `changed` is read.
  async function move(kind: Move, standing?: StandingOk) {
    const { action, call, threw } = MOVES[kind]
    const answer = await answered(
      () => runListedAction(action, page, () => window.vellora.pipelines[call](pageId, pipelineId)),
      threw,
    )
    if (!answer.ok) {
      onToast(answer.message)
      if (!answer.retryable) onStale()
    } else if ('refused' in answer.value) {
      onToast(answer.value.text)
      onStale()
    } else {
      onToast(
        pipelineStateToast(kind, name, {
          clips: entry.madeFrom === 'clips',
          autopilot: entry.autonomy === 'autopilot',
          evening: standing?.by === 'evening',
        }),
      )
      onChanged(answer.value.changed, kind)
    }
  }

  /** Whoever said OK to the cost of its Posts resumes it at once. Anybody else reads first whose money it is. */
  async function resume() {
    // These two resume without a look at the settings, so no question can open.
    if (entry.autonomy === 'manual' || entry.madeFrom === 'clips') return move('resume')
    const settings = await window.vellora.pipelineSettings.read(pageId, pipelineId)
    const standing = settings.ok ? standingOkOf(settings.value) : undefined
    // With autopilot and no standing OK, `isAlone` is true and the undefined maker matches no
    // username, so the question opens. With neither, it resumes at once. A failed read asks too,
    // since it leaves unknown who gave the OK.
    const isAlone = standing !== undefined || entry.autonomy === 'autopilot'
    if (!settings.ok || (isAlone && standing?.maker.username !== username)) return setResuming(true)
    await move('resume', standing)
  }

  async function remove() {
    // Opens the question afresh, which also clears the problem of an earlier try.
    setQuestion({})
    const answer = await answered(
      () => window.vellora.pipelines.deletePipeline(pageId, pipelineId),
      value => t('Vellora could not delete the Pipeline: {problem}', { problem: value }),
    )
    // A failure keeps the question open with its words. A refusal is an ok answer, so it closes
    // the question and speaks through the toast.
    setQuestion(answer.ok ? undefined : { problem: answer.message })
    if (!answer.ok) {
      if (!answer.retryable) onStale()
    } else if ('refused' in answer.value) {
      onToast(answer.value.text)
      onStale()
    } else onDeleted(name)
  }

  const press = (kind: Move) => () => void run(kind, () => move(kind))
  return {
    running,
    pause: press('pause'),
    // Not `press('resume')`, which would skip the question.
    resume: () => void run('resume', resume),
    goLive: press('go_live'),
    resuming: {
      asking: isResuming,
      leave: () => setResuming(false),
      // Calls `move` and not `resume`, which could ask again. The question stays up until the call
      // settles, whatever its outcome.
      confirm: standing =>
        void run('resume', () => move('resume', standing).finally(() => setResuming(false))),
    },
    deletion: {
      asking: question !== undefined,
      problem: question?.problem,
      ask: () => setQuestion({}),
      // Stays open while one of the actions runs, so a deletion under way can still show its
      // problem.
      keep: () => {
        if (!running) setQuestion(undefined)
      },
      confirm: () => void run('delete', remove),
    },
  }
}

type CopyDeps = ActionDeps & {
  /** Answers whether to go on. */
  readonly askFirst?: () => Promise<boolean>
  readonly onCopied: (copy: NamedPipeline) => void
  readonly onFailed?: (problem: string) => void
}

export function usePipelineCopy({
  pageId,
  pipelineId,
  askFirst,
  onCopied,
  onFailed,
  onStale,
}: CopyDeps): PipelineCopy {
  const { running, run } = useOneAtATime<'copy'>()
  const [problem, setProblem] = useState<string>()

  async function copy() {
    // A no ends it here, with the problem of an earlier try left standing.
    if (askFirst && !(await askFirst())) return
    setProblem(undefined)
    const answer = await answered(
      () => window.vellora.pipelines.copy(pageId, pipelineId),
      value => t('Vellora could not copy the Pipeline: {problem}', { problem: value }),
    )
    if (answer.ok) return onCopied(answer.value)
    // An answer with an empty message still gives words to show.
    const words = answer.message || t('The Pipeline was not copied.')
    setProblem(words)
    onFailed?.(words)
    if (!answer.retryable) onStale()
  }

  return { copying: running !== undefined, problem, copy: () => void run('copy', copy) }
}

type RenameDeps = ActionDeps & {
  readonly onRenamed: (name: string) => void
  readonly onToast: (text: string) => void
}

export function usePipelineRename({
  pageId,
  pipelineId,
  onRenamed,
  onStale,
  onToast,
}: RenameDeps): RenamePipeline {
  const { run } = useOneAtATime<'rename'>()

  async function rename(name: string) {
    const answer = await answered(
      () => window.vellora.pipelines.rename(pageId, pipelineId, name),
      value => t('Vellora could not rename the Pipeline: {problem}', { problem: value }),
    )
    if (!answer.ok) {
      if (!answer.retryable) onStale()
      return answer.message
    }
    // The answer's name counts, not the one that was sent.
    onRenamed(answer.value.name)
    onToast(newNameToast(answer.value.name))
    return null
  }

  return async typed => {
    // A name that breaks a rule gets its words here, with no call made. What is sent is
    // `name.value`, not the raw text.
    const name = checkPipelineName(typed)
    return name.ok
      ? ((await run('rename', () => rename(name.value))) ?? null)
      : pipelineNameProblemText(name.rule)
  }
}
