/*
 * Checks how orders to Higgsfield are built and how its answers are read, one reader at a time:
 * upload, confirmation, price, submitted job and progress. The answers are plain objects, so
 * nothing is sent. Many rows hold odd or incomplete answers, since the readers take unknown input.
 */
import { expect, test } from 'vitest'
import {
  plateJobInCost,
  plateParams,
  readMediaConfirm,
  readMediaUpload,
  readPlateCost,
  readPlateProgress,
  readSubmittedJob,
} from './higgsfield-plate.ts'

test('a plate is ordered with what it has, and never on the unlimited plan', () => {
  expect(plateParams({ model: 'm', prompt: 'a fox' })).toEqual({
    model: 'm',
    prompt: 'a fox',
    use_unlim: false,
  })
  expect(plateParams({ model: 'm', prompt: 'a fox', aspectRatio: '9:16', referenceMedia: 'id' })).toEqual({
    model: 'm',
    prompt: 'a fox',
    aspect_ratio: '9:16',
    medias: [{ role: 'image_references', value: 'id' }],
    use_unlim: false,
  })
})

const upload = { media_id: 'id', upload_url: 'https://a.test/b?key=secret' }

// Plain http passes for this computer only. The host 127.0.0.1.a.test begins like the loopback
// address and is still refused, because the whole host name is compared.
test.each([
  [{}, true],
  [{ upload_url: 'http://127.0.0.1:4000/b' }, true],
  [{ upload_url: 'http://a.test/b' }, false],
  [{ upload_url: 'http://127.0.0.1.a.test/b' }, false],
  [{ upload_url: 'ftp://a.test/b' }, false],
  [{ method: 'POST' }, false],
])('an upload with %j is used: %s', (change, isUsed) => {
  // A good upload stands second, so the refused rows also show that the reader looks at the first
  // one and does not fall back.
  expect(readMediaUpload({ uploads: [{ ...upload, ...change }, upload] }).ok).toBe(isUsed)
})

test('a signed address is not told on', () => {
  // The POST method makes the reading fail, and the sentence then shows the address without its
  // query, so the key is gone.
  expect(readMediaUpload({ uploads: [{ ...upload, method: 'POST' }] })).toEqual({
    ok: false,
    problems: [
      'Higgsfield did not give an address to send the hero\'s picture to (it answered {"uploads":[{"media_id":"id","upload_url":"https://a.test/b","method":"POST"}]}), so nothing was ordered.',
    ],
  })
})

test('a hero counts as sent when its own upload was taken', () => {
  const results = [
    { media_id: 'other', status: 'uploaded' },
    { media_id: 'id', status: 'pending' },
  ]
  expect(readMediaConfirm({ results }, 'other')).toEqual({ ok: true, value: 'other' })
  expect(readMediaConfirm({ results }, 'id').ok).toBe(false)
})

// The exact price wins over the rounded one, and null falls back to it, giving 4. The text '3.5'
// does not fall back: it makes the price unreadable. A status beside a good price means that a job
// exists, so that is no price either.
test.each([
  [{ cost: { credits: 4 } }, 4],
  [{ cost: { credits: 4, credits_exact: 3.5 } }, 3.5],
  [{ cost: { credits: 4, credits_exact: null } }, 4],
  [{ cost: { credits: 4, credits_exact: '3.5' } }, undefined],
  [{ cost: { credits: -1 } }, undefined],
  [{ cost: { credits: 4 }, status: 'queued' }, undefined],
])('the price in %j is %s', (answer, credits) => {
  const cost = readPlateCost(answer)
  expect(cost.ok ? cost.value : undefined).toBe(credits)
})

test('a job in a price is found wherever its id stands', () => {
  expect(plateJobInCost({ cost: {} })).toBeUndefined()
  // An empty record is still truthy, which is how readPlateCost notices a job that has no id or
  // cost.
  expect(plateJobInCost({ status: 'queued' })).toEqual({})
  // The blank id on the answer and the number 7 are passed over, so the first usable id is 'a'.
  expect(
    plateJobInCost({ job_id: ' ', jobs: [{ job_id: 7 }, { job_id: 'a' }], cost: { credits: 2 } }),
  ).toEqual({
    ids: { job_id: 'a' },
    credits: 2,
  })
})

test('an order is read by the place of its plate', () => {
  // The null entry is skipped and the order is mixed: place 0 finds 'a', the last entry, by its
  // index field. Place 2 finds nothing, although the array has three entries.
  const jobs = [null, { index: 1, job_id: 'b' }, { index: 0, job_id: 'a' }]
  expect(readSubmittedJob({ jobs }, 0)).toEqual({ ok: true, value: 'a' })
  expect(readSubmittedJob({ jobs }, 2).ok).toBe(false)
})

const failed = { state: 'failed', turnedDown: false }

// A wait of 40 seconds is cut to 15, and the text '40' gives the usual 5.
test.each([
  [
    { all_terminal: false, poll_after_seconds: 40 },
    { state: 'waiting', afterSeconds: 15 },
  ],
  [
    { all_terminal: false, poll_after_seconds: '40' },
    { state: 'waiting', afterSeconds: 5 },
  ],
  [
    { status: 'completed', result_url: 'https://a.test/b' },
    { state: 'done', url: 'https://a.test/b' },
  ],
  [
    { status: 'completed' },
    { ...failed, charged: true, why: 'Higgsfield finished the plate without a picture.' },
  ],
  [{ status: 'failed' }, { ...failed, why: 'Higgsfield could not paint the plate.' }],
  [
    { status: 'nsfw' },
    { ...failed, turnedDown: true, why: "Higgsfield's moderation turned the plate down." },
  ],
  [{ job_id: 'b', status: 'completed' }, undefined],
])('a job that answers %j is %j', (answer, expected) => {
  // The answer is spread last, so a row can replace the id; with 'b' the search for 'a' finds no
  // job and the reading fails.
  const job = { job_id: 'a', ...answer }
  const progress = readPlateProgress({ all_terminal: true, ...answer, jobs: [job] }, 'a')
  expect(progress.ok ? progress.value : undefined).toEqual(expected)
})
