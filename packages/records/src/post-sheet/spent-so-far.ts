import { type Read, readerOf } from '../core/shape.ts'
import { isSpentByTool } from '../costs/spent-by-tool.ts'

/** What was paid for a Post, whether or not anything came of it. */
export const readSpentSoFar = readerOf({
  spent: isSpentByTool,
  /** What may have been paid besides, for orders that were never answered. */
  perhaps: isSpentByTool,
})
export type SpentSoFar = Read<typeof readSpentSoFar>
