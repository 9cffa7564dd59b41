import { randomUUID } from 'node:crypto'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { cleanRedoNote } from '@vellora/records/making/redo/redo-note.ts'
import { REDO_POST_ACCESS } from '@vellora/records/post-sheet/changes/redo-answers.ts'
import { invalid } from '../../base/refusal.ts'
import { settle } from '../../domain/notifications.ts'
import { whoOf } from '../../domain/people/people.ts'
import { changePost, movePost } from '../../domain/posts/post-moves.ts'
import { sheetMaker } from '../../domain/posts/post-sheet.ts'
import { latestVersion, type Post, type PostVersion, postVersions } from '../../domain/posts/posts.ts'
import { remakePlace } from '../../domain/posts/remake-place.ts'
import { type Answer, ok } from '../../http/answer.ts'
import type { PageCall, Route } from '../../http/route.ts'
import { waitingVersion } from './post-approval.ts'
import { remakerOf, remaking } from './post-remakes.ts'
import { nowOf, postPress, refusePost, requireMaker } from './post-routes.ts'

export const SEND_BACK_ROUTES: readonly Route[] = [
  postPress('fix', fix),
  postPress('redo', redo, { access: REDO_POST_ACCESS }),
  postPress('redo/ok', redoOk),
]

/** What the Maker asks for needs no OK of theirs. */
export function startRedo(call: PageCall, post: Post, version: PostVersion, note: string) {
  const { service, person } = call
  requirePresentMaker(call, post)
  const remaker = remakerOf(call, post)
  const asked = {
    id: randomUUID(),
    by: person.id,
    note,
    at: nowOf(call),
    waits: null,
    ok: remaker.makerId === person.id,
  }
  changeVersion(call, version, { redo: asked, recipeChange: null })
  return {
    ...sendBack(call, post, remaking(remaker, { kind: 'redo', redoId: asked.id, note, approved: asked.ok })),
    version: version.number + 1,
    redoId: asked.id,
    note,
    ok: asked.ok,
    maker: whoOf(service.store, remaker.makerId),
  }
}

/** A Post that has no Maker gets whoever can make it. */
export function requirePresentMaker(call: PageCall, post: Post): void {
  const { service, session } = call
  if (post.makerId === null && remakePlace(service, post, session.computerId).startsWith('here')) return
  if (sheetMaker(call.service, post, call.person.id) === 'gone') refusePost(call, post, 'no_maker')
}

function fix(call: PageCall, post: Post): Answer {
  requirePresentMaker(call, post)
  requireMaker(call, post)
  const version = waitingVersion(call, post)
  if (!version.fix?.id) refusePost(call, post, 'no_fix')
  changeVersion(call, version, { fix: { ...version.fix, started: true } })
  return ok({
    ...sendBack(call, post, remaking(remakerOf(call, post), { kind: 'fix', fixId: version.fix.id })),
    version: version.number,
  })
}

function redo(call: PageCall, post: Post): Answer {
  const version = waitingVersion(call, post)
  const note = cleanRedoNote(fieldsOf(call.body).note)
  if (!note.ok) invalid([{ field: 'note', rule: note.rule }])
  return ok(startRedo(call, post, version, note.value))
}

function redoOk(call: PageCall, post: Post): Answer {
  const { service } = call
  requirePresentMaker(call, post)
  requireMaker(call, post)
  const { id, state, making } = post
  const version = latestVersion(service.store, id)
  if (state !== 'changes_requested' || !version) refusePost(call, post, 'not_remaking')
  const inMaking = version.number + 1
  if (inMaking !== fieldsOf(call.body).version) refusePost(call, post, 'version_changed')
  if (!version.redo || making?.work.kind !== 'redo') refusePost(call, post, 'no_redo')
  if (version.redo.ok || !version.redo.waits) refusePost(call, post, 'not_waiting_for_ok')
  changeVersion(call, version, { redo: { ...version.redo, ok: true } })
  changePost(service, post, { making: { ...making, work: { ...making.work, approved: true } } })
  settle(
    service,
    { pageId: post.pageId, event: 'waiting_for_cost_approval', about: id },
    call.person.id,
    false,
  )
  return ok({ id, state, version: inMaking, redoId: version.redo.id, okAt: nowOf(call) })
}

function sendBack(call: PageCall, post: Post, changes: Partial<Post>) {
  const { service, person } = call
  const { id, state } = movePost(
    service,
    post,
    'changes_requested',
    { ...changes, heldBack: null },
    person.id,
  )
  return { id, state, startedAt: nowOf(call), startedBy: whoOf(service.store, person.id) }
}

function changeVersion(
  { service }: PageCall,
  { postId, number }: PostVersion,
  change: Partial<PostVersion>,
): void {
  service.store.change(postVersions, { postId, number }, change)
}
