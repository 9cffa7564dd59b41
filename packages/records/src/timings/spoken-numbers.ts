const ONES = [
  'zero',
  'one',
  'two',
  'three',
  'four',
  'five',
  'six',
  'seven',
  'eight',
  'nine',
  'ten',
  'eleven',
  'twelve',
  'thirteen',
  'fourteen',
  'fifteen',
  'sixteen',
  'seventeen',
  'eighteen',
  'nineteen',
]
const TENS = ['twenty', 'thirty', 'forty', 'fifty', 'sixty', 'seventy', 'eighty', 'ninety']
const HUNDRED = 'hundred'
/** The words of the groups of three digits, from the last one on. */
const GROUPS = ['', 'thousand', 'million', 'billion']
const SCALES = new Set([HUNDRED, ...GROUPS.slice(1)])
const ORDINALS = [
  'first',
  'second',
  'third',
  'fourth',
  'fifth',
  'sixth',
  'seventh',
  'eighth',
  'ninth',
  'tenth',
]

/** Heard words that may stand for a written number. */
export const SPOKEN_NUMBER_WORDS: ReadonlySet<string> = new Set([
  ...ONES,
  ...TENS,
  HUNDRED,
  ...GROUPS.slice(1),
  ...ORDINALS,
])

/** What else is said in a number: the "and" of 105, and the zero of 1905. */
const BETWEEN = new Set(['and', 'oh', 'o'])
const ZEROS = ['oh', 'o', 'zero']

/** Tens and ones heard as one word, such as "twenty-one". */
const TENS_AND_ONES = new Map(
  TENS.flatMap(tens => ONES.slice(1, 10).map(ones => [tens + ones, [tens, ones]] as const)),
)

const LONGEST_RUN = 16
const WRITTEN_NUMBER = /^[^\p{L}\p{N}]*([0-9]{1,3}(?:,[0-9]{3})+|[0-9]+)[^\p{L}\p{N}]*$/u
const MOST_DIGITS = 12

/**
 * For each place after a heard word, how many words up to there spell out the number in a written word, the most
 * first. `undefined` when the word is no number.
 */
export function spellingRuns(
  written: string,
  heard: readonly string[],
): readonly (readonly number[])[] | undefined {
  const number = writtenNumber(written)
  if (number === undefined) return undefined
  const readings = numberReadings(number)
  const runs: number[][] = Array.from({ length: heard.length + 1 }, () => [])
  for (let from = 0; from < heard.length; from++) {
    let said: string[] = []
    for (let length = 1; length <= LONGEST_RUN; length++) {
      const parts = numberParts(heard[from + length - 1])
      if (!parts) break
      said = [...said, ...parts]
      if (said.at(-1) !== 'and' && readings.has(withoutAnds(said))) runs[from + length]?.push(length)
    }
  }
  return runs
}

function writtenNumber(word: string): number | undefined {
  const digits = WRITTEN_NUMBER.exec(word)?.[1]?.replaceAll(',', '')
  if (digits === undefined || digits.length > MOST_DIGITS) return undefined
  return digits.length > 1 && digits.startsWith('0') ? undefined : Number(digits)
}

/** The ways in which a number may be said; four digits may be a year. */
function numberReadings(number: number): ReadonlySet<string> {
  const readings = [cardinalWords(number)]
  if (number >= 1000 && number <= 9999) {
    const high = underThousand(Math.floor(number / 100))
    const low = number % 100
    if (low === 0) readings.push([...high, HUNDRED])
    else if (low < 10) readings.push(...ZEROS.map(zero => [...high, zero, ...underThousand(low)]))
    else readings.push([...high, ...underThousand(low)])
  }
  return new Set(readings.map(words => words.join(' ')))
}

function cardinalWords(number: number): readonly string[] {
  if (number === 0) return ['zero']
  return GROUPS.flatMap((scale, index) => {
    const group = Math.floor(number / 1000 ** index) % 1000
    return group === 0 ? [] : [[...underThousand(group), ...(scale ? [scale] : [])]]
  })
    .reverse()
    .flat()
}

function underThousand(number: number): readonly string[] {
  const hundreds = Math.floor(number / 100)
  const rest = number % 100
  return [
    hundreds > 0 && ONES[hundreds],
    hundreds > 0 && HUNDRED,
    rest >= 20 && TENS[Math.floor(rest / 10) - 2],
    rest >= 20 ? rest % 10 > 0 && ONES[rest % 10] : rest > 0 && ONES[rest],
  ].filter(word => typeof word === 'string')
}

function numberParts(heard = ''): readonly string[] | undefined {
  return SPOKEN_NUMBER_WORDS.has(heard) || BETWEEN.has(heard) ? [heard] : TENS_AND_ONES.get(heard)
}

function withoutAnds(said: readonly string[]): string {
  return said.filter((word, index) => word !== 'and' || !SCALES.has(said[index - 1] ?? '')).join(' ')
}
