import { roundTo2 } from '@vellora/records/core/rounding.ts'
import { LAUNCH_FILM_CAPTURE } from '@vellora/records/launch-film/launch-film-capture.ts'
import { type PageControl, pageControls } from '@vellora/records/launch-film/page-controls.ts'
import type { CaptureBox, CapturedPress } from '@vellora/records/launch-film/screens.ts'
import type { TourTarget } from '@vellora/records/launch-film/tour-plan.ts'
import type { Locator, Page } from 'playwright-core'
import { type OpenProduct, PAGE_SIZE } from './capture-browser.ts'
import { measureContent, measureField } from './in-product-page.ts'

const FIND_MS = 8000
const FIND_EVERY_MS = 250
const BOX_MS = 3000
const NAME_MS = 2000
const TEXT_MS = 1000
const TEXT_CHARS = 200

/** What is on a page, one node a line and without the demo sign-in. */
export type PageStructure = {
  readonly text: string
  readonly cut: boolean
  /** Of the whole page, also when the text is cut. */
  readonly controls: readonly PageControl[]
}

export async function structureOf({ page, clean }: OpenProduct): Promise<PageStructure> {
  const whole = clean(await page.locator('body').ariaSnapshot())
  return { ...shownPart(whole), controls: pageControls(whole) }
}

/** As many whole lines as the AI is shown. */
export function shownPart(whole: string): Pick<PageStructure, 'text' | 'cut'> {
  const { snapshotChars } = LAUNCH_FILM_CAPTURE
  if (whole.length <= snapshotChars) return { text: whole, cut: false }
  return { text: whole.slice(0, Math.max(0, whole.lastIndexOf('\n', snapshotChars - 1))), cut: true }
}

/** All controls that go by the target's name; the first is the one to press. An exact name wins over a part of one. */
export async function findControl(
  page: Page,
  { role, name }: TourTarget,
  waitMs = FIND_MS,
): Promise<Locator | undefined> {
  const deadline = performance.now() + waitMs
  for (;;) {
    for (const exact of [true, false]) {
      const hits = page.getByRole(role, { name, exact })
      if ((await hits.count()) > 0) return hits
    }
    if (performance.now() >= deadline) return undefined
    await page.waitForTimeout(FIND_EVERY_MS)
  }
}

/** What a control calls itself, which may be more than the tour called it. */
export async function namesOf(control: Locator): Promise<readonly string[]> {
  const firstLine = (text: string) => text.trim().split('\n')[0] ?? ''
  const node = await control.ariaSnapshot({ timeout: NAME_MS }).catch(() => '')
  const text = await control.innerText({ timeout: TEXT_MS }).catch(() => '')
  const names = [pageControls(firstLine(node))[0]?.name ?? '', firstLine(text).trim().slice(0, TEXT_CHARS)]
  return names.filter(name => name !== '')
}

export async function boxOf(locator: Locator): Promise<CaptureBox | undefined> {
  return filledBox(await locator.boundingBox({ timeout: BOX_MS }).catch(() => undefined))
}

/** The innermost part of the page that goes by the hug and holds one of the controls. */
export async function hugBoxOf(page: Page, hug: TourTarget, hits: Locator): Promise<CaptureBox | undefined> {
  const parts = page.getByRole(hug.role).filter({ hasText: hug.name, has: hits })
  return (await parts.count()) > 0 ? boxOf(parts.last()) : undefined
}

export async function fieldOf(control: Locator): Promise<CapturedPress['field']> {
  const field = await control.evaluate(measureField).catch(() => undefined)
  const box = filledBox(field?.box)
  if (!field || !box || !(field.size >= 1) || !field.color) return undefined
  const { size, color, bg, font } = field
  return { box, size: size * LAUNCH_FILM_CAPTURE.zoom, color, bg, ...(font && { font }) }
}

/** The part of the frame that has something on it. */
export async function contentOf(page: Page): Promise<CaptureBox | undefined> {
  return filledBox(await page.evaluate(measureContent, PAGE_SIZE).catch(() => undefined))
}

/** In the film's pixels. */
function filledBox(box: CaptureBox | null | undefined): CaptureBox | undefined {
  if (!box || !(box.width >= 1 && box.height >= 1)) return undefined
  const inFilm = (length: number) => roundTo2(length * LAUNCH_FILM_CAPTURE.zoom)
  return { x: inFilm(box.x), y: inFilm(box.y), width: inFilm(box.width), height: inFilm(box.height) }
}
