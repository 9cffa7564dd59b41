/*
 * Calls the Manual Making handlers the way a window would, through `askHandlers`, against a stub
 * keeper. One spy stands behind the keeper's actions, so its list of calls shows both what got
 * through and with which arguments. A refusal is proved by its message together with an empty
 * list.
 */
import { expect, test, vi } from 'vitest'
import { MANUAL_MAKING_CHANNELS as CHANNELS } from '../../manual-making/window-calls.ts'
import { askHandlers } from '../fixtures/ask-handlers.ts'
import { manualMakingHandlers } from './manual-making.ts'

function handlers() {
  const pressed = vi.fn(async (..._: readonly unknown[]) => ({ ok: true }) as const)
  const ask = askHandlers(
    manualMakingHandlers(
      {
        ...{ looksGood: pressed, edit: pressed, change: pressed, tryAgain: pressed, pick: pressed },
        ...{ makePaid: pressed, runChecks: pressed, finish: pressed, recheck: pressed },
        ...{ uploadVideo: pressed, makeStepsInstead: pressed, labelAiMade: pressed },
        state: () => ({ phase: 'closed' }),
        heldForWindow: () => null,
        // Still resolves to nothing like the action it replaces, because the handler answers
        // `DONE` itself and ignores what `open` gives.
        open: async () => void pressed(),
        close: pressed,
        stop: () => ({ ok: true }),
        canUpload: () => ({ ok: true }),
      },
      async () => '/chosen.mp4',
    ),
  )
  return { ask, pressed }
}

// Infinity stands for numbers that pass a plain "zero or more" comparison and still are no price.
test.each([
  [CHANNELS.open, ['../page', 'post'], "That is not a Post of Vellora's."],
  [CHANNELS.looksGood, [1], 'That is not a step of this Post.'],
  [CHANNELS.edit, ['a', { captions: { youtube: { caption: '', hashtags: [] } } }], 'That is not text.'],
  [CHANNELS.pick, [{ model: 1 }], 'That is not a Model or effort.'],
  [CHANNELS.makePaid, ['a', Number.POSITIVE_INFINITY], 'That is not a price.'],
])('%s refuses %j', async (channel, args, message) => {
  const { ask, pressed } = handlers()
  expect([await ask(channel, ...args), pressed.mock.calls]).toEqual([{ ok: false, message }, []])
})

test('the window cannot name the video, and a chosen one is taken once', async () => {
  const { ask, pressed } = handlers()
  await ask(CHANNELS.chooseVideo)
  // The path given here is ignored: the keeper receives the file from the stubbed dialog. That
  // upload uses the choice up, so the second one is refused and the spy holds a single call.
  await ask(CHANNELS.uploadVideo, '/secret.mp4')
  expect(await ask(CHANNELS.uploadVideo, '/secret.mp4')).toEqual({
    ok: false,
    message: 'Choose a video first.',
  })
  expect(pressed.mock.calls).toEqual([['/chosen.mp4']])
})
