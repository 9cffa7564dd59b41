import { expect, test } from 'vitest'
import {
  readDroppedVideos,
  referenceVideoLeftBehind,
  referenceVideoLine,
  referenceVideoOf,
  referenceVideoRefusal,
  type VideoMessage,
  videoQuestion,
  videosToSort,
} from './reference-video.ts'
import { videoLinkIn } from './video-links.ts'
import { decideVideoRole, readVideoWords } from './video-words.ts'

test.each([
  ['Like youtube.com/shorts/abc.', true],
  ['https://m.YouTube.com/watch?v=abc', true],
  ['https://www.youtube.com/@waves', false],
  ['notyoutube.com/watch?v=abc', false],
  ['(https://youtu.be/abc)', true],
  ['youtu.be/', false],
  ['https://vm.tiktok.com/ZM1/', true],
  ['tiktok.com/@waves/video/7', true],
  ['tiktok.com/@waves', false],
  ['instagram.com/reel/abc', true],
  ['instagram.com/waves', false],
  ['facebook.com/waves/videos/7', true],
  ['x.com/waves/status/12', true],
  ['mobile.x.com/waves/status/12', false],
  ['waves.example:8080/a/Surf.MP4?dl=1', true],
  ['I sent surf.mp4 already', false],
  ['waves.example/mp4', false],
])('%j holds a link to a video: %s', (text, holds) => {
  expect(videoLinkIn(text)).toBe(holds)
})

test('a long message without a link is looked through at once', () => {
  for (const part of ['a', 'a.', 'a/.', 'www.', 'http://']) expect(videoLinkIn(part.repeat(8000))).toBe(false)
})

function words(value: string) {
  return `<vellora-video>${value}</vellora-video>`
}

test.each([
  [
    words('\n```json\n{"current":"footage","previous":null}\n```'),
    { current: 'footage', previous: 'neither' },
  ],
  [words('{"current":"Reference"}'), undefined],
  [words('{"current":"footage","previous":"both"}'), undefined],
  ['<vellora-video>{"current":"footage"}', undefined],
])('the answer %j is read', (reply, read) => {
  expect(readVideoWords(reply)).toEqual(read)
})

test.each([
  [false, undefined, 'neither', 'neither', 'ask'],
  [false, undefined, 'neither', 'reference', 'reference'],
  [false, undefined, 'footage', 'reference', 'footage'],
  [true, undefined, 'neither', 'reference', 'footage'],
  [true, 'reference', 'neither', 'neither', 'reference'],
] as const)(
  'asked %s, with the tap %s and the words %s after %s, a video is %s',
  (asked, pick, current, previous, role) => {
    expect(decideVideoRole({ asked, ...(pick && { pick }), says: { current, previous } })).toBe(role)
  },
)

const VIDEO = { id: 'v1', name: 'surf.mp4', durationSec: 9, droppedAt: '2026-03-01T10:00:00Z' }

test('a liked video is none any more once it is to be in the Posts, and another one can be liked', () => {
  const liked = { role: 'person', text: '', videos: [{ ...VIDEO, role: 'reference' }] } as const
  const used = { ...liked, videos: [{ ...VIDEO, id: 'v0', role: 'reference', isFootage: true }] } as const
  const kept = { ...liked, videos: [{ ...VIDEO, role: 'reference', isFootage: false }] } as const
  // An earlier chat only has the file. Another video may have the same name.
  const filed = { role: 'person', text: '', files: [{ name: VIDEO.name }] } as const
  const chats = [[liked], [used], [used, liked], [liked, filed], [kept, filed]]
  const likes = chats.map(referenceVideoOf)
  expect(likes.map(video => video?.id)).toEqual(['v1', undefined, 'v1', undefined, 'v1'])
})

test('stored videos are read one by one', () => {
  const { durationSec, ...unmeasured } = VIDEO
  const rows = [
    { ...VIDEO, role: 'footage' },
    VIDEO,
    { ...unmeasured, id: 'v2', role: 'reference' },
    { id: 'v3' },
  ]
  expect(readDroppedVideos(rows)).toEqual([
    VIDEO,
    { ...VIDEO, id: 'v2', durationSec: null, role: 'reference' },
  ])
  expect(
    readDroppedVideos(Array.from({ length: 11 }, (_, place) => ({ ...VIDEO, id: `v${place}` }))),
  ).toHaveLength(10)
})

const CARRIER: VideoMessage = {
  role: 'person',
  text: 'Here',
  videos: [VIDEO, { ...VIDEO, id: 'v2', role: 'reference' }],
}
const ASKS: VideoMessage = { role: 'agent', text: '', plan: { round: videoQuestion(1) } }

test.each<[string, readonly VideoMessage[], object | undefined]>([
  [
    'a new video',
    [{ role: 'person', text: 'Hi' }, CARRIER],
    { asked: false, current: 'Here', previous: 'Hi' },
  ],
  [
    'an answer',
    [CARRIER, ASKS, { role: 'person', text: 'Like it', picks: [1] }],
    { asked: true, pick: 'reference', current: 'Like it', previous: 'Here' },
  ],
  [
    'an answer in words',
    [CARRIER, ASKS, { role: 'person', text: 'Hm', picks: [null] }],
    { asked: true, current: 'Hm', previous: 'Here' },
  ],
  [
    'a video after an older question',
    [ASKS, { ...CARRIER, picks: [1] }],
    { asked: false, current: 'Here', previous: '' },
  ],
  ['a question', [CARRIER, ASKS], undefined],
  ['no video', [{ role: 'person', text: 'Hi' }], undefined],
])('%s is sorted by what was said', (_, messages, sorted) => {
  expect(videosToSort(messages)).toEqual(sorted && { videos: [VIDEO], ...sorted })
})

test.each([
  [[180], undefined],
  [[190], /^That video is a little over 3 minutes long/],
  [[245], /^That video is 4 minutes long/],
  [[null], /MP4 or a MOV/],
  [[9, 9], /Drop just the one/],
])('videos of %j seconds are refused with %s', (seconds, sentence) => {
  const refusal = referenceVideoRefusal({
    videos: seconds.map(durationSec => ({ durationSec })),
    haveReference: false,
  })
  if (sentence) expect(refusal).toMatch(sentence)
  else expect(refusal).toBeUndefined()
})

test('a second video to look like is refused, and only the first is told', () => {
  expect(referenceVideoRefusal({ videos: [VIDEO], haveReference: true })).toMatch(/this chat has one already/)
  expect(referenceVideoLine(CARRIER.videos ?? [])).toMatch(/they like: "surf\.mp4"\. It stays/)
  expect(referenceVideoLine([VIDEO])).toBe('')
})

test.each([
  [{ accepted: true }, 0, true],
  [{ accepted: false }, 14, false],
  [{ accepted: false }, 15, true],
  [{ accepted: false, pipelineId: 'l1' }, 30, false],
  [{ accepted: false, pipelineId: 'l1' }, 31, true],
])('a video with %j is left behind after %i days: %s', (state, days, left) => {
  const now = Date.parse(VIDEO.droppedAt) + days * 86_400_000
  expect(referenceVideoLeftBehind({ droppedAt: VIDEO.droppedAt, now, ...state })).toBe(left)
})
