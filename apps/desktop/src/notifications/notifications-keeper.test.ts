/*
 * Runs the bell's keeper against a real test service and against one with scripted answers. The
 * first two tests follow news over live sockets to the bell, to pop-ups and to a second computer.
 * The others go through pressedBell, which has no socket, to hold back or refuse a press and check
 * what the bell shows meanwhile and afterwards.
 */
import { notify } from '@vellora/online-service/domain/notifications.ts'
import { testService } from '@vellora/online-service/fixtures/test-service.ts'
import type { BellState } from '@vellora/records/notifications/notification-bell.ts'
import { expect, onTestFinished, test, vi } from 'vitest'
import { startTestService, type TestAnswer } from '../session/fixtures/test-service.ts'
import { testSession } from '../session/fixtures/test-session.ts'
import { openLiveSocket } from '../session/live-socket.ts'
import { createNotificationsKeeper } from './notifications-keeper.ts'
import { createPopUpKeeper, type PopUp } from './pop-up-keeper.ts'

const PAGE = { id: 'page', name: 'Hollow Bakery', colour: '#5b3fd9', logo: null }
const NEWS = { id: 'n1', page: PAGE, event: 'post_failed', createdAt: '2026-05-04T09:00:00.000Z' }
const INVITATION = {
  id: 'i1',
  page: { ...PAGE, id: 'other' },
  access: 'editor',
  sentAt: '2026-05-04T09:00:00.000Z',
  expiresAt: '2026-05-11T09:00:00.000Z',
}
const BELL: TestAnswer = {
  status: 200,
  json: { pages: [PAGE], notifications: [NEWS], invitations: [INVITATION] },
}

/**
 * Flattens the bell for short comparisons: Notifications first as read or unread, then Invitation
 * ids. Before the bell is ready it gives the phase, so waiting for an empty list also waits for
 * the first good read.
 */
function shown(state: BellState) {
  if (state.phase !== 'ready') return state.phase
  return [
    ...state.notifications.map(({ read }) => (read ? 'read' : 'unread')),
    ...state.invitations.map(({ id }) => id),
  ]
}

/** A bell over a service whose answers to presses the test gives. */
async function pressedBell(answerTo: (route: string) => TestAnswer | Promise<TestAnswer>) {
  // The bell's own read gets the same BELL whatever was pressed, with n1 unread. A press that
  // shows n1 as read is therefore undone by the next read that counts.
  const { address: baseUrl } = await startTestService(({ route }) =>
    route === 'GET /notifications' ? BELL : answerTo(route),
  )
  const session = testSession()
  const onJoinedPage = vi.fn()
  // No socket, so that only a press has the bell read again.
  const listen = () => ({ close: () => {} })
  const bell = createNotificationsKeeper({ baseUrl, session, listen, onJoinedPage })
  onTestFinished(bell.stop)
  // The first read must be in before a test presses, because a press changes only a bell that is
  // ready.
  await bell.refresh()
  return { bell, session, onJoinedPage }
}

test('news reaches the bell and the desktop by itself, and what the person presses holds', async () => {
  const { address: baseUrl, service, ask, join, makePage } = await testService()
  const noa = join('noa')
  const dana = join('dana')
  const pageId = await makePage(noa, 'Hollow Bakery')
  const danasPage = await makePage(dana, 'Rye')
  const session = testSession(noa.token)
  const onJoinedPage = vi.fn()
  const bell = createNotificationsKeeper({ baseUrl, session, listen: openLiveSocket, onJoinedPage })
  onTestFinished(bell.stop)
  const popUps: PopUp[] = []
  const { stop } = createPopUpKeeper({
    baseUrl,
    session,
    bell,
    show: popUp => popUps.push(popUp),
    language: () => 'en',
  })
  onTestFinished(stop)
  // Waits for an empty but ready bell, so the Notification made below arrives as news and is not
  // part of the first read.
  await vi.waitFor(() => expect(shown(bell.state())).toEqual([]))

  const post = { id: 'post', name: 'Rye at dawn', slotAt: '2026-05-04T09:00:00.000Z' }
  notify(service, { event: 'post_needs_approval', pageId, to: [noa.id], post })
  await vi.waitFor(() => expect(popUps).toHaveLength(1))
  expect(popUps).toMatchObject([{ pageId, postId: 'post', body: expect.stringMatching(/^Hollow Bakery: /) }])

  // A pop-up carries the id of its Notification, so it can be marked read directly.
  expect(await bell.markRead(popUps[0]?.id ?? '')).toEqual({ ok: true })
  const invite = { to: 'noa', access: 'editor' }
  await ask('POST', `/pages/${danasPage}/invitations`, { ...dana, json: invite })
  await bell.refresh()
  expect(shown(bell.state())).toEqual(['read', expect.any(String)])

  const state = bell.state()
  const invitationId = state.phase === 'ready' ? state.invitations[0]?.id : undefined
  expect(await bell.acceptInvitation(invitationId ?? '')).toEqual({ ok: true })
  expect(onJoinedPage).toHaveBeenCalledOnce()
  await bell.refresh()
  expect(bell.state()).toMatchObject({ pages: [{ id: pageId }, { id: danasPage }], invitations: [] })
})

test('what is read on one computer is read on the others', async () => {
  const { address: baseUrl, service, join, makePage } = await testService()
  const noa = join('noa')
  const pages = [await makePage(noa, 'Hollow Bakery'), await makePage(noa, 'Slow Garden')]
  // Two keepers with the same token stand for one person at two computers.
  const [here, there] = [1, 2].map(() => {
    const bell = createNotificationsKeeper({
      baseUrl,
      session: testSession(noa.token),
      listen: openLiveSocket,
    })
    onTestFinished(bell.stop)
    return bell
  })
  for (const pageId of pages) notify(service, { event: 'post_published', pageId, to: [noa.id] })
  await vi.waitFor(() => expect(there && shown(there.state())).toEqual(['unread', 'unread']))

  const state = there?.state()
  // Marks only the first of the two on one side, so the other side must go from two unread to one
  // read and one unread before markAllRead.
  await here?.markRead(state?.phase === 'ready' ? (state.notifications[0]?.id ?? '') : '')
  await vi.waitFor(() => expect(there && shown(there.state())).toEqual(['read', 'unread']))
  await here?.markAllRead()
  await vi.waitFor(() => expect(there && shown(there.state())).toEqual(['read', 'read']))
})

test('a press shows at once, no read that raced it counts, and a refused one is put back', async () => {
  const answer = Promise.withResolvers<TestAnswer>()
  const { bell } = await pressedBell(() => answer.promise)
  // This read overlaps the press, whose answer is still held back. Its BELL says n1 is unread, so
  // if it counted, the entry would flip back while the press is in flight. Once the 500 arrives
  // the keeper reads again, and that read does put n1 back to unread.
  const racing = bell.refresh()
  const pressed = bell.markRead('n1')
  await racing
  expect(shown(bell.state())).toEqual(['read', 'i1'])
  answer.resolve({ status: 500 })
  expect(await pressed).toEqual({ ok: false, message: 'Vellora could not mark that read. Try again.' })
  await vi.waitFor(() => expect(shown(bell.state())).toEqual(['unread', 'i1']))
})

test('a press that outlives its person leaves the next one a bell', async () => {
  const answer = Promise.withResolvers<TestAnswer>()
  const { bell, session } = await pressedBell(() => answer.promise)
  const pressed = bell.markAllRead()
  // The press is still unanswered at sign-out. Its count must be dropped there, or the next
  // person's refresh would be taken for one that raced a change and the bell would never become
  // ready. The late 204 then belongs to nobody.
  session.signOut()
  expect(await bell.markAllRead()).toEqual({ ok: false, message: 'You are not signed in.' })
  session.signIn()
  await bell.refresh()
  expect(shown(bell.state())).toEqual(['unread', 'i1'])
  answer.resolve({ status: 204 })
  await pressed
})

// BELL lists only the Page called page, while i1 is for the Page called other. So `used` stays a
// refusal, but `already_member` counts as joined without the Page being in the list. `constructor`
// is a name that plain objects inherit, and must get the general sentence, not an inherited
// function.
test.each([
  ['already_member', undefined],
  ['used', 'That invitation was already used.'],
  ['constructor', "That invitation can't be accepted any more."],
])('an Invitation refused as %s answers %j', async (reason, message) => {
  const { bell, onJoinedPage } = await pressedBell(() => ({ status: 409, json: { reason } }))
  expect(await bell.acceptInvitation('i1')).toEqual(message ? { ok: false, message } : { ok: true })
  expect(onJoinedPage).toHaveBeenCalledTimes(message ? 0 : 1)
})

// The 401 answers the press, not a read, and still has to take the whole bell back to idle.
test('a session that is over ends the bell, and the person is asked to sign in', async () => {
  const { bell } = await pressedBell(() => ({ status: 401, json: { error: 'not_signed_in' } }))
  expect(await bell.markRead('n1')).toEqual({ ok: false, message: 'You are signed out. Sign in again.' })
  expect(bell.state()).toEqual({ phase: 'idle' })
})
