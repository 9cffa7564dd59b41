import type { WordTable } from '@vellora/records/core/words.ts'
import { SECTION_WORDS } from './sections.ts'
import { SHARED_PIECE_WORDS } from './shared-pieces.ts'

/** The words of the signed-in screens, one table for each. */
export const SCREEN_WORDS: WordTable = {
  ...SECTION_WORDS,
  ...SHARED_PIECE_WORDS,
}
