import { expect, test } from 'vitest'
import { homeStuck, readHomeFixFacts } from './home-fix-facts.ts'

const failed = { passed: false, reason: 'The video is dark.' }

test('Home marks a Post for what is left of its Checks, and leaves out what does not read', () => {
  const facts = readHomeFixFacts({ checks: [failed], fix: { why: 'no' }, repairs: [] })
  expect(facts).toEqual({ checks: [failed], fix: null })
  expect(homeStuck('needs_approval', facts)?.things).toEqual([failed.reason])
  expect(homeStuck('needs_approval', readHomeFixFacts({ checks: [failed, {}] }))).toBeNull()
  expect(homeStuck('needs_approval', undefined)).toBeNull()
})
