import { fieldsOf, typedText } from '@vellora/records/core/parsed.ts'
import {
  BROWSER_HEADER,
  PHONE_PAGE_URL,
  type Phone,
  phoneCodeMinutes,
} from '@vellora/records/people/phone.ts'
import { notFound, refuse } from '../base/refusal.ts'
import { hashToken, newToken } from '../base/secrets.ts'
import type { Service } from '../base/service-context.ts'
import { people } from '../domain/people/people.ts'
import {
  type Computer,
  computers,
  endSessions,
  phoneCodes,
  sessions,
  startSession,
} from '../domain/people/sessions.ts'
import { type Answer, created, done, ok } from '../http/answer.ts'
import type { Area, OpenCall, PersonCall } from '../http/route.ts'

/** The phones and Computers that a person is signed in on. */
export const devicesArea: Area = {
  routes: [
    { method: 'POST', path: '/phones/codes', access: 'person', answer: newPhoneCode },
    { method: 'POST', path: '/phones', access: 'open', answer: signPhoneIn },
    { method: 'GET', path: '/phones', access: 'person', answer: phones },
    { method: 'DELETE', path: '/phones/{phoneId}', access: 'person', answer: removePhone },
    { method: 'GET', path: '/computers', access: 'person', answer: otherComputers },
    { method: 'DELETE', path: '/computers/{computerId}', access: 'person', answer: signComputerOut },
  ],
}

function newPhoneCode({ service, person, session }: PersonCall): Answer {
  const code = newToken()
  const expiresAt = service.now() + phoneCodeMinutes * 60_000
  service.store.remove(phoneCodes, { personId: person.id })
  service.store.insert(phoneCodes, {
    personId: person.id,
    codeHash: hashToken(code),
    expiresAt,
    sessionId: session.id,
  })
  return created({ address: `${PHONE_PAGE_URL}#code=${code}`, expiresAt: new Date(expiresAt).toISOString() })
}

/** What the Phone page does with the code it was opened with. */
function signPhoneIn({ service, body, request }: OpenCall): Answer {
  const { person, computerId } = whoAskedFor(service, typedText(fieldsOf(body).code))
  const phone = phoneOf(request.headers['user-agent'] ?? '')
  const opening = request.headers[BROWSER_HEADER]
  const browserOf = opening === undefined ? null : computerId
  // A Vellora that crashed could not sign its page out.
  if (browserOf && opening === 'first')
    endSessions(service, service.store.list(sessions, { personId: person.id, browserOf }))
  return created({ token: startSession(service, person, { ...phone, phoneWay: 'qr', browserOf }) })
}

function whoAskedFor(service: Service, code: string) {
  const codeHash = hashToken(code)
  const kept = service.store.find(phoneCodes, { codeHash })
  const person = kept && service.store.find(people, { id: kept.personId })
  if (!person || kept.expiresAt <= service.now()) refuse(403, 'code_ended')
  service.store.remove(phoneCodes, { codeHash })
  const asked = kept.sessionId && service.store.find(sessions, { id: kept.sessionId })
  return { person, computerId: asked ? asked.computerId : null }
}

function phoneOf(browser: string): { readonly phoneName: string; readonly phonePlatform: Phone['platform'] } {
  if (/iPhone/.test(browser)) return { phoneName: 'iPhone', phonePlatform: 'iphone' }
  if (/Android/.test(browser)) return { phoneName: 'Android phone', phonePlatform: 'android' }
  return { phoneName: 'Phone', phonePlatform: 'other' }
}

function phones({ service, person }: PersonCall): Answer {
  const found = service.store.list(sessions, { personId: person.id, computerId: null }, 'startedAt, id')
  return ok({
    phones: found.map(({ id, phoneName, phonePlatform, phoneWay, startedAt, lastUsedAt }) => ({
      id,
      name: phoneName,
      platform: phonePlatform,
      way: phoneWay,
      addedAt: startedAt,
      lastUsedAt,
    })),
  })
}

function removePhone({ service, person, path }: PersonCall): Answer {
  const phone = service.store.list(sessions, { id: path('phoneId'), personId: person.id, computerId: null })
  return endSessions(service, phone) > 0 ? done() : notFound()
}

function otherComputers({ service, person, session }: PersonCall): Answer {
  const signedIn = new Set(
    service.store.list(sessions, { personId: person.id }).map(({ computerId }) => computerId),
  )
  const isOther = ({ id }: Computer) => signedIn.has(id) && id !== session.computerId
  const found = service.store.list(computers, { personId: person.id }, 'lastSeenAt DESC, id').filter(isOther)
  return ok({ computers: found.map(({ id, name, lastSeenAt }) => ({ id, name, lastSeenAt })) })
}

function signComputerOut({ service, person, path }: PersonCall): Answer {
  const open = service.store.list(sessions, { personId: person.id, computerId: path('computerId') })
  return endSessions(service, open) > 0 ? done() : notFound()
}
