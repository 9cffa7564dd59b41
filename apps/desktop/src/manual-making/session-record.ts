import { UPLOADED_STEPS } from '@vellora/records/footage/uploaded/uploaded-video.ts'
import { translated } from '@vellora/records/making/failure-words.ts'
import type { ManualChoice, ManualSession } from '@vellora/records/making/manual/manual-making-state.ts'
import { manualStopWords } from '@vellora/records/making/stop-reason.ts'
import { finishCardOf } from './finish-card.ts'
import { isChangeMade, type OpenPost, pickedChoice, recipeStepOf } from './open-post.ts'
import { paidCardOf } from './paid-card.ts'

export function sessionOf(post: OpenPost): ManualSession {
  const { opened, record, view, cards, running, taking, finished, ended, problem } = post
  const { postId, pageId, pipelineId, version } = opened.post
  const { pageName, pageColour, pipelineName, goesOutAt, maker } = opened
  return {
    postId,
    pageId,
    pipelineId,
    version,
    pageName,
    pageColour,
    pipelineName,
    goesOutAt,
    maker: maker.username,
    view,
    cards,
    changes: record.changes.map(change => ({ ...change, made: isChangeMade(post, change) })),
    choice: choiceOf(post),
    uploaded: record.uploaded
      ? { name: record.uploaded.name, video: cards[UPLOADED_STEPS.video]?.video ?? null }
      : null,
    working: workingOf(post),
    taking: taking && {
      startedAt: taking.startedAt,
      get line() {
        return translated(taking.line)
      },
    },
    paid: paidCardOf(post),
    finish: finishCardOf(post),
    platforms: post.platforms ?? [],
    finished,
    // The step that hands the Post in ends its making too, and says so itself.
    get ended() {
      return ended && !running && !finished ? translated(ended) : null
    },
    // Worded when it is read, in the language of who reads it.
    get problem() {
      return problem && manualStopWords(problem)
    },
  }
}

/** The picked Model and effort, unless the AI step at the front names others in the Recipe. */
export function choiceOf(post: OpenPost): ManualChoice {
  const { account, running, view } = post
  const picked = pickedChoice(post)
  const stepId = running?.step ?? view.steps[view.frontier]?.id
  const step = stepId === undefined ? undefined : recipeStepOf(post, stepId)
  if (step?.kind !== 'ai') return { account, ...picked }
  const { model = picked.model, effort = picked.effort } = step
  const isOwn = model !== picked.model || effort !== picked.effort
  return { account, model, effort, ...(isOwn && { own: step.name }) }
}

function workingOf({ running }: OpenPost): ManualSession['working'] {
  if (!running) return null
  const { stop: _, isQueued: __, ...working } = running
  return working
}
