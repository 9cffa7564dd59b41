/*
 * Checks a lyric video that its render has already drawn. The props file beside the render's
 * output is turned into a Blueprint and measured, which is enough for the free checks. The same
 * props then open the page in a browser, where the Self-check reads moments and the Storyboard
 * takes its pictures. Each stage adds to the one before, so a page that fails to open costs its
 * own results and leaves the free checks standing.
 */
import { readFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import type { MeasuredBlueprint } from '@vellora/records/blueprint/measured-blueprint.ts'
import { FREE_STEPS_STORYBOARD } from '@vellora/records/builds/free-steps.ts'
import type { LyricProps } from '@vellora/records/compositions/lyric/lyric-props.ts'
import { valueRead } from '@vellora/records/core/parsed.ts'
import { freeChecks, WORDS_FIT, type WordsFit } from '@vellora/records/drawing/blueprint-checks.ts'
import { drawingFindings, drawingFrame, drawingMoments } from '@vellora/records/drawing/drawing-self-check.ts'
import {
  LYRIC_PARTS,
  type LyricPartIds,
  lyricToBlueprint,
  OWN_LINE_PARTS,
} from '@vellora/records/drawing/lyric-blueprint.ts'
import { LYRIC_PROPS_FILE, parseLyricRender } from '@vellora/records/footage/lyric/lyric-render.ts'
import { messageOf } from '../../base/error-message.ts'
import { isFileOnDisk } from '../../files/is-file.ts'
import { inPostFolder } from '../../runner/run-step.ts'
import { drawingBrowser } from '../../steps/drawing/drawing-browser.ts'
import { measureDrawing, type OpenedDrawing, openRemotionDrawing } from '../../steps/drawing/drawing-probe.ts'
import { drawingWith } from '../../steps/drawing/video-code.ts'
import { lyricMotionVideoFromEnvironment } from '../../steps/drawing/video-code-sources.ts'
import { type DrawingFound, measureDrawn, type PlannedDrawing } from './planned-drawing.ts'
import { takeStills } from './storyboard-stills.ts'

/** The prebuilt Lyric motion code, and the browser to open it in. */
export type LyricDrawing = { readonly bundle: string; readonly browser: string }

/**
 * The part ids are optional because they come from a JSON file and are not validated here.
 */
type DrawnProps = LyricProps & { readonly parts?: Partial<LyricPartIds> }

const NOT_DRAWN_YET =
  'The lyric render has not drawn the Post yet, so there is no Blueprint to measure before this step.'
const NO_LYRIC_CODE =
  'The Lyric motion code is not bundled on this computer, so the Self-check and the Storyboard were not run.'

/** Measures what the lyric render drew with, then looks at the drawn page itself. */
export async function lyricFreeSteps(
  drawing: PlannedDrawing,
  code: LyricDrawing | undefined,
): Promise<DrawingFound> {
  // The props lie in the same folder as the file that the render step writes, so that path leads
  // to them.
  const file = join(dirname(inPostFolder(drawing.gate.folder, drawing.render.writes)), LYRIC_PROPS_FILE)
  if (!(await isFileOnDisk(file))) return { skipped: [NOT_DRAWN_YET] }
  // The render's own file. If it is damaged this throws, and the runner goes on without a report.
  const props: DrawnProps = JSON.parse(await readFile(file, 'utf8'))
  // The id of the words part alone picks the set. Props without `parts` count as LYRIC_PARTS.
  const parts = props.parts?.words === OWN_LINE_PARTS.words ? OWN_LINE_PARTS : LYRIC_PARTS
  const measured = measureDrawn(lyricToBlueprint(props, parts), props)
  if (!measured.ok) return { skipped: measured.problems }

  // Without a line there is no fit to judge, and `fit &&` then hands on undefined.
  const fit = wordsFit(props)
  const checked = {
    freeChecks: freeChecks(measured.value, undefined, fit && { fits: { [parts.words]: fit } }),
  }
  if (!code) return { ...checked, skipped: [NO_LYRIC_CODE] }
  try {
    const page = await openDrawing(drawing, code, props, parts)
    // The await has to stay inside the try: a returned promise that rejects later would skip the
    // catch and lose `checked`.
    return { ...checked, ...(await selfCheck(page, measured.value, drawing.gate.folder)) }
  } catch (error) {
    drawing.log(`The Self-check of the Post's Drawing could not run: ${messageOf(error)}`)
    return { ...checked, skipped: [`The Self-check could not run: ${messageOf(error)}`] }
  }
}

/**
 * Gives undefined when the code is not prebuilt, when no browser is found, or when the lookup
 * throws. The caller then reports the page checks as skipped.
 */
export function installedLyricDrawing(): LyricDrawing | undefined {
  try {
    // The default runs `drawingBrowser()` just when the lookup names no browser of its own.
    const { code, browser = drawingBrowser() } = drawingWith(
      'lyric-motion',
      {},
      lyricMotionVideoFromEnvironment,
    )
    return code.prebuilt && browser ? { bundle: code.entry, browser } : undefined
  } catch {
    return undefined
  }
}

function wordsFit({ lines }: LyricProps): WordsFit | undefined {
  const [first] = lines
  if (!first) return undefined
  // The smallest line sets the size: lines of 90 and 64 give 64. The early return matters, as
  // Math.min of no lines is Infinity.
  const size = Math.min(...lines.map(line => line.size))
  return { ...WORDS_FIT, size, lineHeight: first.lineHeight ?? WORDS_FIT.lineHeight }
}

function openDrawing(
  { gate: { folder, signal }, render }: PlannedDrawing,
  code: LyricDrawing,
  props: LyricProps,
  { footage, words }: LyricPartIds,
): Promise<OpenedDrawing> {
  const { width, height, fps, frames } = props
  const footagePath = valueRead(parseLyricRender(render))?.inputs.footage
  // The slowed copies that shots name are gone with the render's work folder.
  const shots = props.shots?.map(shot => ({ ...shot, file: undefined }))
  // The page asks for the footage by its name in the props, so that name is mapped to the real
  // file in the Post's folder. If the render can't be parsed or names no footage, the map stays
  // empty.
  return openRemotionDrawing({
    ...code,
    publicFiles: new Map(footagePath ? [[props.footage, inPostFolder(folder, footagePath)]] : []),
    composition: 'Lyrics',
    props: { ...props, shots, parts: { footage, words } },
    width,
    height,
    fps,
    frames,
    signal,
  })
}

/**
 * Takes over the open drawing and closes it on success and on failure, so the caller must not use
 * it afterwards.
 */
async function selfCheck(
  drawing: OpenedDrawing,
  measured: MeasuredBlueprint,
  postFolder: string,
): Promise<DrawingFound> {
  try {
    // The moments are read before the stills, because both steer the same page and must not
    // overlap.
    const moments = await measureDrawing(drawing, drawingMoments(measured))
    return {
      selfCheck: drawingFindings(drawingFrame(measured), moments),
      storyboard: await takeStills(drawing, measured, inPostFolder(postFolder, FREE_STEPS_STORYBOARD)),
    }
  } finally {
    // A failed close is swallowed, since an error thrown in `finally` would replace the result or
    // the first error.
    await drawing.close().catch(() => {})
  }
}
