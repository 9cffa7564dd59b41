/**
 * Draws a composition into a video, on canvases and without a browser. ../remotion-render.ts runs it as
 *   film-renderer.ts render BUNDLE COMPOSITION OUTPUT --props=FILE [--crf=18] [--concurrency=4] ...
 * with FFmpeg's path in VELLORA_RENDER_FFMPEG.
 */
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { parseArgs } from 'node:util'
import { clamp } from '@vellora/records/core/clamp.ts'
import { messageOf } from '../../../base/error-message.ts'
import { BUNDLE_FONTS, BUNDLE_PUBLIC } from './bundle-files.ts'
import { type Film, openFilm } from './composition.ts'
import { createFootageDecoder } from './renderer/footage-decoder.ts'
import { type Encoding, startEncoder } from './renderer/frame-encoder.ts'
import { type FilmOrder, type PaintThread, startPaintThread } from './renderer/paint-thread.ts'

export type RenderOrder = Omit<FilmOrder, 'props'> &
  Encoding & {
    readonly propsFile: string
    readonly concurrency: number
    readonly onProgress?: (stage: 'Rendered' | 'Encoded', done: number, frames: number) => void
  }

/** More only wait for the encoder. */
const MOST_THREADS = 4

const OPTIONS = {
  props: { type: 'string' },
  'public-dir': { type: 'string' },
  crf: { type: 'string', default: '18' },
  'max-rate': { type: 'string' },
  'buffer-size': { type: 'string' },
  concurrency: { type: 'string', default: String(MOST_THREADS) },
  log: { type: 'string', default: 'warn' },
  // These mean nothing to a canvas.
  codec: { type: 'string' },
  gl: { type: 'string' },
  timeout: { type: 'string' },
  'browser-executable': { type: 'string' },
  'disallow-parallel-encoding': { type: 'boolean' },
} as const

export function readRendererArguments(args: readonly string[], environment = process.env): RenderOrder {
  const { values, positionals } = parseArgs({ args: [...args], options: OPTIONS, allowPositionals: true })
  const [command, bundle, composition, output] = positionals
  if (command !== 'render' || !bundle || !composition || !output || !values.props) {
    throw new Error('Usage: film-renderer.ts render BUNDLE COMPOSITION OUTPUT --props=FILE')
  }
  return {
    compositionsModule: import.meta.resolve('./all-compositions.ts'),
    composition,
    propsFile: values.props,
    fontsFolder: join(bundle, BUNDLE_FONTS),
    publicFolder: values['public-dir'] ?? join(bundle, BUNDLE_PUBLIC),
    ffmpeg: environment.VELLORA_RENDER_FFMPEG || 'ffmpeg',
    output,
    crf: values.crf,
    maxRate: values['max-rate'],
    bufferSize: values['buffer-size'],
    concurrency: Number(values.concurrency) || 1,
    onProgress:
      values.log === 'error' ? undefined : (stage, done, frames) => console.log(`${stage} ${done}/${frames}`),
  }
}

/** Frames are dealt to the threads in turn and written in order. A thread or an FFmpeg that ends early fails it. */
export async function renderComposition(order: RenderOrder): Promise<void> {
  const { compositionsModule, composition, fontsFolder, publicFolder, onProgress } = order
  const props = await readFile(order.propsFile, 'utf8')
  const film: Film = openFilm((await import(compositionsModule)).COMPOSITIONS, composition, props)
  const { frames } = film.size

  const threads = Array.from({ length: clamp(order.concurrency, 1, MOST_THREADS) }, () =>
    startPaintThread({ compositionsModule, composition, props, fontsFolder, publicFolder }, film),
  )
  const decoder = createFootageDecoder(order.ffmpeg, publicFolder, film.size)
  const encoder = startEncoder(order, film.size)
  let decoded: Promise<unknown> = Promise.resolve()

  /** The decoder is asked for its frames in order, and never holds up the writing. */
  function paintOn(thread: PaintThread, frame: number): Promise<Uint8Array> {
    const footage = film.footageAt?.(frame)
    if (footage) decoded = decoded.then(() => decoder.read(footage, thread.footage))
    const painted = decoded.then(() => thread.paint(frame, footage !== undefined))
    // Its failure is thrown when its turn comes.
    painted.catch(() => {})
    return painted
  }

  try {
    const painting = threads
      .slice(0, frames)
      .map((thread, frame) => ({ thread, pixels: paintOn(thread, frame) }))
    let written = 0
    for (let turn = painting.shift(); turn; turn = painting.shift()) {
      // A thread's buffer is painted again only once it is written, which bounds the memory.
      await encoder.write(await turn.pixels)
      const next = written + threads.length
      if (next < frames) painting.push({ thread: turn.thread, pixels: paintOn(turn.thread, next) })
      written++
      onProgress?.('Rendered', written, frames)
    }
    await encoder.finish()
    onProgress?.('Encoded', frames, frames)
  } finally {
    await Promise.all([encoder.stop(), decoder.stop(), ...threads.map(thread => thread.stop())])
  }
}

if (import.meta.main) {
  try {
    await renderComposition(readRendererArguments(process.argv.slice(2)))
  } catch (error) {
    console.error(messageOf(error))
    process.exitCode = 1
  }
}
