import { expect, test } from 'vitest'
import { postSheet, version } from '../fixtures/post-sheet.ts'
import { fixFactsOf, fixPostsToRead, fixWithAgentLine, neededYouTopics } from './fix-with-agent.ts'

const SUGGESTION = {
  kind: 'keeps_needing_you',
  neededYou: 4,
  mostFor: 'video',
  posts: [
    { id: 'p1', slotAt: '2026-03-05T10:00:00Z', topic: 'video' },
    { id: 'p2', slotAt: '2026-03-04T10:00:00Z', topic: 'caption' },
    { id: 'p3', slotAt: '2026-03-03T10:00:00Z', topic: null },
    { id: 'p4', slotAt: '2026-03-02T10:00:00Z', topic: 'video' },
    { id: 'p5', slotAt: '2026-03-01T10:00:00Z', topic: 'caption' },
  ],
} as const
const PIPELINE = { name: 'Soups', suggestion: SUGGESTION }

function failed(...reasons: readonly string[]) {
  return { ...version, checks: reasons.map(reason => ({ passed: false, reason })) }
}

test('the agent reads what went wrong with each Post, and why, once each', () => {
  const versions = [failed(' Too dark. ', 'Too loud.'), failed('Too dark.', ' ', 'Too long.', 'Too short.')]
  const sheets = [
    { ...postSheet, versions },
    { ...postSheet, id: 'p3', versions },
  ]
  const line = fixWithAgentLine(fixFactsOf('page', 'pipe', PIPELINE, sheets))
  expect(line.split('\n').slice(1, 7)).toEqual([
    '- 2026-03-05, Post p1: needed them. The finished video did not pass its Check. Its Checks said: ⟦Too dark.⟧ ⟦Too loud.⟧ ⟦Too long.⟧',
    '- 2026-03-04, Post p2: needed them. The caption was rewritten.',
    '- 2026-03-03: needed nothing from them.',
    '- 2026-03-02, Post p4: needed them. The finished video did not pass its Check.',
    '- 2026-03-01, Post p5: needed them. The caption was rewritten.',
    'What they needed the Member for, the most common first: The finished video did not pass its Check; The caption was rewritten.',
  ])
  expect(neededYouTopics(SUGGESTION)).toEqual(['video', 'caption'])
})

test('without a Pipeline, or without trouble, the agent is told to change nothing', () => {
  expect(fixWithAgentLine(fixFactsOf('page', 'pipe', undefined, []))).toBe(fixWithAgentLine(undefined))
  const better = { name: 'Soups', suggestion: { kind: 'autopilot', neededNothing: 9 } } as const
  expect(fixPostsToRead(better)).toEqual([])
  expect(fixWithAgentLine(fixFactsOf('page', 'pipe', better, []))).toContain('⟦Soups⟧, but Vellora')
})
