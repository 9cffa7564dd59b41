/*
 * Checks which lines follow the first one, which only says where the new version is made. Costs
 * and caps are told only when the reader's own accounts pay.
 */
import { expect, test } from 'vitest'
import { remakeFactsOf, remakeLines } from './remake-place.ts'

test.each([
  ['you', 'here', ['It may use your Higgsfield and ElevenLabs credits.']],
  ['other', 'here', ['It may use your Higgsfield and ElevenLabs credits.']],
  ['other', 'elsewhere', []],
  ['you', 'here_anew', []],
] as const)(
  'who asks for a new version of what %s made, to be made %s, reads what it may use',
  (maker, at, uses) => {
    // Without a redoPrice, the tools come from what any Version spent, so the empty one changes
    // nothing.
    const versions = [{}, { spent: { elevenlabs: 252, higgsfield: 6 } }]
    expect(remakeLines(remakeFactsOf({ maker, remadeAt: at, versions })).slice(1)).toEqual(uses)
  },
)

test('a Redo names the most that it may pay and the caps that it may pass, as a pick-up does', () => {
  const redoPrice = [
    { tool: 'heygen', amount: 0.16, kind: 'about' },
    { tool: 'higgsfield', amount: 4.5, kind: 'exact' },
  ] as const
  const overCaps = [{ tool: 'higgsfield', need: 6, kind: 'exact', cap: 1 }] as const
  const facts = remakeFactsOf({ maker: 'you', remadeAt: 'here', versions: [], redoPrice, overCaps })
  // Both kinds, "about" and "exact", are told as "up to", since nobody knows yet which steps the
  // note changes.
  expect(remakeLines(facts)[1]).toMatch(/: up to 4\.5 Higgsfield credits and up to \$0\.16 at HeyGen\.$/)
  expect(remakeLines(facts)[2]).toBe('This can take the Post past its Higgsfield credit cap of 1 credit.')
})
