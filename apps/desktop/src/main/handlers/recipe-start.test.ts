import { expect, test } from 'vitest'
import { RECIPE_START_CHANNELS } from '../../recipe-start/window-calls.ts'
import { askHandlers } from '../fixtures/ask-handlers.ts'
import { recipeStartHandlers } from './recipe-start.ts'

const ask = askHandlers(recipeStartHandlers(undefined, undefined))

test.each<[keyof typeof RECIPE_START_CHANNELS, unknown[], string]>([
  ['sources', ['../x', 'p1'], 'not a Page'],
  ['start', ['a', 'p1', { example: 'kinetic', copyFrom: 'p2' }], 'not both'],
  ['change', ['a', 'p1', '   '], 'Say what you want changed'],
  ['addPart', ['a', 'p1', { part: 'Music', basedOn: 1 }], 'not a part of a Post'],
  ['addPart', ['a', 'p1', { part: 'music', basedOn: 1.5 }], 'Say which version'],
  ['options', ['opera', null], 'not an Example'],
  ['advice', ['', 'kinetic', []], 'not a Pipeline'],
  ['advice', [null, 'kinetic', []], 'so it cannot read what the steps could use'],
  ['answerOffer', ['p1', 'voice'], 'not an offer'],
])('%s with %j is refused: %s', async (verb, args, words) => {
  expect(await ask<unknown>(RECIPE_START_CHANNELS[verb], ...args)).toMatchObject({
    ok: false,
    message: expect.stringContaining(words),
  })
})
