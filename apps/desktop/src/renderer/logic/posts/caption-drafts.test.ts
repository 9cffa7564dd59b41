import { channel } from '@vellora/records/agent/fixtures/post-sheet.ts'
import { expect, test } from 'vitest'
import {
  captionsToSend,
  draftedCaptions,
  readCaptionDrafts,
  unsavedDrafts,
  withCaption,
} from './caption-drafts.ts'

const made = { captions: { x: 'Fresh rye.' }, editedCaptions: {} }
const savedAnew = { ...made, editedCaptions: { x: 'Fresh spelt.' } }

test('a draft never covers a caption that was saved after it was typed, not even after a crash', () => {
  const typed = withCaption([], made, 'x', 'Fresh rye!')
  expect(draftedCaptions(typed, made)).toEqual({ x: 'Fresh rye!' })
  expect(draftedCaptions(withCaption(typed, made, 'x', 'Fresh rye.'), made)).toEqual({})

  for (const kept of [typed, { x: 'Fresh rye!' }]) {
    const drafts = readCaptionDrafts(JSON.parse(JSON.stringify(kept)))
    expect(draftedCaptions(drafts, savedAnew)).toEqual({})
    const beside = withCaption(drafts, savedAnew, 'x', 'Fresh oats.')
    expect(draftedCaptions(beside, savedAnew)).toEqual({ x: 'Fresh oats.' })
    expect(unsavedDrafts(beside, savedAnew).map(({ text }) => text)).toEqual(['Fresh rye!', 'Fresh oats.'])
    const used = withCaption(drafts, savedAnew, 'x', 'Fresh rye!')
    expect(used).toEqual([{ key: 'x', text: 'Fresh rye!', over: 'Fresh spelt.' }])
  }
})

test('a caption that X would refuse stops nothing while X is switched off', () => {
  const captions = { instagram: 'Fresh oats.', x: 'a'.repeat(300) }
  const onX = { ...channel, platform: 'x' } as const
  expect(captionsToSend(captions, [channel, onX])).toEqual(captions)
  expect(captionsToSend(captions, [channel, { ...onX, included: false }])).toEqual({
    instagram: 'Fresh oats.',
  })
  expect(captionsToSend({ x: 'Short.' }, [{ ...onX, included: false }])).toEqual({ x: 'Short.' })
})
