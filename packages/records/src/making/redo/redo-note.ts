import type { RuleResult } from '../../core/parsed.ts'

/** The one note that asks for a whole new Post. */
export const START_FROM_SCRATCH_NOTE =
  'Start from scratch: make this Post again from its first step, all new.'

export const REDO_NOTE_MAX_LENGTH = 1000

/** Why a Redo hands nothing in that came out as the Version it was asked on. */
export const SAME_AGAIN_WHY =
  'Made again with this note, the Post came out exactly as it was, so nothing has changed. Say it in other words, or look whether the Recipe can do it.'

export type RedoNoteProblem = 'not_text' | 'empty' | 'too_long'

export function cleanRedoNote(typed: unknown): RuleResult<string, RedoNoteProblem> {
  if (typeof typed !== 'string') return { ok: false, rule: 'not_text' }
  const note = typed.replace(/\r\n?/g, '\n').trim()
  if (note === '') return { ok: false, rule: 'empty' }
  const isTooLong = note.length > 2 * REDO_NOTE_MAX_LENGTH || [...note].length > REDO_NOTE_MAX_LENGTH
  return isTooLong ? { ok: false, rule: 'too_long' } : { ok: true, value: note }
}

export function isStartFromScratchNote(note: string): boolean {
  return note === START_FROM_SCRATCH_NOTE
}
