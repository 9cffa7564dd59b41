/*
 * Turns a message's Markdown into a tree of blocks, and such a tree back into plain text for
 * copying. Reading goes line by line: the first form in READERS that fits a line picks the reader,
 * which returns its block and the line to go on from. Quotes and lists strip their own marks and
 * hand the remaining lines to the cursor's deeper function, which reads them one level down. Words
 * within a block go to readChatInline, and list items are first offered to readTimeline.
 */
import { type ChatPiece, chatPiecesText, readChatInline } from './chat-inline.ts'
import { readTimeline, type TimelineStep } from './chat-timeline.ts'

export type ChatBlock =
  | { readonly kind: 'paragraph'; readonly inline: readonly ChatPiece[] }
  | { readonly kind: 'heading'; readonly level: number; readonly inline: readonly ChatPiece[] }
  | { readonly kind: 'quote'; readonly blocks: readonly ChatBlock[] }
  | { readonly kind: 'code'; readonly text: string }
  | { readonly kind: 'rule' }
  | {
      readonly kind: 'list'
      readonly ordered: boolean
      readonly start: number
      readonly items: readonly (readonly ChatBlock[])[]
    }
  | { readonly kind: 'timeline'; readonly steps: readonly TimelineStep<ChatBlock>[] }

/**
 * One position in the lines of one level. The deeper function already knows its depth, so the
 * readers need not count levels themselves.
 */
type Cursor = {
  readonly lines: readonly string[]
  readonly at: number
  readonly live: boolean
  readonly deeper: (lines: readonly string[]) => readonly ChatBlock[]
}

/** `end` is the first line after the block. */
type Read = { readonly block: ChatBlock; readonly end: number }

/**
 * Levels 0 to 7 are read as blocks. What lies within level 7 becomes one paragraph with its marks
 * left in, which bounds the recursion however deep a text nests.
 */
const DEPTH_MAX = 7
const HEADING_LEVEL_MAX = 3
/**
 * As wide as "3. ", and past the two columns that gatherItems needs to count a line as inside an
 * item.
 */
const NESTED = '   '

/**
 * A backtick fence may have no further backtick on its line, so "```a```" stays inline code within
 * a paragraph.
 */
const FENCE = /^\s*(`{3,}(?!.*`)|~{3,})/
/**
 * The space after the marks is required, which leaves "#TikTok" to be read as a tag.
 */
const HEADING = /^ {0,3}(#{1,6})\s(.*)$/s
/**
 * "- - -" would fit ITEM too, so this form has to be tried before it.
 */
const RULE = /^ {0,3}([-*_])(?: *\1){2,} *$/
const QUOTE = /^ {0,3}> ?(.*)$/s
const ITEM = /^(\s*)([-*+•]|\d{1,9}[.)])\s(.*)$/s

/** By the form of a block's first line, tried in order. */
const READERS: readonly (readonly [RegExp, (cursor: Cursor, opening: RegExpExecArray) => Read])[] = [
  [FENCE, readCode],
  [HEADING, readHeading],
  [RULE, ({ at }) => ({ block: { kind: 'rule' }, end: at + 1 })],
  [QUOTE, readQuote],
  [ITEM, readList],
]

/** Reads a message of the agent's. Every text reads: what matches no form stays plain. */
export function readChatMarkdown(text: string, live = false): readonly ChatBlock[] {
  // CRLF is matched as one break; split apart, it would add a blank line and end paragraphs early.
  return readChatBlocks(text.split(/\r\n?|\n/), live)
}

export function readChatBlocks(lines: readonly string[], live: boolean, depth = 0): readonly ChatBlock[] {
  const deeper: Cursor['deeper'] = content =>
    depth >= DEPTH_MAX
      ? [{ kind: 'paragraph', inline: readChatInline(content.join('\n').trim(), live) }]
      : readChatBlocks(content, live, depth + 1)
  const blocks: ChatBlock[] = []
  // The loop moves on by what the readers return, so a reader must end past the line it began at
  // or this never finishes.
  for (let at = runEnd(lines, 0, isBlank); at < lines.length; ) {
    const { block, end } = readBlock({ lines, at, live, deeper })
    blocks.push(block)
    at = runEnd(lines, end, isBlank)
  }
  return blocks
}

/** Blocks as plain text, as they are copied. */
export function chatBlocksText(blocks: readonly ChatBlock[], prefix = ''): readonly string[] {
  return blocks.flatMap(block => blockText(block, prefix))
}

function readBlock(cursor: Cursor): Read {
  const { lines, at, live } = cursor
  for (const [form, read] of READERS) {
    const opening = form.exec(lines[at] ?? '')
    if (opening) return read(cursor, opening)
  }
  // The first line is taken unchecked, as no form fitted it. A later line that opens a block ends
  // the paragraph even without a blank line between.
  const end = runEnd(lines, at + 1, line => !isBlank(line) && !opensBlock(line))
  const words = lines.slice(at, end).map(line => line.trim())
  return { block: { kind: 'paragraph', inline: readChatInline(words.join('\n'), live) }, end }
}

function readCode({ lines, at }: Cursor, [, marker = '']: RegExpExecArray): Read {
  // A longer fence closes too. With no closing fence the code runs to the last line, and the end
  // returned lies one past the length, which runEnd and the loop in readChatBlocks accept.
  const close = runEnd(lines, at + 1, line => !line.trim().startsWith(marker))
  return { block: { kind: 'code', text: lines.slice(at + 1, close).join('\n') }, end: close + 1 }
}

function readHeading({ at, live }: Cursor, [, marks = '', words = '']: RegExpExecArray): Read {
  // Bold around the whole heading is taken off, so "### **Plan**" gives the plain words "Plan" at
  // level 3.
  const inline = readChatInline(words.trim().replace(/^\*\*(.*)\*\*$/s, '$1'), live)
  return { block: { kind: 'heading', level: Math.min(marks.length, HEADING_LEVEL_MAX), inline }, end: at + 1 }
}

function readQuote({ lines, at, deeper }: Cursor): Read {
  const end = runEnd(lines, at, line => QUOTE.test(line))
  const content = lines.slice(at, end).map(line => line.replace(QUOTE, '$1'))
  return { block: { kind: 'quote', blocks: deeper(content) }, end }
}

/**
 * The first marker decides the kind and the starting number; the numbers of later items are not
 * kept. Items become a plain list when readTimeline returns nothing for them.
 */
function readList(cursor: Cursor, [, indent = '', marker = '']: RegExpExecArray): Read {
  const ordered = isNumbered(marker)
  const { items, end } = gatherItems(cursor, indent.length, ordered)
  const steps = readTimeline(items, cursor.live, cursor.deeper)
  if (steps) return { block: { kind: 'timeline', steps }, end }
  const start = ordered ? Number.parseInt(marker, 10) : 1
  return { block: { kind: 'list', ordered, start, items: items.map(cursor.deeper) }, end }
}

/** Each item's lines, without its marker and its indent. */
function gatherItems({ lines, at }: Cursor, base: number, ordered: boolean) {
  // The array in item is the same one that was pushed to items, so lines added to item later land
  // in the list.
  const items: string[][] = []
  let item: string[] = []
  let column = base + 2
  let end = at

  // Measured from the first item's indent: under "- a", a line indented by two or more columns
  // belongs to the item, and one column is not enough.
  const isInside = (line: string) => indentOf(line) > base + 1
  // A marker of the other kind gives undefined, so "1. b" after "- a" starts a list of its own. So
  // does one that is indented far enough to be nested, which is then kept as content.
  function itemStart(line: string) {
    const [, indent = '', marker, content = ''] = ITEM.exec(line) ?? []
    if (marker === undefined || isNumbered(marker) !== ordered || isInside(line)) return undefined
    // For "3. c" the content starts at column 3. Lines inside lose at most that much indent, so
    // any further indent survives for the blocks within.
    return { content, column: indent.length + marker.length + 1 }
  }

  while (end < lines.length) {
    const line = lines[end] ?? ''
    const start = itemStart(line)
    if (start) {
      item = [start.content]
      items.push(item)
      column = start.column
    } else if (isBlank(line)) {
      // Blank lines belong to the list just when an item or an indented line follows. Otherwise
      // the list ends before them, as with "after" in "- a", blank, "after".
      const nextAt = runEnd(lines, end, isBlank)
      const next = lines[nextAt] ?? ''
      if (!itemStart(next) && !isInside(next)) break
      // The blanks are kept to hold an item's paragraphs apart. This loop has already moved past
      // them, so the shared step at the bottom must be skipped.
      for (; end < nextAt; end++) item.push('')
      continue
    } else if (isInside(line)) item.push(line.slice(Math.min(indentOf(line), column)))
    else if (!opensBlock(line) && item.at(-1) !== '') item.push(line.trim())
    else break
    end++
  }
  return { items, end }
}

/**
 * Each string returned is one block for copying, and prefix is put before each of its lines. A
 * list or timeline makes one string; a quote gives one for each block within that has text.
 */
function blockText(block: ChatBlock, prefix: string): readonly string[] {
  switch (block.kind) {
    case 'paragraph':
    case 'heading':
      return [prefixed(chatPiecesText(block.inline), prefix)]
    case 'quote':
      return chatBlocksText(block.blocks, `${prefix}> `)
    case 'code':
      return [prefixed(block.text, prefix)]
    case 'rule':
      return []
    case 'list': {
      // Counts on from the first number, so items written 3., 3., 3. are copied as 3., 4., 5.
      const marker = (index: number) => (block.ordered ? `${block.start + index}.` : '-')
      const items = block.items.map((item, index) =>
        itemText(item, prefix, first => `${marker(index)} ${first}`),
      )
      return [items.join('\n')]
    }
    case 'timeline':
      return [block.steps.map(step => stepText(step, prefix)).join('\n')]
  }
}

function stepText({ title, when, body }: TimelineStep<ChatBlock>, prefix: string): string {
  const label = `- ${chatPiecesText(title)}${when ? ` (${when})` : ''}`
  // A step without a body has a blank first line and keeps its bare label, with no colon left
  // hanging.
  return itemText(body, prefix, first => (isBlank(first) ? label : `${label}: ${first}`))
}

/**
 * The blocks are written with the deeper indent first, then that indent is cut from the very first
 * line to make room for the marker. "b" and "lazy" under number 4 become "4. b" and, below it,
 * "lazy" indented by three spaces.
 */
function itemText(blocks: readonly ChatBlock[], prefix: string, lead: (first: string) => string): string {
  const nested = prefix + NESTED
  const [first = '', ...others] = chatBlocksText(blocks, nested)
  return [prefix + lead(first.slice(nested.length).trimStart()), ...others].join('\n')
}

function prefixed(text: string, prefix: string): string {
  return prefix + text.replaceAll('\n', `\n${prefix}`)
}

/** The index of the first line, from `from` on, that does not belong. */
function runEnd(lines: readonly string[], from: number, belongs: (line: string) => boolean): number {
  let end = from
  while (end < lines.length && belongs(lines[end] ?? '')) end++
  return end
}

/**
 * The forms carry no global flag, so testing one keeps no position between lines.
 */
function opensBlock(line: string): boolean {
  return READERS.some(([form]) => form.test(line))
}

function isBlank(line: string): boolean {
  return line.trim() === ''
}

function isNumbered(marker: string): boolean {
  return /\d/.test(marker)
}

/**
 * Counts characters, so a tab is one column.
 */
function indentOf(line: string): number {
  return line.length - line.trimStart().length
}
