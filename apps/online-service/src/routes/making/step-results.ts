import { fieldsOf, isCount } from '@vellora/records/core/parsed.ts'
import { isRecordId } from '@vellora/records/core/record-id.ts'
import { readStepOrders } from '@vellora/records/making/step-orders.ts'
import { readStepResult, type StepResult } from '@vellora/records/making/step-results.ts'
import { PAST_POSTS_LIMIT } from '@vellora/records/making/step-times.ts'
import { type RowOf, type Store, table } from '../../base/database.ts'
import { invalid, refuse, valid } from '../../base/refusal.ts'
import { pipelineOn } from '../../domain/pipelines.ts'
import { begin } from '../../domain/posts/not-begun.ts'
import { dropStepFiles, forgetSteps } from '../../domain/posts/post-files.ts'
import { changePost } from '../../domain/posts/post-moves.ts'
import { type Post, posts, type stepOrders } from '../../domain/posts/posts.ts'
import { dropOthersOrders } from '../../domain/posts/spent-so-far.ts'
import {
  answerOrder,
  savedSteps,
  saveStepResult,
  stepFilesOf,
  withLateAnswer,
} from '../../domain/posts/step-results.ts'
import { type Answer, ok } from '../../http/answer.ts'
import type { Area, ComputerCall, PageCall, PersonCall } from '../../http/route.ts'
import { editorsPost, makersPost, postInMaking, versionMade } from './maker-calls.ts'

const VERSION = '/posts/{postId}/versions/{version}'
const STEPS = `${VERSION}/steps`

/** Far more than any making writes. All of it is read whenever somebody opens the Post. */
const SAVED_MAX_BYTES = 4 * 1024 * 1024
/** What was paid for has no text, and room after the longest ones: a take-over would buy again what isn't here. */
const SAVED_WITH_PAID_MAX_BYTES = 2 * SAVED_MAX_BYTES
const SAVED_BYTES = `SELECT ifnull(sum(octet_length(result)), 0) AS bytes FROM (
  SELECT result FROM stepResults WHERE postId = ?1 AND version = ?2
  UNION ALL SELECT result FROM stepOrders WHERE postId = ?1 AND version = ?2)`
const sized = table('sized', { bytes: 'number' })

/** The start of a making, how its steps ended, and how long those of earlier Posts took. */
export const stepResultsArea: Area = {
  routes: [
    { method: 'PUT', path: `${VERSION}/begun`, access: 'computer', answer: giveStart },
    { method: 'PUT', path: `${STEPS}/{stepId}`, access: 'computer', answer: saveStep },
    { method: 'PUT', path: `${STEPS}/{stepId}/answer`, access: 'computer', answer: takeLateAnswer },
    { method: 'GET', path: STEPS, access: 'person', answer: listSteps },
    { method: 'DELETE', path: STEPS, access: 'computer', answer: forgetFrom },
    {
      method: 'GET',
      path: '/pages/{pageId}/pipelines/{pipelineId}/step-times',
      access: 'editor',
      answer: stepTimes,
    },
  ],
}

/** For the pick-up that asks: the Post may have been let go and picked up again since. */
function giveStart(call: ComputerCall): Answer {
  const post = makersPost(call)
  versionMade(call, post)
  const isThisPickUp = fieldsOf(call.body).pickedUpAt === post.pickedUpAt
  const creditCaps = isThisPickUp ? begin(call.service, post) : undefined
  // Not thrown: a Post that was let go just now stays so.
  return creditCaps ? ok({ creditCaps }) : { status: 409, json: { error: 'not_now', state: post.state } }
}

function saveStep(call: ComputerCall): Answer {
  const { service, path, body } = call
  const post = makersPost(call)
  const version = versionMade(call, post)
  const stepId = path('stepId')
  if (!isRecordId(stepId)) invalid([{ field: 'stepId', rule: 'invalid' }])
  const result = valid(readStepResult(body))
  requireFiles(call, post, version, stepId, result)
  const savedAt = new Date(service.now()).toISOString()
  const step = { postId: post.id, version, stepId, personId: call.person.id, savedAt }
  service.store.transaction(() => {
    if (post.wait?.triedNow && getsFurther(service.store, step, result)) postInMaking(service, post)
    if (result.state === 'done') dropOthersOrders(service.store, post, stepId, call.person.id)
    saveStepResult(service.store, step, result, call.computer.id)
    const [{ bytes } = { bytes: 0 }] = service.store.select(sized, SAVED_BYTES, post.id, version)
    if (bytes > (result.text ? SAVED_MAX_BYTES : SAVED_WITH_PAID_MAX_BYTES)) refuse(413, 'too_large')
  })
  return ok()
}

/** Whether a step is done or bought something since it was last saved. Asking to order may still fail for want of money. */
function getsFurther(
  store: Store,
  {
    postId,
    version,
    stepId,
    personId,
  }: Pick<RowOf<typeof stepOrders>, 'postId' | 'version' | 'stepId' | 'personId'>,
  now: StepResult,
): boolean {
  const before = savedSteps(store, postId, version, personId).find(({ step }) => step === stepId)
  const bought = (result: StepResult | undefined) => result?.orders?.jobs?.length ?? 0
  return (now.state === 'done' && before?.state !== 'done') || bought(now) > bought(before)
}

/**
 * What came of an order whose answer reached this person's Computer after the Post was taken over from it. It is theirs
 * to collect wherever they make the Post now.
 */
function takeLateAnswer(call: ComputerCall): Answer {
  const { service, person, path, body } = call
  const post = editorsPost(call)
  const [version, stepId] = [Number(path('version')), path('stepId')]
  const jobs = readStepOrders(body)?.jobs ?? invalid([{ field: 'jobs', rule: 'invalid' }])
  const order = { postId: post.id, version, stepId, personId: person.id }
  if (!answerOrder(service.store, order, fieldsOf(body).at, jobs)) refuse(409, 'not_ordered')
  const { state, failure } = post
  if (state === 'failed' && failure) {
    const now = withLateAnswer(service.store, post, failure)
    changePost(service, post, { failure: { ...now, at: failure.at } })
  }
  return ok()
}

/** A result counts only with all its files; others that the step left online are of an earlier try. */
function requireFiles(
  { service }: PersonCall,
  post: Post,
  version: number,
  stepId: string,
  result: StepResult,
) {
  const stored = stepFilesOf(service.store, post.id, version).filter(file => file.stepId === stepId)
  const isStored = (wanted: StepResult['files'][number]) =>
    stored.some(({ path, size }) => path === wanted.path && size === wanted.size)
  if (!result.files.every(isStored)) refuse(409, 'files_missing', { state: post.state })
  for (const { path, asVersionVideo } of stored) {
    const isKept = asVersionVideo || result.files.some(file => file.path === path)
    if (!isKept) dropStepFiles(service, { postId: post.id, version, stepId, path })
  }
}

function listSteps(call: PersonCall): Answer {
  const { id: postId } = editorsPost(call)
  const version = Number(call.path('version'))
  return ok({ postId, version, steps: savedSteps(call.service.store, postId, version, call.person.id) })
}

function forgetFrom(call: ComputerCall): Answer {
  const post = makersPost(call)
  const version = versionMade(call, post)
  const from = Number(call.url.searchParams.get('from') ?? Number.NaN)
  if (!isCount(from)) invalid([{ field: 'from', rule: 'invalid' }])
  call.service.store.transaction(() => forgetSteps(call.service, post.id, version, from))
  return ok()
}

/** The first making of each of the Pipeline's last Posts. */
function stepTimes({ service: { store }, page, path, url }: PageCall): Answer {
  const { id: pipelineId } = pipelineOn(store, page.id, path('pipelineId'))
  const sql = `SELECT * FROM posts WHERE pipelineId = ? AND id IS NOT ?
    AND id IN (SELECT postId FROM postVersions) ORDER BY pickedUpAt DESC, id LIMIT ?`
  const last = store.select(posts, sql, pipelineId, url.searchParams.get('except'), PAST_POSTS_LIMIT)
  const times = last.map(({ id: postId }) => ({
    postId,
    steps: savedSteps(store, postId, 1).flatMap(({ step, state, activeMs, size }) =>
      state === 'done' && activeMs !== undefined ? [{ step, activeMs, ...(size && { size }) }] : [],
    ),
  }))
  return ok({ pipelineId, posts: times })
}
