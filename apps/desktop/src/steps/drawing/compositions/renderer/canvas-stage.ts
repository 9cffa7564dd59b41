/*
 * Builds the stage that a film is painted with outside a browser. Fonts are registered first, then
 * each distinct picture is loaded, all before the stage is handed over, so `picture` and `sprite`
 * can answer at once while a frame is being painted.
 */
import { readdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { type Canvas, createCanvas, GlobalFonts, loadImage } from '@napi-rs/canvas'
import type { Context2D, Film, Stage } from '../composition.ts'
import { facesOf, setFont } from '../composition-fonts.ts'

type Folders = { readonly fontsFolder: string; readonly publicFolder: string }

/** Loads a film's fonts and pictures for the renderer's canvases. */
export async function canvasStage(film: Film, { fontsFolder, publicFolder }: Folders): Promise<Stage> {
  // Windows and macOS have emoji of their own, and their canvases need not understand this font's colours.
  const hasEmoji = film.hasEmoji && process.platform === 'linux'
  for (const { name, file } of facesOf({ ...film, hasEmoji }, await readdir(fontsFolder))) {
    // `GlobalFonts` outlives this call, so a name that is already registered is kept and its file
    // is not registered twice.
    if (!GlobalFonts.has(name) && !GlobalFonts.registerFromPath(join(fontsFolder, file), name)) {
      throw new Error(`The font file ${file} cannot be read.`)
    }
  }
  // The `Set` loads a picture that the film names twice only once; one that cannot be read fails
  // the whole stage.
  const loading = [...new Set(film.pictures)].map(
    async name => [name, await loadImage(await readFile(join(publicFolder, name)))] as const,
  )
  const pictures = new Map(await Promise.all(loading))
  return {
    context: contextOf(createCanvas(1, 1)),
    setFont,
    picture(name) {
      const picture = pictures.get(name)
      if (!picture) throw new Error(`The picture ${name} is not among those of the film.`)
      return picture
    },
    sprite(width, height, paint) {
      const sprite = createCanvas(width, height)
      paint(contextOf(sprite))
      return sprite
    },
  }
}

export function contextOf(canvas: Canvas): Context2D {
  return canvas.getContext('2d')
}
