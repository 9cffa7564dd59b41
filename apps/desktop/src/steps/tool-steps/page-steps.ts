/*
 * Turns a page on the web into a step's output file, either as a product's details in JSON or as
 * plain words. Each executor first checks the step's settings through `addressOf`, then fetches
 * the page, reads it, and writes the output last, so a step that fails on the way has written
 * nothing. The fetching comes in as `fetch`, with `pageFetcher` building the default.
 */
import type { ReadResult } from '@vellora/records/core/parsed.ts'
import { asSentence, sentence, sentences } from '@vellora/records/core/sentence.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { pageText, readShopPage } from '@vellora/records/steps/page-reading.ts'
import { parseShopPageStep, parseWebPageStep } from '@vellora/records/steps/page-steps.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { WordedError } from '../../base/worded-error.ts'
import { writeWhole } from '../../files/write-atomically.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import { openPage } from './open-page.ts'

/** Fetches a page and returns its text. */
export type FetchPage = (address: string, signal: AbortSignal) => Promise<string>

type PageStepDeps = { readonly fetch?: FetchPage }

/**
 * HTTP statuses that count as the page being gone; `pageFetcher` throws a different error for
 * these than for other failed statuses.
 */
const GONE = [404, 410]

/** Reads a product's name, price and shop from the page of the product. */
export function shopPageStep({
  fetch = pageFetcher("The shop's page", "Give the product's page again."),
}: PageStepDeps = {}): StepExecutor {
  return async (step, { output, signal }) => {
    const address = addressOf(step, parseShopPageStep(step))
    const product = readShopPage(await fetch(address, signal), address)
    if (!product.ok)
      throw new PermanentStepFailure(
        sentence('Step "{id}": {problems}', { id: step.id, problems: sentences(...product.problems) }),
      )
    await writeWhole(output, `${JSON.stringify(product.value, null, 2)}\n`)
  }
}

/** Writes the words of a page as plain text, for later AI steps to read. */
export function webPageStep({
  fetch = pageFetcher('The page', 'Give its address again.'),
}: PageStepDeps = {}): StepExecutor {
  return async (step, { output, signal }) => {
    const address = addressOf(step, parseWebPageStep(step))
    // `pageText` can come back empty although the page opened, and that fails the step instead of
    // leaving a file with just a line break.
    const text = pageText(await fetch(address, signal))
    if (text === '')
      throw new PermanentStepFailure(
        sentence('Step "{id}": the page {address} has no words to read.', { id: step.id, address }),
      )
    await writeWhole(output, `${text}\n`)
  }
}

/**
 * Builds a fetcher whose errors name the page as `called`. A 404 ends in a `PermanentStepFailure`
 * that closes with `whenGone`, while a 503 ends in a `WordedError` without that advice. Whatever
 * `open` itself throws passes through unchanged.
 */
export function pageFetcher(called: string, whenGone: string, open = openPage): FetchPage {
  return async (address, signal) => {
    const { ok, status, text } = await open(address, signal)
    if (ok) return text()
    if (!GONE.includes(status))
      throw new WordedError(
        sentence('{called} {address} did not open ({status}).', {
          called: asSentence(called),
          address,
          status,
        }),
      )
    throw new PermanentStepFailure(
      sentences(
        sentence('{called} {address} is not there any more ({status}).', {
          called: asSentence(called),
          address,
          status,
        }),
        whenGone,
      ),
    )
  }
}

/**
 * Takes settings that are already parsed, so both kinds of page step share one wording for bad
 * settings.
 */
function addressOf(step: Step, settings: ReadResult<{ readonly address: string }>): string {
  if (!settings.ok)
    throw new PermanentStepFailure(
      sentence('Step "{id}" {problems}', { id: step.id, problems: sentences(...settings.problems) }),
    )
  return settings.value.address
}
