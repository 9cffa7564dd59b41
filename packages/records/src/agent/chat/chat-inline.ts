import type { Platform } from '../../channels/channel.ts'
import { chatLinkAddress, PLATFORM_OF } from './chat-markdown.ts'

/** A run of a chat message's words. The window draws each as an element of its own, never as HTML. */
export type ChatPiece =
  | { readonly kind: 'text' | 'code' | 'quoted' | 'tag'; readonly text: string }
  | { readonly kind: 'break' }
  | { readonly kind: 'strong' | 'em'; readonly children: readonly ChatPiece[] }
  | { readonly kind: 'link'; readonly href: string; readonly children: readonly ChatPiece[] }
  | { readonly kind: 'platform'; readonly platform: Platform; readonly text: string }

type Cursor = {
  readonly text: string
  readonly at: number
  readonly live: boolean
  readonly noQuotes: boolean
}

/** What a rule read up to `end`: pieces, or plain characters. */
type Read = { readonly end: number; readonly pieces?: readonly ChatPiece[]; readonly plain?: string }

const QUOTED_LENGTH = { min: 2, max: 120 }
const QUOTE_PAIRS: ReadonlyMap<string, string> = new Map([
  ['"', '"'],
  ['“', '”'],
  ['„', '“'],
  ['«', '»'],
])

/** A mark inside a Hebrew word makes it an abbreviation: ש"ח. After a prefix it opens a quote: ב"תפריט". */
const IN_HEBREW_WORD = /(?<=[א-ת])"(?=[א-ת])/y
const AFTER_PREFIX = /(?<=(?<![א-ת])[ובלמשהכ]{1,2})"(?=[א-ת]{2})/y

const ESCAPABLE = /^[\\`*_[\]()"#>-]$/
const LINK = /\[([^\]\n]{1,300})\]\(((?:[^()\s]|\([^()\s]*\)){1,2000})(?:\s+"[^"\n]*")?\)/y
const BARE_ADDRESS = /https?:\/\/[^\s<>"]*[^\s<>".,;:!?)]/y
const TAG = /(?<![\p{L}\p{N}_&/])#[\p{L}_][\p{L}\p{M}\p{N}_]*/u
/** Not inside a word, a handle or a host name. A lower-case "x" is only a letter. */
const PLATFORM_NAME = /(?<![\w@./])(?:[Ii]nstagram|[Tt]ik[Tt]ok|[Yy]ou[Tt]ube|[Ff]acebook|X(?!-))(?!\w|\.\w)/u
const TAG_OR_PLATFORM = new RegExp(`(${TAG.source}|${PLATFORM_NAME.source})`, 'u')

/** By the character at the cursor, tried in order. */
const RULES = new Map<string, readonly ((cursor: Cursor) => Read | undefined)[]>([
  ['\n', [readBreak]],
  ['\\', [readEscape]],
  ['`', [readCode]],
  ['*', [readStrong, readEmphasis]],
  ['_', [readStrong, readEmphasis]],
  ['[', [readLink]],
  ['h', [readBareAddress]],
  ...[...QUOTE_PAIRS.keys()].map(mark => [mark, [readQuoted]] as const),
])

/** While a message is `live`, a mark that is not closed yet is hidden. */
export function readChatInline(text: string, live: boolean, noQuotes = false): readonly ChatPiece[] {
  const runs: (readonly ChatPiece[])[] = []
  let plain = ''
  for (let at = 0; at < text.length; ) {
    const read = readAt({ text, at, live, noQuotes })
    plain += read.plain ?? ''
    if (read.pieces) {
      runs.push(chatTextPieces(plain), read.pieces)
      plain = ''
    }
    at = read.end
  }
  return [...runs.flat(), ...chatTextPieces(plain)]
}

/** Plain text with its hashtags and platform names set apart. */
export function chatTextPieces(plain: string): readonly ChatPiece[] {
  return plain.split(TAG_OR_PLATFORM).flatMap((text, index): ChatPiece[] => {
    if (index % 2 === 0) return text === '' ? [] : [{ kind: 'text', text }]
    const platform = PLATFORM_OF.get(text.toLowerCase())
    return [platform ? { kind: 'platform', platform, text } : { kind: 'tag', text }]
  })
}

export function chatPiecesText(pieces: readonly ChatPiece[]): string {
  return pieces.map(pieceText).join('')
}

function pieceText(piece: ChatPiece): string {
  switch (piece.kind) {
    case 'break':
      return '\n'
    case 'strong':
    case 'em':
      return chatPiecesText(piece.children)
    case 'link': {
      const words = chatPiecesText(piece.children)
      return words === piece.href ? words : `${words} (${piece.href})`
    }
    case 'quoted':
      return `"${piece.text}"`
    default:
      return piece.text
  }
}

function readAt(cursor: Cursor): Read {
  const plain = cursor.text.charAt(cursor.at)
  for (const rule of RULES.get(plain) ?? []) {
    const read = rule(cursor)
    if (read) return read
  }
  return { end: cursor.at + 1, plain }
}

function readBreak({ at }: Cursor): Read {
  return { end: at + 1, pieces: [{ kind: 'break' }] }
}

function readEscape({ text, at }: Cursor): Read | undefined {
  const plain = text.charAt(at + 1)
  return ESCAPABLE.test(plain) ? { end: at + 2, plain } : undefined
}

function readCode({ text, at, live }: Cursor): Read | undefined {
  const close = text.indexOf('`', at + 1)
  if (close > at + 1) return { end: close + 1, pieces: [{ kind: 'code', text: text.slice(at + 1, close) }] }
  return close === -1 && live ? { end: at + 1 } : undefined
}

function readStrong({ text, at, live, noQuotes }: Cursor): Read | undefined {
  const mark = text.charAt(at)
  if (text[at + 1] !== mark || text[at + 2] === ' ') return undefined
  const pair = text.indexOf(mark + mark, at + 2)
  if (pair === -1) return live ? { end: at + 2 } : undefined
  if (pair === at + 2) return undefined
  // Of three closing marks, the first closes an emphasis inside.
  const close = text[pair + 2] === mark && text.slice(at + 2, pair).includes(mark) ? pair + 1 : pair
  const children = readChatInline(text.slice(at + 2, close), live, noQuotes)
  return { end: close + 2, pieces: [{ kind: 'strong', children }] }
}

function readEmphasis({ text, at, live, noQuotes }: Cursor): Read | undefined {
  const mark = text.charAt(at)
  const next = text.charAt(at + 1)
  if (next === '' || next === ' ' || next === mark) return undefined
  if (mark === '_' && !/^[\s([]?$/.test(text.charAt(at - 1))) return undefined
  const close = closingMark(text, mark, at + 1)
  if (close === -1 || (mark === '_' && /\w/.test(text.charAt(close + 1)))) return undefined
  const children = readChatInline(text.slice(at + 1, close), live, noQuotes)
  return { end: close + 1, pieces: [{ kind: 'em', children }] }
}

/** The next single mark; a doubled one belongs to bold words inside. */
function closingMark(text: string, mark: string, from: number): number {
  let close = text.indexOf(mark, from)
  while (close !== -1 && text[close + 1] === mark) close = text.indexOf(mark, close + 2)
  return close
}

function readLink({ text, at, live, noQuotes }: Cursor): Read | undefined {
  const [written, words = '', address = ''] = matchAt(LINK, text, at)
  if (!written) return undefined
  const children = readChatInline(words, live, noQuotes)
  const href = chatLinkAddress(address)
  return { end: at + written.length, pieces: href ? [{ kind: 'link', href, children }] : children }
}

function readBareAddress({ text, at }: Cursor): Read | undefined {
  if (!/^[\s(]?$/.test(text.charAt(at - 1))) return undefined
  const [matched = ''] = matchAt(BARE_ADDRESS, text, at)
  // A bracket that was opened in the address belongs to it: ".../Bread_(band)".
  const isOpen =
    matched.lastIndexOf('(') > matched.lastIndexOf(')') && text.charAt(at + matched.length) === ')'
  const written = isOpen ? `${matched})` : matched
  const href = chatLinkAddress(written)
  if (!href) return undefined
  return {
    end: at + written.length,
    pieces: [{ kind: 'link', href, children: [{ kind: 'text', text: written }] }],
  }
}

function readQuoted({ text, at, noQuotes }: Cursor): Read | undefined {
  if (noQuotes || /\w/.test(text.charAt(at - 1))) return undefined
  if (isAt(IN_HEBREW_WORD, text, at) && !isAt(AFTER_PREFIX, text, at)) return undefined
  const mark = QUOTE_PAIRS.get(text.charAt(at)) ?? ''
  const near = text.slice(0, at + QUOTED_LENGTH.max + 2)
  let close = near.indexOf(mark, at + 1)
  while (isAt(IN_HEBREW_WORD, text, close)) close = near.indexOf(mark, close + 1)
  const words = text.slice(at + 1, Math.max(close, at + 1))
  if (words.length < QUOTED_LENGTH.min || words.includes('\n') || words !== words.trim()) return undefined
  return { end: close + 1, pieces: [{ kind: 'quoted', text: words }] }
}

function isAt(sticky: RegExp, text: string, at: number): boolean {
  return at !== -1 && matchAt(sticky, text, at).length > 0
}

function matchAt(sticky: RegExp, text: string, at: number): readonly (string | undefined)[] {
  sticky.lastIndex = at
  return sticky.exec(text) ?? []
}
