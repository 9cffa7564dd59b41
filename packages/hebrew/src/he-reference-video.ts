/*
 * Holds an empty Hebrew word table; spreading it into another adds no keys.
 */
import type { WordTable } from '@vellora/records/core/words.ts'

export const HEBREW_REFERENCE_VIDEO: WordTable = {}
