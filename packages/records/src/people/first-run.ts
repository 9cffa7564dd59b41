import { PLATFORMS, type Platform } from '../channels/channel.ts'
import { capitalised } from '../core/capitalised.ts'
import { cutAtWord } from '../core/line-fitting.ts'
import {
  type CheckResult,
  type FieldProblem,
  fieldsOf,
  isOneOf,
  isRecord,
  isText,
  type ReadResult,
  type RuleResult,
  readList,
  trimmedText,
  unreadable,
} from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { t } from '../core/words.ts'
import { PIPELINE_GOAL_MAX, PIPELINE_NAME_MAX } from '../pipelines/pipeline.ts'
import { normalizeInvitationToken } from './invitation.ts'
import { EVERY_HIDDEN_CHARACTER } from './page.ts'
import { PAGE_COLOURS } from './page-settings.ts'
import { parseRecordsByUser, type RecordsByUser, withUserRecord } from './records-by-user.ts'
import {
  checkSignUp,
  PASSWORD_MAX,
  PASSWORD_MIN,
  type SignUp,
  type SignUpRule,
  USERNAME_MAX,
  USERNAME_MIN,
  usernameCharacterWords,
} from './user.ts'

export const KEPT_STEPS = ['ai', 'page', 'channels', 'pipeline', 'done'] as const
export const SKIPPABLE_STEPS = ['ai', 'channels', 'pipeline'] as const
export const FIRST_RUN_COLOURS = PAGE_COLOURS.slice(0, 3)
export const WIZARD_PLATFORMS = PLATFORMS

const TOKEN_IN_LINK = /\/invitations\/([^/?#\s]+)/
const TOKEN_CHARACTERS = /^[A-Za-z0-9_-]+$/
const CLAUSE_END = /[,;:.]\s|\s-\s|[–—]/
const LOOSE_END = /[\s.,;:!?-]+$/

/** How far a person got in the first-run wizard. */
export type FirstRun = {
  readonly step: (typeof KEPT_STEPS)[number]
  /** Made a Page of their own, or joined one. */
  readonly route: 'own' | 'joined'
  readonly skipped: readonly (typeof SKIPPABLE_STEPS)[number][]
  readonly pageId?: string
  readonly pipelineId?: string
  readonly checklistHidden?: true
}

export type WizardSignUp = SignUp & { readonly invitationToken: string | null }
export type WizardSignUpProblem = FieldProblem<keyof SignUp | 'invitation', SignUpRule>

export type FirstPipeline = { readonly goal: string; readonly name: string }
export type MadePipeline = { readonly id: string; readonly name: string; readonly goal: string }

export type WizardChannel = {
  readonly id: string
  readonly platform: Platform
  readonly name: string
  readonly connected: boolean
  readonly coverNote?: string
}

export function parseFirstRun(value: unknown): FirstRun | undefined {
  if (!isRecord(value) || !isOneOf(KEPT_STEPS, value.step)) return undefined
  const { step, route, pageId, pipelineId, checklistHidden } = value
  const skipped: readonly unknown[] = Array.isArray(value.skipped) ? value.skipped : []
  return {
    step,
    route: route === 'joined' ? 'joined' : 'own',
    skipped: SKIPPABLE_STEPS.filter(skippable => skipped.includes(skippable)),
    ...(isRecordId(pageId) && { pageId, ...(isRecordId(pipelineId) && { pipelineId }) }),
    ...(checklistHidden === true && { checklistHidden }),
  }
}

export function parseFirstRuns(stored: unknown): RecordsByUser<FirstRun> {
  return parseRecordsByUser(stored, parseFirstRun)
}

export function withFirstRun(
  runs: RecordsByUser<FirstRun>,
  userId: string,
  run: FirstRun,
): RecordsByUser<FirstRun> {
  return withUserRecord(runs, userId, run)
}

/** The token in what a person pasted as their Invitation: its link, or its code. */
export function invitationTokenFrom(pasted: unknown): string | null {
  const text = trimmedText(pasted)
  const token = normalizeInvitationToken(TOKEN_IN_LINK.exec(text)?.[1] ?? text)
  return token !== null && TOKEN_CHARACTERS.test(token) ? token : null
}

/** A typed Invitation has to read, also where none is required. */
export function checkWizardSignUp(
  typed: unknown,
  { invitationRequired = true }: { readonly invitationRequired?: boolean } = {},
): CheckResult<WizardSignUp, WizardSignUpProblem> {
  const signUp = checkSignUp(typed)
  const { invitation } = fieldsOf(typed)
  const invitationToken = invitationTokenFrom(invitation)
  const isMissing = invitationToken === null && (invitationRequired || trimmedText(invitation) !== '')
  if (signUp.ok && !isMissing) return { ok: true, value: { ...signUp.value, invitationToken } }
  const problems: WizardSignUpProblem[] = signUp.ok ? [] : [...signUp.problems]
  if (isMissing) problems.push({ field: 'invitation', rule: 'required' })
  return { ok: false, problems }
}

export function wizardSignUpProblemText({ field, rule }: FieldProblem<WizardSignUpProblem['field']>): string {
  switch (field) {
    case 'username':
      if (rule === 'too_short') return t('Use at least {USERNAME_MIN} characters.', { USERNAME_MIN })
      if (rule === 'too_long') return t('Use at most {USERNAME_MAX} characters.', { USERNAME_MAX })
      if (rule === 'characters') {
        return t('Use only {usernameCharacterWords}.', {
          usernameCharacterWords: usernameCharacterWords('and'),
        })
      }
      return t('Choose a username.')
    case 'email':
      return rule === 'required' ? t('Enter your email.') : t('That does not look like an email address.')
    case 'password':
      if (rule === 'too_short') return t('Use at least {PASSWORD_MIN} characters.', { PASSWORD_MIN })
      if (rule === 'too_long') return t('Use at most {PASSWORD_MAX} characters.', { PASSWORD_MAX })
      return t('Choose a password.')
    case 'invitation':
      return t('Paste your Invitation: the link in its email, or its code.')
  }
}

/** Names the first Pipeline by the first clause of its goal. */
export function pipelineNameFromGoal(goal: string): string {
  const [line = ''] = goal.trim().split(/\r?\n/, 1)
  const shown = line.replace(EVERY_HIDDEN_CHARACTER, ' ').trim()
  const [clause = ''] = shown.split(CLAUSE_END, 1)
  const name = clause.replace(LOOSE_END, '')
  return name === '' ? t('First Pipeline') : cutAtWord(capitalised(name), PIPELINE_NAME_MAX)
}

export function checkFirstPipelineGoal(typed: unknown): RuleResult<FirstPipeline, 'required' | 'too_long'> {
  const goal = trimmedText(typed)
  if (goal === '') return { ok: false, rule: 'required' }
  if (goal.length > PIPELINE_GOAL_MAX) return { ok: false, rule: 'too_long' }
  return { ok: true, value: { goal, name: pipelineNameFromGoal(goal) } }
}

export function readMadePipeline(body: unknown, pageId: string): ReadResult<MadePipeline> {
  const { pipeline } = fieldsOf(body)
  if (!isRecord(pipeline)) {
    return unreadable(t("The online service's answer is not a Pipeline."))
  }
  const { id, name, goal } = pipeline
  if (pipeline.pageId !== pageId) {
    return unreadable(
      t('The online service answered with a Pipeline of another Page than the one asked for.'),
    )
  }
  if (!isRecordId(id) || !isText(name) || typeof goal !== 'string') {
    return unreadable(t("The online service's answer does not say what the Pipeline is."))
  }
  return { ok: true, value: { id, name, goal } }
}

export function readWizardChannels(body: unknown, pageId: string): ReadResult<readonly WizardChannel[]> {
  const { channels } = fieldsOf(body)
  if (!Array.isArray(channels)) {
    return unreadable(t("The online service's answer does not list the Page's Channels."))
  }
  return readList(
    channels,
    entry => readWizardChannel(entry, pageId),
    value => t("Channel {value} in the online service's answer is not a Channel of this Page.", { value }),
  )
}

function readWizardChannel(entry: unknown, pageId: string): WizardChannel | undefined {
  const fields = fieldsOf(entry)
  const { id, platform, name, state, coverNote } = fields
  if (!isRecordId(id) || fields.pageId !== pageId || !isOneOf(WIZARD_PLATFORMS, platform)) return undefined
  if (typeof name !== 'string' || typeof state !== 'string') return undefined
  return { id, platform, name, connected: state === 'connected', ...(isText(coverNote) && { coverNote }) }
}
