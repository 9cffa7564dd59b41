/*
 * Follows a change of a Page's name or colour from what was asked, through the prepared card and
 * its step, to the line that tells it. The cases share one Page whose colour is held in capitals,
 * while asked colours come out in lower case, so they also cover comparing colours without regard
 * to case.
 */
import { expect, test } from 'vitest'
import {
  pageChangeLine,
  pageStillAsLeft,
  preparePageChange,
  prepareRemoveLogo,
  readPageChangeAsked,
  readPageShown,
  readPageStep,
} from './agent-page-look.ts'

const PAGE = { id: 'page', name: 'Bakery', colour: '#0B6B5F', logo: null }

const WRONG_COLOUR = 'Give colour as one of Violet, Teal, Berry, Blue, Amber, Ink, or a #rrggbb.'

test('a colour is asked for by its name or its code', () => {
  const ask = (given: object) => readPageChangeAsked('change_page', { ...given })
  const teal = { action: 'change_page', colour: '#0b6b5f' }
  expect(ask({ colour: ' TEAL ' })).toEqual({ ok: true, value: teal })
  expect(ask({ colour: '#0B6B5F', name: ' Cats ' })).toEqual({ ok: true, value: { ...teal, name: 'Cats' } })
})

// The name constructor must be refused like any unknown word, and a number must not pass as a code
// although its digits would fit one. A null name counts as not given, so the answer says what the
// change takes.
test.each([
  [{ colour: 'constructor' }, WRONG_COLOUR],
  [{ colour: 123456 }, WRONG_COLOUR],
  [{ name: '  ' }, 'Give the Page a name.'],
  [{ name: null }, expect.stringContaining('takes name')],
])('%j is refused', (given, problem) => {
  expect(readPageChangeAsked('change_page', given)).toEqual({ ok: false, problems: [problem] })
})

// The asked colour is the Page's own but for its case, so the step holds the name alone. That is
// why a later colour of #ffffff does not stop Undo, while a later name does.
test('a card shows only what changes, and is put back only while that stands', () => {
  const asked = { action: 'change_page', name: 'Cats', colour: '#0b6b5f' } as const
  const renamed = preparePageChange(asked, PAGE, 'page')
  if (!renamed.ok) throw new Error(renamed.agent)
  expect(renamed.step).toEqual({ from: { name: 'Bakery' }, to: { name: 'Cats' } })
  expect(pageStillAsLeft(renamed.step, { name: 'Cats', colour: '#ffffff' })).toBe(true)
  expect(pageStillAsLeft(renamed.step, { name: 'Dogs', colour: '#0b6b5f' })).toBe(false)
  expect(preparePageChange({ ...asked, name: 'Bakery' }, PAGE, 'page').ok).toBe(false)
})

test('a colour is told by its name where it has one', () => {
  const asked = { action: 'change_page', colour: '#123456' } as const
  const prepared = preparePageChange(asked, PAGE, 'page')
  const card = readPageShown({ id: 'card', ...(prepared.ok && prepared.card) })
  expect(card && pageChangeLine(card, 'undo_failed')).toBe(
    'changed its colour from Teal to #123456 (it was ⟦Bakery⟧). Undo could not put it back, so it still stands.',
  )
})

// The first step gives a colour on one side only, so there would be nothing to put back for it.
test('a stored step has the same fields on both sides', () => {
  const [from, to] = [{ name: 'Bakery' }, { name: 'Cats', colour: '#123456' }]
  expect(readPageStep({ from, to })).toBeUndefined()
  expect(readPageStep({ from: to, to })).toEqual({ from: to, to })
})

test('a Page without a logo has none to remove', () => {
  expect(prepareRemoveLogo(PAGE, 'page').ok).toBe(false)
  expect(prepareRemoveLogo({ ...PAGE, logo: 'logo' }, 'page')).toMatchObject({
    card: { what: { id: 'logo', name: 'Bakery' } },
  })
})
