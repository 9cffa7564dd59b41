import { expect, test } from 'vitest'
import { addWords, spokenIn } from '../core/words.ts'
import { CLIP_EXPIRED_LINE, CLIP_NEEDS_APPROVAL_LINE } from '../footage/clip/clip.ts'
import { TRIAL_POST_SLOT } from '../posts/post-slot.ts'
import { bellEntries, entryOfNotification, notificationAge } from './bell-entries.ts'
import { readBell, readNotification } from './notification-bell.ts'

const NOW = Date.parse('2025-03-05T12:00:00Z')
const ME = { id: 'u1', username: 'ana' }
const PAGE = { id: 'p1', name: 'Bakery', colour: '#5b3fd9', logo: null }
const POST = { id: 'post1', name: 'Rye', slotAt: '2025-03-06T09:30:00Z' }

function entryOf(event: string, more: object = {}) {
  const createdAt = '2025-03-05T11:00:00Z'
  const notification = readNotification({ id: 'n1', page: PAGE, event, createdAt, post: POST, ...more })
  if (!notification) throw new Error(`${event} does not read`)
  return entryOfNotification(notification, ME.id, NOW, 'UTC')
}

test.each([
  [
    'post_needs_approval',
    {},
    'Needs your approval',
    '"Rye" is ready to approve. Its Slot is Tomorrow 09:30.',
  ],
  [
    'post_needs_approval',
    { post: { ...POST, pipeline: 'Daily bread' } },
    'Needs your approval',
    '"Rye" of Daily bread is ready to approve. Its Slot is Tomorrow 09:30.',
  ],
  [
    'post_needs_approval',
    { detail: CLIP_NEEDS_APPROVAL_LINE },
    'Needs your approval',
    '"Rye" is ready to approve. If nobody approves it, it is let go Tomorrow 09:30.',
  ],
  [
    'post_unclaimed_reminder',
    { post: { ...POST, slotAt: TRIAL_POST_SLOT } },
    'Unclaimed Post',
    '"Rye" has no Maker yet.',
  ],
  [
    'post_expired',
    { detail: CLIP_EXPIRED_LINE },
    'Post expired',
    `"Rye" was not published. ${CLIP_EXPIRED_LINE}`,
  ],
  [
    'post_expired',
    { detail: 'Nobody made it.' },
    'Post expired',
    '"Rye" reached its Slot (Tomorrow 09:30) and was not published. Nobody made it.',
  ],
  [
    'autopilot_post_held',
    { post: null, detail: 'Check 3 did not pass' },
    'Autopilot held back a Post',
    'Autopilot did not publish A Post. Check 3 did not pass. It waits for your approval.',
  ],
  [
    'autopilot_post_held',
    {},
    'Autopilot held back a Post',
    'Autopilot did not publish "Rye". It needs a person. Approve it before Tomorrow 09:30, and it still goes out on time.',
  ],
  [
    'autopilot_post_held',
    { post: { ...POST, slotAt: '2025-03-05T09:30:00Z' } },
    'Autopilot held back a Post',
    'Autopilot did not publish "Rye". It needs a person. It waits for your approval.',
  ],
  [
    'waiting_for_cost_approval',
    { post: { ...POST, slotAt: '2025-03-05T09:30:00Z' }, detail: '4 more credits' },
    'Waiting for cost approval',
    '"Rye": 4 more credits. Only you can OK it.',
  ],
  [
    'autopilot_tiktok_pick',
    { detail: 'Instagram and X' },
    'TikTok needs your pick',
    'Autopilot made "Rye". Instagram and X go out on their own Tomorrow 09:30. TikTok posts once you pick who can see it.',
  ],
  [
    'post_failed',
    { detail: 'Making stopped at Voice: ElevenLabs is out of credits.' },
    'Failed to make',
    '"Rye": Making stopped at Voice: ElevenLabs is out of credits.',
  ],
  [
    'post_failed',
    { detail: 'Instagram was disconnected.' },
    'Failed to publish',
    '"Rye" did not publish. Its Slot was Tomorrow 09:30. Instagram was disconnected.',
  ],
  [
    'tool_account_sign_in_expired',
    { detail: 'The HeyGen key was refused.' },
    'HeyGen key stopped working',
    '"Rye": The HeyGen key was refused.',
  ],
  [
    'tool_account_sign_in_expired',
    { detail: 'No sign-in.' },
    'Tool Account not connected',
    '"Rye": No sign-in.',
  ],
  [
    'channel_login_expired',
    { channel: { platform: 'tiktok', name: 'bakery' } },
    'Channel login expired',
    'bakery on TikTok needs its login again before Posts can go out. Connect it again on Connections.',
  ],
  [
    'weekly_summary',
    { detail: '1 Post published · 48K views · 2 Expired' },
    'Weekly summary',
    'How Bakery did this week: 1 Post published · 48K views · 2 Expired.',
  ],
])('%s with %j is worded', (event, more, title, text) => {
  expect(entryOf(event, more)).toMatchObject({ title, text })
})

test('a Post that could not be made is opened, one that could not be published can be tried again', () => {
  const actionsOf = (detail: string) => entryOf('post_failed', { detail }).actions.map(({ id }) => id)
  expect(actionsOf('Making stopped at Voice: No credits.')).toEqual(['open'])
  expect(actionsOf('X was disconnected.')).toEqual(['retry', 'open'])
})

test.each([
  ['post_needs_approval', { settledBy: ME }, 'Needed your approval', 'approved', 'Approved by you'],
  [
    'post_needs_approval',
    { settledBy: { id: 'u2', username: 'ben' }, settledByDelete: true },
    'Needed your approval',
    'approved',
    'Deleted by @ben',
  ],
  ['post_published', {}, 'Published', 'published', 'Done by someone'],
])('a settled %s with %j says who settled it', (event, more, title, tone, settledLine) => {
  expect(entryOf(event, { settled: true, ...more })).toMatchObject({
    title,
    text: '"Rye"',
    tone,
    settledLine,
    settledByOther: settledLine !== 'Approved by you',
    unread: false,
    actions: [],
  })
})

test('the week and why a Post failed are said in the language in force', () => {
  addWords('he', {
    '{count} Posts published': { one: 'פוסט אחד', other: '{count} פוסטים' },
    'Making stopped at {step}': 'נעצר ב{step}',
    '{tool} is out of credits. Top it up, then try again.': '{tool} בלי קרדיטים.',
    '{platformName} did not take this Post.': '{platformName} לא קיבלה את הפוסט.',
  })
  spokenIn('he', () => {
    expect(entryOf('weekly_summary', { detail: '3 Posts published' }).text).toContain('3 פוסטים')
    const { text } = entryOf('post_failed', {
      detail: 'Making stopped at Voice: ElevenLabs is out of credits.',
    })
    expect(text).toBe('"Rye": נעצר ב-Voice: ElevenLabs בלי קרדיטים.')
    const refused = entryOf('post_failed', { detail: 'Facebook did not take this Post.' })
    expect(refused.text).toContain(' Facebook לא קיבלה את הפוסט.')
  })
})

test('the bell lists waiting Invitations among the Notifications, newest first', () => {
  const at = '2025-03-05T10:00:00Z'
  const notification = (id: string, event: string, createdAt: string) => ({
    id,
    page: PAGE,
    event,
    createdAt,
  })
  const invitation = (id: string, pageId: string) => ({
    id,
    page: { ...PAGE, id: pageId },
    access: 'editor',
    invitedBy: ME,
    sentAt: at,
    expiresAt: '2025-03-12T10:00:00Z',
  })
  const read = readBell({
    pages: [PAGE],
    notifications: [
      notification('old', 'post_published', '2025-03-04T10:00:00Z'),
      notification('same', 'post_published', at),
      notification('new', 'post_published', '2025-03-05T13:00:00+02:00'),
      notification('stands-twice', 'invitation_received', at),
      notification('unknown', 'post_liked', at),
    ],
    invitations: [invitation('joined', 'p1'), invitation('waits', 'p2')],
  })
  const entries = read.ok ? bellEntries(read.value, ME.id, NOW, 'UTC') : []
  expect(entries.map(({ key }) => key)).toEqual([
    'notification:new',
    'invitation:waits',
    'notification:same',
    'notification:old',
  ])
  expect(entries[1]?.text).toBe('@ana invited you to join Bakery as an Editor.')
})

test.each([
  ['2025-03-05T12:00:30Z', 'Just now'],
  ['2025-03-05T11:01:00Z', '59 min'],
  ['2025-03-05T10:59:00Z', '1 h'],
  ['2025-03-04T12:01:00Z', '23 h'],
  ['2025-03-04T11:00:00Z', 'Yesterday'],
  ['2025-03-03T23:00:00Z', 'Mon 3 Mar'],
])('what happened at %s is %s old', (at, age) => {
  expect(notificationAge(at, NOW, 'UTC')).toBe(age)
})

test('a time past the last calendar day does not break the bell', () => {
  expect(
    readNotification({ id: 'n1', page: PAGE, event: 'post_published', createdAt: '12025' }),
  ).toBeUndefined()
})
