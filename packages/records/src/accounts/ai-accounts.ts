/*
 * Holds the catalogue of accounts with their Models and efforts, and reads choices against it.
 * Stored values go through parseAiDefaults, which has no refusal: choiceOf renames an old Model id
 * and then replaces what the account does not offer. Typed changes go through
 * checkModelAndEffortChange, which reports problems instead and leaves old ids unrenamed. Both
 * paths rest on isModelOf and isEffortOf, so a value must be in the list of its own account.
 */
import { joinedWithAnd } from '../core/joined-words.ts'
import { fieldsOf, isOneOf, jsonText, type ReadResult, unreadable } from '../core/parsed.ts'
import { t } from '../core/words.ts'

/** The command-line agents that make Posts with the Member's own subscription. */
export const AI_ACCOUNTS = ['claude', 'codex'] as const
/**
 * Derived from the list, so a new account there makes the compiler ask for its entry in each
 * Record keyed by this type.
 */
export type AiAccount = (typeof AI_ACCOUNTS)[number]

export const AI_ACCOUNT_NAMES: Readonly<Record<AiAccount, string>> = { claude: 'Claude', codex: 'Codex' }

/** The program behind each account. */
export const AI_APP_NAMES: Readonly<Record<AiAccount, string>> = { claude: 'Claude Code', codex: 'Codex' }

/**
 * `id` is the value that is stored and compared; modelNameOf turns it into `name`.
 */
export type AiModel = { readonly id: string; readonly name: string; readonly note: string }
export type AiEffort = { readonly id: string; readonly name: string }

export const AI_MODELS: Readonly<Record<AiAccount, readonly AiModel[]>> = {
  claude: [
    {
      id: 'claude-fable-5-2',
      name: 'Fable 5.2',
      note: 'Most capable, for the hardest work. Heaviest on your usage',
    },
    { id: 'opus', name: 'Opus 5.5', note: 'Deepest thinking. Best for planning and Recipes' },
    { id: 'sonnet', name: 'Sonnet 5.5', note: 'Fast and strong for most chats' },
    { id: 'haiku', name: 'Haiku 5.5', note: 'Quickest, lightest on your usage' },
  ],
  codex: [
    { id: 'gpt-5-codex', name: 'GPT-5 Codex', note: 'Strong all-round model' },
    { id: 'gpt-5-codex-mini', name: 'GPT-5 Codex Mini', note: 'Quicker, lighter on your usage' },
  ],
}

const SHARED_EFFORTS: readonly AiEffort[] = [
  { id: 'low', name: 'Low' },
  { id: 'medium', name: 'Medium' },
  { id: 'high', name: 'High' },
]

/**
 * The lists differ on purpose of lookup: "max" is kept for Claude, but for Codex it is not offered
 * and a stored one becomes "high".
 */
export const AI_EFFORTS: Readonly<Record<AiAccount, readonly AiEffort[]>> = {
  claude: [...SHARED_EFFORTS, { id: 'xhigh', name: 'Extra' }, { id: 'max', name: 'Max' }],
  codex: SHARED_EFFORTS,
}

/**
 * choiceOf uses this for either account without checking it, so it has to stay an id in both
 * effort lists.
 */
export const DEFAULT_EFFORT = 'high'
/**
 * Each id has to be in its own account's Models, since choiceOf returns it unchecked.
 */
export const DEFAULT_MODELS: Readonly<Record<AiAccount, string>> = { claude: 'opus', codex: 'gpt-5-codex' }

/** Old Model ids that are still stored somewhere, and what they are called now. */
const RENAMED_MODELS: ReadonlyMap<unknown, string> = new Map([['claude-fable-5-1', 'claude-fable-5-2']])

const CODEX_OFF_REASON =
  'Codex steps are off for now: Vellora needs Codex to read only the folder a step gives it, and Codex on Windows cannot do that yet. Posts are made on Claude.'
/**
 * `undefined` means that steps are on. A text here switches them off, and whyStepsAreOff
 * translates it at each call.
 */
const ACCOUNTS_OFF: Readonly<Record<AiAccount, string | undefined>> = {
  claude: undefined,
  codex: CODEX_OFF_REASON,
}

export type ModelAndEffort = { readonly model: string; readonly effort: string }

/** The account that makes Posts, and the Model and effort kept for each. */
export type AiDefaults = {
  readonly account: AiAccount
  readonly choices: Readonly<Record<AiAccount, ModelAndEffort>>
}

/** The Model id that a stored one stands for; any other value stays as it is. */
export function currentModel(model: unknown): unknown {
  // The lookup is made once and its result is not looked up again, so an id that is renamed twice
  // needs each older id mapped straight to the newest.
  return RENAMED_MODELS.get(model) ?? model
}

export function isModelOf(account: AiAccount, model: unknown): model is string {
  // Strict equality lets unknown input in without a type check first: 7 or undefined simply
  // matches no id.
  return AI_MODELS[account].some(({ id }) => id === model)
}

export function isEffortOf(account: AiAccount, effort: unknown): effort is string {
  return AI_EFFORTS[account].some(({ id }) => id === effort)
}

export function modelNameOf(account: AiAccount, model: string): string {
  // An id that is not listed is given back as it is, so the caller has a text either way.
  return AI_MODELS[account].find(({ id }) => id === model)?.name ?? model
}

/** Why no steps are made on an account for now. */
export function whyStepsAreOff(account: AiAccount): string | undefined {
  const reason = ACCOUNTS_OFF[account]
  return reason && t(reason)
}

export function parseAiAccount(value: unknown): ReadResult<AiAccount> {
  if (isOneOf(AI_ACCOUNTS, value)) return { ok: true, value }
  return unreadable(
    t('{given} is not an AI Account. The AI Accounts are {known}.', {
      given: jsonText(value),
      known: joinedWithAnd(AI_ACCOUNTS),
    }),
  )
}

/** The kept defaults; what is missing or no longer offered falls back by itself. */
export function parseAiDefaults(stored: unknown): AiDefaults {
  // The account and the choices are repaired separately: an unknown account becomes "claude"
  // without touching the Models and efforts kept for either one.
  const { account, choices } = fieldsOf(stored)
  const { claude, codex } = fieldsOf(choices)
  return {
    account: isOneOf(AI_ACCOUNTS, account) ? account : 'claude',
    choices: { claude: choiceOf('claude', claude), codex: choiceOf('codex', codex) },
  }
}

export function defaultAiDefaults(): AiDefaults {
  // Reading nothing makes each field fall back: account "claude", with "opus" and "gpt-5-codex"
  // both at "high".
  return parseAiDefaults(undefined)
}

export function checkModelAndEffortChange(
  account: unknown,
  typed: unknown,
): ReadResult<Partial<ModelAndEffort>> {
  const parsed = parseAiAccount(account)
  // Which Models and efforts are valid depends on the account, so a wrong account is reported
  // alone.
  if (!parsed.ok) return parsed
  const name = AI_ACCOUNT_NAMES[parsed.value]
  const { model, effort } = fieldsOf(typed)
  const keepsModel = isModelOf(parsed.value, model)
  const keepsEffort = isEffortOf(parsed.value, effort)
  // Problems are gathered rather than returned at the first one: Codex with Model 7 and effort
  // "max" gets both sentences.
  const problems: string[] = []
  if (model !== undefined && !keepsModel) problems.push(t('That is not a Model {name} offers.', { name }))
  if (effort !== undefined && !keepsEffort) {
    problems.push(t('That is not an effort {name} offers.', { name }))
  }
  // Only undefined counts as not given. A `typed` of null has neither field and ends here, while a
  // Model of null is a wrong Model.
  if (model === undefined && effort === undefined) problems.push(t('Pick a Model or an effort to keep.'))
  if (problems.length > 0) return { ok: false, problems }
  // A field that was not given is left out, so merging the result over a kept choice does not
  // overwrite the other field.
  return { ok: true, value: { ...(keepsModel && { model }), ...(keepsEffort && { effort }) } }
}

function choiceOf(account: AiAccount, stored: unknown): ModelAndEffort {
  const { model, effort } = fieldsOf(stored)
  // Renaming has to come before the check; otherwise a stored "claude-fable-5-1" would count as
  // not offered and turn into "opus".
  const current = currentModel(model)
  return {
    model: isModelOf(account, current) ? current : DEFAULT_MODELS[account],
    effort: isEffortOf(account, effort) ? effort : DEFAULT_EFFORT,
  }
}

export type AiChoices = Readonly<Record<AiAccount, ModelAndEffort>>

/** The stored Models and efforts, each replaced by its usual one where the account does not offer it. */
export function pipelineAiOf(stored: unknown): AiChoices {
  // `stored` is the inner choices object, so it is wrapped first; the account that falls back
  // beside it is dropped.
  return parseAiDefaults({ choices: stored }).choices
}
