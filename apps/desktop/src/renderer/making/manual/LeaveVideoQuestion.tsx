import { t } from '@vellora/records/core/words.ts'
import { useId } from 'react'
import { Button } from '../../kit/controls/Button.tsx'
import { useEscape } from '../../kit/focus/presses.ts'
import { useFocusBack } from '../../kit/focus/use-focus-back.ts'
import { isolated } from '../../logic/members.ts'
import { type LeaveQuestion, useManualScreen } from './manual-screen-state.ts'
import { WaitingButton } from './WaitingButton.tsx'

/** Asked before the uploaded video, and the words written for it, are given up. */
export function LeaveVideoQuestion({ kind, name }: { readonly kind: LeaveQuestion; readonly name: string }) {
  const { ask, uploadVideo, makeStepsInstead } = useManualScreen()
  const id = useId()
  const keep = () => ask(undefined)
  const isDifferent = kind === 'different'
  const values = { name: isolated(name) }
  useEscape(keep)
  useFocusBack(() => document.activeElement === document.body)
  return (
    <fieldset className="mk-leave vl-card vl-arrive" aria-labelledby={id}>
      <h2 id={id} className="vl-title-3">
        {isDifferent ? t('Upload a different video?') : t('Make the steps instead?')}
      </h2>
      <p className="vl-muted">
        {isDifferent
          ? t(
              'The agent reads the new video and writes the words again. The words it wrote for {name}, and anything you changed in them, go.',
              values,
            )
          : t(
              '{name} and the words the agent wrote for it go from this Post. The steps are as you left them, and you carry on from there.',
              values,
            )}
      </p>
      <div>
        <Button size="sm" autoFocus onClick={keep}>
          {t('Keep my video')}
        </Button>
        <WaitingButton
          size="sm"
          variant={isDifferent ? 'primary' : 'danger'}
          onPress={isDifferent ? uploadVideo : makeStepsInstead}
        >
          {isDifferent ? t('Choose a different video') : t('Make the steps instead')}
        </WaitingButton>
      </div>
    </fieldset>
  )
}
