/** A Talking look as ASS styles and tags. */
import { clamp } from '../core/clamp.ts'
import { hasHebrew } from '../core/has-hebrew.ts'
import type { TalkingLook } from '../footage/talking/talking-looks.ts'
import { type AssStyle, DIRECTION_FROM_TEXT } from './ass-file.ts'
import { TALKING_CAPTIONS } from './talking-caption-lines.ts'

/** Colours are "#rrggbb". */
export type StyleSpec = Pick<AssStyle, 'size' | 'bold' | 'italic' | 'underline' | 'outline' | 'shadow'> & {
  readonly ink: string
  readonly borderStyle: (typeof BORDER)[keyof typeof BORDER]
  readonly outlineColour: string
  readonly outlineOpacity: number
  readonly back: string
  readonly backOpacity: number
}

/** "Gap" is the blank between two words, which must not get a word's box. */
export type StyleSpecs = Readonly<Record<(typeof STYLE_NAMES)[number], StyleSpec>>

/** The family names under which libass finds the fonts. */
export type CaptionFonts = { readonly latin: string; readonly hebrew: string }

const STYLE_NAMES = ['Words', 'Key', 'Gap', 'Hook'] as const
const BORDER = { outline: 1, wordBox: 3, lineBox: 4 } as const
const BLACK = '#000000'
const GLOW_OPACITY = 0.7
/** How far a box reaches past its letters, as a share of the size. */
const BOX_REACH = { line: 0.3, word: 0.12 } as const

export function styleName(name: keyof StyleSpecs, hebrew: boolean): string {
  return hebrew ? `${name}He` : name
}

export function inLookCase(text: string, { capitals }: TalkingLook): string {
  return capitals && !hasHebrew(text) ? text.toLocaleUpperCase('en') : text
}

export function styleSpecs(look: TalkingLook, brand: string): StyleSpecs {
  const { box, mark, size } = look
  const colour = (value: string) => (value === 'brand' ? brand : value)
  const base = baseSpec(look, colour)
  const words: StyleSpec =
    box.kind === 'word'
      ? {
          ...base,
          borderStyle: BORDER.wordBox,
          outline: Math.round(size * BOX_REACH.word),
          outlineColour: colour(box.fill),
          outlineOpacity: box.opacity,
          shadow: 0,
          backOpacity: 0,
        }
      : base
  const keyColours =
    box.kind === 'word'
      ? { ink: colour(box.keyInk), outlineColour: colour(box.keyFill), outlineOpacity: 1 }
      : { ink: colour(look.key) }
  return {
    Words: words,
    Key: { ...words, ...keyColours, bold: true, italic: mark === 'italic', underline: mark === 'underline' },
    Gap: { ...base, outline: box.kind === 'line' ? base.outline : 0, shadow: 0 },
    Hook: words,
  }
}

export function assStyles(specs: StyleSpecs, fonts: CaptionFonts): readonly AssStyle[] {
  return [false, true].flatMap(hebrew =>
    STYLE_NAMES.map(name => {
      const { ink, outlineColour, outlineOpacity, back, backOpacity, ...spec } = specs[name]
      return {
        ...spec,
        name: styleName(name, hebrew),
        font: hebrew ? fonts.hebrew : fonts.latin,
        ink: styleColour(ink),
        outlineColour: styleColour(outlineColour, outlineOpacity),
        back: styleColour(back, backOpacity),
        alignment: name === 'Hook' ? 8 : 2,
        side: TALKING_CAPTIONS.side,
        marginV: 0,
        encoding: DIRECTION_FROM_TEXT,
      }
    }),
  )
}

/** The blur of a look's edge, which no style line can hold. */
export function softTags({ edge, box }: TalkingLook): string {
  if (edge.kind === 'glow') return `\\blur${edge.width}`
  if (edge.kind === 'shadow' && edge.blur > 0) return `\\blur${Math.round(edge.blur / 2)}`
  return box.kind === 'word' && box.round ? '\\blur2' : ''
}

export function offsetTags({ edge }: TalkingLook): string {
  return edge.kind === 'shadow' ? `\\xshad${edge.x}\\yshad${edge.y}` : ''
}

/** Letters that are scaled in a word's box stick out of it, because libass scales the box twice. */
export function scaleTags(percent: number, { box, size }: TalkingLook): string {
  if (box.kind !== 'word') return `\\fscx${percent}\\fscy${percent}`
  const scaled = (length: number) => Math.round((length * percent) / 100)
  return `\\fs${scaled(size)}\\bord${scaled(size * BOX_REACH.word)}`
}

/** A line's box takes the opacity of the line's last letter, so it is never hidden with a word. */
export function hiddenTags({ borderStyle }: StyleSpec): string {
  return `\\1a&HFF&\\3a&HFF&${borderStyle === BORDER.lineBox ? '' : '\\4a&HFF&'}`
}

export function shownTags({ outlineOpacity, backOpacity }: StyleSpec): string {
  return `\\1a&H00&\\3a${assAlpha(outlineOpacity)}\\4a${assAlpha(backOpacity)}`
}

/** What changes when a key word lights up. */
export function colourTags({ ink, borderStyle, outlineColour, outlineOpacity }: StyleSpec): string {
  const box = `\\3c${assColour(outlineColour)}\\3a${assAlpha(outlineOpacity)}`
  return `\\1c${assColour(ink)}${borderStyle === BORDER.wordBox ? box : ''}`
}

function baseSpec({ edge, box, size, ink, mark }: TalkingLook, colour: (value: string) => string): StyleSpec {
  const isEdged = edge.kind === 'outline' || edge.kind === 'glow'
  const shadow = edge.kind === 'shadow' ? edge : undefined
  const plain: StyleSpec = {
    size,
    bold: mark !== 'bold',
    ink: colour(ink),
    borderStyle: BORDER.outline,
    // With a clear outline, libass blurs the shadow and leaves the letters sharp.
    outline: isEdged ? edge.width : Number(shadow !== undefined && shadow.blur > 0),
    outlineColour: isEdged ? colour(edge.colour) : BLACK,
    outlineOpacity: edge.kind === 'glow' ? GLOW_OPACITY : Number(shadow === undefined),
    back: colour(shadow?.colour ?? BLACK),
    backOpacity: shadow?.opacity ?? 0,
    shadow: shadow ? Math.max(shadow.x, shadow.y) : 0,
  }
  if (box.kind !== 'line') return plain
  return {
    ...plain,
    borderStyle: BORDER.lineBox,
    outline: isEdged ? edge.width : Math.round(size * BOX_REACH.line),
    outlineColour: colour(box.fill),
    // The outline only sets the box's reach; drawn, it would lie on the box as blotches.
    outlineOpacity: 0,
    back: colour(box.fill),
    backOpacity: box.opacity,
  }
}

function assColour(colour: string): string {
  return `&H${blueGreenRed(colour)}&`
}

function assAlpha(opacity: number): string {
  return `&H${alphaDigits(opacity)}&`
}

function styleColour(colour: string, opacity = 1): string {
  return `&H${alphaDigits(opacity)}${blueGreenRed(colour)}`
}

function blueGreenRed(colour: string): string {
  return `${colour.slice(5, 7)}${colour.slice(3, 5)}${colour.slice(1, 3)}`.toUpperCase()
}

function alphaDigits(opacity: number): string {
  const clearness = Math.round((1 - clamp(opacity, 0, 1)) * 255)
  return clearness.toString(16).toUpperCase().padStart(2, '0')
}
