import { readLaunchFilmBrief } from '@vellora/records/launch-film/brief.ts'
import {
  featureOffPageProblem,
  featuresOffPage,
  launchFilmBriefAgainNote,
  launchFilmBriefPagePrompt,
  type launchFilmProductOf,
  pageStarts,
} from '@vellora/records/launch-film/brief-page.ts'
import { LAUNCH_FILM_CAPTURE } from '@vellora/records/launch-film/launch-film-capture.ts'
import { parseProductAddress } from '@vellora/records/launch-film/product-address.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { remove } from '../../files/move-and-remove.ts'
import { readJsonFile } from '../../runner/read-json-file.ts'
import type { StepContext, StepExecutor } from '../../runner/run-types.ts'
import { snapshotProduct } from '../launch-film/capture/capture-product.ts'
import {
  type CaptureOptions,
  type ProductWays,
  productWays,
  withoutSignIn,
} from '../launch-film/capture/product-ways.ts'

type BriefStepDeps = {
  readonly ai: StepExecutor
  readonly capture: CaptureOptions
  readonly product: ReturnType<typeof launchFilmProductOf>
}

/** Has a launch film's brief written from the product's own page. Every other step goes to `ai` as it is. */
export function launchFilmBriefStep({ ai, capture, product }: BriefStepDeps): StepExecutor {
  return async (step, context) => {
    if (!product || step.writes !== product.brief) return ai(step, context)
    const address = parseProductAddress(product.address)
    if (!address.ok) {
      throw new PermanentStepFailure(
        `The Screens step has a web address that cannot be used: ${address.problems.join(' ')} Change it on the Screens step.`,
      )
    }
    const ways = await productWays(capture, address.value, context.signal)
    await briefFromPage(ai, step, context, ways).catch((error: unknown) => {
      throw withoutSignIn(error, ways.signIn)
    })
  }
}

async function briefFromPage(ai: StepExecutor, step: Step, context: StepContext, ways: ProductWays) {
  const { host } = ways.address
  context.reportProgress({ note: 'Opening the product' })
  const { text, cut, controls } = await snapshotProduct(ways)
  if (pageStarts(controls).length === 0) {
    throw new Error(
      `The page at ${host} shows nothing a person can press or type into (no button, link or field with a name), so the film's features cannot be taken from it.`,
    )
  }
  const prompt = `${step.prompt}\n\n${launchFilmBriefPagePrompt(host, text, cut)}`
  let asked = context
  for (let answer = 1; ; answer++) {
    await ai({ ...step, prompt }, asked)
    const brief = readLaunchFilmBrief(await readJsonFile(context.output, 'the brief'))
    const problems = brief.ok
      ? featuresOffPage(brief.value.features, controls).map(featureOffPageProblem)
      : brief.problems
    if (problems.length === 0) return
    await remove(context.output)
    if (answer === LAUNCH_FILM_CAPTURE.answers.brief) {
      throw new Error(
        `Step "${step.id}": the brief cannot be used for the product at ${host}. ${problems.join(' ')}`,
      )
    }
    context.reportProgress({ note: "Writing the brief again from the product's page" })
    const note = [context.note, launchFilmBriefAgainNote(problems, controls)].filter(Boolean).join('\n\n')
    asked = { ...context, note, resume: undefined }
  }
}
