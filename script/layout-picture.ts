/** A measured layout as `script/draw-layout` shows it. A module of `script/layouts` exports its `pictures`. */
export type LayoutPicture = {
  readonly name: string
  readonly width: number
  readonly height: number
  /** The inside of an SVG, with the faces it is set in; or a subtitle file, and the second that is shown of it. */
  readonly drawing:
    | { readonly svg: string; readonly faces?: readonly PictureFace[] }
    | { readonly ass: string; readonly at: number }
  /** Where the layout takes things to lie; they are outlined. */
  readonly boxes?: readonly PictureBox[]
}

/** A face that Fontsource has. */
export type PictureFace = { readonly family: string; readonly weight: number }

export type PictureBox = {
  readonly x: number
  readonly y: number
  readonly width: number
  readonly height: number
}

/** A text that may stand in an SVG. */
export function svgText(text: string): string {
  return text.replace(/[&<>"]/g, letter => `&#${letter.charCodeAt(0)};`)
}
