import {
  type CheckNotRun,
  type ChecksReport,
  checkOutcome,
  checksReport,
  type Finding,
  type FixIn,
} from '../checks/checks.ts'
import { checkWrittenWords, type PostTextRules } from '../checks/pipeline-rules.ts'
import {
  checkLoudness,
  checkVideoFacts,
  RENDERED_VIDEO,
  type VideoFacts,
  type VideoKind,
} from '../checks/video-facts.ts'
import { worded } from '../checks/words/worded.ts'
import { t, tn } from '../core/words.ts'
import { launchFilmPostText } from './brief.ts'
import type { LaunchFilmChecks } from './film-checks-settings.ts'
import { LAUNCH_FILM_STEPS } from './launch-film.ts'
import type { LaunchFilmSelfCheck } from './step-reports.ts'

/** How much quieter than the rest a film's last moments have to be. */
export const LAUNCH_FILM_FADE = { tailSeconds: 0.5, belowBodyDb: 12 } as const

/** The mean volume of a film's middle and of its last moments, in dB. */
export type FilmEnd = { readonly bodyDb: number; readonly tailDb: number }

type Checked = {
  readonly facts: VideoFacts
  /** `undefined` when it could not be measured. */
  readonly end: FilmEnd | undefined
  readonly checks: LaunchFilmChecks
  /** What the brief's file holds. */
  readonly brief: unknown
  readonly pipelineRules: PostTextRules
  readonly selfCheck: LaunchFilmSelfCheck
}

/** A film's Checks, by their numbers in `CHECKS`. */
const CHECK = { plan: 1, video: 2, sound: 3, words: 4, page: 5 } as const

const PLAN_NOT_CHECKED: CheckNotRun = {
  check: CHECK.plan,
  why: "A Launch film's plan is laid on the beat grid when the film is built; there is no list of sources to check.",
}

/** A launch film has no voice to put under it. */
const LAUNCH_FILM_VIDEO: VideoKind = {
  ...RENDERED_VIDEO,
  advice: {
    ...RENDERED_VIDEO.advice,
    noSound: 'Put the music under the film.',
    silent: 'Put the music under the film, so that it can be heard.',
  },
}

/** Whether the film's music has faded out when it ends. */
export function checkFilmFades(facts: VideoFacts, end: FilmEnd | undefined): readonly Finding[] {
  const { tailSeconds, belowBodyDb } = LAUNCH_FILM_FADE
  if (!facts.readable || facts.loudness === undefined || !end) return []
  if (end.bodyDb - end.tailDb >= belowBodyDb) return []
  return [
    {
      owner: 'director',
      ...worded(() =>
        t("The music does not fade out: the film's last {seconds} s are about as loud as the rest.", {
          seconds: tailSeconds,
        }),
      ),
      fix: 'Fade the music out under the lockup, so that the film ends with it and never cuts off.',
    },
  ]
}

/** Holds a finished film to its rules, and takes over how its page came through the self-check. */
export function launchFilmChecksReport({
  facts,
  end,
  checks,
  brief: written,
  pipelineRules,
  selfCheck: looked,
}: Checked): ChecksReport {
  const { rules, owners } = checks
  const fixIn: FixIn = {
    narration: owners.words,
    script: owners.words,
    director: owners.render,
    layout: owners.render,
  }
  const video = checkVideoFacts(facts, rules, LAUNCH_FILM_VIDEO)
  const sound = [...checkLoudness(facts, rules), ...checkFilmFades(facts, end)]
  const words = checkWrittenWords(() => launchFilmPostText(written), pipelineRules, 'Write the brief again.')
  const outcomes = [
    checkOutcome(CHECK.video, video, fixIn),
    checkOutcome(CHECK.sound, sound, fixIn),
    checkOutcome(CHECK.words, words, fixIn),
  ]
  if (!looked.ran) return checksReport(outcomes, [PLAN_NOT_CHECKED, { check: CHECK.page, why: looked.note }])
  const page = checkOutcome(CHECK.page, selfCheckFindings(looked), { layout: LAUNCH_FILM_STEPS.build })
  return checksReport([...outcomes, page], [PLAN_NOT_CHECKED])
}

function selfCheckFindings({
  passed,
  note,
  notes = [],
}: Extract<LaunchFilmSelfCheck, { readonly ran: true }>): readonly Finding[] {
  if (!passed) {
    return [
      {
        owner: 'layout',
        ...(note
          ? { problem: note, he: undefined }
          : worded(() => t('The self-check found things it could not fix.'))),
        fix: 'Build the page again, and fix what the self-check found.',
      },
    ]
  }
  const count = tn(notes.length, 'one note', '{count} notes')
  return notes.map(({ seconds, problem }, place) => ({
    owner: 'layout',
    kind: 'worth-knowing',
    problem:
      place === 0
        ? t("The AI's last look left {count} for you to judge: {problem}", { count, problem })
        : problem,
    he: undefined,
    fix: 'Judge it in the film.',
    ...(seconds !== null && { where: `${seconds.toFixed(1)} s` }),
  }))
}
