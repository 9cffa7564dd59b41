import { expect, test } from 'vitest'
import { reconnectChannels } from './reconnect-channels.ts'

const CHANNELS = [
  { platform: 'instagram', name: 'one' },
  { platform: 'instagram', name: 'two' },
  { platform: 'tiktok', name: 'three' },
  { platform: 'x', name: 'four' },
] as const

test('each platform gets one login, until one does not open', async () => {
  const asked: string[] = []
  const toast = await reconnectChannels(
    async (_, platform) => {
      asked.push(platform)
      if (platform === 'tiktok') throw new Error('gone')
      return { ok: true, value: null }
    },
    'page',
    CHANNELS,
  )
  expect(asked).toEqual(['instagram', 'tiktok'])
  expect(toast.tone).toBe('error')
})
