/** The free steps of the Drawings whose captions are a voice's words: the Motion design promo and the Raradevir. */
import { readFile } from 'node:fs/promises'
import { soundMadeBy } from '@vellora/records/builds/free-steps.ts'
import { parseMotionPromoRender } from '@vellora/records/compositions/motion-promo/motion-promo-render.ts'
import { parseStorybookRender } from '@vellora/records/compositions/reel/storybook-render.ts'
import { fieldsOf, isText, valueRead } from '@vellora/records/core/parsed.ts'
import { type FreeCheckFinding, freeChecks } from '@vellora/records/drawing/blueprint-checks.ts'
import { motionPromoToBlueprint } from '@vellora/records/drawing/motion-promo-blueprint.ts'
import { promoNarrationFit, storybookCaptionsFit } from '@vellora/records/drawing/narration-fit.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { readNarration } from '@vellora/records/steps/tools/narration.ts'
import { parseWordTimings } from '@vellora/records/timings/word-timings.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { isFile } from '../../files/is-file.ts'
import { tryReadJson } from '../../files/json-file.ts'
import { inPostFolder } from '../../runner/run-step.ts'
import { captionFontWidth } from '../../steps/media-steps/caption-font-width.ts'
import { PROMO_SCRIPT_FILE, promoPropsOf } from '../../steps/media-steps/promo-props.ts'
import {
  type DrawingFound,
  measureDrawn,
  NO_READABLE_DRAWING,
  type PlannedDrawing,
} from './planned-drawing.ts'

const TIMING_LATER =
  "Only the fit of the captions the Script's narration becomes was checked before the Voice: their timing is the voice's, and is measured once it is made."
const PROMO_UNMARKED =
  "The Motion promo's Drawing does not mark what it draws yet, so its Self-check and Storyboard were not run."
const PROMO_SCRIPT_EMPTY =
  "The promo's script has no narration to read yet, so there is nothing to measure before this step."
const PROMO_INPUTS_MISSING =
  "The promo's brief, word timings and scene plan are not all made yet, so there is nothing to measure before this step."
const STORYBOOK_REST =
  "The rest of this Raradevir has no Blueprint the free steps can read yet, so only its captions' fit was checked."
const STORYBOOK_SCRIPT_EMPTY =
  'The script has no narration to read yet, so there is nothing to measure before this step.'
const NO_WORD_TIMINGS =
  'The word timings are not made yet, so the captions were not measured before this step.'

type CaptionsFit = (text: string) => readonly FreeCheckFinding[]

/** Before a promo's voice: will the narration fit as captions? */
export async function promoNarrationFreeSteps(drawing: PlannedDrawing): Promise<DrawingFound> {
  const settings = valueRead(parseMotionPromoRender(drawing.render))
  const found = settings && (await beforeTheVoice(drawing, text => promoNarrationFit(text, settings)))
  return { ...found, skipped: [found ? TIMING_LATER : PROMO_SCRIPT_EMPTY, PROMO_UNMARKED] }
}

/** Before any other step of a promo: its whole Blueprint, once there is one. */
export async function promoFreeSteps(drawing: PlannedDrawing): Promise<DrawingFound> {
  const { skipped = [], ...found } = await promoBlueprintChecks(drawing).catch(
    (error: unknown): DrawingFound => {
      if (error instanceof PermanentStepFailure) return { cannotDraw: [error.message] }
      throw error
    },
  )
  return { ...found, skipped: [...skipped, PROMO_UNMARKED] }
}

export async function storybookFreeSteps(drawing: PlannedDrawing): Promise<DrawingFound> {
  const { gate, render, steps } = drawing
  const settings = valueRead(parseStorybookRender(render))
  if (settings?.captionStyle !== 'sky') return { skipped: [NO_READABLE_DRAWING] }
  const fit: CaptionsFit = text => storybookCaptionsFit(text, settings, captionFontWidth)
  if (soundMadeBy(gate.step) === 'voice') {
    const found = await beforeTheVoice(drawing, fit)
    return { ...found, skipped: [found ? TIMING_LATER : STORYBOOK_SCRIPT_EMPTY, STORYBOOK_REST] }
  }
  const heard = valueRead(
    parseWordTimings(await tryReadJson(inPostFolder(gate.folder, settings.inputs.timings))),
  )
  if (!heard) return { skipped: [NO_WORD_TIMINGS, STORYBOOK_REST] }
  const script = scriptWriter(steps)
  const narration = script && (await narrationIn(inPostFolder(gate.folder, script.writes)))
  return {
    freeChecks: fit(heard.map(({ word }) => word).join(' ')),
    skipped: [STORYBOOK_REST],
    ...heardCaptions(steps, narration, fit),
  }
}

/** `undefined` when the script is missing, unreadable or without a narration. */
export async function narrationIn(scriptFile: string): Promise<string | undefined> {
  const text = await readFile(scriptFile, 'utf8').catch(() => '')
  return valueRead(readNarration(text))
}

async function beforeTheVoice(
  { gate, steps }: PlannedDrawing,
  fit: CaptionsFit,
): Promise<DrawingFound | undefined> {
  const script = scriptWriter(steps, gate.step)
  const narration = script && (await narrationIn(inPostFolder(gate.folder, script.writes)))
  return narration ? { freeChecks: fit(narration), writtenBy: new Map([['captions', script.id]]) } : undefined
}

async function promoBlueprintChecks({
  gate: { folder },
  render,
  steps,
  textStyle,
}: PlannedDrawing): Promise<DrawingFound> {
  const { brief, timings, plan } = fieldsOf(render.settings.inputs)
  const isMade = (path: unknown) => isText(path) && isFile(inPostFolder(folder, path))
  if (![brief, timings, plan].every(isMade)) return { skipped: [PROMO_INPUTS_MISSING] }
  const { props, render: settings } = await promoPropsOf(render, folder, textStyle)
  if (!props.ok) return { cannotDraw: props.problems }
  const measured = measureDrawn(motionPromoToBlueprint(props.value), props.value)
  if (!measured.ok) return { skipped: measured.problems }

  const narration = await narrationIn(inPostFolder(folder, PROMO_SCRIPT_FILE))
  const captions = heardCaptions(steps, narration, text => promoNarrationFit(text, settings))
  const writtenBy = new Map(captions.writtenBy)
  const planner = steps.find(({ writes }) => writes === plan)
  if (planner) writtenBy.set('scenes', planner.id)
  return { freeChecks: freeChecks(measured.value), ...captions, writtenBy }
}

/** When the written narration fits, a caption that does not is the transcriber's doing: no new script would help. */
function heardCaptions(
  steps: readonly Step[],
  narration: string | undefined,
  fit: CaptionsFit,
): DrawingFound {
  if (narration && fit(narration).length === 0) return { heardOnly: ['captions'] }
  const script = scriptWriter(steps)
  return script ? { writtenBy: new Map([['captions', script.id]]) } : {}
}

/** The AI step that writes what the voice reads. */
function scriptWriter(
  steps: readonly Step[],
  voice = steps.find(step => soundMadeBy(step) === 'voice'),
): Step | undefined {
  return voice?.reads.flatMap(path => steps.filter(({ kind, writes }) => kind === 'ai' && writes === path))[0]
}
