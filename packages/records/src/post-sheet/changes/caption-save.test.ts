import { expect, test } from 'vitest'
import { captionRule } from '../../posts/captions/caption-rules.ts'
import { publishedCaption } from '../../posts/captions/published-captions.ts'
import { captionsAfterSave, checkCaptionSave, readCaptionEdits, readCaptionSave } from './caption-save.ts'

test('bytes and characters are counted, and a cut keeps characters whole', () => {
  const { count, fit } = captionRule('youtube_description')
  expect([count('é'.repeat(2500)), count('😀'), captionRule('instagram').count('😀')]).toEqual([5000, 4, 1])
  expect([fit('ab 😀', 6), fit('ab 😀', 7), fit('ab  ', 4)]).toEqual(['ab', 'ab 😀', 'ab  '])
})

test.each([
  [{ youtube: '  ' }, ["The YouTube title can't be empty."]],
  [{ constructor: 'a' }, ['"constructor" is not a platform Vellora posts to.']],
  [{ tiktok: 'a', youtube_description: 'b' }, ["This Post doesn't go to TikTok."]],
  [{ instagram: 3 }, ['The Instagram caption is not text.']],
  [{ facebook: 'a'.repeat(63_207) }, ['The Facebook caption has 63207 characters; Facebook allows 63206.']],
  [{ x: '#a #b #a' }, ['The X caption has 3 hashtags; X allows 2.']],
])('the captions %j are refused', (typed, problems) => {
  const platforms = ['instagram', 'facebook', 'youtube', 'x'] as const
  expect(readCaptionEdits(typed, platforms)).toEqual({ ok: false, problems })
})

test('a save writes over captions and drops edits', () => {
  expect(readCaptionSave({ instagram: ' New ', x: null })).toEqual({
    ok: true,
    value: { instagram: 'New', x: null },
  })
  expect(readCaptionSave({})).toMatchObject({ ok: false })
  expect(readCaptionSave({ vine: null, x: 1 })).toMatchObject({
    problems: ['"vine" is not a platform Vellora posts to.', 'The X caption is not text.'],
  })
  const version = { captions: { instagram: 'Old', x: 'Made' }, editedCaptions: { x: 'Edited' } }
  expect(captionsAfterSave(version, { instagram: 'New', x: null })).toEqual({ instagram: 'New' })
  expect(captionsAfterSave(version, { instagram: ' Old ', tiktok: null })).toBeNull()
})

test("a test Post's captions are never saved", () => {
  const post = { state: 'needs_approval', trial: false, latestVersion: 1, saving: 1 } as const
  expect(checkCaptionSave(post).ok).toBe(true)
  expect(checkCaptionSave({ ...post, trial: true })).toEqual({ ok: false, rule: 'not_waiting' })
})

test("only where no Facebook caption was made, another platform's goes out, with hashtags", () => {
  const captions = { instagram: 'Hello ', tiktok: '#a #b #c #d #e #f', youtube: '#z' }
  expect(publishedCaption({ captions, editedCaptions: {} }, 'facebook')).toBe('Hello\n\n#a #b #c #d #e')
  expect(publishedCaption({ captions, editedCaptions: { facebook: '' } }, 'facebook')).toBe('')
  // What a person writes for one platform touches no other.
  const written = { captions, editedCaptions: { tiktok: 'Only here #x' } }
  expect(publishedCaption(written, 'facebook')).toBe('Hello\n\n#a #b #c #d #e')
  const withoutHashtags = { captions: { ...captions, facebook: 'Hi' }, editedCaptions: {} }
  expect(publishedCaption(withoutHashtags, 'facebook')).toBe('Hi')
})

test('a Version made without a YouTube description goes out with another caption', () => {
  const captions = { instagram: ' ', tiktok: 'Hi' }
  expect(publishedCaption({ captions, editedCaptions: {} }, 'youtube_description')).toBe('Hi')
  expect(
    publishedCaption(
      { captions: { ...captions, youtube_description: '' }, editedCaptions: {} },
      'youtube_description',
    ),
  ).toBe('')
})
