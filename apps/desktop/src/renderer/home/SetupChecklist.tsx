import { hasAiForPosts } from '@vellora/records/accounts/ai-account-status.ts'
import { t } from '@vellora/records/core/words.ts'
import { type CostTool, SIGNED_IN_COST_TOOLS } from '@vellora/records/costs/cost-tools.ts'
import { toolPaidBy } from '@vellora/records/costs/paid-steps.ts'
import type { HomePageRow } from '@vellora/records/home/home-rows.ts'
import type { FirstRun } from '@vellora/records/people/first-run.ts'
import type { WindowCallAnswer } from '@vellora/records/window/window-call.ts'
import { useEffect, useEffectEvent, useLayoutEffect } from 'react'
import { guideTarget } from '../guides/guide-targets.ts'
import { classNames } from '../kit/class-names.ts'
import { Button } from '../kit/controls/Button.tsx'
import { Chip } from '../kit/controls/Chip.tsx'
import { Icon } from '../kit/display/Icon.tsx'
import { ProgressBar } from '../kit/display/Progress.tsx'
import { useRead } from '../kit/state/use-read.ts'
import {
  type Checklist,
  type ChecklistFacts,
  type ChecklistTarget,
  checklistKind,
  setupChecklist,
} from '../logic/setup-checklist.ts'
import { PAGE_CHANGED } from '../shared/change-notices.ts'
import { useFrame, useSignedInUser } from '../shared/frame/frame-context.ts'
import { PageTile } from '../shared/pictures/PageTile.tsx'
import { useAccountsView } from '../shared/tools/use-accounts-view.ts'
import { useAiAccounts } from '../shared/tools/use-ai-accounts.ts'
import { useFirstRun } from '../start/FirstRunProvider.tsx'
import './SetupChecklist.css'

/** The first thing to do before the Page can have Posts. */
export type SetupStep = { readonly title: string; readonly label: string; readonly take: () => void }

type ChecklistProps = {
  readonly run: FirstRun
  readonly page: HomePageRow
  readonly showPage: boolean
  readonly onNextStep: (step: SetupStep | undefined) => void
}

/** A Page made later has no checklist, only its next step until its first Pipeline runs. */
const LATER_PAGE: FirstRun = { step: 'done', route: 'own', skipped: [], checklistHidden: true }

/** What is left to set up on the Page of the person's first run. */
export function SetupChecklist({
  pages,
  showPages,
  hasPosts,
  onNextStep,
}: {
  readonly pages: readonly HomePageRow[]
  readonly showPages: boolean
  readonly hasPosts: boolean
  readonly onNextStep: ChecklistProps['onNextStep']
}) {
  const { known, run } = useFirstRun()
  const page = pages.find(({ id }) => id === run?.pageId)
  const [later] = pages
  if (known && !page && !showPages && !hasPosts && later?.access === 'manager')
    return <ManagerChecklist run={LATER_PAGE} page={later} showPage={false} onNextStep={onNextStep} />
  if (!known || !run || !page || run.checklistHidden) return null
  const kind = checklistKind(run, page.access)
  if (!kind) return null
  const OfKind = kind === 'manager' ? ManagerChecklist : MemberChecklist
  return <OfKind run={run} page={page} showPage={showPages} onNextStep={onNextStep} />
}

function ManagerChecklist(props: ChecklistProps) {
  const { id } = props.page
  const personal = usePersonalFacts()
  // Remembered, so that the card does not flicker when Home comes back.
  const options = (what: string) => ({
    refreshOnFocus: true,
    refreshOn: PAGE_CHANGED,
    remember: `checklist-${what}`,
  })
  const channels = useRead(() => window.vellora.firstRun.channels(id), id, options('channels'))
  const list = useRead(() => window.vellora.pipelines.list(id), id, options('pipelines'))
  const members = useRead(() => window.vellora.members.read(id), id, options('members'))
  const readPipelines = useEffectEvent(() => list.phase === 'ready' && list.reload())
  // A Pipeline that was left to get ready turns on by itself.
  useEffect(
    () =>
      window.vellora.calendar.onChanged(({ pageId, change }) => {
        if (pageId === id && change === 'pipelines') readPipelines()
      }),
    [id],
  )
  if (!personal || channels.phase !== 'ready' || list.phase !== 'ready' || members.phase !== 'ready')
    return null
  const facts: ChecklistFacts = {
    ...personal,
    kind: 'manager',
    channelsConnected: channels.value.filter(channel => channel.connected).length,
    pipelines: list.value.pipelines.length,
    pipelinesStarted: list.value.pipelines.filter(({ state }) => state !== 'draft' && state !== 'trial')
      .length,
    teammates: members.value.people.members.length - 1,
  }
  if (props.run === LATER_PAGE && facts.pipelinesStarted > 0) return null
  return <ChecklistCard {...props} facts={facts} />
}

function MemberChecklist(props: ChecklistProps) {
  const personal = usePersonalFacts()
  const { view } = useAccountsView(window.vellora.toolAccounts)
  const { id } = props.page
  const used = useRead(() => toolsUsedOn(id), id, { refreshOnFocus: true, remember: 'checklist-tools' })
  if (!personal || view.phase !== 'ready' || used.phase !== 'ready') return null
  const tools = { tools: view.statuses, toolsUsed: used.value }
  return <ChecklistCard {...props} facts={{ ...personal, kind: 'member', ...tools }} />
}

async function toolsUsedOn(pageId: string): Promise<WindowCallAnswer<readonly CostTool[]>> {
  const { list, recipe } = window.vellora.pipelines
  const listed = await list(pageId)
  if (!listed.ok) return listed
  const making = listed.value.pipelines.filter(({ state }) => state !== 'ended')
  const recipes = await Promise.all(making.map(({ id }) => recipe(pageId, id)))
  const unread = recipes.find(answer => !answer.ok)
  if (unread) return unread
  const steps = recipes.flatMap(answer => (answer.ok && answer.value.current?.steps) || [])
  const paid = new Set(steps.map(toolPaidBy))
  return { ok: true, value: SIGNED_IN_COST_TOOLS.filter(tool => paid.has(tool)) }
}

function usePersonalFacts() {
  const { emailConfirmedAt } = useSignedInUser()
  const { view } = useAiAccounts()
  if (view.phase !== 'ready') return undefined
  return {
    emailConfirmed: emailConfirmedAt !== null,
    aiConnected: hasAiForPosts(view.statuses),
  }
}

function ChecklistCard({
  run,
  page,
  showPage,
  onNextStep,
  facts,
}: ChecklistProps & { readonly facts: ChecklistFacts }) {
  const { hide } = useFirstRun()
  const { openScreen } = useFrame()
  const checklist = setupChecklist(run, page, facts)
  // Posts need no team. And among several Pages, this would look like all that there is to do.
  const next = showPage ? undefined : checklist?.items.find(({ key, action }) => action && key !== 'team')
  const tellNextStep = useEffectEvent(() => {
    const { title = '', action } = next ?? {}
    onNextStep(action && { title, label: action.label, take: () => act(action.target) })
  })
  useLayoutEffect(() => tellNextStep(), [next?.title, page.id])
  useLayoutEffect(() => () => onNextStep(undefined), [onNextStep])
  if (!checklist || run.checklistHidden) return null
  const { title, summary, items, done, complete } = checklist

  function act(target: ChecklistTarget) {
    if (target === 'connections' || target === 'addons' || target === 'settings') openScreen(target)
    else openScreen(target === 'channels' ? 'connections' : target, { pageId: page.id })
  }

  return (
    <section className="side-card chk vl-card" aria-label={title}>
      <div className="side-card-head" {...guideTarget('home.setup')}>
        {showPage && <PageTile name={page.name} colour={page.colour} page={page} />}
        <h2 className="vl-strong">{title}</h2>
        {!complete && (
          <Button
            variant="ghost"
            size="sm"
            icon="x"
            aria-label={t('Hide checklist')}
            onClick={() => hide(run)}
          />
        )}
      </div>
      {complete ? (
        <Button variant="ghost" size="sm" onClick={() => hide(run)}>
          {t('Hide')}
        </Button>
      ) : (
        <>
          <p className="vl-small vl-muted">{summary}</p>
          <ProgressBar
            label={t('Setup progress')}
            percent={(done / items.length) * 100}
            aria-valuemax={items.length}
            aria-valuenow={done}
          />
          <ChecklistItems checklist={checklist} onAction={act} />
        </>
      )}
    </section>
  )
}

function ChecklistItems({
  checklist,
  onAction,
}: {
  readonly checklist: Checklist
  readonly onAction: (target: ChecklistTarget) => void
}) {
  return (
    <ul className="chk-items">
      {checklist.items.map(({ key, title, done, skipped, action }) => (
        <li
          key={key}
          className={classNames('chk-item', done && 'done', skipped && 'skipped')}
          data-item={key}
        >
          <span className="chk-dot" role="img" aria-label={done ? t('Done') : t('To do')}>
            {done && <Icon name="check" size={11} />}
          </span>
          <span className="chk-title">
            {title} {skipped && <Chip>{t('Skipped')}</Chip>}
          </span>
          {action && (
            <Button size="sm" onClick={() => onAction(action.target)}>
              {action.label}
            </Button>
          )}
        </li>
      ))}
    </ul>
  )
}
