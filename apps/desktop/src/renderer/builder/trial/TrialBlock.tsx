import { t } from '@vellora/records/core/words.ts'
import { DEFAULT_CREDIT_CAPS } from '@vellora/records/costs/cost-tools.ts'
import { isBuildingNow } from '@vellora/records/pipelines/pipeline-builds.ts'
import type { TrialPost } from '@vellora/records/pipelines/trial-post.ts'
import { slotInSentence } from '@vellora/records/posts/slot-label.ts'
import { type Ref, useId, useState } from 'react'
import { guideTarget } from '../../guides/guide-targets.ts'
import { Button } from '../../kit/controls/Button.tsx'
import { Card } from '../../kit/display/Card.tsx'
import { Notice } from '../../kit/display/Notice.tsx'
import { FailedBox, LoadingLine } from '../../kit/display/StateBoxes.tsx'
import { Presence } from '../../kit/motion/Presence.tsx'
import { approvedTotalsLine } from '../../logic/costs.ts'
import { pageClockLine } from '../../logic/dates.ts'
import { type GoLiveFacts, type GoLiveView, goLiveView, trialTitle } from '../../logic/pipelines/go-live.ts'
import { CostOkDialog } from '../../making/CostOkDialog.tsx'
import type { Builder, PanelProps } from '../builder.ts'
import { GoLiveRow } from './GoLiveRow.tsx'
import { OthersBuild } from './OthersBuild.tsx'
import { TrialMaking } from './TrialMaking.tsx'
import { TrialNoteSwap } from './TrialNote.tsx'
import { TrialResult } from './TrialResult.tsx'
import './TrialBlock.css'

type TrialBlockProps = PanelProps & {
  /** The Pipeline is made from a reel that the person approved. */
  readonly approved?: boolean
  /** It comes back after a Build was shown in its place. */
  readonly back: boolean
  readonly ref?: Ref<HTMLDivElement>
}

type StageProps = PanelProps & { readonly view: GoLiveView }

/** Leads a draft through its test Post to going live. */
export function TrialBlock({ builder, approved, back, ref }: TrialBlockProps) {
  const titleId = useId()
  const { head, trial } = builder
  const hasNoTest = approved || head.entry.madeFrom === 'clips'
  return (
    <Card
      as="section"
      ref={ref}
      className="overview-card trial-block"
      aria-labelledby={titleId}
      data-back={back ? '' : undefined}
    >
      <h2 id={titleId} className="vl-title-3">
        {hasNoTest ? t('Turn the Pipeline on') : trialTitle(head.format)}
      </h2>
      {trial.phase === 'failed' && (
        <FailedBox
          title={t('The test Post did not open')}
          message={trial.message}
          onRetry={trial.retryable ? trial.reload : undefined}
        />
      )}
      {trial.phase === 'ready' && builder.recipe.phase !== 'loading' ? (
        <TrialBody builder={builder} approved={approved} post={trial.trialPost} reload={trial.reload} />
      ) : (
        trial.phase !== 'failed' && <LoadingLine>{t('Opening the test Post…')}</LoadingLine>
      )}
    </Card>
  )
}

function ApprovedReelTrial({ builder, view, onMake }: StageProps & { readonly onMake: () => void }) {
  const { head, actions, recipe } = builder
  const { test } = view
  const steps = recipe.phase === 'ready' ? recipe.current?.steps : undefined
  if (view.made) {
    return (
      <>
        <p className="vl-muted">{t('Ready. Turning it on fills these Slots.')}</p>
        <GoLiveRow view={view} head={head} actions={actions} />
      </>
    )
  }
  return (
    <>
      <p className="vl-muted">
        {t(
          'Vellora makes the {test} from what you approved, and makes anew only what you changed since. Then it turns the Pipeline on. The {test} is never published.',
          { test },
        )}
      </p>
      {steps && (
        <p className="vl-small vl-muted">{t('Each Post: {cost}', { cost: approvedTotalsLine(steps) })}</p>
      )}
      {view.problem && <Notice tone="failed">{view.problem}</Notice>}
      {view.make && <MakeRow builder={builder} view={view} label={t('Get it ready')} onMake={onMake} />}
    </>
  )
}

type TrialBodyProps = Omit<TrialBlockProps, 'back' | 'ref'> & {
  readonly post: TrialPost | null
  readonly reload: () => void
}

function TrialBody({ builder, approved, post, reload }: TrialBodyProps) {
  const { list, head } = builder
  const [isAskingOk, setAskingOk] = useState(false)
  const [wantsOwn, setWantsOwn] = useState(false)
  // The test Post as it was read when its making started: the next read shows the making.
  const [startedAt, setStartedAt] = useState<{ readonly post: TrialPost | null }>()
  const view = viewOf(builder, post, {
    started: startedAt !== undefined && startedAt.post === post,
    thenLive: approved,
  })

  const othersBuild = head.entry.test?.stage === 'making' ? undefined : head.entry.test
  const isAsked = wantsOwn && othersBuild && !isBuildingNow(othersBuild)
  const waitsForOther =
    othersBuild && !approved && !isAsked && (view.stage === 'start' || view.stage === 'failed')

  return (
    <>
      {post && view.making && (
        <>
          <TrialMaking
            builder={builder}
            post={post}
            words={view.making}
            onStopped={() => {
              setStartedAt(undefined)
              reload()
            }}
          />
          {view.problem && <Notice tone="waiting">{view.problem}</Notice>}
        </>
      )}
      {!view.making && approved && (
        <ApprovedReelTrial builder={builder} view={view} onMake={() => setAskingOk(true)} />
      )}
      {waitsForOther && (
        <OthersBuild
          builder={builder}
          build={othersBuild}
          onMakeAnother={() => {
            setWantsOwn(true)
            setAskingOk(true)
          }}
        />
      )}
      {!view.making && !approved && !waitsForOther && (
        <RecipeTrial builder={builder} view={view} post={post} onMake={() => setAskingOk(true)} />
      )}
      <Presence>
        {isAskingOk && (
          <CostOkDialog
            subject={{
              kind: 'trial',
              pageId: list.pageId,
              pipelineId: head.id,
              pipelineName: head.name,
              format: head.format,
              thenLive: approved,
            }}
            onClose={() => setAskingOk(false)}
            onPickedUp={() => {
              setAskingOk(false)
              setStartedAt({ post })
              reload()
            }}
            onSignIn={builder.onSignIn}
          />
        )}
      </Presence>
    </>
  )
}

function RecipeTrial({
  builder,
  view,
  post,
  onMake,
}: StageProps & { readonly post: TrialPost | null; readonly onMake: () => void }) {
  return (
    <>
      <p className="vl-muted">{view.lead}</p>
      {post && view.made && <TrialResult builder={builder} view={view} post={post} made={view.made} />}
      {view.problem && <Notice tone="failed">{view.problem}</Notice>}
      {view.note && <MakeRow builder={builder} view={view} label={view.make?.label} onMake={onMake} />}
      {view.supplied.map(({ part, link }) => (
        <p key={part} className="vl-small vl-muted">
          {link.before}
          <button type="button" className="trial-link" onClick={builder.linkNeeds}>
            {link.words}
          </button>
          {link.after}
        </p>
      ))}
      {!view.made && <GoLiveRow view={view} head={builder.head} actions={builder.actions} />}
    </>
  )
}

function MakeRow({
  builder,
  view,
  label,
  onMake,
}: StageProps & { readonly label: string | undefined; readonly onMake: () => void }) {
  return (
    <div className="trial-row" {...guideTarget('builder.trial')}>
      {view.make && (
        <Button
          data-turns-on=""
          variant="primary"
          size="lg"
          disabled={!view.make.enabled || builder.actions.running !== undefined}
          onClick={onMake}
        >
          {label}
        </Button>
      )}
      <TrialNoteSwap note={view.note} onLink={builder.linkNeeds} />
    </div>
  )
}

function viewOf(
  builder: Builder,
  trialPost: TrialPost | null,
  of: Pick<GoLiveFacts, 'started' | 'thenLive'>,
): GoLiveView {
  const { head, recipe, settings, materials, unsaved, editable, viewer, now } = builder
  const { format, state, channels, cadence, madeFrom } = head.entry
  const { pageTimeZone } = builder.list
  return goLiveView({
    ...{ trialPost, materials, unsaved, editable, format, state, channels, viewer, ...of },
    pictures: format === 'picture',
    clips: madeFrom === 'clips',
    cadenceRows: cadence.length,
    hasRecipe: recipe.phase === 'ready' ? recipe.current !== null : head.entry.recipeExample !== null,
    creditCaps: settings.phase === 'ready' ? settings.settings.creditCaps : DEFAULT_CREDIT_CAPS,
    slotLabels: builder.cadence.slots.map(({ at }) => slotInSentence(at, now, pageTimeZone)),
    clockLine: pageClockLine(pageTimeZone, now),
  })
}
