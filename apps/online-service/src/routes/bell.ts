import { POP_UP_EVENTS } from '@vellora/records/notifications/notification-pop-up.ts'
import { readOnce } from '../base/read-once.ts'
import { notFound } from '../base/refusal.ts'
import type { Service } from '../base/service-context.ts'
import {
  askingNews,
  forgetOldNews,
  givenPopUps,
  NOTIFICATION_INDEXES,
  NOTIFICATION_TABLES,
  type NotificationRow,
  newestNews,
  notificationAnswer,
  notifications,
  wants,
} from '../domain/notifications.ts'
import { memberAccess, pageLine, pages, pagesOf } from '../domain/pages.ts'
import { invitationsFor } from '../domain/people/invitations.ts'
import { whoOf } from '../domain/people/people.ts'
import { type Answer, done, ok } from '../http/answer.ts'
import type { Area, ComputerCall, PersonCall } from '../http/route.ts'

const NEWEST_SHOWN = 200
/** A Vellora remembers so many as seen. */
const MOST_SHOWN = 500

export const bellArea: Area = {
  routes: [
    { method: 'GET', path: '/notifications', access: 'person', answer: bell },
    { method: 'POST', path: '/notifications/{notificationId}/read', access: 'person', answer: markRead },
    { method: 'POST', path: '/notifications/read-all', access: 'person', answer: markAllRead },
    { method: 'POST', path: '/notifications/pop-ups', access: 'computer', answer: popUps },
  ],
  migrations: { area: 'notifications', scripts: [NOTIFICATION_TABLES, NOTIFICATION_INDEXES] },
  timePasses: forgetOldNews,
}

function bell(call: PersonCall): Answer {
  const { service, person } = call
  // Hundreds of Notifications are about the same few Pipelines.
  const store = readOnce(service.store)
  const invitations = invitationsFor(service, person).flatMap(invitation => {
    const page = store.find(pages, { id: invitation.pageId })
    if (!page || memberAccess(service, page.id, person.id)) return []
    const { id, access, sentBy, sentAt, expiresAt } = invitation
    return [{ id, page: pageLine(page), access, invitedBy: whoOf(store, sentBy), sentAt, expiresAt }]
  })
  return ok({
    pages: pagesOf(store, person.id).map(({ page }) => pageLine(page)),
    notifications: newsOf(call).map(row => notificationAnswer(store, row)),
    invitations,
  })
}

/** What still asks for something comes first when there is too much, and all of it stands by its time. */
function newsOf({ service, person }: PersonCall): readonly NotificationRow[] {
  const asking = askingNews(service, person.id, MOST_SHOWN)
  const isAsking = new Set(asking.map(({ id }) => id))
  const others = newestNews(service.store, person.id, NEWEST_SHOWN).filter(({ id }) => !isAsking.has(id))
  return [...asking, ...others]
    .slice(0, MOST_SHOWN)
    .toSorted((a, b) => Date.parse(b.createdAt) - Date.parse(a.createdAt))
}

function markRead({ service, person, path }: PersonCall): Answer {
  const read = readNews(service, { id: path('notificationId'), personId: person.id })
  return read > 0 ? done() : notFound()
}

function markAllRead({ service, person }: PersonCall): Answer {
  readNews(service, { personId: person.id, read: false })
  return done()
}

/** The person's other Computers hear of it too. */
function readNews({ store, live }: Service, which: Partial<NotificationRow>): number {
  const news = store.list(notifications, which)
  store.change(notifications, which, { read: true })
  for (const pageId of new Set(news.map(row => row.pageId))) live.changed(pageId, 'notifications')
  return news.length
}

/** Each pop-up is given once to each of a person's Computers. */
function popUps(call: ComputerCall): Answer {
  const { service, person, computer } = call
  const { store } = service
  const given = new Set(store.list(givenPopUps, { computerId: computer.id }).map(row => row.notificationId))
  const fresh = newestNews(store, person.id, NEWEST_SHOWN).filter(
    ({ id, event, read, settled }) =>
      !read &&
      !settled &&
      !given.has(id) &&
      POP_UP_EVENTS.some(popUp => popUp === event) &&
      wants(store, person.id, 'popUp', event),
  )
  store.transaction(() => {
    for (const { id } of fresh) store.insert(givenPopUps, { notificationId: id, computerId: computer.id })
  })
  return ok({ popUps: fresh.map(row => notificationAnswer(store, row)) })
}
