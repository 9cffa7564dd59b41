import { createHash } from 'node:crypto'
import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import { fieldsOf, isNotBlank, isText, recordsIn } from '@vellora/records/core/parsed.ts'
import { isMakingState, readReportedStep } from '@vellora/records/making/paid/tool-pause.ts'
import {
  GROK_DONE_FILE,
  grokPostCode,
  isGrokRequestName,
  isRepository,
} from '@vellora/records/steps/tools/grok-plates.ts'
import { table } from '../../base/database.ts'
import { plainPng } from '../../base/plain-png.ts'
import { invalid, refuse } from '../../base/refusal.ts'
import type { Service } from '../../base/service-context.ts'
import { pages } from '../../domain/pages.ts'
import { currentRecipe } from '../../domain/pipelines.ts'
import { passPlates, platesFile, platesWait, writePlatesRequest } from '../../domain/plates-repository.ts'
import { changePost, movePost } from '../../domain/posts/post-moves.ts'
import type { Post } from '../../domain/posts/posts.ts'
import { type Answer, ok, picture } from '../../http/answer.ts'
import type { Area, ComputerCall } from '../../http/route.ts'
import { makersPost, postInMaking, requireMaking } from './maker-calls.ts'

/** What klein paints in a day of UTC for nothing, and what a Post may ever have beyond that. */
const KLEIN = { freeADay: 100, extraForAPost: 20 }
const PLATE_SIZE = { width: 1080, height: 1920 }

const kleinPaintings = table('kleinPaintings', { postId: 'text', paintedAt: 'number', extra: 'yes' })

const PLATE_TABLES = `
  CREATE TABLE kleinPaintings (
    postId TEXT NOT NULL REFERENCES posts (id) ON DELETE CASCADE,
    paintedAt INTEGER NOT NULL,
    extra INTEGER NOT NULL
  ) STRICT;
`

/** Grok is played by whoever drops files into the plates folder; klein paints one colour. */
export const platesArea: Area = {
  routes: [
    { method: 'POST', path: '/plates/grok', access: 'computer', answer: askGrok },
    {
      method: 'GET',
      path: '/plates/grok/{postId}/{request}/{file}',
      access: 'computer',
      answer: sendGrokFile,
    },
    { method: 'POST', path: '/plates/klein', access: 'computer', answer: paint },
  ],
  migrations: { area: 'plates', scripts: [PLATE_TABLES] },
  timePasses: passPlates,
}

function askGrok(call: ComputerCall): Answer {
  const { service, body } = call
  const { post: postId, via, request, content, step } = fieldsOf(body)
  const asked = platesPost(call, postId)
  // The repository may hold other Pages' requests, which are nobody else's to write or to collect.
  const isItsOwn = isGrokRequestName(request) && request.includes(`-${grokPostCode(asked.id)}-`)
  const isSound = isRepository(via) && isItsOwn && isNotBlank(content)
  if (!isSound || !readReportedStep(step)) invalid([{ field: 'request', rule: 'invalid' }])
  if (!namesRepository(service, asked, via)) refuse(409, 'repo_not_allowed', { state: asked.state })
  const post = asked.state === 'waiting_for_grok_plates' ? asked : postInMaking(service, asked)
  const written = writePlatesRequest(service, via, request, content)
  const { until, isLate } = platesWait(service, post)
  const sentAt = new Date(service.now()).toISOString()
  const plates = { request, via, commit: written.commit, sentAt, until }
  if (isMakingState(post.state)) {
    movePost(service, post, 'waiting_for_grok_plates', { plates, wait: { back: post.state } })
  } else changePost(service, post, { plates })
  return ok({
    request,
    state: 'waiting_for_grok_plates',
    via,
    ...written,
    sentAt,
    ...(post.plates?.request === request && { again: true }),
    ...(isLate && { lateUntil: until }),
  })
}

function sendGrokFile(call: ComputerCall): Answer {
  const { service, path } = call
  const post = platesPost(call, path('postId'))
  requireMaking(post)
  const [request, file] = [path('request'), path('file')]
  if (post.plates?.request !== request) refuse(409, 'other_request', { state: post.state })
  const isReport = file === GROK_DONE_FILE
  const isPlate = /^[0-9a-f]{20}\.png$/.test(file)
  const bytes = isReport || isPlate ? platesFile(service, post.plates.via, `${request}/${file}`) : undefined
  if (!bytes) refuse(404, 'not_there')
  return { status: 200, bytes, type: isReport ? 'text/markdown; charset=utf-8' : 'image/png' }
}

function paint(call: ComputerCall): Answer {
  const { service, body } = call
  const { post: postId, prompt, seed, over, reference } = fieldsOf(body)
  const post = platesPost(call, postId)
  requireMaking(post)
  if (!isNotBlank(prompt) || !Number.isSafeInteger(seed)) invalid([{ field: 'prompt', rule: 'invalid' }])
  if (reference !== undefined) requireReference(service, post, reference)
  const extra = takePainting(service, post, over === true)
  const colour = createHash('sha1').update(`${seed} ${prompt}`).digest('hex').slice(0, 6)
  return {
    ...picture(plainPng(PLATE_SIZE.width, PLATE_SIZE.height, `#${colour}`), 'image/png'),
    headers: { 'x-klein-seed': String(seed), 'x-klein-over': String(extra) },
  }
}

/** Counts one more plate. Returns how many of the Post's are beyond the free ones. */
function takePainting({ store, now }: Service, post: Post, mayBeExtra: boolean): number {
  store.run('DELETE FROM kleinPaintings WHERE NOT extra AND paintedAt < ?', now() - (now() % DAY_MS))
  const extra = store.count(kleinPaintings, { extra: false }) >= KLEIN.freeADay
  const used = store.count(kleinPaintings, { postId: post.id, extra: true })
  if (extra && !mayBeExtra) refuse(409, 'klein_stopped')
  if (extra && used >= KLEIN.extraForAPost) {
    refuse(409, 'klein_stopped', { over: { used, of: KLEIN.extraForAPost } })
  }
  store.insert(kleinPaintings, { postId: post.id, paintedAt: now(), extra })
  return extra ? used + 1 : 0
}

function requireReference(service: Service, { plates }: Post, reference: unknown): void {
  if (!plates) {
    refuse(409, 'no_grok_request', {
      message: 'No plates were asked of Grok for this Post, so klein does not know the hero.',
    })
  }
  if (!isText(reference) || !platesFile(service, plates.via, reference)) {
    refuse(422, 'reference_missing', { message: "The hero's picture is not in the plates repository." })
  }
}

/** The Post of a call about plates, on a Page that they are painted for. */
function platesPost(call: ComputerCall, postId: unknown): Post {
  const post = makersPost(call, isText(postId) ? postId : '')
  const { platesPage } = call.service.settings()
  const page = call.service.store.find(pages, { id: post.pageId })
  if (platesPage !== undefined && page?.name !== platesPage) refuse(403, 'not_for_this_page')
  return post
}

/** A request goes only where the Pipeline's Recipe sends its plates. */
function namesRepository({ store }: Service, { pipelineId }: Post, via: string): boolean {
  const steps = recordsIn(currentRecipe(store, pipelineId)?.steps)
  return steps.some(({ settings }) => fieldsOf(settings).via === via)
}
