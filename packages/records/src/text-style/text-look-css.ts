import { counterOf, isTextLook, type TextLook } from './text-look.ts'

/** How words are set: the style of their letters, by its CSS names, and the colour of the box behind them. */
export type TextLookCss = { readonly letters: Readonly<Record<string, string>>; readonly box?: string }

/** What sets off letters by the colour that stands out against them. */
const DARK = { shade: 'rgba(0,0,0,', box: 'rgba(17,17,17,0.86)' }
const LIGHT = { shade: 'rgba(255,255,255,', box: 'rgba(255,255,255,0.9)' }

export function lookCss(look: string, ink: string): TextLookCss {
  const counter = counterOf(ink)
  const { shade, box } = counter === '#ffffff' ? LIGHT : DARK
  const styles: Readonly<Record<TextLook, TextLookCss>> = {
    plain: { letters: {} },
    shadow: { letters: { 'text-shadow': `0 0.03em 0.19em ${shade}0.6), 0 0.007em 0.02em ${shade}0.5)` } },
    outline: { letters: { '-webkit-text-stroke': `0.05em ${counter}`, 'paint-order': 'stroke fill' } },
    box: { letters: {}, box },
  }
  return styles[isTextLook(look) ? look : 'plain']
}
