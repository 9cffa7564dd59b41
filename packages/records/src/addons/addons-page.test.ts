/*
 * Checks how Add-ons of the first catalogue appear on their page: their standing and first action,
 * the size of their downloads, and which Pipelines use them. The tests take real entries by id, so
 * a change to the catalogue's sizes or kinds can change the expected words here.
 */
import { expect, test } from 'vitest'
import { addonsUsedBy, pipelinesUsing } from '../pipelines/pipeline-addons.ts'
import { cardAction, comesOnce, downloadTotalWords, standingOf } from './addons-page.ts'
import { DAY_ONE_ADDONS } from './catalogue/addon-catalogue-seed.ts'
import { UNKNOWN_COMPUTER } from './routing/router-candidates.ts'

/**
 * Throws on an unknown id, so a renamed entry fails by its name and not through an undefined
 * value.
 */
function addon(id: string) {
  const entry = DAY_ONE_ADDONS.find(listed => listed.id === id)
  if (!entry) throw new Error(id)
  return entry
}

// No standings are passed in, so the state is the default: ready for what is built in and needs no
// account, none for the rest. The ready one has no action to offer.
test.each([
  ['ffmpeg', 'ready', undefined],
  ['elevenlabs', 'none', 'Sign in'],
  ['wan', 'none', 'Install'],
  ['heygen', 'none', 'Add your HeyGen key'],
])('%s stands %s and offers %s', (id, state, label) => {
  expect(standingOf(addon(id), {}).state).toBe(state)
  expect(cardAction(addon(id))?.label).toBe(label)
})

test('a download counts what it stands on, until that is here', () => {
  expect(downloadTotalWords(addon('lyric-timing'), UNKNOWN_COMPUTER)).toBe('856 MB')
  expect(downloadTotalWords(addon('ffmpeg'), UNKNOWN_COMPUTER)).toBeUndefined()
  const { download } = addon('wan')
  if (!download) throw new Error('no download')
  // ComfyUI is counted apart because several Add-ons can share it; once it is among `basesReady`,
  // nothing extra is left.
  expect(comesOnce(download, UNKNOWN_COMPUTER).map(({ words }) => words)).toEqual([
    '+ 2.04 GB once for ComfyUI',
  ])
  expect(comesOnce(download, { ...UNKNOWN_COMPUTER, basesReady: ['comfyui'] })).toEqual([])
})

test('an Add-on is in use while a Pipeline that is not ended uses it', () => {
  // The repeated elevenlabs step must be listed once, and grok must not appear in the result. The
  // order is that of first use.
  const steps = [
    { kind: 'tool', tool: 'elevenlabs', settings: {} },
    { kind: 'tool', tool: 'grok', settings: {} },
    { kind: 'built_in', settings: { action: 'transcribe_words' } },
    { kind: 'built_in', settings: { action: 'chatterbox_voice', addon: 'chatterbox' } },
    { kind: 'ai', settings: { hyperframesPage: true } },
    { kind: 'tool', tool: 'elevenlabs', settings: {} },
  ] as const
  const addons = addonsUsedBy(steps)
  expect(addons).toEqual(['elevenlabs', 'transcriber', 'chatterbox', 'hyperframes'])
  // Both Pipelines use the same Add-ons, so only the state can keep "Old" out of the answer.
  const pipelines = [
    { pipelineName: 'Tips', state: 'live', addons },
    { pipelineName: 'Old', state: 'ended', addons },
  ] as const
  expect(pipelinesUsing('chatterbox', pipelines)).toEqual(['Tips'])
})
