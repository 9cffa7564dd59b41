/*
 * Reads the settings of a Kinetic Reel's Check step and turns measured video facts and a beat
 * sheet into a report. The parser gathers the step's problems in one pass and gives typed inputs,
 * owners and rules. The report then holds the video to Check 2, its loudness to Check 3 and the
 * sheet's words to Check 4, and gives reasons for leaving out 1 and 5. The two owners decide which
 * step a problem goes back to, so they must name the steps that write the words and draw the
 * video.
 */
import {
  fieldsOf,
  isText,
  isWholePositive,
  jsonText,
  type ReadResult,
  typedText,
  unreadable,
} from '../../core/parsed.ts'
import { readFields, unwrap } from '../../core/read-fields.ts'
import { t } from '../../core/words.ts'
import { agentCaptionList } from '../../posts/captions/agent-captions.ts'
import { readStepInputs, type StepInputs } from '../../recipes/step-inputs.ts'
import { otherSettings, type WrittenStep } from '../../recipes/step-settings.ts'
import type { VideoSize } from '../../text-style/safe-area.ts'
import { type CheckNotRun, type ChecksReport, checkOutcome, checksReport } from '../checks.ts'
import { checkWrittenWords, type PostText, type PostTextRules } from '../pipeline-rules.ts'
import {
  checkLoudness,
  checkVideoFacts,
  MOTION_MAX_FROZEN_SHARE,
  MOTION_MAX_STILL,
  RENDERED_VIDEO,
  type VideoFacts,
  type VideoKind,
} from '../video-facts.ts'
import { readUploadedRules, type UploadedRules } from './uploaded-checks.ts'

export const KINETIC_CHECKS_ACTION = 'kinetic_checks'
/**
 * Kept as literal names, because the type of the parsed inputs takes its keys from this list.
 */
const CHECK_INPUTS = ['video', 'sheet'] as const
/**
 * The settings allowed besides action. The same list is printed in the problem about an unknown
 * setting, so a new setting has to be added here to be accepted.
 */
const CHECK_SETTINGS = ['inputs', 'owners', 'measured']

export type KineticChecks = {
  readonly inputs: StepInputs<(typeof CHECK_INPUTS)[number]>
  /** The steps that problems with the words and with the drawing go back to. */
  readonly owners: { readonly words: string; readonly render: string }
  readonly rules: UploadedRules & VideoSize
}

const NOT_RUN: readonly CheckNotRun[] = [
  {
    check: 1,
    why: "A Kinetic Reel's plan is its beat sheet, which is held to its line and to the music's beat when the Reel is drawn.",
  },
  {
    check: 5,
    why: "The agent does not look at a Kinetic Reel's frames: its words, colours and moves come from Vellora's own design.",
  },
]

/**
 * Differs from other rendered videos only in its length advice, since a Reel gets longer or
 * shorter through its beats. The placeholders are filled from the rules, for example "8 to 60 s".
 */
const KINETIC_VIDEO: VideoKind = {
  ...RENDERED_VIDEO,
  advice: {
    ...RENDERED_VIDEO.advice,
    tooShort:
      'Write the line with more beats, or hold the payoff longer, so the Reel runs {minSeconds} to {maxSeconds} s.',
    tooLong: 'Write the line with fewer beats, so the Reel runs {minSeconds} to {maxSeconds} s.',
  },
}

/**
 * A field that cannot be read adds its problem and reading goes on, so a step with several
 * mistakes hears about them together. The order of the reads below is the order of the reported
 * problems.
 */
export function parseKineticChecks({
  settings: written,
  reads = [],
}: WrittenStep): ReadResult<KineticChecks> {
  const settings = fieldsOf(written)
  const { words, render } = fieldsOf(settings.owners)
  const measured = fieldsOf(settings.measured)
  return readFields(addProblem => {
    if (settings.action !== KINETIC_CHECKS_ACTION) {
      addProblem(
        `needs settings.action "kinetic_checks" to check a Kinetic Reel (it has ${jsonText(settings.action)}).`,
      )
    }
    for (const name of otherSettings(settings, ['action', ...CHECK_SETTINGS])) {
      addProblem(
        `has the setting "${name}", which the Kinetic Checks do not have (only ${CHECK_SETTINGS.join(', ')}).`,
      )
    }
    const inputs = unwrap(readStepInputs(fieldsOf(settings.inputs), reads, CHECK_INPUTS), addProblem)
    // The two owners stand or fall together: if either is not text, one problem covers both.
    const owners =
      isText(words) && isText(render)
        ? { words, render }
        : addProblem(
            'needs owners.words and owners.render: the steps a problem with the words and with the drawing sends the Post back to.',
          )
    const numbers = unwrap(readUploadedRules(measured), addProblem)
    // These three must be whole, so 29.97 frames a second is refused here even though it is a
    // number above 0.
    const whole = (name: 'W' | 'H' | 'FPS') => {
      const value = measured[name]
      return isWholePositive(value)
        ? value
        : addProblem(`has ${name} ${jsonText(value)} in measured, which must be a whole number above 0.`)
    }
    // All three are read before any is tested. Joining the calls with && would stop at the first
    // bad one and hide the problems of the rest.
    const [width, height, fps] = [whole('W'), whole('H'), whole('FPS')]
    return {
      inputs,
      owners,
      rules: numbers && width && height && fps ? { ...numbers, width, height, fps } : undefined,
    }
  })
}

/** A beat sheet's words, as the Pipeline's rules are held to them. */
export function kineticPostText(sheet: unknown): ReadResult<PostText> {
  // Only the line and the title are required. A missing caption becomes empty text, hashtags that
  // are not text are dropped, and a hashtags value that is no list becomes an empty one.
  const { line, title, caption, hashtags, captions } = fieldsOf(sheet)
  if (!isText(line) || !isText(title)) return unreadable(t('The beat sheet has no line or title.'))
  return {
    ok: true,
    value: {
      quote: line,
      narration: '',
      title,
      caption: typedText(caption),
      hashtags: Array.isArray(hashtags) ? hashtags.filter(isText) : [],
      platforms: agentCaptionList(captions),
    },
  }
}

/** Holds a kinetic text Reel to its rules. What is wrong with its words goes back to the beat sheet. */
export function kineticChecksReport(
  facts: VideoFacts,
  { owners, rules }: KineticChecks,
  sheet: unknown,
  pipelineRules: PostTextRules,
): ChecksReport {
  const fixIn = { narration: owners.words, script: owners.words, layout: owners.render }
  // The sheet is read inside the callback, so an unreadable one becomes a finding of Check 4 with
  // this fix, and the video is still checked.
  const words = checkWrittenWords(() => kineticPostText(sheet), pipelineRules, 'Write the beat sheet again.')
  // The limits on stillness are fixed constants laid over the step's rules; they cannot be set by
  // the step.
  const motion = { ...rules, maxStill: MOTION_MAX_STILL, maxFrozenShare: MOTION_MAX_FROZEN_SHARE }
  return checksReport(
    [
      checkOutcome(2, checkVideoFacts(facts, motion, KINETIC_VIDEO), fixIn),
      checkOutcome(3, checkLoudness(facts, motion), fixIn),
      checkOutcome(4, words, fixIn),
    ],
    NOT_RUN,
  )
}
