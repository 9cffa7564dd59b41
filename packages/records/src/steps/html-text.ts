import { oneLine } from '../core/line-fitting.ts'
import { isNumber } from '../core/parsed.ts'

/** What a web page says of itself outside its body. */
export type PageFacts = {
  readonly language: string
  readonly title?: string
  /** What its meta tags say, by their names in lower case; the first of a name counts, even when it says nothing. */
  readonly metas: ReadonlyMap<string, string | undefined>
  /** Its blocks of JSON-LD, as written. */
  readonly data: readonly string[]
}

type Tag = {
  /** In lower case; a closing tag's begins with a slash. */
  readonly name: string
  readonly attributes: string
  /** What the element holds, where it is taken whole. */
  readonly content?: string
  readonly start: number
  readonly end: number
}

const ENTITIES: ReadonlyMap<string, string> = new Map([
  ['amp', '&'],
  ['lt', '<'],
  ['gt', '>'],
  ['quot', '"'],
  ['apos', "'"],
  ['nbsp', ' '],
])
const REFERENCE = /&(?:#x([0-9a-f]+)|#(\d+)|([a-z]+));/gi
const UNREADABLE_CHARACTER = '\uFFFD'

const TAG = /<(!--|[!?]|\/?[a-z][a-z0-9-]*)/gi
const TAG_END_OR_VALUE = />|=\s*(?:"[^"]*"|'[^']*')/g
const COMMENT = '!--'
const ATTRIBUTE = /(?<![^\s"'/])([^\s"'=/]+)\s*=\s*(?:"([^"]*)"|'([^']*)'|([^\s"']+))/g

const WITHOUT_WORDS = ['script', 'style', 'noscript', 'template', 'svg']
const LINE_ENDS = new Set(
  ['p', 'div', 'h1', 'h2', 'h3', 'h4', 'h5', 'h6', 'li', 'tr', 'section', 'article', 'header', 'footer']
    .concat(['dt', 'dd', 'table', 'ul', 'ol'])
    .map(name => `/${name}`),
)

export function readPageFacts(html: string): PageFacts {
  let language: string | undefined
  let title: string | undefined
  const metas = new Map<string, string | undefined>()
  const data: string[] = []
  for (const { name, attributes, content } of tagsOf(html, ['script', 'title'])) {
    if (name === 'html') language ??= attributeOf(attributes, 'lang') ?? ''
    else if (name === 'title') title ??= plainText(content) ?? ''
    else if (name === 'meta') {
      const key = attributeOf(attributes, 'property', 'name')?.toLowerCase()
      if (key !== undefined && !metas.has(key)) metas.set(key, plainText(attributeOf(attributes, 'content')))
    } else if (name === 'script' && content !== undefined) {
      if (attributeOf(attributes, 'type')?.toLowerCase() === 'application/ld+json') data.push(content)
    }
  }
  return { language: language || 'en', ...(title && { title }), metas, data }
}

/** The words in a page's body, line by line. */
export function bodyLines(html: string): readonly string[] {
  const body = bodyOf(html)
  const pieces: string[] = []
  let at = 0
  for (const tag of tagsOf(body, WITHOUT_WORDS)) {
    pieces.push(body.slice(at, tag.start), endsLine(tag) ? '\n' : ' ')
    at = tag.end
  }
  pieces.push(body.slice(at))
  return decoded(pieces.join(''))
    .split('\n')
    .map(oneLine)
    .filter(line => line !== '')
}

/** A value of a page as one line of text; `undefined` when it says nothing. */
export function plainText(value: unknown): string | undefined {
  if (isNumber(value)) return String(value)
  return typeof value === 'string' ? oneLine(decoded(value)) || undefined : undefined
}

function decoded(text: string): string {
  return text.replace(REFERENCE, (reference, hex?: string, decimal?: string, name = '') => {
    if (hex !== undefined) return characterOf(Number.parseInt(hex, 16))
    if (decimal !== undefined) return characterOf(Number(decimal))
    return ENTITIES.get(name.toLowerCase()) ?? reference
  })
}

function characterOf(code: number): string {
  const isHalf = code >= 0xd800 && code <= 0xdfff
  return code > 0 && code <= 0x10ffff && !isHalf ? String.fromCodePoint(code) : UNREADABLE_CHARACTER
}

/**
 * The tags of a page in order; comments count as tags. Elements that are taken whole go up to their first closing tag.
 * Pages may be long and broken, so the text is only ever read forwards.
 */
function* tagsOf(html: string, takenWhole: readonly string[]): Generator<Tag> {
  const closings = new Map(takenWhole.map(name => [name, finder(html, new RegExp(`</${name}\\s*>`, 'gi'))]))
  const commentEnd = finder(html, /-->/g)
  const opening = new RegExp(TAG)
  for (let found = opening.exec(html); found; found = opening.exec(html)) {
    const name = (found[1] ?? '').toLowerCase()
    const from = opening.lastIndex
    const tagEnd = name === COMMENT ? html.indexOf('>', from) + 1 : endOfTag(html, from)
    if (tagEnd === 0) return
    const closing = name === COMMENT ? commentEnd(found.index + 2) : closings.get(name)?.(tagEnd)
    const end = closing ? closing.index + closing[0].length : tagEnd
    yield {
      name,
      attributes: html.slice(from, tagEnd - 1),
      ...(closing && { content: html.slice(tagEnd, closing.index) }),
      start: found.index,
      end,
    }
    opening.lastIndex = end
  }
}

/** The place after a tag, 0 when it has no end; a quoted value may hold a ">" of its own. */
function endOfTag(html: string, from: number): number {
  const pattern = new RegExp(TAG_END_OR_VALUE)
  pattern.lastIndex = from
  let found = pattern.exec(html)
  while (found && found[0] !== '>') found = pattern.exec(html)
  return found ? pattern.lastIndex : 0
}

/** Finds the next match from a place on; the places asked for may only go forwards. */
function finder(text: string, pattern: RegExp): (from: number) => RegExpExecArray | undefined {
  const matches = text.matchAll(pattern)
  let next = matches.next()
  return from => {
    while (!next.done && next.value.index < from) next = matches.next()
    return next.done ? undefined : next.value
  }
}

/** What the first attribute with one of these names says. */
function attributeOf(attributes: string, ...names: readonly string[]): string | undefined {
  for (const [, name = '', ...values] of attributes.matchAll(ATTRIBUTE)) {
    if (names.includes(name.toLowerCase())) return values.find(value => value !== undefined)
  }
  return undefined
}

/** From the first body tag to the last closing one; a page without them is all body. */
function bodyOf(html: string): string {
  const opening = html.search(/<body[\s>]/i)
  let end = -1
  for (const { index } of html.matchAll(/<\/body\s*>/gi)) end = index
  return opening >= 0 && end > opening ? html.slice(endOfTag(html, opening), end) : html
}

function endsLine({ name, attributes }: Tag): boolean {
  return name === 'br' ? /^\s*\/?$/.test(attributes) : attributes === '' && LINE_ENDS.has(name)
}
