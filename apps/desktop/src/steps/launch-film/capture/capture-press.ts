import { type Sentence, sentence, sentences } from '@vellora/records/core/sentence.ts'
import { LAUNCH_FILM_CAPTURE } from '@vellora/records/launch-film/launch-film-capture.ts'
import { neverPressed } from '@vellora/records/launch-film/never-pressed.ts'
import { type CapturedPress, closeUpClip } from '@vellora/records/launch-film/screens.ts'
import type { TourAction } from '@vellora/records/launch-film/tour-plan.ts'
import type { Locator, Page } from 'playwright-core'
import { PAGE_SIZE, settle } from './capture-browser.ts'
import { boxOf, fieldOf, hugBoxOf, namesOf } from './capture-page.ts'
import { CaptureProblem, orProblem } from './capture-problem.ts'
import type { ScreenKeeper } from './capture-screens.ts'

const SCROLL_MS = 250
const HOVER_AWAY_MS = 150
const CORNER_INSET = 4

type Press = {
  readonly id: string
  readonly action: Exclude<TourAction, { readonly do: 'wait' }>
  /** The controls that were found for it. */
  readonly hits: Locator
  /** Begins each of its sentences. */
  readonly prefix: Sentence
}

/** Presses a control, with a screen and a close-up before and after. */
export async function capturePress(
  page: Page,
  screens: ScreenKeeper,
  { id, action, hits, prefix }: Press,
): Promise<CapturedPress> {
  const { settleMs, closeScale } = LAUNCH_FILM_CAPTURE
  const { role, name } = action.target
  const named = sentence('the {role} "{name}"', { role, name })
  const control = hits.first()
  for (const own of await namesOf(control)) {
    const never = neverPressed({ role, name: own })
    if (never) throw new CaptureProblem(sentences(prefix, never))
  }
  await orProblem(sentence('{prefix} {named} cannot be brought into view.', { prefix, named }), () =>
    control.scrollIntoViewIfNeeded(),
  )
  await page.waitForTimeout(SCROLL_MS)
  const box = await boxOf(control)
  if (!box)
    throw new CaptureProblem(sentence('{prefix} {named} has no size on the screen.', { prefix, named }))
  const hugBox = action.hug && (await hugBoxOf(page, action.hug, hits))
  const clip = closeUpClip(box)
  const text = action.do === 'type' ? action.text : undefined
  const field = text === undefined ? undefined : await fieldOf(control)

  const before = await screens.screen(`${id}-before`)
  const closeBefore = await screens.closeUp(`${id}-before-x6`, clip)
  await (text === undefined
    ? orProblem(sentence("{prefix} Vellora's browser could not press {named}.", { prefix, named }), () =>
        control.click(),
      )
    : orProblem(sentence("{prefix} Vellora's browser could not type into {named}.", { prefix, named }), () =>
        control.fill(text),
      ))
  await page.waitForTimeout(settleMs)
  await settle(page)
  await moveMouseAway(page)
  await page.waitForTimeout(HOVER_AWAY_MS)
  const after = await screens.screen(`${id}-after`)
  const closeAfter = await screens.closeUp(`${id}-after-x6`, clip)

  const closeUp = { scale: closeScale, clip, before: closeBefore, after: closeAfter }
  return { id, kind: action.do, role, name, text, before, after, box, hugBox, field, closeUp }
}

/** So that nothing is shown hovered. */
export function moveMouseAway(page: Page): Promise<void> {
  const { width, height } = PAGE_SIZE
  return page.mouse.move(width - CORNER_INSET, height - CORNER_INSET)
}
