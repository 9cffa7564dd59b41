import type { WordTable } from '@vellora/records/core/words.ts'

export const HEBREW_CHAT_FILES: WordTable = {}
