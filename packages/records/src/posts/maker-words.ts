import { oneOf } from '../core/shape.ts'

/** Whose Post it is, seen from the person who reads; `gone` has left the Page. */
export const SHEET_MAKERS = ['you', 'other', 'gone'] as const
export type SheetMaker = (typeof SHEET_MAKERS)[number]
export const isSheetMaker = oneOf(SHEET_MAKERS)

/** Whose Post it is when it is made by hand: it may have no Maker yet. */
export const MANUAL_MAKERS = ['you', 'other', 'none'] as const
export type ManualMaker = (typeof MANUAL_MAKERS)[number]
