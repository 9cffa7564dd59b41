type WidthOf = (text: string) => number
type Split = { readonly cost: number; readonly lines: readonly string[] }

/** A line of words from a start up to an end, and how uneven it makes the lines; `undefined` when it is too wide. */
type LineOf = (start: number, end: number) => { readonly text: string; readonly cost: number } | undefined

/** The fewest lines that words take; `undefined` when a word is too wide, or when they take more than the most. */
export function fewestLines(
  words: readonly string[],
  most: number,
  limit: number,
  widthOf: WidthOf,
): number | undefined {
  let count = 0
  let line = ''
  for (const word of words) {
    if (widthOf(word) > limit) return undefined
    const longer = `${line} ${word}`
    const fits = line !== '' && widthOf(longer) <= limit
    if (!fits) count += 1
    if (count > most) return undefined
    line = fits ? longer : word
  }
  return count
}

/**
 * Splits words into so many lines that are as even as can be, the last of them with two words or more where
 * it can be. Among equally even splits the one with the shortest last line wins.
 */
export function balancedLines(
  words: readonly string[],
  count: number,
  limit: number,
  widthOf: WidthOf,
): readonly string[] | undefined {
  if (count === 1) return [words.join(' ')]
  const rooms = new Map<string, number>()
  const lineOf: LineOf = (start, end) => {
    const text = words.slice(start, end).join(' ')
    const room = rooms.get(text) ?? limit - widthOf(text)
    rooms.set(text, room)
    return room < 0 ? undefined : { text, cost: room ** 2 }
  }
  return evenestSplit(words.length, count, 2, lineOf) ?? evenestSplit(words.length, count, 1, lineOf)
}

/** Sets line after line, and keeps for each number of words the evenest way to have set them. */
function evenestSplit(
  words: number,
  count: number,
  fewestInLast: number,
  lineOf: LineOf,
): readonly string[] | undefined {
  let splits: readonly (Split | undefined)[] = [{ cost: 0, lines: [] }]
  for (let line = 1; line <= count; line++) {
    const before = splits
    const fewest = line === count ? fewestInLast : 1
    splits = Array.from({ length: words + 1 }, (_, end) => evenestUpTo(end, fewest, before, lineOf))
  }
  return splits[words]?.lines
}

function evenestUpTo(
  end: number,
  fewest: number,
  before: readonly (Split | undefined)[],
  lineOf: LineOf,
): Split | undefined {
  let best: Split | undefined
  for (let start = end - fewest; start >= 0; start--) {
    const line = lineOf(start, end)
    if (!line) break
    const split = before[start]
    if (!split) continue
    const cost = split.cost + line.cost
    if (!best || cost < best.cost) best = { cost, lines: [...split.lines, line.text] }
  }
  return best
}
