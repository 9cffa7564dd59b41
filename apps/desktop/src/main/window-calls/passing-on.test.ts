import { sentence } from '@vellora/records/core/sentence.ts'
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

test.each([
  [false, "That is not a Page of Vellora's."],
  [true, 'This build of Vellora has no address for the online service, so it cannot read the Page.'],
])('a missing source is refused first: %s', async (sourceFirst, message) => {
  const calls = passingOnTo<Source>(undefined, 'read the Page', { sourceFirst })
  const ask = askHandlers(
    handlersOf({ remove: TABLE.remove }, calls({ remove: ['delete the Page', pageIdOf] })),
  )
  expect(await ask(TABLE.remove, '../p1')).toEqual({ ok: false, message, retryable: false })
})

test('what a call does may be worded by its arguments', async () => {
  const failing: Source = { ...source, remove: () => Promise.reject(new Error('No.')) }
  const what = (page: unknown) => sentence('delete {page}', { page: `${page}` })
  const ask = askHandlers(
    handlersOf({ remove: TABLE.remove }, passingOnTo(failing)({ remove: [what, pageIdOf] })),
  )
  expect(await ask(TABLE.remove, 'p1')).toMatchObject({ message: 'Vellora could not delete p1: Error: No.' })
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
