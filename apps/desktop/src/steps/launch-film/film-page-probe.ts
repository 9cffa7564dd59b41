/*
 * Puts the measuring probe into a film's page and brings its answers back as typed values.
 * measureFilmPage must come first, because it installs the probe that takeSnapshots and
 * unseenScreens call to move the film. Questions go to the page as expressions through evaluated
 * and return as JSON. The measuring, the snapshots and the screen check move the same page, so
 * their calls are awaited one after another and must not overlap.
 */
import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { pageScript } from '@vellora/records/core/page-script.ts'
import { typedText } from '@vellora/records/core/parsed.ts'
import { roundTo2 } from '@vellora/records/core/rounding.ts'
import type { LaunchFilmSchedule } from '@vellora/records/launch-film/film-schedule.ts'
import { LAUNCH_FILM } from '@vellora/records/launch-film/launch-film.ts'
import { shotProbeFrames } from '@vellora/records/launch-film/schedule/make-schedule.ts'
import { type RestMoment, restFrames } from '@vellora/records/launch-film/self-check/rest-findings.ts'
import type {
  FilmTrace,
  PageFacts,
  TypedLineProbe,
  UnseenScreen,
} from '@vellora/records/launch-film/self-check/self-check.ts'
import type { SnapshotMoment } from '@vellora/records/launch-film/self-check/snapshot-moments.ts'
import { typedWindow } from '@vellora/records/launch-film/self-check/typed-findings.ts'
import type { LaunchFilmSoundPlan } from '@vellora/records/launch-film/sound/sound-plan.ts'
import { measuringTools } from '../drawing/measuring-tools.ts'
import type { FilmPage } from './film-browser.ts'
import { filmElements } from './film-probe/film-elements.ts'
import { type FilmProbe, filmProbe } from './film-probe/film-probe.ts'
import { restMoments } from './film-probe/rest-moments.ts'
import { typedLines } from './film-probe/typed-lines.ts'

export type FilmMeasures = {
  readonly facts: PageFacts
  readonly trace: FilmTrace
  /** One for each typed line of the plan. */
  readonly typed: readonly TypedLineProbe[]
  readonly rest: readonly RestMoment[]
}

export type SnapshotFrame = SnapshotMoment & { readonly file: string }

type Probed = { readonly page: FilmPage; readonly fps: number }

/**
 * Up to 50 tries with 100 ms between them, so about five seconds besides the time of the calls.
 * Measuring goes on after that even if the page is not ready.
 */
const READY = { tries: 50, everyMs: 100 }

const SCHEDULE = `document.querySelector('.vf-stage') && window.__VELLORA_FILM || null`
/**
 * Hiding by visibility keeps the layout, so a difference between two pictures comes from the
 * screen itself and not from moved neighbours.
 */
const HIDE_SCREENS = `document.head.insertAdjacentHTML('beforeend', '<style id="vellora-no-screens">.vf-screen { visibility: hidden !important }</style>')`
const SHOW_SCREENS = `document.getElementById('vellora-no-screens').remove()`

/** Installs the probe in the page, and measures the whole film. */
export async function measureFilmPage({
  page,
  plan,
  fps,
}: Probed & { readonly plan: LaunchFilmSoundPlan }): Promise<FilmMeasures> {
  const { width, height } = LAUNCH_FILM
  const parts = { measuringTools, filmElements, typedLines, restMoments }
  const script = pageScript(filmProbe, parts, { width, height })
  await page.evaluate(`void (window.__vellora = ${script})`)
  for (let tried = 0; tried < READY.tries && !(await probe(page, 'ready')); tried++)
    await sleep(READY.everyMs)

  const own = await probe(page, 'facts')
  // A function, since the page's lists can grow while the film is traced: calling it at the end
  // also catches errors raised by seeking.
  const facts = () => ({
    ...own,
    errors: [...page.errors],
    missing: [...page.missing],
    network: [...page.network],
  })
  if (!own.timeline) return { facts: facts(), trace: { elements: [], frames: [] }, typed: [], rest: [] }

  const count = traceFrames(own.timelineSeconds, fps)
  const trace = expanded(await probe(page, 'trace', fps, count))
  const typed: TypedLineProbe[] = []
  for (const line of plan.typed) {
    const { from, to } = typedWindow(line, fps)
    typed.push(await probe(page, 'typed', { text: line.text, from, to: Math.min(to, count - 1) }, fps))
  }
  const frames = restFrames(trace, plan, fps).filter(frame => frame < count)
  const texts = plan.typed.map(({ text }) => text)
  const rest = await probe(page, 'rest', frames, texts, fps)
  return { facts: facts(), trace, typed, rest }
}

export function traceFrames(seconds: number, fps: number): number {
  // The small addition keeps a whole frame that floating point puts just below its number: 0.29 *
  // 100 gives 28.999999999999996, which would floor to 28 instead of 29. The second limit bounds
  // the work for a very long timeline.
  return Math.min(Math.floor(seconds * fps + 1e-6), Math.ceil(LAUNCH_FILM.maxSeconds * fps))
}

/** The shots whose frames look the same with their screen and without it. */
export async function unseenScreens({ page, fps }: Probed): Promise<readonly UnseenScreen[]> {
  const schedule = await evaluated<LaunchFilmSchedule | null>(page, SCHEDULE)
  if (!schedule) return []
  const second = (frame: number) => roundTo2(frame / fps)
  const unseen: UnseenScreen[] = []
  for (const shot of schedule.shots) {
    const frames = shotProbeFrames(shot, schedule.hide)
    const [first] = frames
    if (first === undefined || (await showsScreen({ page, fps }, frames))) continue
    const { id, src, from, end } = shot
    unseen.push({ shot: id, screen: src, seconds: second(first), from: second(from), to: second(end) })
  }
  return unseen
}

export async function takeSnapshots({
  page,
  moments,
  folder,
  fps,
}: Probed & {
  readonly moments: readonly SnapshotMoment[]
  readonly folder: string
}): Promise<readonly SnapshotFrame[]> {
  await mkdir(folder, { recursive: true })
  const frames: SnapshotFrame[] = []
  for (const [place, { seconds, label }] of moments.entries()) {
    const file = join(folder, `${place + 1}.jpg`)
    // Moves to the nearest whole frame: 1.01 seconds at 30 fps is frame 30.3, so frame 30 at 1
    // second is drawn. The entry keeps the asked 1.01.
    await probe(page, 'seek', Math.round(seconds * fps) / fps)
    await writeFile(file, await page.screenshot('jpeg', 88))
    frames.push({ file, label, seconds })
  }
  return frames
}

/**
 * One frame that changes when the screens are hidden is enough. PNG loses no detail, so a small
 * difference still shows in the bytes. The style is taken out before comparing, so it is gone even
 * on an early return.
 */
async function showsScreen({ page, fps }: Probed, frames: readonly number[]): Promise<boolean> {
  for (const frame of frames) {
    await probe(page, 'seek', frame / fps)
    const withScreen = await page.screenshot('png')
    await page.evaluate(HIDE_SCREENS)
    const without = await page.screenshot('png')
    await page.evaluate(SHOW_SCREENS)
    if (!withScreen.equals(without)) return true
  }
  return false
}

/**
 * Gives names back to the compact rows: [3, 0.5, 10, 20, 100, 40] becomes element 3 with opacity
 * 0.5 and the box [10, 20, 100, 40].
 */
function expanded({ elements, frames, camera }: ReturnType<FilmProbe['trace']>): FilmTrace {
  return {
    elements,
    frames: frames.map(marks => marks.map(([element, opacity, ...box]) => ({ element, opacity, box }))),
    camera: camera.map(view => {
      if (!view) return null
      const [picture, left, top, width, height, ...natural] = view
      return { picture, box: [left, top, width, height], natural }
    }),
  }
}

function probe<Name extends keyof FilmProbe>(
  page: FilmPage,
  name: Name,
  ...given: Parameters<FilmProbe[Name]>
): Promise<ReturnType<FilmProbe[Name]>> {
  // probe(page, 'seek', 1.5) sends __vellora.seek(...[1.5]), so the arguments must survive JSON.
  return evaluated(page, `__vellora.${name}(...${JSON.stringify(given)})`)
}

/** Only for what our own scripts answer, whose shape is known. */
async function evaluated<Answer>(page: FilmPage, expression: string): Promise<Answer> {
  // JSON.stringify(undefined) gives no text, so an expression without a value is turned into null
  // first.
  return JSON.parse(typedText(await page.evaluate(`JSON.stringify((${expression}) ?? null)`)))
}
