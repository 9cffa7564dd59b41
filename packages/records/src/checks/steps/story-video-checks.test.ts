/*
 * Puts one set of facts at the longest length and the largest file that a Story may have, then
 * breaks those facts in copies and compares the findings, in the order they come back. The
 * unreadable case uses the other form of the facts, which carries only a reason.
 */
import { expect, test } from 'vitest'
import { GOOD_VIDEO } from '../fixtures/good-video.ts'
import { checkStoryVideoFacts, STORY_VIDEO_RULES } from './story-video-checks.ts'

const MEGABYTE = 1024 * 1024

const facts = { ...GOOD_VIDEO, fps: 29.97, seconds: 60, bytes: 60 * MEGABYTE, loudness: undefined }

test('a video at its limits is a Story, also without a sound', () => {
  expect(checkStoryVideoFacts(facts, STORY_VIDEO_RULES)).toEqual([])
})

test('every fault of a video is found', () => {
  // Six places are written out and the seventh is counted, as "and 1 more". An end of 0.256 is
  // shown as 0.26.
  const black = Array.from({ length: 7 }, (_, start) => ({ start, end: start + 0.256 }))
  const wrong = { ...facts, width: 1920, fps: 25, seconds: 60.04, bytes: 60 * MEGABYTE + 1, black }
  expect(checkStoryVideoFacts(wrong, STORY_VIDEO_RULES)).toMatchObject([
    { problem: 'The video is 1920×1920, not 1080×1920.' },
    { problem: 'The video runs at 25 frames a second, not 30.' },
    { problem: 'The video is 60.04 s long; a Story runs from 3 to 60 s.' },
    {
      problem: 'The picture goes black.',
      where: '0–0.26 s, 1–1.26 s, 2–2.26 s, 3–3.26 s, 4–4.26 s, 5–5.26 s and 1 more',
    },
    { problem: 'The file is 60 MB; the most is 60 MB.' },
  ])
  // NaN is neither below 3 nor above 60, so an unknown length needs a finding of its own.
  expect(checkStoryVideoFacts({ ...facts, seconds: Number.NaN }, STORY_VIDEO_RULES)).toMatchObject([
    { owner: 'director', problem: "The video's length cannot be told." },
  ])
  expect(checkStoryVideoFacts({ readable: false, reason: 'it has no picture.' }, STORY_VIDEO_RULES)).toEqual([
    {
      owner: 'director',
      problem: 'The video cannot be read: it has no picture.',
      fix: 'Make the Story again.',
    },
  ])
})
