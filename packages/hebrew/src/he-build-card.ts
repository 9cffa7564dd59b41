import type { WordTable } from '@vellora/records/core/words.ts'

export const HEBREW_BUILD_CARD: WordTable = {}
