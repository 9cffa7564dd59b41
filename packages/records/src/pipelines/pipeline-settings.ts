import {
  AI_ACCOUNT_NAMES,
  type AiAccount,
  type AiChoices,
  checkModelAndEffortChange,
  currentModel,
  isEffortOf,
  isModelOf,
  type ModelAndEffort,
} from '../accounts/ai-accounts.ts'
import { entryAccess } from '../actions/action-list.ts'
import { isElevenLabsTries } from '../checks/elevenlabs-tries.ts'
import { type FixCap, fixCapFromElevenLabsTries, isFixCap } from '../checks/fixes/fix-cap.ts'
import { joinedWithAnd } from '../core/joined-words.ts'
import {
  allRead,
  fieldsOf,
  isCount,
  isRecord,
  isString,
  jsonText,
  type ReadResult,
  unreadable,
} from '../core/parsed.ts'
import { type AddProblem, isComplete, readFields, unwrap } from '../core/read-fields.ts'
import {
  by,
  needs,
  optional,
  orNull,
  type Read,
  readerOf,
  resultReaderOf,
  wholeBetween,
  wholeListOf,
} from '../core/shape.ts'
import { t } from '../core/words.ts'
import { CAP_TOOLS, COST_TOOL_NAMES, type CreditCaps, isCapTool } from '../costs/cost-tools.ts'
import { CREDIT_CAP_MAX, isCreditCap, readCreditCaps } from '../costs/credit-caps.ts'
import { readAutopilotLock, readAutopilotOn, readAutopilotStop } from '../making/autopilot.ts'
import {
  checkFormatFields,
  type FormatSettings,
  formatHasBestTime,
  formatProblemText,
  readFormatSettings,
  withFormatChange,
} from '../posts/pipeline-format.ts'
import {
  type Autonomy,
  isAutonomy,
  isStartingAutonomy,
  type STARTING_AUTONOMIES,
} from '../posts/post-states.ts'
import { isPipelineMadeFrom } from './new-pipeline.ts'

const isHour = wholeBetween(0, 23)

/** How long the window waits, after a Resume, for the next Slots to be filled. */
export const RESUME_FILL_WAIT_MS = 3 * 60_000
export const SAVE_SETTINGS_ACCESS = entryAccess('change_pipeline_settings')

type StartingAutonomy = (typeof STARTING_AUTONOMIES)[number]

/** The Autonomies that a Member picks; Autopilot has a card of its own. English texts for `t`. */
export const AUTONOMY_CHOICES: readonly {
  readonly id: StartingAutonomy
  readonly name: string
  readonly does: string
}[] = [
  {
    id: 'approve_first',
    name: 'Approve first',
    does: 'An Editor approves each Post, or redoes it with a note. Unapproved at its Slot, it waits and does not go out.',
  },
  {
    id: 'manual',
    name: 'Manual',
    does: 'An Editor makes each Post with the agent, step by step. Finishing the last step schedules it.',
  },
]

/** What Best time has learned about a Channel. */
const readBestTimeChannel = readerOf({
  channelId: isString,
  /** How many of its Posts have numbers so far. */
  posts: isCount,
  bestHour: orNull(isHour),
})
export type BestTimeChannel = Read<typeof readBestTimeChannel>

const readWhatIsLearned = resultReaderOf({
  bestTimeChannels: optional(
    needs(wholeListOf(readBestTimeChannel), () =>
      t('The settings have a Best time learning this app cannot show.'),
    ),
  ),
  autopilot: optional(
    needs(by(readAutopilotLock), () => t('The settings have an Autopilot count this app cannot show.')),
  ),
  autopilotOn: optional(
    needs(by(readAutopilotOn), () => t('The settings have an Autopilot Maker this app cannot show.')),
  ),
  eveningPickUp: optional(
    needs(by(readAutopilotOn), () => t('The settings have an evening pick-up this app cannot show.')),
  ),
  autopilotStop: optional(
    needs(by(readAutopilotStop), () => t('The settings have an Autopilot stop this app cannot show.')),
  ),
})

export type PipelineSettings = FormatSettings &
  Read<typeof readWhatIsLearned> & {
    readonly pageId: string
    readonly pipelineId: string
    readonly autonomy: Autonomy
    readonly creditCaps: CreditCaps
    readonly fixCap: FixCap
    readonly ai: AiChoices
    readonly bestTime: boolean
    /** Absent for a Pipeline made from a Recipe. */
    readonly madeFrom?: 'clips'
  }

/** The settings that a Member changes; the others stay. */
export type PipelineSettingsChange = Partial<FormatSettings> & {
  readonly autonomy?: StartingAutonomy
  readonly creditCaps?: Partial<CreditCaps>
  readonly fixCap?: FixCap
  readonly ai?: Partial<Readonly<Record<AiAccount, Partial<ModelAndEffort>>>>
  readonly bestTime?: boolean
}

const UNCHANGED = { ok: true, value: {} } as const

const SETTING_NAMES: readonly string[] = [
  'autonomy',
  'creditCaps',
  'fixCap',
  'elevenLabsTries',
  'ai',
  'bestTime',
  'format',
  'picturesFrom',
  'picturesTo',
  'storyKind',
  'alsoStory',
]

export function readPipelineSettings(
  body: unknown,
  pageId: string,
  pipelineId: string,
): ReadResult<PipelineSettings> {
  if (!isRecord(body)) return unreadable(t('The settings are not an object.'))
  const { autonomy, bestTime = false, madeFrom = 'recipe' } = body
  const fixCap = body.fixCap ?? fixCapOfTries(body.elevenLabsTries)
  const caps = readCreditCaps(body)
  const format = readFormatSettings(body)
  const read = readFields(addProblem => {
    if (body.pageId !== pageId || body.pipelineId !== pipelineId) {
      addProblem(t('The settings are about another Pipeline.'))
    }
    return {
      autonomy: isAutonomy(autonomy)
        ? autonomy
        : addProblem(t('The settings have an Autonomy this app does not know.')),
      creditCaps: caps.ok ? caps.value : void caps.problems.forEach(addProblem),
      fixCap: isFixCap(fixCap) ? fixCap : addProblem(t('The settings have Fixes this app does not know.')),
      ai: readAi(body.ai, addProblem),
      bestTime:
        typeof bestTime === 'boolean'
          ? bestTime
          : addProblem(t('The settings have a Best time this app cannot show.')),
      learned: unwrap(readWhatIsLearned(body), addProblem),
      format: format.ok
        ? format.value
        : addProblem(
            t('The settings have a Format this app cannot show: {problem}', { problem: format.problem }),
          ),
      madeFrom: isPipelineMadeFrom(madeFrom)
        ? madeFrom
        : addProblem(t('The settings say the Pipeline is made from something this app does not know.')),
    }
  })
  if (!read.ok) return read
  const { learned, format: formatSettings, madeFrom: source, ...settings } = read.value
  return {
    ok: true,
    value: {
      pageId,
      pipelineId,
      ...settings,
      ...formatSettings,
      ...learned,
      ...(source === 'clips' && { madeFrom: source }),
    },
  }
}

/** Holds a typed change to the settings there are; how they fit together is the online service's to say. */
export function checkSettingsChange(typed: unknown): ReadResult<PipelineSettingsChange> {
  if (!isRecord(typed)) return unreadable(t('Name the settings to change.'))
  const checked = allRead([
    checkNames(Object.keys(typed)),
    checkAutonomy(typed.autonomy),
    checkCreditCaps(typed.creditCaps),
    checkFixCap(typed.fixCap, typed.elevenLabsTries),
    checkAi(typed.ai),
    checkBestTime(typed.bestTime),
    checkFormat(typed),
  ])
  if (!checked.ok) return checked
  let change: PipelineSettingsChange = {}
  for (const named of checked.value) change = { ...change, ...named }
  return Object.keys(change).length > 0
    ? { ok: true, value: change }
    : unreadable(t('Name the settings to change.'))
}

/** The settings after a change. A Pipeline that becomes a Story loses its Best time. */
export function withSettingsChange(
  settings: PipelineSettings,
  change: PipelineSettingsChange,
): PipelineSettings {
  const format = withFormatChange(settings, change)
  return {
    ...settings,
    ...format,
    autonomy: change.autonomy ?? settings.autonomy,
    fixCap: change.fixCap ?? settings.fixCap,
    creditCaps: { ...settings.creditCaps, ...change.creditCaps },
    bestTime: change.bestTime ?? (settings.bestTime && formatHasBestTime(format.format)),
    ai: {
      claude: { ...settings.ai.claude, ...change.ai?.claude },
      codex: { ...settings.ai.codex, ...change.ai?.codex },
    },
  }
}

/** The Fixes that an older count of tries stands for. */
function fixCapOfTries(tries: unknown): FixCap | undefined {
  return isElevenLabsTries(tries) ? fixCapFromElevenLabsTries(tries) : undefined
}

function readAi(value: unknown, addProblem: AddProblem): AiChoices | undefined {
  const { claude, codex } = fieldsOf(value)
  const choices = {
    claude: readModelAndEffort('claude', claude, addProblem),
    codex: readModelAndEffort('codex', codex, addProblem),
  }
  return isComplete(choices) ? choices : undefined
}

function readModelAndEffort(
  account: AiAccount,
  value: unknown,
  addProblem: AddProblem,
): ModelAndEffort | undefined {
  const { model, effort } = fieldsOf(value)
  const current = currentModel(model)
  if (isModelOf(account, current) && isEffortOf(account, effort)) return { model: current, effort }
  const name = AI_ACCOUNT_NAMES[account]
  return addProblem(t("The service's {name} Model and effort are not ones this app knows.", { name }))
}

function checkNames(names: readonly string[]): ReadResult<PipelineSettingsChange> {
  const unknown = names.filter(name => !SETTING_NAMES.includes(name))
  if (unknown.length === 0) return UNCHANGED
  const problems = unknown.map(name => t('{name} is not a setting of a Pipeline.', { name: jsonText(name) }))
  return { ok: false, problems }
}

function checkAutonomy(typed: unknown): ReadResult<PipelineSettingsChange> {
  if (typed === undefined) return UNCHANGED
  if (isStartingAutonomy(typed)) return { ok: true, value: { autonomy: typed } }
  return unreadable(
    typed === 'autopilot'
      ? t(
          'Autopilot is switched on from its card on the Autonomy tab, which shows what it will spend. Here a Pipeline is Approve first or Manual.',
        )
      : t('That is not an Autonomy a Pipeline has. It is Approve first or Manual.'),
  )
}

function checkCreditCaps(typed: unknown): ReadResult<PipelineSettingsChange> {
  if (typed === undefined) return UNCHANGED
  const caps = Object.entries(fieldsOf(typed))
  if (caps.length === 0) return unreadable(t('The Credit caps are named for a tool each.'))
  const problems = caps.flatMap(([tool, cap]) => creditCapProblem(tool, cap) ?? [])
  if (problems.length > 0) return { ok: false, problems }
  return { ok: true, value: { creditCaps: Object.fromEntries(caps) } }
}

function creditCapProblem(tool: string, cap: unknown): string | undefined {
  if (!isCapTool(tool)) {
    return t('{tool} has no Credit cap. The tools with one are {known}.', {
      tool: jsonText(tool),
      known: joinedWithAnd(CAP_TOOLS.map(known => COST_TOOL_NAMES[known])),
    })
  }
  if (isCreditCap(cap)) return undefined
  return tool === 'heygen'
    ? t('The HeyGen credit cap is an amount in dollars from 0 to {most}, in whole or half dollars.', {
        most: CREDIT_CAP_MAX,
      })
    : t('The Higgsfield credit cap is a number of credits from 0 to {most}, in whole or half credits.', {
        most: CREDIT_CAP_MAX,
      })
}

function checkFixCap(typed: unknown, tries: unknown): ReadResult<PipelineSettingsChange> {
  if (typed === undefined && tries === undefined) return UNCHANGED
  const fixCap = typed === undefined ? fixCapOfTries(tries) : typed
  return isFixCap(fixCap)
    ? { ok: true, value: { fixCap } }
    : unreadable(t('The Fixes are Free fixes only, Small paid fixes or Up to one more Post.'))
}

function checkAi(typed: unknown): ReadResult<PipelineSettingsChange> {
  if (typed === undefined) return UNCHANGED
  const choices = Object.entries(fieldsOf(typed)).map(
    ([account, choice]) => [account, checkModelAndEffortChange(account, choice)] as const,
  )
  if (choices.length === 0) return unreadable(t('The Model and effort are named for an AI Account each.'))
  const problems = choices.flatMap(([, check]) => (check.ok ? [] : check.problems))
  if (problems.length > 0) return { ok: false, problems }
  return {
    ok: true,
    value: {
      ai: Object.fromEntries(
        choices.flatMap(([account, check]) => (check.ok ? [[account, check.value]] : [])),
      ),
    },
  }
}

function checkBestTime(typed: unknown): ReadResult<PipelineSettingsChange> {
  if (typed === undefined) return UNCHANGED
  return typeof typed === 'boolean'
    ? { ok: true, value: { bestTime: typed } }
    : unreadable(t('Best time is on or off.'))
}

function checkFormat(typed: Readonly<Record<string, unknown>>): ReadResult<PipelineSettingsChange> {
  const { fields, problems } = checkFormatFields(typed)
  return problems.length > 0
    ? { ok: false, problems: problems.map(formatProblemText) }
    : { ok: true, value: fields }
}
