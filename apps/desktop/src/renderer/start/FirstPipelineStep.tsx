/*
 * Shows the wizard step that turns a typed goal into a draft Pipeline. `pipelineId` alone decides
 * which half is shown: the form without it, the card of the draft with it. Nothing typed or made
 * is held here. Typing goes up through `onGoal` and comes back as `goal`, and a made Pipeline goes
 * up through `onMade`, after which the parent has to hand back a `pipelineId` for the step to move
 * from form to card.
 */
import type { WizardChannel } from '@vellora/records/channels/wizard-channels.ts'
import { t } from '@vellora/records/core/words.ts'
import type { MadePipeline } from '@vellora/records/pipelines/first-pipeline.ts'
import { PIPELINE_GOAL_MAX } from '@vellora/records/pipelines/pipeline.ts'
import type { FormEvent } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { Chip } from '../kit/controls/Chip.tsx'
import { Field } from '../kit/controls/Field.tsx'
import { Card } from '../kit/display/Card.tsx'
import { Icon } from '../kit/display/Icon.tsx'
import { Notice } from '../kit/display/Notice.tsx'
import { PlatformMark } from '../kit/display/PlatformMark.tsx'
import type { Call } from '../shared/use-call.ts'
import { StepHeading } from './FirstRunFrame.tsx'
import { ContinueButton, SkipButton, StepButtons, StepProblem, useStepCall } from './step-parts.tsx'

type FirstPipelineStepProps = {
  readonly pageId: string
  readonly pageName: string
  /**
   * Can be set while `made` is undefined, since the id is part of the wizard's kept record and
   * `made` is not. The step has to work with the id alone.
   */
  readonly pipelineId: string | undefined
  /** Known only in the run of the window that made it. */
  readonly made: MadePipeline | undefined
  /**
   * May be empty: the card then says that there is no Channel yet.
   */
  readonly connectedChannels: readonly WizardChannel[]
  /**
   * Only brings up or hides the notice under the form. A Pipeline can be made without an AI
   * Account.
   */
  readonly aiConnected: boolean
  /** As typed so far. */
  readonly goal: string
  /**
   * Takes the whole new text, not a change to it. A pressed example therefore replaces whatever
   * was typed.
   */
  readonly onGoal: (goal: string) => void
  readonly onMade: (pipeline: MadePipeline) => void
  readonly onConnectAi: () => void
  readonly onBack: () => void
  readonly onSkip: () => void
  readonly onContinue: () => void
  readonly onOpenPipeline: () => void
}

/**
 * Kept untranslated here and passed through `t` at each render, so the chip and the goal it fills
 * in read the same. Each text is also its chip's React key, so no two may be equal.
 */
const EXAMPLE_GOALS = [
  'A short tip every morning, in a friendly voice',
  'A quote of the day, in big moving words',
  'Behind the scenes, how we make what we sell',
]

/**
 * Starts without a `pipelineId`, so `GoalForm` and the Skip button show. Once the id arrives, the
 * same render swaps in `DraftCard` and puts the buttons to open the Pipeline or go Home in place
 * of Skip.
 */
export function FirstPipelineStep(props: FirstPipelineStepProps) {
  const { pipelineId, onBack, onSkip, onContinue, onOpenPipeline } = props
  // Held here and not in `GoalForm`, because the buttons below the form need it too: skipping
  // while the Pipeline is being made would leave the step with an answer still on its way.
  const making = useStepCall()
  return (
    <div className="step">
      <StepHeading
        step="pipeline"
        title={t('Your first Pipeline')}
        lede={
          pipelineId
            ? [
                t('Saved as a Draft from your goal. You set its Cadence and Recipe in the Pipeline builder.'),
                t('The Cadence says when it posts, and the Recipe how each Post is made.'),
              ].join(' ')
            : [
                t('A Pipeline is one kind of content on repeat.'),
                t(
                  'Say what this Page should post. Vellora saves a Draft Pipeline from it, which you finish in the Pipeline builder.',
                ),
              ].join(' ')
        }
      />
      {pipelineId ? <DraftCard {...props} /> : <GoalForm {...props} making={making} />}
      <StepButtons onBack={onBack} busy={making.isBusy}>
        {pipelineId ? (
          <>
            <Button onClick={onOpenPipeline}>{t('Open the Pipeline')}</Button>
            <ContinueButton autoFocus onClick={onContinue}>
              {t('Go to Home')}
            </ContinueButton>
          </>
        ) : (
          <SkipButton disabled={making.isBusy} onClick={onSkip} />
        )}
      </StepButtons>
    </div>
  )
}

function GoalForm({
  pageId,
  pageName,
  aiConnected,
  goal,
  onGoal,
  onMade,
  onConnectAi,
  making,
}: FirstPipelineStepProps & { readonly making: Call }) {
  const { run, isBusy, problem } = making

  // Runs the call through the shared `making`, which gives the button its busy words and
  // `StepProblem` its text.
  async function submit(event: FormEvent) {
    // Without this the browser would send the form itself and load the window anew, losing the
    // wizard's state.
    event.preventDefault()
    // The goal goes out as typed, spaces included. Only a blank one is held back, by the disabled
    // button: "  " trims to an empty text and cannot be sent.
    const made = await run(() => window.vellora.firstRun.makePipeline(pageId, { goal }))
    // A call that failed gives nothing here, so the parent hears nothing, the form stays with its
    // text, and the person can send it again.
    if (made) onMade(made.value)
  }

  return (
    <>
      <form className="step vl-card vl-card-padded" onSubmit={event => void submit(event)}>
        <Field
          multiline
          label={t('What should this Page post?')}
          placeholder={t('What should {pageName} post? Say it the way you would to a friend.', { pageName })}
          dir={goal ? 'auto' : undefined}
          maxLength={PIPELINE_GOAL_MAX}
          autoFocus
          value={goal}
          onChange={event => onGoal(event.target.value)}
        />
        <div className="step-goal-foot">
          <p className="start-fine">{t('It is saved as a Draft: you set its Cadence and Recipe next.')}</p>
          <Button variant="primary" type="submit" icon="sparkles" disabled={isBusy || goal.trim() === ''}>
            {isBusy ? t('Making Pipeline…') : t('Make Pipeline')}
          </Button>
        </div>
      </form>
      <div className="vl-chips">
        {EXAMPLE_GOALS.map(example => (
          <button key={example} type="button" className="vl-toggle-chip" onClick={() => onGoal(t(example))}>
            {t(example)}
          </button>
        ))}
      </div>
      <StepProblem title={t('The Pipeline was not made')} problem={problem} />
      {!aiConnected && (
        <Notice icon="pause">
          {t("You skipped the AI Account, so Posts can't be made for this Pipeline yet.")}{' '}
          <button type="button" className="start-link" disabled={isBusy} onClick={onConnectAi}>
            {t('Connect one')}
          </button>{' '}
          {t('or carry on.')}
        </Notice>
      )}
    </>
  )
}

/**
 * The names are joined into one text: Channels "A" and "B" give "A, B". No Channels give an empty
 * text, which `||` turns into the hint about Connections.
 */
function DraftCard({ made, connectedChannels }: FirstPipelineStepProps) {
  // After a restart the wizard knows the id but not the name, so the step's own title stands in,
  // and the line with the goal is left out.
  const name = made?.name ?? t('Your first Pipeline')
  return (
    <Card as="section" className="step-draft" aria-label={name}>
      <p className="vl-label">
        <Icon name="pipeline" size={14} />
        {t('Pipeline · drafted from your goal')}
      </p>
      <div>
        <h2>
          <bdi>{name}</bdi>
        </h2>
        <Chip>{t('Draft')}</Chip>
      </div>
      {made && (
        <p className="vl-muted">
          <bdi>{made.goal}</bdi>
        </p>
      )}
      <p className="step-posts-to">
        <b>{t('Posts to')}</b>
        {connectedChannels.map(({ id, platform }) => (
          <PlatformMark key={id} platform={platform} />
        ))}
        <span className="vl-muted">
          {connectedChannels.map(channel => channel.name).join(', ') ||
            t('no Channel yet. Connect one on Connections.')}
        </span>
      </p>
    </Card>
  )
}
