/*
 * Has an AI judge a finished storybook Reel by sheets of its frames and turns its verdicts into
 * findings. The points are settled first, from the look settings and any checked lessons, because
 * the prompt, the answer's schema and the reading of the answer must all use the same list. The
 * sheets come next, since the prompt depends on which kinds were made. Whether the plates were
 * painted or came from the library decides which notes the AI gets and whether a finding can name
 * a plate.
 */
import { basename, dirname, join } from 'node:path'
import { type LookFacts, lookPrompt } from '@vellora/examples/storybook/look-prompt.ts'
import type { Finding } from '@vellora/records/checks/checks.ts'
import { fixHistory } from '@vellora/records/checks/fixes/fix-notes.ts'
import { lookFrames } from '@vellora/records/checks/look/look-frames.ts'
import type { FrameLook } from '@vellora/records/checks/look/look-settings.ts'
import { checkLook, checkLookAtUnreadable, lookSchema } from '@vellora/records/checks/look/look-verdicts.ts'
import type { VideoFacts } from '@vellora/records/checks/video-facts.ts'
import { lessonPointSentences, withCheckedLessons } from '@vellora/records/lessons/checked-lessons.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import type { FfmpegPrograms } from '../../../programs/find-ffmpeg.ts'
import type { StepContext, StepExecutor } from '../../../runner/run-types.ts'
import { readLibraryPlates } from '../../media-steps/library-pictures-step.ts'
import { readGrokReport, readPaintersByShot } from '../../tool-steps/plates-folder.ts'
import { askForLook, LOOK_FOLDER } from '../ask-for-look.ts'
import { makeLookSheets } from '../look-sheets.ts'
import type { ReelPlan } from './plan-and-sources.ts'

type VideoToLookAt = Pick<LookFacts, 'words' | 'post' | 'shots'> & {
  readonly look: FrameLook
  readonly ai: StepExecutor
  readonly ffmpeg: FfmpegPrograms
  readonly video: string
  readonly plates: string
  readonly facts: VideoFacts
  readonly fps: number
  readonly plan: ReelPlan
  /** Wrong captions would be the word timings' fault. */
  readonly timingsCanChange: boolean
  readonly starting: (part: 'sheets' | 'look') => void
}

/**
 * Explains the rows of the cuts sheets. It is sent only when a sheet whose name starts with
 * `cuts_` was made, so the AI is not told of pictures it does not have.
 */
const CUTS_NOTE =
  'The "cuts" sheets have a row for each cut: the frame before it, the first frame after it, and the one after that. Their last row is the final second of the video, down to its last frame. A flash, a blank or black frame or a jump at a cut, or an ending on a broken frame, fails like any other fault.'
/**
 * The words "repaint" and "broken" match fields and values of the AI's answer, so they have to
 * change together with the schema.
 */
const CLOSE_UPS_NOTE =
  'The "figures" sheets show the lower half of each shot\'s middle frame at full size, two shots a sheet, with the shots\' labels. Count the arms, legs and hands of every figure: two arms, two legs, one hand at the end of each arm, and nothing extra. A broken body is never minor: fail it on the point about drawing errors (C8, where there is one), with "repaint": true and, where the answer names points, the point "broken".'
/**
 * Sent only for painted plates, because its faults are put right by painting again, which library
 * pictures cannot be.
 */
const CUT_OFF_NOTE =
  'Judge every painting as a whole. These are never minor: scenery that ends in a hard straight edge under plain sky, a seam across the frame, a block of scenery under its own band of sky, and an impossible room (a bare wall over an open view with nothing framing it, furniture stuck to a wall or ceiling, a window or door with no wall). Fail them on the point about drawing errors, with "repaint": true, "cut_off": true, the shot in "where" and the point "broken". A roof line, parapet or peak against the sky is no such fault, nor is a view through a framed window or door.'
const PEOPLE_NOTE =
  'Every figure is painted as a cartoon person, so an idea about an animal is told with a person in its place. Fail nothing for that.'

/** Check 5 of a storybook Reel: the Member's AI looks at sheets of its frames and judges it point by point. */
export async function lookAtVideo(
  step: Step,
  context: StepContext,
  looked: VideoToLookAt,
): Promise<readonly Finding[]> {
  const { look, ai, video, plates, facts, plan, words, post, shots, timingsCanChange, starting } = looked
  // Without a readable video there are no frames to show, so fixed findings are returned before
  // any sheet is made or the AI is asked.
  if (!facts.readable) return checkLookAtUnreadable()
  // Both the function and its result may be missing. Either way the list is empty and the look's
  // own points are used.
  const lessons = (await context.checkedLessons?.()) ?? []
  const points = withCheckedLessons(look, lessons)

  starting('sheets')
  // Close-ups are worth making only if some shot of the visual script lists a figure. A missing,
  // empty or malformed `figures` counts as none.
  const hasFigures = shots.some(({ figures }) => Array.isArray(figures) && figures.length > 0)
  // Half of the frame at full size, rounded down so that it never reaches past the picture: a
  // frame of 1080 by 1920 gives 1080 by 960.
  const closeUp = { width: facts.width, height: Math.floor(facts.height / 2) }
  // Spreading `false` adds nothing, so without figures `closeUp` is left out rather than set to
  // undefined. The same `rules` go to lookFrames and makeLookSheets, so the frames that are picked
  // fit the sheets that are drawn.
  const rules = { ...look.sheets, ...(hasFigures && { closeUp }) }
  const sheets = await makeLookSheets({
    video,
    frames: lookFrames(plan.shotFrames, looked.fps, facts.seconds, rules),
    rules,
    folder: join(dirname(context.output), LOOK_FOLDER),
    ffmpeg: looked.ffmpeg.ffmpeg,
    signal: context.signal,
  })
  const grokReport = await readGrokReport(plates)
  const libraryPlates = await readLibraryPlates(plates)
  // No library record means that the plates were painted for this Reel. Only then are the notes on
  // painting sent and `shotPlates` handed to checkLook.
  const arePainted = libraryPlates === undefined
  const prompt = lookPrompt(look.prompt, points, {
    sheets,
    words,
    post,
    shots,
    history: historyOf(sheets, arePainted, context),
    ...(grokReport && { grokReport }),
    ...(libraryPlates && { libraryPlates }),
  })

  starting('look')
  const painters = await readPaintersByShot(plates)
  // askForLook gets the schema and the reader together, both built from `points`. `read` turns the
  // AI's verdicts into findings, using the painters and plates of each shot where they are known.
  return askForLook(ai, step, context, {
    prompt,
    schema: lookSchema(points),
    sheets,
    read: verdicts =>
      checkLook(verdicts, points, {
        timingsCanChange,
        lessons: lessonPointSentences(lessons),
        ...(painters && { painters }),
        ...(arePainted && { shotPlates: plan.shotPlates }),
      }),
  })
}

function historyOf(sheets: readonly string[], arePainted: boolean, { fixes }: StepContext): string {
  // Sheets are told apart by the start of their file name, so these stems must match the names
  // that makeLookSheets gives.
  const has = (stem: string) => sheets.some(sheet => basename(sheet).startsWith(stem))
  const notes = [
    has('cuts_') && CUTS_NOTE,
    has('figures_') && CLOSE_UPS_NOTE,
    arePainted && CUT_OFF_NOTE,
    arePainted && PEOPLE_NOTE,
  ]
  // Notes that do not apply are `false` and drop out. The others are each set off by line breaks,
  // and the history of earlier fixes comes last.
  return notes.flatMap(note => (note ? `\n${note}\n` : [])).join('') + fixHistory(fixes)
}
