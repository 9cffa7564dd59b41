import { assClock } from '../compositions/ass-clock.ts'
import { PLAIN_EMOJI_FONT } from '../text-style/emoji-font.ts'

/** Colours are written as ASS writes them in a style line, "&HAABBGGRR". */
export type AssStyle = {
  readonly name: string
  readonly font: string
  readonly size: number
  readonly ink: string
  readonly outlineColour: string
  readonly back: string
  readonly bold: boolean
  readonly italic?: boolean
  readonly underline?: boolean
  readonly borderStyle: number
  readonly outline: number
  readonly shadow: number
  /** As on a number pad: 2 is the bottom's middle. */
  readonly alignment: number
  readonly side: number
  readonly marginV: number
  readonly encoding: number
}

export type AssEvent = {
  readonly layer: number
  readonly start: number
  readonly end: number
  readonly style: string
  readonly text: string
}

/** As a style's encoding, lets libass take the direction of a line from its text, across the tags between its words. */
export const DIRECTION_FROM_TEXT = -1

type AssFile = {
  readonly frame: { readonly width: number; readonly height: number }
  /** 0 wraps a row that is too wide; 2 breaks only where the text says so. */
  readonly wrapStyle: 0 | 2
  readonly styles: readonly AssStyle[]
  readonly events: readonly AssEvent[]
}

export function assFile({ frame, wrapStyle, styles, events }: AssFile): string {
  return [
    '[Script Info]',
    'ScriptType: v4.00+',
    `PlayResX: ${frame.width}`,
    `PlayResY: ${frame.height}`,
    `WrapStyle: ${wrapStyle}`,
    'ScaledBorderAndShadow: yes',
    '',
    '[V4+ Styles]',
    'Format: Name,Fontname,Fontsize,PrimaryColour,SecondaryColour,OutlineColour,BackColour,Bold,Italic,Underline,StrikeOut,ScaleX,ScaleY,Spacing,Angle,BorderStyle,Outline,Shadow,Alignment,MarginL,MarginR,MarginV,Encoding',
    ...styles.map(styleLine),
    '',
    '[Events]',
    'Format: Layer,Start,End,Style,Name,MarginL,MarginR,MarginV,Effect,Text',
    ...events.map(eventLine),
    '',
  ].join('\n')
}

function styleLine(style: AssStyle): string {
  const flags = [style.bold, style.italic, style.underline].map(isOn => (isOn ? -1 : 0))
  const fields = [
    [style.name, style.font, style.size],
    [style.ink, style.ink, style.outlineColour, style.back],
    [...flags, 0, 100, 100, 0, 0],
    [style.borderStyle, style.outline, style.shadow],
    [style.alignment, style.side, style.side, style.marginV, style.encoding],
  ]
  return `Style: ${fields.flat().join(',')}`
}

function eventLine({ layer, start, end, style, text }: AssEvent): string {
  return `Dialogue: ${layer},${assClock(start)},${assClock(end)},${style},,0,0,0,,${withEmojiFont(text)}`
}

/**
 * libass looks for a missing letter among the computer's fonts alone, so that emoji have to name theirs. It joins none:
 * a cook would be a woman and a pan, so she is a woman, and no skin tone follows a hand.
 */
function withEmojiFont(text: string): string {
  // The words after it go on in the font that Hebrew has been given.
  const [, font = ''] = /\\fn([^\\}]*)/.exec(text) ?? []
  return text.replace(/\p{RGI_Emoji}/gv, emoji => {
    const plain = emoji.replace(/\u200d.*|\p{Emoji_Modifier}|\u20e3/gu, '')
    return `{\\fn${PLAIN_EMOJI_FONT.family}}${plain}{\\fn${font}}`
  })
}
