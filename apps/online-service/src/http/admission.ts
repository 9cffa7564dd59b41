import { accessAtLeast, type MemberAccess } from '@vellora/records/people/page.ts'
import { notFound, refuse } from '../base/refusal.ts'
import { memberAccess, type Page, pages } from '../domain/pages.ts'
import { people } from '../domain/people/people.ts'
import { computers, sessionOf } from '../domain/people/sessions.ts'
import type { Answer } from './answer.ts'
import type { ComputerCall, OpenCall, PageCall, PersonCall, Route } from './route.ts'

/** Refuses a caller whom the route does not admit. Returns the handler, bound to all that it may know of the call. */
export function admit(route: Route, call: OpenCall): () => Answer | Promise<Answer> {
  switch (route.access) {
    case 'open':
      return () => route.answer(call)
    case 'signed_link': {
      const holder = call.service.links.holderOf(call.url)
      if (!holder || !memberAccess(call.service, holder.pageId, holder.personId)) refuse(403, 'link_ended')
      return () => route.answer(call)
    }
    case 'person': {
      const admitted = signedIn(call)
      return () => route.answer(admitted)
    }
    case 'computer': {
      const admitted = onComputer(signedIn(call))
      return () => route.answer(admitted)
    }
    default: {
      const admitted = onPage(signedIn(call), call.path('pageId'), route.access)
      return () => route.answer(admitted)
    }
  }
}

export function signedIn<Call extends Pick<OpenCall, 'service' | 'request'>>(call: Call) {
  const token = /^Bearer (\S+)$/i.exec(call.request.headers.authorization ?? '')?.[1]
  const session = token && sessionOf(call.service, token)
  const person = session && call.service.store.find(people, { id: session.personId })
  if (!session || !person) refuse(401, 'not_signed_in')
  return { ...call, session, person }
}

/** For routes whose path does not name the Page, or that touch a second one. */
export function pageFor(
  { service, person }: Pick<PersonCall, 'service' | 'person'>,
  pageId: string,
  needed: MemberAccess,
): { readonly page: Page; readonly access: MemberAccess } {
  const page = service.store.find(pages, { id: pageId }) ?? notFound()
  const access = memberAccess(service, pageId, person.id)
  if (!access || !accessAtLeast(access, needed)) refuse(403, 'forbidden')
  return { page, access }
}

function onPage(call: PersonCall, pageId: string, needed: MemberAccess): PageCall {
  return { ...call, ...pageFor(call, pageId, needed) }
}

function onComputer(call: PersonCall): ComputerCall {
  const { computerId } = call.session
  const computer = computerId && call.service.store.find(computers, { id: computerId })
  if (!computer) refuse(409, 'not_a_computer')
  return { ...call, computer }
}
