import { HEBREW } from '@vellora/hebrew/he.ts'
import type { AgentMessage } from '@vellora/records/agent/chat/agent-chat.ts'
import { addWords } from '@vellora/records/core/words.ts'
import { readTalkingEditNotes } from '@vellora/records/footage/talking/talking-edits.ts'
import type { LibraryPick } from '@vellora/records/planning/agent-picks.ts'
import { expect, test } from 'vitest'
import { chatChoiceStates, formatAnswered, likedVideoFacts, pickedWords } from './agent.ts'
import { keptWordsNote } from './kept-words.ts'

addWords('he', HEBREW)

const STAMP = { id: '', at: '' }
const says = (text: string): AgentMessage => ({ ...STAMP, role: 'person', text })
const offers = (...titles: string[]): AgentMessage => ({
  ...STAMP,
  role: 'agent',
  text: '',
  choices: { lead: '', options: titles.map(title => ({ title, why: '' })) },
})

test('a newer set of choices closes the one before, which keeps its last pick', () => {
  const chat = [offers('A', 'B'), says('a'), says("Let's go with: B"), says('Why?'), offers('C'), says('B')]
  expect([...chatChoiceStates(chat)]).toEqual([
    [0, { open: false, picked: 1 }],
    [4, { open: true, picked: null }],
  ])
})

test('only a Format’s name right after the question answers it', () => {
  const asks: AgentMessage = { ...STAMP, role: 'agent', text: '', plan: { askFormat: true } }
  const chat = [asks, says('a reel please'), asks, says('  REEL '), says('Film'), asks, says('תמונה')]
  const answers = chat.map((_, index) => formatAnswered(chat, index))
  expect(answers).toEqual([null, null, 'reel', null, null, 'picture', null])
})

test.each<[LibraryPick['counts'], string]>([
  [{ image: 1 }, 'Beach picked'],
  [{ folder: 1, audio: 3, image: 2 }, '2 pictures, 3 tracks and 1 Folder picked'],
])('a pick of %j reads "%s"', (counts, words) => {
  const items = [{ kind: 'asset', id: '', name: 'Beach', type: 'image' }] as const
  expect(pickedWords({ kind: 'library', pageId: '', items, counts })).toBe(words)
})

test('a very short video of one shot has a second, and no beat to follow', () => {
  const facts = likedVideoFacts({
    seconds: 0.4,
    cuts: { count: 0, perSecond: 0, shotSeconds: { average: 0.4, shortest: 0.4, longest: 0.4 } },
    beat: { found: true, bpm: 120 },
    slowMotion: { share: 0, segments: [] },
    zooms: { count: 0, segments: [] },
  })
  expect(facts).toEqual([
    'It is about 1 second long.',
    'It is one shot, with no cuts.',
    'I found no clear beat.',
  ])
})

test.each([
  [1000, '(“so we knead”).', 'so we\nknead'],
  [140, '(“one two”).', 'one two three four five six seven'],
  [140, '(“a😀😀😀😀”).', `a${'😀'.repeat(30)}`],
  [100, 'words 12 to 30.', 'one two three'],
])('a note of at most %i keeps every edit and ends in %s', (most, end, text) => {
  const edits = [
    { kind: 'cut_out', from: 1, to: 5 },
    { kind: 'put_back', from: 12, to: 30 },
  ] as const
  const note = keptWordsNote(
    edits.map(edit => ({ ...edit, text })),
    most,
  )
  expect(note.slice(-end.length)).toBe(end)
  expect(readTalkingEditNotes(note)).toEqual(edits)
})
