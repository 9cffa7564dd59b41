import { MOTION_PROMO_CHECKS_ACTION } from '../../compositions/motion-promo/motion-promo-render.ts'
import { fieldsOf, isNotBlank, isText, type ReadResult, typedText, unreadable } from '../../core/parsed.ts'
import { readFields, unwrap } from '../../core/read-fields.ts'
import { t } from '../../core/words.ts'
import { agentCaptionList } from '../../posts/captions/agent-captions.ts'
import { isPostFolderPath } from '../../recipes/post-folder-paths.ts'
import type { WrittenStep } from '../../recipes/step-settings.ts'
import type { CheckNotRun, ChecksReport } from '../checks.ts'
import { checkWrittenWords, type PostText, type PostTextRules } from '../pipeline-rules.ts'
import { MOTION_MAX_FROZEN_SHARE, type VideoFacts } from '../video-facts.ts'
import {
  isUnsetStep,
  MOTION_RULES,
  type MotionOwners,
  type MotionRules,
  motionReport,
  motionVideoFindings,
  readMotionInput,
  readMotionOwners,
  readMotionRules,
} from './motion-checks.ts'

export type MotionPromoChecks = {
  /** The script is a path in the Post's folder that the step need not read. */
  readonly inputs: { readonly video: string; readonly script: string }
  readonly owners: MotionOwners
  readonly rules: MotionRules
}

export const MOTION_PROMO_CHECKS: MotionPromoChecks = {
  inputs: { video: 'render/final.mp4', script: 'script/script.json' },
  owners: { words: 'script', render: 'render' },
  rules: MOTION_RULES,
}
export const MOTION_PROMO_CHECKS_SETTINGS = { action: MOTION_PROMO_CHECKS_ACTION, ...MOTION_PROMO_CHECKS }

const FIRST_READS = [MOTION_PROMO_CHECKS.inputs.video, 'plan/scenes.json', 'timings/words.json']

const NOT_RUN: readonly CheckNotRun[] = [
  {
    check: 1,
    why: "A promo's plan is its scene plan, which is held to the voice and to what fits the frame when it is made.",
  },
  {
    check: 5,
    why: "The agent does not look at a promo's frames yet: its scenes are drawn from Vellora's own closed list of animations.",
  },
]

export function isMotionPromoChecks(step: WrittenStep): boolean {
  return fieldsOf(step.settings).action === MOTION_PROMO_CHECKS_ACTION || isUnsetStep(step, FIRST_READS)
}

/** Reads the settings of the Promo Checks; a step without them has the usual ones. */
export function parseMotionPromoChecks({ settings, reads = [] }: WrittenStep): ReadResult<MotionPromoChecks> {
  const { action, inputs, owners, rules } = fieldsOf(settings)
  if (action !== MOTION_PROMO_CHECKS_ACTION) return { ok: true, value: MOTION_PROMO_CHECKS }
  const { video: written, script } = fieldsOf(inputs)
  return readFields(addProblem => {
    const video = readMotionInput(written, 'video', reads, addProblem)
    // Recipes come from other people too, and the script is read by this path.
    const isScript = isText(script) && isPostFolderPath(script)
    if (!isScript) addProblem(t("needs inputs.script, where the script is in the Post's folder."))
    return {
      inputs: video && isScript ? { video, script } : undefined,
      owners: readMotionOwners(owners, addProblem),
      rules: unwrap(readMotionRules(rules), addProblem),
    }
  })
}

/** A promo script's words, as the Pipeline's rules are held to them. */
export function promoPostText(script: unknown): ReadResult<PostText> {
  const { narration, title, caption, hashtags, captions } = fieldsOf(script)
  if (!isNotBlank(narration)) return unreadable(t('The script has no narration as text.'))
  return {
    ok: true,
    value: {
      quote: '',
      narration,
      title: typedText(title),
      caption: typedText(caption),
      hashtags: Array.isArray(hashtags) ? hashtags.filter(hashtag => typeof hashtag === 'string') : [],
      platforms: agentCaptionList(captions),
    },
  }
}

/** Holds a Motion design promo to its rules. */
export function motionPromoChecksReport({
  facts,
  checks,
  script,
  pipelineRules,
}: {
  readonly facts: VideoFacts
  readonly checks: Pick<MotionPromoChecks, 'owners' | 'rules'>
  readonly script: unknown
  readonly pipelineRules: PostTextRules
}): ChecksReport {
  const words = checkWrittenWords(() => promoPostText(script), pipelineRules, 'Write the script again.')
  const video = motionVideoFindings(facts, { ...checks.rules, maxFrozenShare: MOTION_MAX_FROZEN_SHARE })
  return motionReport({ facts, checks, video, words, notRun: NOT_RUN })
}
