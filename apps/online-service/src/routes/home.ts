import { type Answer, ok } from '../frame/answer.ts'
import type { PersonCall } from '../frame/route.ts'
import type { Area } from '../frame/service-context.ts'
import { pageLine, pagesOf } from '../store/pages.ts'
import { makingOff } from '../store/people/sessions.ts'
import { homePosts } from '../store/posts/home-posts.ts'

export const homeArea: Area = {
  routes: [{ method: 'GET', path: '/home', access: 'person', answer: home }],
}

function home({ service, person, session }: PersonCall): Answer {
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
