import { isMakingState } from '@vellora/records/making/paid/tool-pause.ts'
import { MAKE_POSTS_ACCESS } from '@vellora/records/people/members.ts'
import { BEING_MADE_STATES } from '@vellora/records/posts/post-states.ts'
import { notFound, refuse } from '../../base/refusal.ts'
import type { Service } from '../../base/service-context.ts'
import { makingOff } from '../../domain/people/sessions.ts'
import { leaveWait } from '../../domain/posts/look-again.ts'
import { type Post, posts, versionInMaking } from '../../domain/posts/posts.ts'
import { pageFor } from '../../http/admission.ts'
import type { PageCall, PersonCall } from '../../http/route.ts'

/** The Post that a call names, for its Maker on the Computer that picked it up. */
export function makersPost(call: PersonCall | PageCall, postId = call.path('postId')): Post {
  const post = editorsPost(call, postId)
  if (post.makerId === null) refuse(409, 'not_making', { state: post.state })
  if (post.makerId !== call.person.id || post.computerId !== call.session.computerId) {
    refuse(403, 'not_maker', { state: post.state })
  }
  return post
}

/** The Post that a call names, for who may make the Posts of its Page. */
export function editorsPost(call: PersonCall | PageCall, postId = call.path('postId')): Post {
  const post = call.service.store.find(posts, { id: postId }) ?? notFound()
  if ('page' in call && call.page.id !== post.pageId) notFound()
  pageFor(call, post.pageId, MAKE_POSTS_ACCESS)
  return post
}

/** Whether its Computer may be at work on a Post, be it to try again what it waits for. */
export function isInMaking({ state, wait }: Post): boolean {
  return isMakingState(state) || wait?.triedNow === true
}

export function requireMaking(post: Post): void {
  if (!isInMaking(post)) refuse(409, 'not_making', { state: post.state })
}

/** The Post of a call that takes its making further. One that was tried again in a wait leaves that. */
export function postInMaking(service: Service, post: Post) {
  const { state, wait } = post
  if (isMakingState(state)) return { ...post, state }
  if (!wait?.triedNow) refuse(409, 'not_making', { state })
  return { ...leaveWait(service, post, wait), state: wait.back }
}

/** The Version in the path, which has to be the one that is being made; what its steps made counts in a wait too. */
export function versionMade({ service, path }: PersonCall, post: Post): number {
  const version = Number(path('version'))
  if (!BEING_MADE_STATES.includes(post.state)) refuse(409, 'not_making', { state: post.state })
  if (version !== versionInMaking(service.store, post.id)) refuse(409, 'wrong_version', { state: post.state })
  return version
}

/** The Computer of this session, if it may make Posts for the Page. */
export function makingComputer({ service, page, session }: PageCall): string {
  const { computerId } = session
  if (computerId === null) refuse(409, 'no_computer')
  if (service.store.count(makingOff, { computerId, pageId: page.id }) > 0) refuse(409, 'making_off')
  return computerId
}

export function makerOf({ service, person }: PageCall, computerId: string) {
  return { makerId: person.id, computerId, pickedUpAt: new Date(service.now()).toISOString() }
}
