import { readdir, readFile } from 'node:fs/promises'
import { join, relative, sep } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { isText, typedText } from '@vellora/records/core/parsed.ts'
import { asSentence, sentence, type Wording } from '@vellora/records/core/sentence.ts'
import type { DrawingMoment } from '@vellora/records/drawing/drawing-marks.ts'
import { WordedError } from '../../base/worded-error.ts'
import { type FilmPage, type FilmPageOptions, openFilmPage } from '../launch-film/film-browser.ts'
import { BUNDLE_PAGE, BUNDLE_PUBLIC } from './compositions/bundle-files.ts'
import { measuringScript } from './drawing-in-page.ts'

/** A drawn page in a headless browser, which shows any of its frames at once. Whoever opened it closes it. */
export type OpenedDrawing = {
  readonly page: FilmPage
  readonly goTo: (frame: number) => Promise<void>
  readonly close: () => Promise<void>
}

export type BundleDrawing = Omit<FilmPageOptions, 'html' | 'files'> & {
  readonly bundle: string
  /** The files that the composition shows, by their plain names. */
  readonly publicFiles?: ReadonlyMap<string, string>
  readonly composition: string
  readonly props: unknown
  readonly fps: number
  readonly frames: number
}

const POLL_MS = 100

/** Opens a page whose frames lie on its one paused timeline. */
export async function openTimelineDrawing(
  drawing: FilmPageOptions & { readonly fps: number },
): Promise<OpenedDrawing> {
  const page = await openMeasured(drawing, opened =>
    waitFor(opened, `typeof window.__timelines?.main?.seek === 'function'`, 'register its timeline', 50),
  )
  async function goTo(frame: number) {
    await page.evaluate(`__velloraDrawing.seek(${frame / drawing.fps})`)
  }
  return { page, goTo, close: page.close }
}

/** Opens a composition of a video bundle; compositions/composition-page.ts is the other side. */
export async function openRemotionDrawing(drawing: BundleDrawing): Promise<OpenedDrawing> {
  const { bundle, publicFiles = [], composition } = drawing
  const files = await filesIn(bundle)
  files.delete(BUNDLE_PAGE)
  for (const [name, file] of publicFiles) files.set(`${BUNDLE_PUBLIC}/${name}`, file)
  const html = await readFile(join(bundle, BUNDLE_PAGE), 'utf8')
  const mode = {
    type: 'composition',
    compositionName: composition,
    serializedResolvedPropsWithSchema: JSON.stringify(drawing.props),
    compositionDurationInFrames: drawing.frames,
    compositionFps: drawing.fps,
    compositionHeight: drawing.height,
    compositionWidth: drawing.width,
  }
  const page = await openMeasured({ ...drawing, html, files }, async opened => {
    await waitFor(opened, `typeof window.remotion_setBundleMode === 'function'`, 'start Remotion')
    await opened.evaluate(`remotion_setBundleMode(${JSON.stringify(mode)})`)
  })

  async function goTo(frame: number) {
    await page.evaluate(`remotion_setFrame(${frame}, ${JSON.stringify(composition)}, 0)`)
    await waitFor(
      page,
      'window.remotion_cancelledError || window.remotion_renderReady',
      sentence('draw frame {frame}', { frame }),
      300,
    )
    const error = await page.evaluate('window.remotion_cancelledError')
    if (isText(error)) {
      throw new WordedError(
        sentence('Remotion could not draw frame {frame} of {composition}: {said}', {
          frame,
          composition,
          said: error.replace(/\n.*/s, ''),
        }),
      )
    }
  }
  return { page, goTo, close: page.close }
}

export async function measureDrawing(
  { page, goTo }: OpenedDrawing,
  frames: readonly number[],
): Promise<readonly DrawingMoment[]> {
  const moments: DrawingMoment[] = []
  for (const frame of frames) {
    await goTo(frame)
    // The answer is our own script's.
    const measured = typedText(await page.evaluate('JSON.stringify(__velloraDrawing.measure())'))
    moments.push({ ...JSON.parse(measured), frame })
  }
  return moments
}

/** Every file under a folder, by its path from there with "/" between folders. */
export async function filesIn(folder: string): Promise<Map<string, string>> {
  const entries = await readdir(folder, { recursive: true, withFileTypes: true })
  const files = entries.filter(entry => entry.isFile()).map(({ parentPath, name }) => join(parentPath, name))
  return new Map(files.map(file => [relative(folder, file).replaceAll(sep, '/'), file]))
}

async function openMeasured(
  options: FilmPageOptions,
  start: (page: FilmPage) => Promise<void>,
): Promise<FilmPage> {
  const page = await openFilmPage(options)
  try {
    await page.evaluate(measuringScript({ width: options.width, height: options.height }))
    await start(page)
    return page
  } catch (error) {
    await page.close()
    throw error
  }
}

async function waitFor(page: FilmPage, expression: string, what: Wording, tries = 100): Promise<void> {
  for (let tried = 0; tried < tries; tried++) {
    if (await page.evaluate(`Boolean(${expression})`)) return
    await sleep(POLL_MS)
  }
  throw new WordedError(
    sentence("The Drawing's page did not {what} in {seconds} s.", {
      what: asSentence(what),
      seconds: (tries * POLL_MS) / 1000,
    }),
  )
}
