import { expect, test } from 'vitest'
import {
  buildChangeLine,
  readBuildAgainBlock,
  readBuildAgainOffer,
  requestWithChanges,
  withChange,
} from './build-again.ts'

const OPEN = '<vellora-build-again>'
const CLOSE = '</vellora-build-again>'

test.each([
  ['no block at all ', 'no block at all ', undefined],
  [`Once more. ${OPEN}{}${CLOSE}`, 'Once more.', {}],
  [
    `Slower. ${OPEN}{"change":"Make  it\\nslower."}${CLOSE} Fine?`,
    'Slower.  Fine?',
    { change: 'Make it slower.' },
  ],
  [`Slower. ${OPEN}\`\`\`json\n{"change":"Slower"}\n\`\`\`${CLOSE}`, 'Slower.', { change: 'Slower' }],
  [`Slower. ${OPEN}{"change":"Slo`, 'Slower.', undefined],
  [`Slower. ${OPEN}{"change":"${'😀'.repeat(450)}"}${CLOSE}`, 'Slower.', { change: '😀'.repeat(400) }],
])('the reply %j shows as %j and offers the Build %j', (reply, text, again) => {
  expect(readBuildAgainBlock(reply)).toEqual({ text, ...(again && { again }) })
})

test('the agent promises no Build for what the Recipe sets', () => {
  const build = { name: 'Soup', format: 'reel' } as const
  expect(buildChangeLine({ ...build, set: ['- font: in the Recipe tab'] })).toMatch(
    /No Build again changes .*\n- font: in the Recipe tab$/,
  )
  expect(buildChangeLine(build)).not.toContain('No Build again changes')
  expect(buildChangeLine({ ...build, failed: 'It links no lyrics.' })).toContain(
    'made no Post. What stopped it: ⟦It links no lyrics.⟧',
  )
})

test('a Build keeps the last five changes', () => {
  const changes = ['1', '2', '3', '4', '5', '6'].reduce<readonly string[] | undefined>(withChange, undefined)
  expect(changes).toEqual(['2', '3', '4', '5', '6'])
  expect(withChange(changes, undefined)).toBe(changes)
  expect(requestWithChanges('A reel', ['Slower', 'Louder'])).toMatch(
    /^A reel\n\nAfter .*:\n- Slower\n- Louder$/,
  )
  expect(requestWithChanges('A reel', [])).toBe('A reel')
})

test('an offer reads without what is wrong about its change and its start', () => {
  const terms = { computer: 'graphics_card', price: [] }
  const offer = { pipelineId: 'p1', name: 'Tips', format: 'reel', terms, change: ' ', startedAt: 'now' }
  expect(Object.keys(readBuildAgainOffer(offer) ?? {})).toEqual(['pipelineId', 'name', 'format', 'terms'])
  expect(readBuildAgainOffer({ ...offer, format: 'film reel' })).toBeUndefined()
  expect(readBuildAgainOffer({ ...offer, terms: { ...terms, price: null } })).toBeUndefined()
})
