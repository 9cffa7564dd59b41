/*
 * Opens a film's page in a browser, measures it frame by frame, turns the measurements into
 * findings and saves pictures of chosen moments. lookAtFilmPage opens and closes the page and
 * words the report, and lookThrough does the work between. Its steps share that one page and wait
 * for each other, since measuring, checking screens and taking snapshots move the film or change
 * its styles. The findings made before the snapshots help to choose their moments, and the saved
 * frames then give the last findings.
 */
import { LAUNCH_FILM } from '@vellora/records/launch-film/launch-film.ts'
import { cameraFindings } from '@vellora/records/launch-film/self-check/camera-findings.ts'
import { handOffFindings } from '@vellora/records/launch-film/self-check/hand-off-findings.ts'
import { logoFindings, pillFindings } from '@vellora/records/launch-film/self-check/mark-findings.ts'
import {
  blankFindings,
  pageFindings,
  screenFindings,
  wordsFindings,
} from '@vellora/records/launch-film/self-check/page-findings.ts'
import { restFindings } from '@vellora/records/launch-film/self-check/rest-findings.ts'
import {
  LAUNCH_FILM_SELF_CHECKED,
  type SelfCheckFinding,
} from '@vellora/records/launch-film/self-check/self-check.ts'
import { findingPlace } from '@vellora/records/launch-film/self-check/self-check-rounds.ts'
import { orderFindings } from '@vellora/records/launch-film/self-check/self-check-text.ts'
import { missingMarks, snapshotMoments } from '@vellora/records/launch-film/self-check/snapshot-moments.ts'
import { typedFindings } from '@vellora/records/launch-film/self-check/typed-findings.ts'
import { plannedSeconds } from '@vellora/records/launch-film/sound/sound-numbers.ts'
import { inTimeOrder, type LaunchFilmSoundPlan } from '@vellora/records/launch-film/sound/sound-plan.ts'
import { emptyFolder } from '../../files/work-folders.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { type FilmPage, openFilmPage } from './film-browser.ts'
import {
  type FilmMeasures,
  measureFilmPage,
  type SnapshotFrame,
  takeSnapshots,
  unseenScreens,
} from './film-page-probe.ts'
import { findFilmBrowser } from './find-film-browser.ts'
import { brightness, makeFrameSheets } from './frame-sheets.ts'

/**
 * machineReport puts this list into the report even when nothing was found.
 */
export const MEASURED = LAUNCH_FILM_SELF_CHECKED.map(({ about }) => about)

export type FilmLook = {
  readonly findings: readonly SelfCheckFinding[]
  readonly frames: readonly SnapshotFrame[]
  readonly sheets: readonly string[]
  /** What could not be measured, because the page marks none of it. */
  readonly marksMissing: readonly string[]
  readonly report: string
}

export type PageToLookAt = {
  /** With the runtime in it. */
  readonly html: string
  readonly files: ReadonlyMap<string, string>
  readonly plan: LaunchFilmSoundPlan
  readonly fps: number
  /** Where the frames and sheets go. */
  readonly folder: string
  readonly signal: AbortSignal
}

type LookDeps = { readonly ffmpeg: FfmpegPrograms; readonly browser?: string | undefined }

/** The machine's look at a film's page: all that code can measure, and a frame of every key moment. */
export function lookAtFilmPage({ ffmpeg, browser }: LookDeps): (asked: PageToLookAt) => Promise<FilmLook> {
  return async asked => {
    const { html, files, folder, signal } = asked
    const { width, height } = LAUNCH_FILM
    const program = findFilmBrowser(browser)
    await emptyFolder(folder)
    const page = await openFilmPage({ browser: program, html, files, width, height, signal })
    // The page is closed when the look fails too, and the failure still reaches the caller.
    const look = await lookThrough(page, asked, ffmpeg).finally(page.close)
    const findings = orderFindings(look.findings)
    // The ordered findings must come after the spread to replace the unordered ones. The report
    // gets the same list, so its number 1 is findings[0].
    return { ...look, findings, report: machineReport(findings, look.marksMissing) }
  }
}

export function machineReport(
  findings: readonly SelfCheckFinding[],
  marksMissing: readonly string[],
): string {
  // No findings give "nothing wrong", one gives "one thing" and three give "3 things". The line
  // about missing marks is left out when its list is empty.
  const count = findings.length
  return [
    count === 0
      ? 'The machine found nothing wrong.'
      : `The machine found ${count === 1 ? 'one thing' : `${count} things`}:`,
    ...findings.map((finding, place) => `  ${place + 1}. At ${findingPlace(finding)}: ${finding.problem}`),
    `The machine measured: ${MEASURED.join('; ')}.`,
    ...(marksMissing.length > 0
      ? [`The machine could not measure, because the page has no mark for it: ${marksMissing.join('; ')}.`]
      : []),
  ].join('\n')
}

async function lookThrough(
  page: FilmPage,
  { plan, fps, folder, signal }: PageToLookAt,
  ffmpeg: FfmpegPrograms,
): Promise<Omit<FilmLook, 'report'>> {
  const shots = inTimeOrder(plan.scenes)
  const measures = await measureFilmPage({ page, plan, fps })
  const { facts, trace } = measures
  const ofPage = [...pageFindings(facts, plannedSeconds(plan)), ...wordsFindings(facts)]
  // Without a timeline there is nothing to seek, so only the findings on the page's facts and
  // words come back, and no frame is taken. The empty marksMissing here does not mean that every
  // mark was found.
  if (!facts.timeline) return { findings: ofPage, frames: [], sheets: [], marksMissing: [] }

  // These must be complete before the moments are chosen, because snapshotMoments takes them in.
  // Findings on blank frames cannot be among them: they need the brightness of frames that are
  // saved only afterwards.
  const found = [
    ...ofPage,
    ...tracedFindings(measures, plan, fps),
    ...screenFindings(await unseenScreens({ page, fps }), shots),
  ]
  const moments = snapshotMoments({ plan, shots, trace, seconds: facts.timelineSeconds, fps, found })
  const frames = await takeSnapshots({ page, moments, folder, fps })
  const saved = { ffmpeg, folder, frames, signal }
  return {
    findings: [...found, ...blankFindings(await brightness(saved), shots)],
    frames,
    sheets: await makeFrameSheets(saved),
    marksMissing: missingMarks(trace, plan),
  }
}

function tracedFindings(
  { trace, typed, rest }: FilmMeasures,
  { scenes, bpm, typed: lines }: LaunchFilmSoundPlan,
  fps: number,
): readonly SelfCheckFinding[] {
  return [
    ...handOffFindings(trace, scenes, fps),
    ...pillFindings(trace, scenes, fps),
    ...logoFindings(trace, scenes, fps),
    ...restFindings(rest, scenes),
    ...cameraFindings(trace.camera ?? [], scenes, fps, bpm),
    ...lines.flatMap((line, place) => {
      // measureFilmPage adds one probe for each typed line in plan order, so the same place
      // belongs to the same line. A line without a probe gives no findings.
      const probe = typed[place]
      return probe ? typedFindings(line, probe, fps, scenes, trace.camera) : []
    }),
  ]
}
