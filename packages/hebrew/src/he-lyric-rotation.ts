import type { WordTable } from '@vellora/records/core/words.ts'

export const HEBREW_LYRIC_ROTATION: WordTable = {}
