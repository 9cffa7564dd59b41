import { join } from 'node:path'
import { sentence, sentences } from '@vellora/records/core/sentence.ts'
import { type LaunchFilmBrief, readLaunchFilmBrief } from '@vellora/records/launch-film/brief.ts'
import { LAUNCH_FILM_FILES } from '@vellora/records/launch-film/launch-film.ts'
import { LAUNCH_FILM_CAPTURE } from '@vellora/records/launch-film/launch-film-capture.ts'
import { parseProductAddress } from '@vellora/records/launch-film/product-address.ts'
import { SCREENS_NOTE } from '@vellora/records/launch-film/screens.ts'
import { LAUNCH_FILM_TOUR_FILE, type TourAction } from '@vellora/records/launch-film/tour-plan.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { readJsonFile } from '../../../runner/read-json-file.ts'
import { inPostFolder } from '../../../runner/run-step.ts'
import type { StepContext } from '../../../runner/run-types.ts'
import { writeJson } from '../../../runner/step-io.ts'
import { captureTour, snapshotProduct } from './capture-product.ts'
import { type CaptureOptions, productWays, signInRemover, withoutSignIn } from './product-ways.ts'
import { buildScreens, type PicturesFolder } from './screens-output.ts'
import { tourPlanner } from './tour-planner.ts'

const { width, height, scale, closeScale } = LAUNCH_FILM_CAPTURE

/** Captures the screens from the product at the step's web address, along a tour that the AI plans. */
export async function capturedScreens(
  step: Step,
  context: StepContext,
  place: PicturesFolder,
  capture: CaptureOptions | undefined,
): Promise<void> {
  const address = parseProductAddress(step.settings.address)
  if (!address.ok) {
    throw new PermanentStepFailure(
      sentence(
        'Step "{id}" has a web address that cannot be used: {problems} Change it on the Screens step.',
        { id: step.id, problems: sentences(...address.problems) },
      ),
    )
  }
  if (!capture) {
    throw new PermanentStepFailure(
      sentence(
        `Step "{id}" goes through the product's web address, and this runner was given no way to ask the AI or to open a browser.`,
        { id: step.id },
      ),
    )
  }
  const brief = await briefOf(step, context.postFolder)
  const ways = await productWays(capture, address.value, context.signal)
  const clean = signInRemover(ways.signIn)

  await buildScreens(context.output, place, async (folder, building) => {
    const planner = tourPlanner({ ai: capture.ai, step, context, brief, building, clean })
    context.reportProgress({ note: 'Opening the product' })
    const planned = await planner.plan(await snapshotProduct(ways))
    const { features, pictures, tour } = await captureTour({
      ...ways,
      tour: planned,
      folder,
      listed: place.listed,
      reportProgress: context.reportProgress,
      again: planner.correct,
    })
    await writeJson(join(building, LAUNCH_FILM_TOUR_FILE), {
      features: tour.features.map(({ heading, actions }) => ({ heading, actions: actions.map(asAnswered) })),
      asked: planner.asked(),
    })
    const note = ways.signIn ? SCREENS_NOTE.captured : SCREENS_NOTE.capturedPublic
    return { source: 'captured', pictures, note, frame: { width, height, scale, closeScale }, features }
  }).catch((error: unknown) => {
    throw withoutSignIn(error, ways.signIn)
  })
}

async function briefOf({ id, reads }: Step, postFolder: string): Promise<LaunchFilmBrief> {
  const path = LAUNCH_FILM_FILES.brief
  if (!reads.includes(path)) {
    throw new PermanentStepFailure(
      sentence(
        `Step "{id}" goes through the product's features and needs the brief ({path}) among the files it reads.`,
        { id, path },
      ),
    )
  }
  const brief = readLaunchFilmBrief(await readJsonFile(inPostFolder(postFolder, path), 'the brief'))
  if (brief.ok) return brief.value
  throw new PermanentStepFailure(
    sentence(
      "The brief ({path}) cannot be used to capture the product's features: {problems} Make the Brief step again.",
      { path, problems: sentences(...brief.problems) },
    ),
  )
}

function asAnswered(action: TourAction): object {
  if (action.do === 'wait') return action
  const { do: kind, target, ...rest } = action
  return { do: kind, ...target, ...rest }
}
