const TIMED = /^((?:\[\d+:\d+(?:[.:]\d+)?\]\s*)+)(.*)$/
const TIME = /(\d+):(\d+)(?:[.:](\d+))?/g
const WORD_TIME = /<\d+:\d+(?:[.:]\d+)?>/g
/** Says who wrote the song, or how the times are meant: "[ar:Ann]". */
const ABOUT = /^\[[a-z#]+:.*\]$/i

/** The words of lyrics whose lines begin with their times, as in an LRC file. A line may have several. */
export function withoutTimes(text: string): string {
  const rows = text.split(/\r\n|\r|\n/).map(row => row.trim())
  if (!rows.some(row => TIMED.test(row))) return text
  let last = 0
  const lines = rows
    .filter(row => !ABOUT.test(row) || TIMED.test(row))
    .flatMap(row => {
      const [, times = '', words = row] = TIMED.exec(row) ?? []
      const starts = [...times.matchAll(TIME)].map(([, minutes, seconds, part = '0']) =>
        Number(`${60 * Number(minutes) + Number(seconds)}.${part}`),
      )
      last = starts.at(-1) ?? last
      return (starts.length > 0 ? starts : [last]).map(at => ({ at, words: words.replace(WORD_TIME, '') }))
    })
  return lines
    .toSorted((one, other) => one.at - other.at)
    .map(({ words }) => words)
    .join('\n')
}
