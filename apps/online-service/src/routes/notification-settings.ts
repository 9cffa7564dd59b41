import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { EMAIL_ROWS, notificationChoice } from '@vellora/records/notifications/notification-choices.ts'
import { POP_UP_EVENTS } from '@vellora/records/notifications/notification-pop-up.ts'
import { PHONE_PUSH_EVENTS } from '@vellora/records/notifications/phone-push.ts'
import { refuse } from '../base/refusal.ts'
import { notificationChoices, wants } from '../domain/notifications.ts'
import { type Answer, ok } from '../http/answer.ts'
import type { Area, PersonCall } from '../http/route.ts'

const EVENTS = {
  email: EMAIL_ROWS.map(({ event }) => event),
  popUp: POP_UP_EVENTS,
  phonePush: PHONE_PUSH_EVENTS,
}
const WAYS = ['email', 'popUp', 'phonePush'] as const

export const notificationSettingsArea: Area = {
  routes: [
    { method: 'GET', path: '/notification-settings', access: 'person', answer: choices },
    { method: 'PUT', path: '/notification-settings/{event}', access: 'person', answer: choose },
  ],
}

function choices({ service, person }: PersonCall): Answer {
  const tables = WAYS.map(way => [
    way,
    Object.fromEntries(EVENTS[way].map(event => [event, wants(service.store, person.id, way, event)])),
  ])
  return ok(Object.fromEntries(tables))
}

function choose({ service, person, path, body }: PersonCall): Answer {
  const event = path('event')
  const choice = notificationChoice(event, fieldsOf(body))
  if (!choice.ok) refuse(400, choice.rule)
  for (const way of WAYS) {
    const isOn = choice.value[way]
    if (isOn === undefined) continue
    service.store.remove(notificationChoices, { personId: person.id, way, event })
    service.store.insert(notificationChoices, { personId: person.id, way, event, isOn })
  }
  return ok({ event })
}
