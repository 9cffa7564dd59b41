import type { AddonInstalls, InstallAnswer } from '@vellora/records/addons/install-standings.ts'
import { expect, test, vi } from 'vitest'
import { lyricTimingReady } from './lyric-timing-ready.ts'

const SONG_POST = { recipe: { steps: [null, { settings: { action: 'align_lyrics' } }] } }
const IDLE: AddonInstalls = {
  installed: [],
  working: {},
  failed: {},
  pythonReady: false,
  basesReady: [],
  news: null,
}
const WORKING = { ...IDLE, working: { 'lyric-timing': { label: 'Downloading', fraction: 0 } } }

function readying(
  state: AddonInstalls,
  answer: InstallAnswer,
  post: Parameters<typeof lyricTimingReady>[1] = SONG_POST,
) {
  const listeners = new Set<(state: AddonInstalls) => void>()
  const log: string[] = []
  const stop = new AbortController()
  const install = vi.fn(async () => answer)
  const onChange = (listener: (state: AddonInstalls) => void) => {
    listeners.add(listener)
    return () => void listeners.delete(listener)
  }
  const ready = lyricTimingReady({ state: async () => state, install, onChange }, post, stop.signal, line =>
    log.push(line),
  )
  return { ready, install, listeners, log, stop }
}

test('a Post without lyrics installs nothing, and a refused install lets the making begin', async () => {
  const other = readying(IDLE, { began: true }, { recipe: null })
  const refused = readying(IDLE, { began: false, words: 'Only for Windows.' })
  await Promise.all([other.ready, refused.ready])
  expect(other.install).not.toHaveBeenCalled()
  expect(refused.log).toEqual([expect.stringMatching(/could not be installed .*: Only for Windows\.$/)])
})

test("the making waits for the Member's own install, until that fails or the making is stopped", async () => {
  const failing = readying(WORKING, { began: false, words: 'It is on its way.' })
  const stopped = readying(WORKING, { began: true })
  await expect.poll(() => [failing.listeners.size, stopped.listeners.size]).toEqual([1, 1])
  for (const listener of failing.listeners) listener({ ...IDLE, failed: { 'lyric-timing': 'No room.' } })
  stopped.stop.abort()
  await Promise.all([failing.ready, stopped.ready])
  expect([failing.log, stopped.log]).toEqual([[expect.stringMatching(/did not install .*: No room\.$/)], []])
  expect([failing.listeners.size, stopped.listeners.size]).toEqual([0, 0])
})
