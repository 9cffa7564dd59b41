import { callsTo } from '@vellora/records/window/window-call.ts'
import { expect, test } from 'vitest'
import { askHandlers } from '../fixtures/ask-handlers.ts'
import { onOrOffOf, optional, pageIdOf } from './arguments.ts'
import { handlersOf } from './handlers-of.ts'
import { passingOnTo } from './passing-on.ts'

type Source = {
  readonly shorten: (pageId: string, isShort?: boolean) => Promise<string>
  readonly remove: (pageId: string) => Promise<void>
}

const TABLE = callsTo<Source>({ shorten: 'tests:shorten', remove: 'tests:remove' })
const source: Source = {
  shorten: async (...asked) => JSON.stringify(asked),
  remove: async () => {},
}

test('a call reaches its method with the arguments that were checked, and no others', async () => {
  const ask = askHandlers(
    handlersOf(
      TABLE,
      passingOnTo(source)({
        shorten: ['shorten the Page', pageIdOf, optional(onOrOffOf)],
        remove: ['delete the Page', pageIdOf],
      }),
    ),
  )
  expect(await ask(TABLE.shorten, 'p1', true, 'more')).toEqual({ ok: true, value: '["p1",true]' })
  expect(await ask(TABLE.remove, 'p1')).toEqual({ ok: true, value: null })
  expect(await ask(TABLE.shorten, '../p1', 7)).toMatchObject({ message: "That is not a Page of Vellora's." })
  expect(await ask(TABLE.shorten, 'p1', 7)).toMatchObject({ message: 'That is not on or off.' })
})

test('an argument that nobody checks does not compile', () => {
  const passingOn = passingOnTo(source)
  // @ts-expect-error no check
  passingOn({ remove: ['delete the Page'] })
  // @ts-expect-error none for the argument that may be left out
  passingOn({ shorten: ['shorten the Page', pageIdOf] })
  // @ts-expect-error a check of something else
  passingOn({ remove: ['delete the Page', onOrOffOf] })
  // @ts-expect-error a method without a name
  callsTo<Source>({ shorten: 'tests:shorten' })
})
