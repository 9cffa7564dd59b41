import { expect, test } from 'vitest'
import { POST_SHEET_CHANNELS } from '../../post-sheet/window-calls.ts'
import { askHandlers } from '../fixtures/ask-handlers.ts'
import { postSheetHandlers } from './post-sheet.ts'

const ask = askHandlers(postSheetHandlers(undefined))
const { read, approve, redo, postNow, retryPublish, costOk, pullBack, editPictures, editMusic, keepNote } =
  POST_SHEET_CHANNELS
const POST = ['page', 'post']

test.each([
  ["That is not a Post of Vellora's.", () => ask(read, '../page', 'post')],
  [
    'The Post was not approved. That time has passed. Pick a later one.',
    () => ask(approve, ...POST, { version: 1 }, { publishAt: '2020-01-01T00:00:00.000Z' }),
  ],
  ['Say what should change.', () => ask(redo, ...POST, 1, ' \r\n')],
  ['That is not a Version of the Post.', () => ask(postNow, ...POST, null)],
  ["Those are not Channels of Vellora's.", () => ask(retryPublish, ...POST, Array(21).fill('channel'))],
  [
    'That is not an extra cost Vellora knows how to OK.',
    () => ask(costOk, ...POST, { tool: 'heygen', extra: 0 }),
  ],
  [
    'Vellora did not say whether to pull the Post from the schedule or delete it.',
    () => ask(pullBack, ...POST, 'approve'),
  ],
  ['Those are not pictures of the Post.', () => ask(editPictures, ...POST, 1, { was: [1], now: [1000] })],
  [
    "That is not a track of the Pipeline's Music Folder.",
    () => ask(editMusic, ...POST, { action: 'change', version: 1 }),
  ],
  ["That is not a note of the Post's.", () => ask(keepNote, ...POST, 1, 101)],
])('a request out of form is refused before the online service is asked: %s', async (message, request) => {
  expect(await request()).toEqual({ ok: false, message, retryable: false })
})
