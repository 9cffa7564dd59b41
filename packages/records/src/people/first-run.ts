import {
  type CheckResult,
  type FieldProblem,
  fieldsOf,
  isOneOf,
  isRecord,
  trimmedText,
} from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { t } from '../core/words.ts'
import { normalizeInvitationToken } from './invitation.ts'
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

const TOKEN_IN_LINK = /\/invitations\/([^/?#\s]+)/
const TOKEN_CHARACTERS = /^[A-Za-z0-9_-]+$/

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
      if (rule === 'too_short') return t('Use at least {least} characters.', { least: USERNAME_MIN })
      if (rule === 'too_long') return t('Use at most {most} characters.', { most: USERNAME_MAX })
      if (rule === 'characters') {
        return t('Use only {usernameCharacterWords}.', {
          usernameCharacterWords: usernameCharacterWords('and'),
        })
      }
      return t('Choose a username.')
    case 'email':
      return rule === 'required' ? t('Enter your email.') : t('That does not look like an email address.')
    case 'password':
      if (rule === 'too_short') return t('Use at least {least} characters.', { least: PASSWORD_MIN })
      if (rule === 'too_long') return t('Use at most {most} characters.', { most: PASSWORD_MAX })
      return t('Choose a password.')
    case 'invitation':
      return t('Paste your Invitation: the link in its email, or its code.')
  }
}
