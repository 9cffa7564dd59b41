import { copyFile } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import type { AiAccount } from '@vellora/records/accounts/ai-accounts.ts'
import { LAUNCH_FILM, LAUNCH_FILM_FILES } from '@vellora/records/launch-film/launch-film.ts'
import type { ReviewFix } from '@vellora/records/launch-film/self-check/review.ts'
import { LAUNCH_FILM_SELF_CHECK } from '@vellora/records/launch-film/self-check/self-check.ts'
import {
  roundFixes,
  type SelfCheckRound,
  selfCheckPassNote,
  selfCheckStopSentence,
} from '@vellora/records/launch-film/self-check/self-check-rounds.ts'
import { LAUNCH_FILM_LEFT_TO_THE_AI } from '@vellora/records/launch-film/self-check/self-check-words.ts'
import { type LaunchFilmSelfCheck, SELF_CHECK_NOT_RUN } from '@vellora/records/launch-film/step-reports.ts'
import { discard, moveOver, remove } from '../../files/move-and-remove.ts'
import { emptyFolder } from '../../files/work-folders.ts'
import { type FfmpegPrograms, lazyFfmpeg } from '../../programs/find-ffmpeg.ts'
import { stoppedError } from '../../programs/program-failures.ts'
import { showStepStatus } from '../../programs/step-status.ts'
import { inPostFolder } from '../../runner/run-step.ts'
import type { StepContext, StepExecutor } from '../../runner/run-types.ts'
import { EarlierAnswerFailed } from '../../runner/step-failures.ts'
import { writeJson } from '../../runner/step-io.ts'
import { drawingBrowser } from '../drawing/drawing-browser.ts'
import {
  drawnPage,
  type FilmInputs,
  filmInputPaths,
  readFilmInputs,
  type WrittenPage,
} from './film-inputs.ts'
import { type FilmLook, lookAtFilmPage, MEASURED, type PageToLookAt } from './film-look.ts'
import { type SelfCheckAi, selfCheckAi } from './self-check-ai.ts'

const OUTPUTS = { page: 'page.json', frames: 'frames', rounds: 'rounds.json', best: 'best-page.json' }
const PURPOSE = { withoutPage: 'nothing to go through', planIsFor: "go through the film's page" }
const FILM_DATA_FIX =
  'Change the film data ("film") so that it names only the plan\'s typed lines and the screens of the list, and gives each input its shot and box.'

export type SelfCheckReport = Extract<LaunchFilmSelfCheck, { readonly ran: true }> & {
  readonly looks: number
  /** Whether the AI was shown the frames. */
  readonly looked: boolean
  readonly frames: number
  readonly sheets: readonly string[]
  readonly measured: readonly string[]
  readonly notMeasured: readonly string[]
  readonly leftToTheAi: readonly string[]
}

type SelfCheckOptions = {
  readonly ai: StepExecutor
  readonly account: AiAccount
  readonly ffmpeg?: FfmpegPrograms
  readonly browser?: string
  readonly look?: (asked: PageToLookAt) => Promise<FilmLook>
}

type SelfCheck = {
  readonly inputs: FilmInputs
  readonly context: StepContext
  /** The step's folder, and its work folder. */
  readonly folder: string
  readonly building: string
  readonly look: NonNullable<SelfCheckOptions['look']>
  readonly ai: SelfCheckAi
  readonly aiSeesPictures: boolean
}

/** A page after one look by the machine and the AI. */
type Looked = SelfCheckRound & {
  readonly page: WrittenPage
  readonly look: FilmLook
  /** Where its frames are. */
  readonly folder: string
  readonly setAside: readonly ReviewFix[]
}

/** Goes through a film's page before it is drawn, and has the AI fix what is found, twice at most. */
export function launchFilmSelfCheckStep(options: SelfCheckOptions): StepExecutor {
  return async (step, context) => {
    const { ffmpeg = lazyFfmpeg(), browser = drawingBrowser() } = options
    const { look = lookAtFilmPage({ ffmpeg, browser }) } = options
    const inputs = await readFilmInputs(step, context.postFolder, LAUNCH_FILM.fps, PURPOSE)
    const folder = dirname(context.output)
    const building = join(folder, 'building')
    await Promise.all([context.output, ...Object.values(OUTPUTS).map(name => join(folder, name))].map(remove))
    await emptyFolder(building)
    const ai = selfCheckAi({ ai: options.ai, step, context, inputs, building })
    const aiSeesPictures = options.account === 'claude'
    try {
      await lookAndFix({ inputs, context, folder, building, look, ai, aiSeesPictures })
    } finally {
      showStepStatus(null)
      await discard(building)
    }
  }
}

/**
 * Hands the page on unchecked, with a report that says so.
 * @kept For a step table without an AI; every table has one so far.
 */
export function launchFilmSelfCheckNotRun(): StepExecutor {
  return async (step, { postFolder, output }) => {
    await copyFile(inPostFolder(postFolder, filmInputPaths(step).page), join(dirname(output), OUTPUTS.page))
    await writeJson(output, SELF_CHECK_NOT_RUN)
  }
}

async function lookAndFix(check: SelfCheck): Promise<void> {
  const looks: object[] = []
  let page = check.inputs.page
  let best: Looked | undefined
  let fixed = 0
  for (let round = 1; ; round++) {
    const looked = await lookAt(check, page, round)
    if (!best || isNoWorse(looked, best)) best = looked
    looks.push({ look: round, kept: best === looked, found: roundFixes(looked), setAside: looked.setAside })
    await writeJson(join(check.folder, OUTPUTS.rounds), { looks })
    await check.context.recordNote(lookNote(looked, best))

    if (thingsToFix(best) === 0 || round > LAUNCH_FILM_SELF_CHECK.fixRounds) {
      return best.machine.length === 0 ? pass(check, best, fixed, round) : stop(check, best, round - 1)
    }
    page = await check.ai.fix(round, best.page, roundFixes(best))
    fixed += thingsToFix(best)
  }
}

async function lookAt(check: SelfCheck, page: WrittenPage, round: number): Promise<Looked> {
  const { inputs, building } = check
  const { signal } = check.context
  if (signal.aborted) throw stoppedError()
  showStepStatus(
    round === 1
      ? "Going through the film's page before it is drawn."
      : "Going through the film's page again.",
  )
  const folder = join(building, `look-${round}`)
  const { html, problems } = drawnPage(page, inputs)
  const { files, plan } = inputs
  const look = withFilmData(await check.look({ html, files, plan, fps: plan.fps, folder, signal }), problems)
  const hasFrames = look.frames.length > 0
  const looked = check.aiSeesPictures && hasFrames
  const { fixes, dropped } = hasFrames
    ? await check.ai.review(round, page, look, looked)
    : { fixes: [], dropped: [] }
  return { round, page, look, folder, looked, machine: look.findings, ai: fixes, setAside: dropped }
}

function withFilmData(look: FilmLook, problems: readonly string[]): FilmLook {
  if (problems.length === 0) return look
  const ofData = problems.map(problem => ({ rule: 'page' as const, problem, fix: FILM_DATA_FIX }))
  const report = `${look.report}\nThe film data: ${problems.join(' ')}`
  return { ...look, findings: [...ofData, ...look.findings], report }
}

/** What was measured counts first. */
function isNoWorse(looked: Looked, best: Looked): boolean {
  return (looked.machine.length - best.machine.length || thingsToFix(looked) - thingsToFix(best)) <= 0
}

function thingsToFix({ machine, ai }: Looked): number {
  return machine.length + ai.length
}

function lookNote(looked: Looked, best: Looked): string {
  const count = thingsToFix(looked)
  const things = ['nothing', '1 thing'][count] ?? `${count} things`
  const note = `Looked at the film's page (look ${looked.round}): ${things} to fix.`
  return looked === best
    ? note
    : `${note} The fix made it worse (${looked.machine.length} measured problems against ${best.machine.length}), so the page of look ${best.round} is kept.`
}

async function pass(check: SelfCheck, best: Looked, fixed: number, looks: number): Promise<void> {
  const { looked } = best
  const { marksMissing, frames, sheets } = best.look
  const notes = best.ai.map(({ seconds, problem }) => ({ seconds, problem }))
  await moveOver(best.folder, join(check.folder, OUTPUTS.frames))
  await writeJson(join(check.folder, OUTPUTS.page), { ...check.inputs.record, ...best.page, checked: true })
  const report: SelfCheckReport = {
    ran: true,
    passed: true,
    fixed,
    looks,
    looked,
    note: selfCheckPassNote({ fixed, rounds: looks, looked, marksMissing, notes: notes.length }),
    ...(notes.length > 0 && { notes }),
    frames: frames.length,
    sheets: sheets.map(sheet => `${OUTPUTS.frames}/${basename(sheet)}`),
    measured: MEASURED,
    notMeasured: marksMissing,
    leftToTheAi: LAUNCH_FILM_LEFT_TO_THE_AI,
  }
  await writeJson(check.context.output, report)
}

async function stop({ folder, inputs }: SelfCheck, best: Looked, fixes: number): Promise<never> {
  await moveOver(best.folder, join(folder, OUTPUTS.frames)).catch(() => {})
  await writeJson(join(folder, OUTPUTS.best), { ...inputs.record, ...best.page, look: best.round })
  throw new EarlierAnswerFailed(selfCheckStopSentence(best, fixes), LAUNCH_FILM_FILES.page)
}
