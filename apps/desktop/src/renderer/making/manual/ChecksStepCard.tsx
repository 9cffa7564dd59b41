import { CHECKS } from '@vellora/records/checks/checks.ts'
import { PICTURE_CHECKS } from '@vellora/records/checks/steps/picture-and-story-checks.ts'
import { STORY_VIDEO_CHECKS } from '@vellora/records/checks/steps/story-video-checks.ts'
import { t } from '@vellora/records/core/words.ts'
import type { ManualStepView } from '@vellora/records/making/manual/manual-making.ts'
import { stepName } from '@vellora/records/recipes/step-name.ts'
import { useManualScreen } from './manual-screen-state.ts'
import { AgentLine, StepCard } from './StepCard.tsx'
import { WaitingButton } from './WaitingButton.tsx'
import { StepFailure } from './WorkingCard.tsx'

const CHECKS_OF = { pictures: PICTURE_CHECKS, story_video: STORY_VIDEO_CHECKS, video: CHECKS }

/** The Checks, waiting for their button. */
export function ChecksStepCard({ step }: { readonly step: ManualStepView }) {
  const { session, control, make } = useManualScreen()
  const name = stepName(step.name)
  const checks = CHECKS_OF[step.looksAt ?? 'video'].filter(
    (_, place) => !step.checks || step.checks.includes(place + 1),
  )
  return (
    <AgentLine
      line={t('The Post is made. Let me look it over before it goes out.')}
      focusKey={`${step.id}/checks`}
    >
      <StepCard
        step={step}
        title={name}
        actions={
          <>
            <WaitingButton
              variant="primary"
              icon="check"
              onPress={() => make(() => control.runChecks(step.id))}
            >
              {step.state === 'failed'
                ? t('Run the {name} again', { name })
                : t('Run the {name}', { name, sense: 'editing' })}
            </WaitingButton>
            <span className="mk-quiet">
              {t('They spend no tool credits and make nothing again by themselves.')}
            </span>
          </>
        }
      >
        <StepFailure step={step} />
        <ul className="mk-looks">
          {checks.map(check => (
            <li key={check.name}>
              <b>{t(check.name)}</b> <span className="mk-quiet">{t(check.title)}</span>
            </li>
          ))}
        </ul>
        {session.uploaded && (
          <p className="mk-quiet">
            {t(
              'The other {count} need the steps that make a video, so they do not apply to a finished video.',
              {
                count: CHECKS.length - checks.length,
              },
            )}
          </p>
        )}
      </StepCard>
    </AgentLine>
  )
}
