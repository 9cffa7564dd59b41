import { t } from '@vellora/records/core/words.ts'
import { DEFAULT_CREDIT_CAPS } from '@vellora/records/costs/cost-tools.ts'
import { isBuildingNow, type TestUnderWay } from '@vellora/records/pipelines/pipeline-builds.ts'
import type { TrialPost } from '@vellora/records/pipelines/trial-post.ts'
import { type Ref, useId, useState } from 'react'
import { guideTarget } from '../../guides/guide-targets.ts'
import { Button } from '../../kit/controls/Button.tsx'
import { Card } from '../../kit/display/Card.tsx'
import { Notice } from '../../kit/display/Notice.tsx'
import { FailedBox, LoadingLine } from '../../kit/display/StateBoxes.tsx'
import { Presence } from '../../kit/motion/Presence.tsx'
import { answered } from '../../kit/state/reader.ts'
import { approvedTotalsLine } from '../../logic/costs.ts'
import { pageClockLine } from '../../logic/dates.ts'
import {
  type GoLiveFacts,
  type GoLiveView,
  goLiveView,
  type MadeTrial,
  type MakingWords,
  trialTitle,
} from '../../logic/pipelines/go-live.ts'
import { othersBuildWords } from '../../logic/pipelines/trial-words.ts'
import { CostOkDialog } from '../../making/CostOkDialog.tsx'
import { usePostSheetOpener } from '../../shared/posts/post-sheet-opener.ts'
import { useOneAtATime } from '../../shared/use-one-at-a-time.ts'
import type { Builder, PanelProps } from '../builder.ts'
import { GoLiveRow, StopTrialDialog } from './GoLiveRow.tsx'
import { TrialFiles, TrialVerdict } from './MadeTrial.tsx'
import { Question } from './Question.tsx'
import { TrialNoteSwap } from './TrialNote.tsx'
import { TrialMakingSteps, TrialTile } from './TrialTile.tsx'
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
          <Making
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
      {post && view.made && <Made builder={builder} view={view} post={post} made={view.made} />}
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
      <GoLiveRow view={view} head={builder.head} actions={builder.actions} />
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

/** What somebody else builds is not made a second time unasked. */
function OthersBuild({
  builder: { head, viewer, editable, now },
  build,
  onMakeAnother,
}: PanelProps & { readonly build: TestUnderWay; readonly onMakeAnother: () => void }) {
  const [isAsking, setAsking] = useState(false)
  const words = othersBuildWords(build, viewer, head.format, now)
  return (
    <>
      <div role="status">
        <b className="vl-strong">{words.title}</b>
        <p className="vl-small vl-muted">{words.detail}</p>
      </div>
      {editable && words.another && (
        <div className="trial-row">
          <Button size="sm" onClick={() => setAsking(true)}>
            {words.another}
          </Button>
        </div>
      )}
      <Presence>
        {isAsking && words.another && (
          <Question
            title={words.ask}
            paragraphs={[words.askBody]}
            keep={words.keep}
            confirm={words.another}
            variant="primary"
            onKeep={() => setAsking(false)}
            onConfirm={() => {
              setAsking(false)
              onMakeAnother()
            }}
          />
        )}
      </Presence>
    </>
  )
}

type MakingProps = PanelProps & {
  readonly post: TrialPost
  readonly words: MakingWords
  readonly onStopped: () => void
}

function Making({ builder: { list, head, toast }, post, words, onStopped }: MakingProps) {
  const { open } = usePostSheetOpener()
  const [isAsking, setAsking] = useState(false)
  const { running, run } = useOneAtATime<'stop'>()

  async function stop() {
    setAsking(false)
    const answer = await answered(() => window.vellora.making.stopTrial(list.pageId, head.id, head.format))
    if (!answer.ok) toast(answer.message)
    onStopped()
  }

  return (
    <>
      <div role="status">
        <b className="vl-strong">{words.title}</b>
        <p className="vl-small vl-muted">{words.detail}</p>
      </div>
      <TrialMakingSteps post={post} pageId={list.pageId} pipelineId={head.id} />
      {words.way && (
        <div className="trial-row">
          <Button size="sm" onClick={() => open(list.pageId, post.id)}>
            {words.way}
          </Button>
          {words.stop && (
            <Button
              size="sm"
              variant="ghost"
              disabled={running !== undefined}
              onClick={() => setAsking(true)}
            >
              {running ? t('Stopping…') : words.stop}
            </Button>
          )}
        </div>
      )}
      <Presence>
        {isAsking && (
          <StopTrialDialog
            format={head.format}
            onKeep={() => setAsking(false)}
            onStop={() => void run('stop', stop)}
          />
        )}
      </Presence>
    </>
  )
}

function Made({
  builder: { page, head, editable },
  view,
  post,
  made,
}: StageProps & { readonly post: TrialPost; readonly made: MadeTrial }) {
  const { open } = usePostSheetOpener()
  const onOpen = editable && !made.files ? () => open(page.id, post.id) : undefined
  return (
    <div className="trial-made">
      <TrialTile
        post={post}
        page={page}
        format={head.format}
        badge={t('Test')}
        title={head.name}
        detail={made.detail}
        onOpen={onOpen}
      />
      <div className="overview-card">
        <TrialVerdict made={made} />
        {made.files && <TrialFiles postId={post.id} files={made.files} />}
        {onOpen && (
          <Button size="sm" onClick={onOpen}>
            {t('Open the {test}', { test: view.test })}
          </Button>
        )}
      </div>
    </div>
  )
}

function viewOf(
  builder: Builder,
  trialPost: TrialPost | null,
  of: Pick<GoLiveFacts, 'started' | 'thenLive'>,
): GoLiveView {
  const { head, card, recipe, settings, materials, unsaved, editable, viewer } = builder
  const { format, state, channels, cadence, madeFrom } = head.entry
  const slots = card.body.kind === 'ended' ? [] : card.body.slots
  return goLiveView({
    ...{ trialPost, materials, unsaved, editable, format, state, channels, viewer, ...of },
    pictures: format === 'picture',
    clips: madeFrom === 'clips',
    cadenceRows: cadence.length,
    hasRecipe: recipe.phase === 'ready' ? recipe.current !== null : head.entry.recipeExample !== null,
    creditCaps: settings.phase === 'ready' ? settings.settings.creditCaps : DEFAULT_CREDIT_CAPS,
    slotLabels: slots.flatMap(slot => (slot.kind === 'none' ? [] : slot.label)),
    clockLine: pageClockLine(builder.list.pageTimeZone, builder.now),
  })
}
