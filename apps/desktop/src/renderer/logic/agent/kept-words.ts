import { textStart } from '@vellora/records/core/cut-text.ts'
import { oneLine } from '@vellora/records/core/line-fitting.ts'
import type { TalkingEdit } from '@vellora/records/footage/talking/talking-edits.ts'
import { REDO_NOTE_MAX_LENGTH } from '@vellora/records/making/redo/redo-note.ts'

export type KeptWordsEdit = TalkingEdit & { readonly text: string }

const QUOTE_MAX = 120
const QUOTE_STEP = 10
const EDIT_WORDS = { put_back: 'put back', cut_out: 'cut out' } as const

/** The Redo note that asks for these edits. The making reads it, so it is never translated. */
export function keptWordsNote(edits: readonly KeptWordsEdit[], most = REDO_NOTE_MAX_LENGTH): string {
  const noteWith = (quoteLength: number) => edits.map(edit => editLine(edit, quoteLength)).join('\n')
  let quoteLength = QUOTE_MAX
  while (quoteLength > 0 && noteWith(quoteLength).length > most) quoteLength -= QUOTE_STEP
  return noteWith(quoteLength)
}

function editLine({ kind, from, to, text }: KeptWordsEdit, quoteLength: number): string {
  const quote = cutAtSpace(oneLine(text), quoteLength)
  return `Change what Vellora kept: ${EDIT_WORDS[kind]} words ${from} to ${to}${quote && ` (“${quote}”)`}.`
}

function cutAtSpace(words: string, length: number): string {
  if (words.length <= length) return words
  const space = words.lastIndexOf(' ', length)
  return textStart(words, space === -1 ? length : space).trimEnd()
}
