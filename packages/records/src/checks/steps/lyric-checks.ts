/*
 * Recognises a lyric video's Check step, reads its settings and reports on the video against its
 * line plan. The plan supplies the words for Check 4 and also the part of the song that the video
 * covers. When aligned lyrics are given, singing heard in that part but found in no lyric line is
 * added to the word findings. Limits and the shape of the report come from the shared motion
 * Checks, with a shorter minimum length and different length advice.
 */
import { fieldsOf, type ReadResult } from '../../core/parsed.ts'
import { readFields, unwrap } from '../../core/read-fields.ts'
import { t } from '../../core/words.ts'
import { parseLinePlan } from '../../footage/lyric/lyric-plan.ts'
import { parseAlignedLyrics } from '../../footage/lyric/lyric-timings.ts'
import { agentCaptionList } from '../../posts/captions/agent-captions.ts'
import type { WrittenStep } from '../../recipes/step-settings.ts'
import type { CheckNotRun, ChecksReport, Finding } from '../checks.ts'
import { checkWrittenWords, type PostText, type PostTextRules } from '../pipeline-rules.ts'
import type { VideoFacts, VideoKind } from '../video-facts.ts'
import { worded } from '../words/worded.ts'
import {
  isUnsetStep,
  MOTION_RULES,
  MOTION_VIDEO,
  type MotionOwners,
  type MotionRules,
  motionReport,
  motionVideoFindings,
  readMotionInput,
  readMotionOwners,
  readMotionRules,
} from './motion-checks.ts'

export const LYRIC_CHECKS_ACTION = 'lyric_checks'

export type LyricChecks = {
  readonly inputs: { readonly video: string; readonly plan: string }
  readonly owners: MotionOwners
  readonly rules: MotionRules
}

/**
 * Stands in for a step that does not name the lyric action. The rules are the shared motion ones,
 * except that 5 s is long enough here instead of 8.
 */
export const LYRIC_CHECKS: LyricChecks = {
  inputs: { video: 'render/final.mp4', plan: 'plan/plan.json' },
  owners: { words: 'plan', render: 'render' },
  rules: { ...MOTION_RULES, minSeconds: 5 },
}
export const LYRIC_CHECKS_SETTINGS = { action: LYRIC_CHECKS_ACTION, ...LYRIC_CHECKS }

/**
 * The files that identify a lyric step with no settings. Every one of them must be among its
 * reads, so changing a path here stops such steps from being recognised.
 */
const FIRST_READS = [LYRIC_CHECKS.inputs.video, LYRIC_CHECKS.inputs.plan, 'timings/lyrics.json']

const NOT_RUN: readonly CheckNotRun[] = [
  {
    check: 1,
    why: "A Lyric motion Post's plan is its line plan, which is held to the song's lines and the clip's length when it is made.",
  },
  {
    check: 5,
    why: "The agent does not look at a Lyric motion Post's frames yet: its lines are drawn from Vellora's own closed list of motions.",
  },
]

const LYRIC_LENGTH = 'Take a part of the song that runs {minSeconds} to {maxSeconds} s.'

/**
 * A wrong length is blamed on the script, which the report maps to the owner of the words. With
 * the usual owners that is the plan step, where another part of the song can be taken.
 */
const LYRIC_VIDEO: VideoKind = {
  ...MOTION_VIDEO,
  lengthOwner: 'script',
  advice: { ...MOTION_VIDEO.advice, tooShort: LYRIC_LENGTH, tooLong: LYRIC_LENGTH },
}

/**
 * The action alone is enough, whatever the step reads. Without it the settings must be completely
 * empty: even an empty rules object makes the answer false.
 */
export function isLyricChecks(step: WrittenStep): boolean {
  return fieldsOf(step.settings).action === LYRIC_CHECKS_ACTION || isUnsetStep(step, FIRST_READS)
}

/** Reads the settings of the Lyric Checks; a step without them has the usual ones. */
export function parseLyricChecks({ settings, reads = [] }: WrittenStep): ReadResult<LyricChecks> {
  const { action, inputs, owners, rules } = fieldsOf(settings)
  // Without the lyric action the other settings are not looked at, and the usual ones are returned
  // whole; nothing is merged.
  if (action !== LYRIC_CHECKS_ACTION) return { ok: true, value: LYRIC_CHECKS }
  const { video, plan } = fieldsOf(inputs)
  return readFields(addProblem => {
    const paths = {
      video: readMotionInput(video, 'video', reads, addProblem),
      plan: readMotionInput(plan, 'plan', reads, addProblem),
    }
    // The inputs count only as a pair. By this point a missing path has already added its own
    // problem, so nothing more is said here.
    return {
      inputs: paths.video && paths.plan ? { video: paths.video, plan: paths.plan } : undefined,
      owners: readMotionOwners(owners, addProblem),
      rules: unwrap(readMotionRules(rules), addProblem),
    }
  })
}

/** A line plan's words, as the Pipeline's rules are held to them. */
export function lyricPostText(plan: unknown): ReadResult<PostText> {
  // A plan that does not parse passes its own problems on unchanged. Otherwise the lines are
  // joined with single spaces into one quote, so a word to avoid is looked for in all of them.
  const read = parseLinePlan(plan)
  if (!read.ok) return read
  const { title, caption, hashtags, lines, captions } = read.value
  const quote = lines.map(({ text }) => text).join(' ')
  const platforms = agentCaptionList(captions)
  return { ok: true, value: { quote, narration: '', title, caption, hashtags, platforms } }
}

/** Tells what is sung in the Post's part of the song and stands in no line of the lyrics. */
export function unlistedNotes(plan: unknown, lyrics: unknown): readonly Finding[] {
  // If either file cannot be read there are no notes. A bad plan is not lost by this, because the
  // report also reads it for its words and reports it there.
  const [clip, timings] = [parseLinePlan(plan), parseAlignedLyrics(lyrics)]
  if (!clip.ok || !timings.ok) return []
  const { start: from, end: to } = clip.value
  // Keeps whatever overlaps the clip, even in part. For a clip from 20 to 35 s, words sung from 18
  // to 21 s stay and words from 10 to 14 s go; words that end exactly at 20 s go too. Times are
  // then counted from the start of the clip, and a start before it is shown as 0:00.
  return (timings.value.unlisted ?? [])
    .filter(({ start, end }) => end > from && start < to)
    .map(({ words, start }) => ({
      owner: 'script',
      kind: 'worth-knowing',
      ...worded(() =>
        t('You sing "{words}" at {time} that your lyrics don\'t have', {
          words,
          time: clockTime(Math.max(0, start - from)),
        }),
      ),
      fix: 'Add these words to the lyrics file where they are sung, then make the Post again.',
    }))
}

/** Holds a Lyric motion Post to its rules. */
export function lyricChecksReport({
  facts,
  checks,
  plan,
  lyrics,
  pipelineRules,
}: {
  readonly facts: VideoFacts
  readonly checks: Pick<LyricChecks, 'owners' | 'rules'>
  readonly plan: unknown
  /**
   * Optional: without lyrics the report simply has no notes on unlisted singing.
   */
  readonly lyrics?: unknown
  readonly pipelineRules: PostTextRules
}): ChecksReport {
  const words = checkWrittenWords(() => lyricPostText(plan), pipelineRules, 'Plan the lines again.')
  return motionReport({
    facts,
    checks,
    video: motionVideoFindings(facts, checks.rules, LYRIC_VIDEO),
    words: [...words, ...unlistedNotes(plan, lyrics)],
    notRun: NOT_RUN,
  })
}

/**
 * Rounds down to the whole second, so 13.9 gives 0:13 and 65 gives 1:05. The caller keeps negative
 * times out.
 */
function clockTime(seconds: number): string {
  const whole = Math.floor(seconds)
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`
}
