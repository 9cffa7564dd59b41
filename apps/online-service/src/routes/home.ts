import { readOnce } from '../base/read-once.ts'
import { pageLine, pagesOf } from '../domain/pages.ts'
import { makingOff } from '../domain/people/sessions.ts'
import { homePosts } from '../domain/posts/home-posts.ts'
import { type Answer, ok } from '../http/answer.ts'
import type { Area, PersonCall } from '../http/route.ts'

export const homeArea: Area = {
  routes: [{ method: 'GET', path: '/home', access: 'person', answer: home }],
}

function home({ service: asked, person, session }: PersonCall): Answer {
  // Hundreds of Posts have the same few Makers.
  const service = { ...asked, store: readOnce(asked.store) }
  const { computerId } = session
  const offOn = new Set(
    computerId === null ? [] : service.store.list(makingOff, { computerId }).map(({ pageId }) => pageId),
  )
  const pages = pagesOf(service.store, person.id).map(({ page, access }) => ({
    ...pageLine(page),
    timeZone: page.timeZone,
    access,
    making: !offOn.has(page.id),
  }))
  return ok({ pages, posts: pages.flatMap(({ id }) => homePosts(service, id, session)) })
}
