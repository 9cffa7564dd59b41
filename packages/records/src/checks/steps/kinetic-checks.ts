import type { KineticChecks } from '../../compositions/kinetic/kinetic-steps.ts'
import { fieldsOf, isText, type ReadResult, typedText, unreadable } from '../../core/parsed.ts'
import { agentCaptionList } from '../../posts/captions/agent-captions.ts'
import { type CheckNotRun, type ChecksReport, checkOutcome, checksReport, type Finding } from '../checks.ts'
import { checkPipelineRules, type PostText, type PostTextRules } from '../pipeline-rules.ts'
import {
  checkLoudness,
  checkVideoFacts,
  MOTION_MAX_FROZEN_SHARE,
  MOTION_MAX_STILL,
  type VideoFacts,
} from '../video-facts.ts'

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

/** A beat sheet's words, as the Pipeline's rules are held to them. */
export function kineticPostText(sheet: unknown): ReadResult<PostText> {
  const { line, title, caption, hashtags, captions } = fieldsOf(sheet)
  if (!isText(line) || !isText(title)) return unreadable('The beat sheet has no line or title.')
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
  words: ReadResult<PostText>,
  pipelineRules: PostTextRules,
): ChecksReport {
  const fixIn = { narration: owners.words, script: owners.words, layout: owners.render }
  const motion = { ...rules, maxStill: MOTION_MAX_STILL, maxFrozenShare: MOTION_MAX_FROZEN_SHARE }
  const video = checkVideoFacts(facts, motion).map(finding =>
    // The only finding that is the words' own: the video's length.
    finding.owner === 'narration' ? { ...finding, fix: lengthFix(facts, rules) } : finding,
  )
  return checksReport(
    [
      checkOutcome(2, video, fixIn),
      checkOutcome(3, checkLoudness(facts, motion), fixIn),
      checkOutcome(4, wordsFindings(words, pipelineRules), fixIn),
    ],
    NOT_RUN,
  )
}

function lengthFix(facts: VideoFacts, { minSeconds, maxSeconds }: KineticChecks['rules']): string {
  const change =
    facts.readable && facts.seconds < minSeconds
      ? 'Write the line with more beats, or hold the payoff longer'
      : 'Write the line with fewer beats'
  return `${change}, so the Reel runs ${minSeconds} to ${maxSeconds} s.`
}

function wordsFindings(words: ReadResult<PostText>, rules: PostTextRules): readonly Finding[] {
  if (words.ok) return checkPipelineRules(words.value, rules, [])
  return [{ owner: 'script', problem: words.problems.join(' '), fix: 'Write the beat sheet again.' }]
}
