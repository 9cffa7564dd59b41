import { DRAWING_MARKS } from '@vellora/records/drawing/drawing-marks.ts'
import { BUNDLE_FONT_LIST, BUNDLE_FONTS, BUNDLE_PUBLIC } from './bundle-files.ts'
import {
  type Compositions,
  type Film,
  type FilmSize,
  type FootageFrame,
  openFilm,
  type WordMark,
} from './composition.ts'
import { cssFont, facesOf, setFont, trackingOf } from './composition-fonts.ts'

/** The part of the probe's order that the page needs: the film's size is in its props. */
type BundleMode = { readonly compositionName: string; readonly serializedResolvedPropsWithSchema: string }

type ShowFrame = (frame: number) => Promise<void>

/** Runs in a bundle's page, and lets ../drawing-probe.ts show any frame of a composition there. */
export function showCompositions(compositions: Compositions): void {
  let shown: Promise<ShowFrame> | undefined

  async function showFrame(frame: number) {
    if (!shown) throw new Error('No composition was chosen.')
    await (await shown)(frame)
  }

  Object.assign(window, {
    remotion_setBundleMode({ compositionName, serializedResolvedPropsWithSchema }: BundleMode) {
      shown = showFilm(openFilm(compositions, compositionName, serializedResolvedPropsWithSchema))
    },
    remotion_setFrame(frame: number) {
      Object.assign(window, { remotion_renderReady: false })
      return showFrame(frame).then(
        () => void Object.assign(window, { remotion_renderReady: true }),
        error => void Object.assign(window, { remotion_cancelledError: String(error) }),
      )
    },
  })
}

async function showFilm(film: Film): Promise<ShowFrame> {
  const { width, height } = film.size
  const [pictures] = await Promise.all([loadPictures(film.pictures ?? []), loadFonts(film)])
  const context = newContext(width, height)
  const painter = film.prepare({
    context: newContext(1, 1),
    setFont,
    picture: name => pictures.get(name) ?? notLoaded(name),
    sprite(spriteWidth, spriteHeight, paint) {
      const sprite = newContext(spriteWidth, spriteHeight)
      paint(sprite)
      return sprite.canvas
    },
  })
  const footageOf = createFootage(film.size)

  const drawing = document.createElement('div')
  drawing.setAttribute(DRAWING_MARKS.drawing, '')
  drawing.style.cssText = `position: absolute; left: 0; top: 0; width: ${width}px; height: ${height}px`
  if (film.part) context.canvas.setAttribute(DRAWING_MARKS.part, film.part)
  document.body.replaceChildren(drawing)

  return async frame => {
    const wanted = film.footageAt?.(frame)
    const footage = wanted && (await footageOf(wanted))
    context.save()
    painter.paint(context, frame, footage)
    context.restore()
    drawing.replaceChildren(context.canvas, ...(painter.wordsAt?.(frame) ?? []).map(wordElement))
  }
}

async function loadFonts(film: Film): Promise<void> {
  const files: readonly string[] = await (await fetch(BUNDLE_FONT_LIST)).json()
  const loading = facesOf(film, files).map(async ({ name, file, axes = 'normal' }) => {
    const descriptors: FontFaceDescriptors & { variationSettings: string } = { variationSettings: axes }
    document.fonts.add(await new FontFace(name, `url("${BUNDLE_FONTS}/${file}")`, descriptors).load())
  })
  await Promise.all(loading)
}

async function loadPictures(names: readonly string[]): Promise<ReadonlyMap<string, HTMLImageElement>> {
  const pictures = new Map(
    names.map(name => [name, Object.assign(new Image(), { src: publicAddress(name) })]),
  )
  await Promise.all(Array.from(pictures.values(), picture => picture.decode()))
  return pictures
}

/** Gives frames of footage cut to fill the film, as the renderer's decoder does. */
function createFootage({
  width,
  height,
  fps,
}: FilmSize): (wanted: FootageFrame) => Promise<HTMLCanvasElement> {
  const context = newContext(width, height)
  const video = Object.assign(document.createElement('video'), { muted: true, preload: 'auto' })
  let loaded: string | undefined

  const until = (event: 'loadeddata' | 'seeked') =>
    new Promise((resolve, reject) => {
      video.addEventListener(event, resolve, { once: true })
      video.onerror = () => reject(new Error(`The footage ${loaded} cannot be played.`))
    })

  return async ({ file, frame }) => {
    if (file !== loaded) {
      loaded = file
      video.src = publicAddress(file)
      await until('loadeddata')
    }
    video.currentTime = (frame + 0.5) / fps
    await until('seeked')
    const scale = Math.max(width / video.videoWidth, height / video.videoHeight)
    const [wide, tall] = [video.videoWidth * scale, video.videoHeight * scale]
    context.drawImage(video, (width - wide) / 2, (height - tall) / 2, wide, tall)
    return context.canvas
  }
}

/** Unseen letters over the painted ones: a canvas has nothing in it that could be measured. */
function wordElement({ text, part, item, font, size, x, y, opacity }: WordMark): HTMLElement {
  const word = Object.assign(document.createElement('span'), { textContent: text })
  word.setAttribute(DRAWING_MARKS.part, part)
  word.setAttribute(DRAWING_MARKS.item, String(item))
  Object.assign(word.style, {
    position: 'absolute',
    left: `${x}px`,
    top: `${y}px`,
    transform: 'translate(-50%, -50%)',
    font: cssFont(font, size),
    letterSpacing: `${trackingOf(font, size)}px`,
    whiteSpace: 'pre',
    color: 'transparent',
    opacity,
  })
  return word
}

function newContext(width: number, height: number): CanvasRenderingContext2D {
  const context = Object.assign(document.createElement('canvas'), { width, height }).getContext('2d')
  if (!context) throw new Error('The browser has no canvas to draw on.')
  return context
}

function publicAddress(name: string): string {
  return `${BUNDLE_PUBLIC}/${encodeURIComponent(name)}`
}

function notLoaded(name: string): never {
  throw new Error(`The picture ${name} is not among those of the film.`)
}
