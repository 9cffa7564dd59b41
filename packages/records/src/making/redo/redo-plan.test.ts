import { expect, test } from 'vitest'
import { START_FROM_SCRATCH_NOTE } from './redo-note.ts'
import { planRedoStart, redoFix, redoNotes } from './redo-plan.ts'
import type { RedoStepFacts } from './redo-route.ts'

const STEPS: readonly RedoStepFacts[] = [
  { id: 'script', name: 'Script', kind: 'ai', reads: [] },
  { id: 'voice', name: 'Voice', kind: 'tool', tool: 'elevenlabs', reads: ['script/script.json'] },
  {
    id: 'plates',
    name: 'Plates',
    kind: 'tool',
    tool: 'grok',
    reads: ['script/script.json'],
    kleinPlates: [1, 2, 3].map(shot => ({ shot, plate: `plate_0${shot}` })),
  },
  { id: 'music', name: 'Music', kind: 'tool', tool: 'elevenlabs', reads: ['voice/voice.mp3'] },
  { id: 'edit', name: 'Edit', kind: 'ai', reads: ['plates/plates'] },
]

test('the AI steps made again are told what was asked, and which step it went to', () => {
  const notes = redoNotes(STEPS, 'voice', 'Slower')
  expect(Object.keys(notes)).toEqual(['edit'])
  expect(notes.edit).toMatch(/change:\n"""\nSlower\n"""\nThe step "Voice" has been made again for it\./)
  expect(redoNotes(STEPS, 'script', 'Slower').script).toMatch(/\nMake that change, and keep everything else/)
  expect(redoNotes(STEPS, 'gone', 'Slower')).toEqual({})
})

test('every AI step starts anew from scratch', () => {
  const { script, ...others } = redoNotes(STEPS, 'script', START_FROM_SCRATCH_NOTE)
  expect(script).toMatch(/from scratch/)
  expect(others).toEqual({ edit: script })
})

test.each([
  ['repaint shots 2 and 4', ['plate_02']],
  ['fix shot 7', ['plate_01', 'plate_02', 'plate_03']],
  ['the hand in shot 3s', ['plate_01', 'plate_02', 'plate_03']],
])('"%s" paints again %o, and keeps the music', (note, repaint) => {
  const fix = redoFix(STEPS, { id: 'r', note, from: 'plates' })
  expect(fix).toMatchObject({ from: 'plates', repaint, keep: ['music'], redo: { id: 'r', note } })
})

test('a Redo from another step keeps and repaints nothing', () => {
  const fix = redoFix(STEPS, { id: 'r', note: 'shot 2', from: 'voice' })
  expect(Object.keys(fix)).toEqual(['from', 'notes', 'problems', 'byPerson', 'redo'])
})

const VOICE_AGAIN = { from: 'voice', notes: {}, problems: [] }

test.each<[string, Partial<Parameters<typeof planRedoStart>[0]>, string]>([
  ['that pays ElevenLabs again', {}, 'waits'],
  ['that its Maker said OK to', { approved: true }, 'go'],
  ['that keeps the music', { from: 'plates' }, 'go'],
  ['from an unknown step', { from: 'gone' }, 'go'],
  ['with room for one more Post', { fixCap: 'one_post' }, 'go'],
  ['after a fix that took the room', { fixCap: 'one_post', fixes: [VOICE_AGAIN] }, 'waits'],
  ['with an unknown choice of Fixes', { fixCap: 'all' }, 'waits'],
])('a Redo %s: %o %s', (_, asked, kind) => {
  expect(planRedoStart({ from: 'voice', steps: STEPS, fixes: [], fixCap: 'small', ...asked })).toEqual({
    kind,
  })
})
