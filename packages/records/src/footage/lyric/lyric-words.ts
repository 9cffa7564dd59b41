const NOT_IN_KEY = /[^\p{L}\p{N}]/gu
const SHORTEST_NEAR = 4
const LONG_KEY = 8

/** A word as it is compared: "Don't" and "dont" are the same, a dash alone is nothing. */
export function lyricWordKey(word: string): string {
  return word.normalize('NFKC').toLowerCase().replace(NOT_IN_KEY, '')
}

/** How well two keys agree: 2 for the same, 1 for nearly the same, else 0. Short words are the same or not. */
export function agreement(one: string, other: string): 0 | 1 | 2 {
  if (one === other) return 2
  const shorter = Math.min(one.length, other.length)
  const longer = Math.max(one.length, other.length)
  if (shorter < SHORTEST_NEAR || longer - shorter > 2) return 0
  return isNear(one, other, longer < LONG_KEY ? 1 : 2) ? 1 : 0
}

/** Pairs supplied words with heard ones, in order, so that they agree best; gives each supplied one's partner. */
export function pairWordKeys(
  supplied: readonly string[],
  heard: readonly string[],
): readonly (number | undefined)[] {
  const width = heard.length + 1
  // The best sum for each number of first words of either list.
  const sums = new Int32Array((supplied.length + 1) * width)
  const sumOf = (words: number, others: number) => sums[words * width + others] ?? 0
  const withPair = (word: number, other: number) => {
    const key = supplied[word]
    const agreed = key ? agreement(key, heard[other] ?? '') : 0
    return agreed > 0 ? sumOf(word, other) + agreed : undefined
  }
  for (const word of supplied.keys()) {
    for (const other of heard.keys()) {
      const without = Math.max(sumOf(word, other + 1), sumOf(word + 1, other))
      sums[(word + 1) * width + other + 1] = Math.max(without, withPair(word, other) ?? 0)
    }
  }
  const partners = supplied.map((): number | undefined => undefined)
  let [words, others] = [supplied.length, heard.length]
  while (words > 0 && others > 0) {
    const sum = sumOf(words, others)
    if (sum === withPair(words - 1, others - 1)) {
      words -= 1
      others -= 1
      partners[words] = others
    } else if (sum === sumOf(words - 1, others)) words -= 1
    else others -= 1
  }
  return partners
}

/** Whether one key becomes the other with so few letters put in, left out or changed. */
function isNear(one: string, other: string, changes: number): boolean {
  let same = 0
  while (same < one.length && one[same] === other[same]) same += 1
  if (same === one.length && same === other.length) return true
  if (changes === 0) return false
  const [rest, otherRest] = [one.slice(same), other.slice(same)]
  return (
    isNear(rest.slice(1), otherRest.slice(1), changes - 1) ||
    isNear(rest.slice(1), otherRest, changes - 1) ||
    isNear(rest, otherRest.slice(1), changes - 1)
  )
}
