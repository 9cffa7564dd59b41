import {
  type AccountsReport,
  checkAccounts,
  isAppVersion,
  type PageComputer,
} from '@vellora/records/accounts/computers.ts'
import { heygenExpiryWarning, heygenKeyExpiry } from '@vellora/records/accounts/heygen-key.ts'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { canMakePosts, MAKE_POSTS_ACCESS } from '@vellora/records/people/members.ts'
import { normalizeTimeZone } from '@vellora/records/people/page.ts'
import type { Store } from '../base/database.ts'
import { invalid, refuse, valid } from '../base/refusal.ts'
import { hashToken } from '../base/secrets.ts'
import { COMPUTER_REPORT_TABLES, COMPUTER_TIME_ZONES, computerReports } from '../domain/computer-reports.ts'
import { type News, notifications, notify, settle } from '../domain/notifications.ts'
import { members } from '../domain/pages.ts'
import { people } from '../domain/people/people.ts'
import { computers, makingOff, sessions } from '../domain/people/sessions.ts'
import { type Answer, done, ok } from '../http/answer.ts'
import type { Area, ComputerCall, PageCall } from '../http/route.ts'

/** Which Computers are online, what they have, and which Pages they make Posts for. */
export const computersArea: Area = {
  routes: [
    { method: 'POST', path: '/computer/heartbeat', access: 'computer', answer: heartbeat },
    { method: 'GET', path: '/pages/{pageId}/computers', access: 'viewer', answer: listComputers },
    { method: 'POST', path: '/pages/{pageId}/making', access: MAKE_POSTS_ACCESS, answer: setMaking },
  ],
  migrations: { area: 'computers', scripts: [COMPUTER_REPORT_TABLES, COMPUTER_TIME_ZONES] },
}

function heartbeat(call: ComputerCall): Answer {
  const { service, person, computer, body } = call
  const { store, now } = service
  const { appVersion, language, timeZone: typedZone } = fieldsOf(body)
  if (!isAppVersion(appVersion)) invalid(['`appVersion` is not a version of Vellora.'])
  const accounts = valid(checkAccounts(body))
  const timeZone = normalizeTimeZone(typedZone) ?? null
  const computerId = computer.id
  const before = store.find(computerReports, { computerId })?.accounts
  store.transaction(() => {
    store.change(computers, { id: computerId }, { lastSeenAt: new Date(now()).toISOString() })
    store.remove(computerReports, { computerId })
    store.insert(computerReports, { computerId, appVersion, accounts, timeZone })
    if (language === 'en' || language === 'he') store.change(people, { id: person.id }, { language })
  })
  if (defaultAiState(before) !== defaultAiState(accounts)) notifyOfAiAccount(call, before, accounts)
  notifyOfHeygenKey(call, accounts)
  return done()
}

/** One Notification when the account that makes Posts loses its sign-in; signing in again settles it. */
function notifyOfAiAccount(
  call: ComputerCall,
  before: AccountsReport | undefined,
  after: AccountsReport,
): void {
  const { service, person, computer } = call
  const news = { event: 'ai_account_signed_out', about: computer.id } as const
  if (defaultAiState(after) === 'connected') {
    for (const { pageId } of service.store.list(members, { personId: person.id })) {
      settle(service, { ...news, pageId }, null)
    }
  } else if (defaultAiState(before) === 'connected' && defaultAiState(after) === 'signed_out') {
    notifyMaker(call, news)
  }
}

/** One Notification when the HeyGen key is about to end, which goes on counting its days; a new key settles it. */
function notifyOfHeygenKey(call: ComputerCall, { tools }: AccountsReport): void {
  const { service, computer } = call
  const { store, live, now } = service
  const news = { event: 'tool_account_sign_in_expired', about: computer.id } as const
  const notice = store.find(notifications, { ...news, settled: false })
  const heygen = tools.find(({ tool }) => tool === 'heygen')
  const { state, days } = heygenKeyExpiry(heygen?.keyExpiresAt ?? null, now())
  if (state === 'soon') {
    const detail = heygenExpiryWarning(days)
    if (!notice) notifyMaker(call, { ...news, detail })
    else if (notice.detail !== detail) {
      store.change(notifications, { id: notice.id }, { detail })
      live.changed(notice.pageId, 'notifications')
    }
  } else if (notice && state !== 'ended' && heygen?.state !== 'sign_in_ended') {
    settle(service, { ...news, pageId: notice.pageId }, null)
  }
}

/** Notifies whoever makes Posts on this Computer, in the name of the first Page that it makes them for. */
function notifyMaker({ service, person, computer }: ComputerCall, news: Omit<News, 'pageId' | 'to'>): void {
  const madeFor = service.store
    .list(members, { personId: person.id }, 'joinedAt, pageId')
    .find(({ pageId, access }) => canMakePosts(access) && isMaking(service.store, computer.id, pageId))
  if (madeFor) notify(service, { ...news, pageId: madeFor.pageId, to: [person.id] })
}

/** The Computers on which the Page's Members are signed in. */
function listComputers({ service: { store }, person, page, session }: PageCall): Answer {
  const listed = store
    .list(members, { pageId: page.id }, 'joinedAt, personId')
    .flatMap(({ personId, access }) =>
      store
        .list(computers, { personId }, 'name, id')
        .filter(({ id }) => store.count(sessions, { computerId: id }) > 0)
        .map(({ id, name, lastSeenAt }): PageComputer => {
          const { appVersion = null, accounts = null } = store.find(computerReports, { computerId: id }) ?? {}
          const making = canMakePosts(access) && isMaking(store, id, page.id)
          return {
            // Whoever knows a Computer's own id counts as its person when passwords are guessed.
            id: personId === person.id ? id : hashToken(id),
            userId: personId,
            name,
            lastSeenAt,
            appVersion,
            accounts,
            making,
            isThis: id === session.computerId,
          }
        }),
    )
  return ok({ computers: listed })
}

function setMaking({ service: { store, live }, page, session: { computerId }, body }: PageCall): Answer {
  const { making } = fieldsOf(body)
  if (typeof making !== 'boolean') invalid([{ field: 'making', rule: 'invalid' }])
  if (computerId === null) refuse(409, 'no_computer')
  const row = { computerId, pageId: page.id }
  if (making) store.remove(makingOff, row)
  else if (isMaking(store, computerId, page.id)) store.insert(makingOff, row)
  live.changed(page.id, 'page')
  return ok({ making })
}

function isMaking(store: Store, computerId: string, pageId: string): boolean {
  return store.count(makingOff, { computerId, pageId }) === 0
}

function defaultAiState(accounts: AccountsReport | undefined) {
  return accounts?.ai.find(account => account.default)?.state
}
