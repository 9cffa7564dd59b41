/*
 * Exports a Hebrew word table with no entries, so it translates nothing.
 */
import type { WordTable } from '@vellora/records/core/words.ts'

export const HEBREW_RECIPE_CHART: WordTable = {}
