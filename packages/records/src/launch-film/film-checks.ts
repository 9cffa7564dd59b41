import {
  type CheckNotRun,
  type ChecksReport,
  checkOutcome,
  checksReport,
  type Finding,
  type FixIn,
} from '../checks/checks.ts'
import { checkWrittenWords, type PostTextRules } from '../checks/pipeline-rules.ts'
import { type MotionRules, readMotionRules } from '../checks/steps/motion-checks.ts'
import {
  checkLoudness,
  checkVideoFacts,
  RENDERED_VIDEO,
  type VideoFacts,
  type VideoKind,
} from '../checks/video-facts.ts'
import { worded } from '../checks/words/worded.ts'
import { fieldsOf, isText, type ReadResult, typedText } from '../core/parsed.ts'
import { isComplete, readFields, unwrap } from '../core/read-fields.ts'
import { t, tn } from '../core/words.ts'
import { isPostFolderPath } from '../recipes/post-folder-paths.ts'
import type { WrittenStep } from '../recipes/step-settings.ts'
import { launchFilmPostText } from './brief.ts'
import {
  LAUNCH_FILM,
  LAUNCH_FILM_CHECKS_ACTION,
  LAUNCH_FILM_FILES,
  LAUNCH_FILM_LOUDNESS,
  LAUNCH_FILM_STEPS,
} from './launch-film.ts'
import type { LaunchFilmSelfCheck } from './step-reports.ts'

const { video, brief, screens, selfCheck, sound, sheet, contents } = LAUNCH_FILM_FILES

/** The settings of the Film Checks in a new Recipe. */
export const LAUNCH_FILM_CHECKS_SETTINGS = {
  action: LAUNCH_FILM_CHECKS_ACTION,
  inputs: { video, brief, screens, selfCheck, sound },
  owners: { words: LAUNCH_FILM_STEPS.brief, render: LAUNCH_FILM_STEPS.sound },
  outputs: { sheet, contents },
  rules: { ...LAUNCH_FILM, ...LAUNCH_FILM_LOUDNESS },
} as const

type Settings = typeof LAUNCH_FILM_CHECKS_SETTINGS

/** The settings of the Film Checks as they are read. */
export type LaunchFilmChecks = {
  readonly inputs: Readonly<Record<keyof Settings['inputs'], string>>
  /** The steps that problems with the words and with the film go back to. */
  readonly owners: Readonly<Record<keyof Settings['owners'], string>>
  /** Where the sheet of frames and the list of what is in the film are put. */
  readonly outputs: Readonly<Record<keyof Settings['outputs'], string>>
  readonly rules: MotionRules
}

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

const PLAN_NOT_CHECKED: CheckNotRun = {
  check: 1,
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

/** Reads the settings of the Film Checks; the problems follow the step's name in a sentence. */
export function parseLaunchFilmChecks({
  settings: written,
  reads = [],
  writes,
}: WrittenStep): ReadResult<LaunchFilmChecks> {
  const settings = fieldsOf(written)
  const inputs = fieldsOf(settings.inputs)
  const { words, render } = fieldsOf(settings.owners)
  const outputs = fieldsOf(settings.outputs)
  return readFields(addProblem => {
    const input = (name: keyof Settings['inputs']) =>
      inputOf(inputs, name, reads) ?? addProblem(inputNeeded(name))
    const output = (name: keyof Settings['outputs']) => {
      const path = outputs[name]
      return isText(path) && isInOwnFolder(path, writes)
        ? path
        : addProblem(t("needs outputs.{name}, where it puts it in the Post's folder.", { name }))
    }
    return {
      inputs: whole({
        video: input('video'),
        brief: input('brief'),
        screens: input('screens'),
        selfCheck: input('selfCheck'),
        sound: input('sound'),
      }),
      owners:
        isText(words) && isText(render)
          ? { words, render }
          : addProblem(
              t(
                'needs owners.words and owners.render: the steps a problem with the words and with the film sends the Post back to.',
              ),
            ),
      outputs: whole({ sheet: output('sheet'), contents: output('contents') }),
      rules: unwrap(readMotionRules(settings.rules), addProblem),
    }
  })
}

/** The path of an input, when the step reads it. */
export function inputOf(
  inputs: Readonly<Record<string, unknown>>,
  name: string,
  reads: readonly string[],
): string | undefined {
  const path = inputs[name]
  return typeof path === 'string' && reads.includes(path) ? path : undefined
}

export function inputNeeded(name: string): string {
  return t('needs inputs.{name}, one of the paths it reads.', { name })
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
  const pictureFindings = checkVideoFacts(facts, rules, LAUNCH_FILM_VIDEO)
  const soundFindings = [...checkLoudness(facts, rules), ...checkFilmFades(facts, end)]
  const wordFindings = checkWrittenWords(
    () => launchFilmPostText(written),
    pipelineRules,
    'Write the brief again.',
  )
  const outcomes = [pictureFindings, soundFindings, wordFindings].map((findings, place) =>
    checkOutcome(place + 2, findings, fixIn),
  )
  if (!looked.ran) return checksReport(outcomes, [PLAN_NOT_CHECKED, { check: 5, why: looked.note }])
  const page = checkOutcome(5, selfCheckFindings(looked), { layout: LAUNCH_FILM_STEPS.build })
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

/** A Recipe may come from somebody else, and must not have its Checks write over other steps' files. */
function isInOwnFolder(path: string, writes: unknown): boolean {
  const [folder = ''] = typedText(writes).split('/')
  return folder !== '' && path.startsWith(`${folder}/`) && isPostFolderPath(path)
}

/** A group of fields, when each of them was read. */
function whole<Fields extends object>(fields: Fields) {
  return isComplete(fields) ? fields : undefined
}
