import { expect, test } from 'vitest'
import { spokenIn } from '../core/words.ts'
import { agentPicksHistoryNote, agentPicksLines, parseAgentPicks } from './agent-picks.ts'

function picture(place: number) {
  return { kind: 'asset', id: `a${place}`, name: `Picture ${place}`, type: 'image' }
}

const post = { kind: 'post', pageId: 'page', postId: 'post', title: 'Tips' }
const library = { kind: 'library', pageId: 'page' }

test('a large choice in the Library lists its first items and tells how many there are', () => {
  const items = Array.from({ length: 120 }, (_, place) => picture(place))
  const picks = parseAgentPicks([{ ...library, items, counts: { image: 250, font: 3, video: 1e9 } }])
  expect(picks).toMatchObject([{ items: { length: 100 }, counts: { image: 250 } }])
  expect(agentPicksLines(picks)).toContain(
    ': 250 pictures (the first 100 of 250 are listed). The library tool',
  )
})

test('what is picked is named once, Folders last, in English', () => {
  const folder = { kind: 'folder', id: 'a1', name: 'Summer' }
  const video = { ...picture(1), type: 'video' }
  const items = [
    folder,
    folder,
    video,
    { ...video, id: 'a2' },
    { ...video, type: 'film' },
    { ...video, id: '/' },
  ]
  const picks = parseAgentPicks([{ ...library, items }])
  const note = spokenIn('he', () => agentPicksHistoryNote(picks))
  expect(note).toBe('(Sent with: 2 videos and 1 Folder in the Library.)')
  expect(agentPicksLines(picks).split('\n').slice(2)).toEqual([
    '  - Folder id a1: ⟦Summer⟧',
    '  - Asset (video) id a1: ⟦Picture 1⟧',
    '  - Asset (video) id a2: ⟦Picture 1⟧',
  ])
})

test('the first Post counts, with its title made fit and its time in UTC', () => {
  const title = `\u0000 ${'😀'.repeat(100)}`
  const rows = [
    { ...post, title: '\n\u0007' },
    { ...post, title, slotAt: '2025-03-01T12:00:00+02:00', when: ' ' },
    post,
    { ...library, items: [picture(1)] },
  ]
  expect(parseAgentPicks(rows)).toMatchObject([
    { ...post, title: '😀'.repeat(80), slotAt: '2025-03-01T10:00:00.000Z' },
    { kind: 'library' },
  ])
})
