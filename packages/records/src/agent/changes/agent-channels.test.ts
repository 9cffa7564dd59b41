import { expect, test } from 'vitest'
import type { ScreenChannel } from '../../channels/channels-screen.ts'
import {
  type ChannelsView,
  channelChangeAgentAnswer,
  channelsAgentAnswer,
  prepareConnect,
  prepareDisconnect,
  readChannelChangeAsked,
  readChannelShown,
} from './agent-channels.ts'

function channel(
  id: string,
  login: ScreenChannel['login'],
  more: Partial<ScreenChannel> = {},
): ScreenChannel {
  return {
    id,
    platform: 'instagram',
    name: `@${id}`,
    login,
    loginExpiredAt: null,
    lastPublishedAt: null,
    next: null,
    pipelines: [],
    postsAhead: 3,
    ...more,
  }
}

function viewOf(...channels: readonly ScreenChannel[]): ChannelsView {
  return { pageId: 'page', pageName: 'Bakery', access: 'manager', channels }
}

const CONNECT = { action: 'connect_channel', platform: 'instagram' } as const

test('a platform is taken however it is written', () => {
  expect(readChannelChangeAsked('connect_channel', { platform: ' Instagram ' })).toEqual({
    ok: true,
    value: CONNECT,
  })
  expect(readChannelChangeAsked('connect_channel', { platform: 'constructor' })?.ok).toBe(false)
})

test('connecting signs an expired Channel in again before it adds another', () => {
  const expired = channel('old', 'login_expired', { name: '' })
  const prepared = prepareConnect(CONNECT, viewOf(channel('new', 'connected'), expired), 'page', true)
  if (!prepared.ok) throw new Error(prepared.agent)
  expect(prepared.card).toMatchObject({ channel: { id: 'old' }, postsAhead: 3 })
  expect(readChannelShown({ id: 'card', ...prepared.card })).toMatchObject(prepared.card)
})

test.each([
  ['one that is connected', viewOf(channel('a', 'connected')), true, '(⟦@a⟧, Channel id a)'],
  ['one without a login of its own', viewOf(), false, 'Vellora cannot connect Instagram yet'],
  [
    'a Page where the Member only looks',
    { ...viewOf(), access: 'viewer' as const },
    true,
    'offers no Connect',
  ],
  ['another Page', { ...viewOf(), pageId: 'other' }, true, 'Nothing was shown or connected.'],
])('there is nothing to connect on %s', (_, view, connectable, why) => {
  const prepared = prepareConnect(CONNECT, view, 'page', connectable)
  expect(prepared).toMatchObject({ ok: false, agent: expect.stringContaining(why) })
})

test('a disconnect names the first Pipelines, and those that pause', () => {
  const pipelines = Array.from({ length: 60 }, (_, place) => ({
    id: `p${place}`,
    name: `Line ${place}`,
    ...(place < 2 && { pausesOnDisconnect: true as const }),
  }))
  const view = viewOf(channel('a', 'connected', { pipelines }), channel('b', 'connected'))
  const asked = { action: 'disconnect_channel', channel: 'a' } as const
  const prepared = prepareDisconnect(asked, view, 'page', () => true)
  const card = readChannelShown({ id: 'card', ...(prepared.ok && prepared.card) })
  if (!card) throw new Error('The card does not read back.')
  expect(card).toMatchObject({ shared: true, pipelines: { length: 50 } })
  expect(channelChangeAgentAnswer(card, { outcome: 'done' })).toContain('⟦Line 0⟧, ⟦Line 1⟧ pause until')
})

test('who may not change Channels reads no way to do it', () => {
  const view = viewOf(channel('a', 'login_expired'))
  expect(channelsAgentAnswer(view).match(/connect_channel with platform/g)).toHaveLength(5)
  const seen = channelsAgentAnswer({ ...view, access: 'editor' })
  expect(seen).toContain('Only a Manager connects')
  expect(seen).not.toContain('connect_channel')
})
