import type { WordTable } from '@vellora/records/core/words.ts'

export const HEBREW_AGENT_PAGE_LOOK: WordTable = {}
