import type { MemberAccess } from '@vellora/records/people/page.ts'
import { refuse } from '../../base/refusal.ts'
import { asOwnChange } from '../../domain/posts/own-changes.ts'
import { pipelineOfPost } from '../../domain/posts/post-sheet.ts'
import { type Post, postOn } from '../../domain/posts/posts.ts'
import type { Answer } from '../../http/answer.ts'
import type { PageCall, Route } from '../../http/route.ts'

type PostAnswer = (call: PageCall, post: Post) => Answer

/** An Editor's press on a Post: all of its writes are kept, or none. */
export function postPress(
  name: string,
  answer: PostAnswer,
  more: Partial<Pick<Route, 'method' | 'body'> & { access: MemberAccess }> = {},
): Route {
  return {
    method: 'POST',
    path: `/pages/{pageId}/posts/{postId}/${name}`,
    access: 'editor',
    answer: call => {
      const post = postAsked(call)
      const press = () => answer(call, post)
      return call.service.store.transaction(() => asOwnChange(call.service, post.id, call.person.id, press))
    },
    ...more,
  }
}

export function postAsked({ service, page, path }: PageCall): Post {
  return postOn(service.store, page.id, path('postId'))
}

/** Refuses with where the Post stands now. Only its Maker may do some things, which is a 403 for the others. */
export function refusePost(
  { service }: PageCall,
  post: Post,
  code: string,
  facts: Readonly<Record<string, unknown>> | false = {},
): never {
  const trial = post.trial && { trial: true, format: pipelineOfPost(service.store, post).format }
  refuse(code === 'not_maker' ? 403 : 409, code, { state: post.state, ...trial, ...facts })
}

/** From any of the Maker's Computers, unlike the reports of a making. */
export function requireMaker(call: PageCall, post: Post): void {
  if (post.makerId !== null && post.makerId !== call.person.id) refusePost(call, post, 'not_maker')
}

export function nowOf({ service }: PageCall): string {
  return new Date(service.now()).toISOString()
}
