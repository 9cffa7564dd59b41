/*
 * Builds the list of steps that a person still has to take on a Page, with its title and the count
 * of those done. `checklistKind` decides between the Manager's list and the one for people who
 * joined, and `setupChecklist` returns nothing unless the facts are of that same kind. Both lists
 * share the personal steps; the Manager's adds those from `pageSteps`, the other the tools in use.
 */
import { t } from '@vellora/records/core/words.ts'
import type { CostTool } from '@vellora/records/costs/cost-tools.ts'
import type { FirstRun } from '@vellora/records/people/first-run.ts'
import type { MemberAccess } from '@vellora/records/people/page.ts'
import { type ToolStandings, toolsChecklistItem } from './tool-waits.ts'

export type ChecklistTarget = 'connections' | 'addons' | 'settings' | 'channels' | 'pipelines' | 'members'

export type ChecklistItem = {
  /**
   * Also what `run.skipped` is compared with, so a renamed key loses its skipped mark.
   */
  readonly key: string
  readonly title: string
  readonly done: boolean
  readonly skipped: boolean
  /**
   * Left out once the step is done.
   */
  readonly action?: { readonly label: string; readonly target: ChecklistTarget }
}

type ManagerFacts = {
  readonly kind: 'manager'
  readonly channelsConnected: number
  readonly pipelines: number
  /** Those that have left `draft`. */
  readonly pipelinesStarted: number
  readonly teammates: number
}

export type ChecklistFacts = { readonly emailConfirmed: boolean; readonly aiConnected: boolean } & (
  | ManagerFacts
  | {
      readonly kind: 'member'
      readonly tools: ToolStandings
      /** Those to sign in to that the Recipes of the Page's Pipelines pay. */
      readonly toolsUsed: readonly CostTool[]
    }
)

export type Checklist = NonNullable<ReturnType<typeof setupChecklist>>

/** Whoever joined a Page has only themselves to set up, even as its Manager; a Viewer has nothing. */
export function checklistKind(run: FirstRun, access: MemberAccess): ChecklistFacts['kind'] | undefined {
  // Tested before the route, so a Viewer gets no list however they came to the Page.
  if (access === 'viewer') return undefined
  return run.route === 'own' && access === 'manager' ? 'manager' : 'member'
}

export function setupChecklist(
  run: FirstRun,
  { name, access }: { readonly name: string; readonly access: MemberAccess },
  facts: ChecklistFacts,
) {
  const { kind } = facts
  // Facts gathered for the other kind give no list instead of a wrong one. This also turns away
  // Viewers, for whom the kind is undefined.
  if (checklistKind(run, access) !== kind) return undefined
  // A step counts as skipped only while it is not done. Spreading `false` adds nothing, so a done
  // step has no `action` key at all.
  const item = (
    key: string,
    title: string,
    done: boolean,
    action?: ChecklistItem['action'],
  ): ChecklistItem => ({
    key,
    title,
    done,
    skipped: !done && run.skipped.some(step => step === key),
    ...(!done && { action }),
  })
  // The email step is there only until the address is confirmed. Confirming it shortens the list
  // instead of adding to the done ones: 2 of 4 becomes 2 of 3.
  const personal = [
    ...(facts.emailConfirmed
      ? []
      : [item('email', t('Confirm your email'), false, { label: t('Open'), target: 'settings' })]),
    item('ai', t('Connect an AI Account'), facts.aiConnected, { label: t('Connect'), target: 'connections' }),
  ]
  const items: readonly ChecklistItem[] =
    kind === 'manager'
      ? [
          item('page', t('Create your Page'), true),
          ...personal,
          ...pageSteps(facts).map(step => item(...step)),
        ]
      : [
          item('invitation', t('Accept the Invitation'), true),
          ...personal,
          ...(facts.toolsUsed.length > 0 ? [toolsChecklistItem(facts.tools, facts.toolsUsed)] : []),
        ]
  // Two wordings are enough, as Viewers have already been turned away. A Manager who joined also
  // gets this wording.
  const accessWithArticle = access === 'manager' ? t('a Manager') : t('an Editor')
  const role =
    kind === 'manager'
      ? t('You manage this Page.')
      : t('You joined as {accessWithArticle}.', { accessWithArticle })
  const done = items.filter(each => each.done).length
  const complete = done === items.length
  return {
    kind,
    title: complete ? t('All set up on {name}', { name }) : t('Finish setting up {name}', { name }),
    role,
    summary: t('{role} {done} of {length} done.', { role, done, length: items.length }),
    items,
    done,
    complete,
  }
}

/**
 * The tuples follow the order of the parameters of `item`, which they are spread into; the two
 * must change together.
 */
function pageSteps(
  facts: ManagerFacts,
): [key: string, title: string, done: boolean, action: ChecklistItem['action']][] {
  // There are Pipelines, but none has left `draft`. That changes the words, not the state: the
  // step is done once one has started.
  const isBegun = facts.pipelines > 0 && facts.pipelinesStarted === 0
  return [
    [
      'channels',
      t('Connect Channels'),
      facts.channelsConnected > 0,
      { label: t('Connect'), target: 'channels' },
    ],
    [
      'pipeline',
      isBegun ? t('Finish your first Pipeline') : t('Build your first Pipeline'),
      facts.pipelinesStarted > 0,
      { label: isBegun ? t('Finish') : t('Start'), target: 'pipelines' },
    ],
    ['team', t('Invite your team'), facts.teammates > 0, { label: t('Invite'), target: 'members' }],
  ]
}
