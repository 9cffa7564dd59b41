import { t } from '@vellora/records/core/words.ts'
import type { MakingProgress } from '@vellora/records/making/making-progress.ts'
import type { MakingSteps } from '@vellora/records/making/making-steps.ts'
import type { ManualMakingView } from '@vellora/records/making/manual/manual-making.ts'
import type { MakingStepNow } from '@vellora/records/making/step-boundary.ts'
import { isMakerAway, type PostMaker } from '@vellora/records/making/take-over.ts'
import type { MakingOutlook } from '@vellora/records/posts/making-outlook.ts'
import {
  eventFitsSteps,
  type MakingFacts,
  makingStepRows,
  makingStopOf,
  type StepList,
} from '../logic/posts/making-progress.ts'

export type MakingPost = MakingFacts & {
  readonly progress?: MakingStepNow | null
  readonly outlook?: MakingOutlook
  readonly making?: Pick<PostMaker, 'you' | 'username' | 'offline' | 'elsewhere'> | null
}

/** A Post's step list from the best that is known: its event here, its Maker's summary, or its state. */
export function postMakingLists(
  post: MakingPost,
  plan: MakingSteps | null,
  event: MakingProgress | undefined,
  now: number,
): StepList | null {
  const status = makingStopOf(post)
  if (!plan || !status) return null
  const { live, stop, made } = status
  if (live && post.making && isMakerAway(post.making)) {
    return makingStepRows({ ...plan, now, starting: 'away' })
  }
  if (live && event) return makingStepRows({ ...plan, now, event, stop })
  if (!live || stop) return makingStepRows({ ...plan, now, stop, made })
  if (post.making && !post.making.you) return othersMakingRows(post, plan, now)
  return makingStepRows({ ...plan, now, starting: startOf(post) })
}

function startOf({ state, making, progress, outlook }: MakingPost) {
  if (outlook === 'waits_for_resume') return 'paused'
  if (state === 'changes_requested') return 'redo'
  return making?.you && !progress ? 'queued' : 'making'
}

/** The rows of a Post made by hand. Without its view, as after a restart, the saved steps tell where it stands. */
export function handMakingRows(
  view: Pick<ManualMakingView, 'steps'> | undefined,
  event: MakingProgress | undefined,
  plan: MakingSteps | null,
  now: number,
): StepList | null {
  if (!plan) return null
  if (view?.steps.some(({ id }, place) => plan.steps[place]?.id !== id)) return null
  const failed = view?.steps.find(({ state }) => state === 'failed')
  if (failed) return makingStepRows({ ...plan, now, stop: { kind: 'failed', step: failed.id } })
  if (event) return makingStepRows({ ...plan, now, event })
  const isMade = (id: string) =>
    view?.steps.some(step => step.id === id && (step.state === 'oked' || step.state === 'judge')) ??
    plan.saved.some(step => step.id === id && step.state === 'done')
  return makingStepRows({ ...plan, now, between: plan.steps.findIndex(({ id }) => !isMade(id)) })
}

/** The rows of a Post that another Member makes on another Computer. */
export function othersMakingRows(post: MakingPost, plan: MakingSteps | null, now: number): StepList | null {
  const { progress, making } = post
  if (!progress || !making || making.you || !plan || !makingStopOf(post)?.live) return null
  const { position, of, phase } = progress
  const shown = phase === 'ended' ? position + 1 : position
  const step = plan.steps[shown]
  if (!step || !eventFitsSteps({ step: { ...progress.step, position, of } }, plan.steps)) return null

  const at = new Date(now).toISOString()
  const started = { postId: '', version: 1, phase: 'started', at, startedAt: at, activeMs: 0 } as const
  const list = makingStepRows({ ...plan, now, event: { ...started, step: { ...step, position: shown, of } } })
  const where = `@${making.username}`
  const detail = phase === 'waiting' ? t('Trying again · {where}', { where }) : where
  const elsewhere = { time: '', bar: { fill: null, breathes: true }, detail }
  return (
    list && { ...list, rows: list.rows.map(row => (row.state === 'live' ? { ...row, ...elsewhere } : row)) }
  )
}
