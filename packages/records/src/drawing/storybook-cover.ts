import type { LayoutShot } from '../compositions/reel/reel-layout.ts'
import { fieldsOf, isString } from '../core/parsed.ts'

const BEFORE_THE_CUT = 0.25

/** Words that are seen together, and when in seconds. */
export type TextBlock = { readonly text: string; readonly start: number; readonly end: number }

export type CoverScript = { readonly quote: string; readonly keyWord: string }

type TimedShot = Pick<LayoutShot, 'frames' | 'text' | 'start' | 'end'>

export function coverBlocks(
  { shots }: { readonly shots: readonly TimedShot[] },
  fps: number,
): readonly TextBlock[] {
  let framesSoFar = 0
  return shots.flatMap(({ frames, text, start = framesSoFar / fps, end = (framesSoFar + frames) / fps }) => {
    framesSoFar += frames
    return text ? [{ text, start, end }] : []
  })
}

export function readCoverScript(script: unknown): CoverScript {
  const { quote, key_word: keyWord } = fieldsOf(script)
  return { quote: isString(quote) ? quote : '', keyWord: isString(keyWord) ? keyWord : '' }
}

/**
 * The index of the block that shows the quote's last sentence, or where that runs over several, its beginning. Else the
 * one with the key word, else the first.
 */
export function chooseCoverBlock(
  blocks: readonly TextBlock[],
  { quote, keyWord }: CoverScript,
): number | undefined {
  if (blocks.length === 0) return undefined
  const last = plainForm(
    quote
      .trim()
      .split(/(?<=[.!?])\s+/)
      .at(-1) ?? '',
  )
  const textFrom = (index: number) =>
    plainForm(
      blocks
        .slice(index)
        .map(({ text }) => text)
        .join(' '),
    )
  const ending = last === '' ? -1 : blocks.findLastIndex((_, index) => textFrom(index).includes(last))
  if (ending >= 0) return ending
  return Math.max(
    0,
    blocks.findIndex(({ text }) => text.toLowerCase().includes(keyWord.toLowerCase())),
  )
}

/** The second at which the cover is taken: when all of the chosen block's words are up. */
export function coverAt(blocks: readonly TextBlock[], script: CoverScript): number {
  const block = blocks[chooseCoverBlock(blocks, script) ?? 0]
  return block ? Math.max(block.start, block.end - BEFORE_THE_CUT) : 0
}

function plainForm(text: string): string {
  return text
    .toLowerCase()
    .replace(/[^\p{L}\p{N}\s]/gu, '')
    .replace(/\s+/g, ' ')
    .trim()
}
