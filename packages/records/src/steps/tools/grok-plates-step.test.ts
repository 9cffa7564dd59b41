import { expect, test } from 'vitest'
import { parseGrokPlatesStep, readGrokSent } from './grok-plates-step.ts'

const rules = { SUFFIX: 'in ink', SUFFIX_IN: 'in ink, with the fox', REFERENCE: 'fox/old.png' }
const settings = {
  action: 'plates',
  via: ' fox/plates ',
  reference: 'fox/new.png ',
  fallback: 'klein',
  grok: rules,
}
const reads = ['plan/plates.json']

test('the rules of a call carry the picture that the step names', () => {
  expect(parseGrokPlatesStep({ settings, reads })).toEqual({
    ok: true,
    value: {
      tool: 'grok',
      action: 'plates',
      via: 'fox/plates',
      reference: 'fox/new.png',
      fallback: 'klein',
      rules: { suffix: 'in ink', suffixIn: 'in ink, with the fox', reference: 'fox/new.png' },
    },
  })
})

test.each<[string, object, readonly string[]]>([
  ['a null rule file', { grok: null }, ['has plates/grok.json missing or not an object.']],
  ['no rule file', { grok: undefined }, ["needs grok in its settings, the Example's plates/grok.json."]],
  [
    'rules with gaps',
    { grok: { SUFFIX_IN: '', REFERENCE: 7 } },
    [
      "has SUFFIX missing in plates/grok.json, which must be the words every plate's prompt ends with when nobody is painted into it.",
      'has SUFFIX_IN "" in plates/grok.json, which must be the words every plate\'s prompt ends with when the character is painted into it.',
      "has REFERENCE 7 in plates/grok.json, which must be the path of the character's picture in the plates repo.",
    ],
  ],
  [
    'a repository above its owner',
    { via: 'fox/..' },
    ['needs via in its settings, the plates repository as owner/name.'],
  ],
  [
    'other tools',
    { via: '-fox/plates', fallback: 'higgsfield', model: 'x' },
    [
      'has a setting "model" that a Grok plates step does not have (it has action, via, reference, fallback, grok).',
      'needs via in its settings, the plates repository as owner/name.',
      'has fallback "higgsfield", and the plates Grok does not paint can only be painted by "klein".',
    ],
  ],
])('a step with %s is refused', (_, change, problems) => {
  expect(parseGrokPlatesStep({ settings: { ...settings, ...change }, reads })).toEqual({
    ok: false,
    problems,
  })
})

test('what was sent is read without anything else that it holds', () => {
  const sent = {
    request: 'vellora-2025-03-01-0a1b2c3d-0a1b2c',
    via: 'fox/plates',
    commit: '0a1b2c3',
    sentAt: '2025-03-01T12:00:00Z',
    plates: [{ key: '0123456789abcdef0123', shot: 1 }],
  }
  const more = { ...sent, plates: sent.plates.map(plate => ({ ...plate, note: 1 })), late: true }
  expect(readGrokSent(more)).toEqual({ ok: true, value: sent })
  expect(readGrokSent({ ...sent, via: ' fox/plates', commit: 'ABCDEF0', plates: [] })).toEqual({
    ok: false,
    problems: [
      'has a repository that is not owner/name',
      'has a commit that is not a hash',
      'has plates that are not a list of keys and shots',
    ],
  })
})
