/** A heard word and its time in the video, in seconds. */
export type SpokenWord = { readonly word: string; readonly start: number; readonly end: number }

/** A word of a subtitle line; `at` is its place among the spoken words. */
export type LineWord = {
  readonly text: string
  readonly start: number
  readonly end: number
  readonly at: number
}

export type LineBreaks = {
  readonly maxWords: number
  /** Of one row, with the blanks between its words. */
  readonly maxLetters: number
  /** A silence of so many seconds ends a line. */
  readonly pause: number
  readonly rows?: number
}

/** In seconds: how long a line stays after its last word, and how long it shows at least. */
type LineTiming = { readonly hold: number; readonly shortest: number }

export const ONE_ROW_BREAKS = { maxWords: 4, maxLetters: 20, pause: 0.6 } as const satisfies LineBreaks

/** Takes out what ASS would read as a tag or as the end of the event. */
export function plainSubtitle(text: string): string {
  return text
    .replace(/[{}\\]/g, '')
    .replace(/[\r\n\t]+/g, ' ')
    .replace(/\s{2,}/g, ' ')
    .trim()
}

export function endsSentence(word: string): boolean {
  return /[.!?…]["')\]]*$/.test(word)
}

/** Fills rows of `width` letters one after the other; a longer text gets a row of its own. */
export function filledRows(texts: readonly string[], width: number): readonly string[] {
  const rows: string[] = []
  for (const text of texts) {
    const last = rows.at(-1)
    if (last !== undefined && last.length + 1 + text.length <= width) rows.splice(-1, 1, `${last} ${text}`)
    else rows.push(text)
  }
  return rows
}

export function rowsNeeded(texts: readonly string[], width: number): number {
  return filledRows(texts, width).length
}

export function fitsLine(words: readonly LineWord[], { maxLetters, rows = 1 }: LineBreaks): boolean {
  const texts = words.map(({ text }) => text)
  return rowsNeeded(texts, maxLetters) <= rows
}

/** Breaks speech into subtitle lines. Words without a text or a usable time are left out. */
export function spokenLines(
  words: readonly SpokenWord[],
  seconds = Number.POSITIVE_INFINITY,
  breaks: LineBreaks = ONE_ROW_BREAKS,
): readonly (readonly LineWord[])[] {
  const lines: LineWord[][] = []
  for (const [at, { word, start, end }] of words.entries()) {
    const next = { text: plainSubtitle(word), start, end, at }
    const isTimed = Number.isFinite(start) && Number.isFinite(end) && end >= start && start < seconds
    if (next.text === '' || !isTimed) continue
    const line = lines.at(-1)
    const hasRoom = line && line.length < breaks.maxWords && fitsLine([...line, next], breaks)
    if (hasRoom && continuesLine(line, next, breaks)) line.push(next)
    else lines.push([next])
  }
  return lines
}

/** Whether the next word goes on with the line: no pause or sentence end lies between them. */
export function continuesLine(line: readonly LineWord[], next: LineWord, { pause }: LineBreaks): boolean {
  const last = line.at(-1)
  return last !== undefined && next.start - last.end < pause && !endsSentence(last.text)
}

/** Gives each line its time on screen, which ends before the next line and with the video at the latest. */
export function timedLines<Word extends LineWord>(
  lines: readonly (readonly Word[])[],
  seconds: number,
  { hold, shortest }: LineTiming,
): readonly { readonly start: number; readonly end: number; readonly words: readonly Word[] }[] {
  return lines.map((words, index) => {
    const start = words[0]?.start ?? 0
    const wanted = Math.max((words.at(-1)?.end ?? start) + hold, start + shortest)
    return { start, end: Math.min(wanted, lines[index + 1]?.[0]?.start ?? seconds, seconds), words }
  })
}
