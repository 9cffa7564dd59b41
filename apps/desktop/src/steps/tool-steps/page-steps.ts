import type { ReadResult } from '@vellora/records/core/parsed.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { pageText, readShopPage } from '@vellora/records/steps/page-reading.ts'
import { parseShopPageStep, parseWebPageStep } from '@vellora/records/steps/page-steps.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { writeWhole } from '../../files/write-atomically.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import { openPage } from './open-page.ts'

/** Fetches a page and returns its text. */
export type FetchPage = (address: string, signal: AbortSignal) => Promise<string>

type PageStepDeps = { readonly fetch?: FetchPage }

const GONE = [404, 410]

/** Reads a product's name, price and shop from the page of the product. */
export function shopPageStep({
  fetch = pageFetcher("The shop's page", "Give the product's page again."),
}: PageStepDeps = {}): StepExecutor {
  return async (step, { output, signal }) => {
    const address = addressOf(step, parseShopPageStep(step))
    const product = readShopPage(await fetch(address, signal), address)
    if (!product.ok) throw new PermanentStepFailure(`Step "${step.id}": ${product.problems.join(' ')}`)
    await writeWhole(output, `${JSON.stringify(product.value, null, 2)}\n`)
  }
}

/** Writes the words of a page as plain text, for later AI steps to read. */
export function webPageStep({
  fetch = pageFetcher('The page', 'Give its address again.'),
}: PageStepDeps = {}): StepExecutor {
  return async (step, { output, signal }) => {
    const address = addressOf(step, parseWebPageStep(step))
    const text = pageText(await fetch(address, signal))
    if (text === '')
      throw new PermanentStepFailure(`Step "${step.id}": the page ${address} has no words to read.`)
    await writeWhole(output, `${text}\n`)
  }
}

export function pageFetcher(called: string, whenGone: string, open = openPage): FetchPage {
  return async (address, signal) => {
    const { ok, status, text } = await open(address, signal)
    if (ok) return text()
    if (!GONE.includes(status)) throw new Error(`${called} ${address} did not open (${status}).`)
    throw new PermanentStepFailure(`${called} ${address} is not there any more (${status}). ${whenGone}`)
  }
}

function addressOf(step: Step, settings: ReadResult<{ readonly address: string }>): string {
  if (!settings.ok) throw new PermanentStepFailure(`Step "${step.id}" ${settings.problems.join(' ')}`)
  return settings.value.address
}
