import { capitalised } from '@vellora/records/core/capitalised.ts'
import { t } from '@vellora/records/core/words.ts'
import { translated } from '@vellora/records/making/failure-words.ts'
import type { ManualStepView } from '@vellora/records/making/manual/manual-making.ts'
import type { ManualPaidCard } from '@vellora/records/making/manual/manual-making-state.ts'
import { stepName } from '@vellora/records/recipes/step-name.ts'
import { Icon } from '../../kit/display/Icon.tsx'
import { Notice } from '../../kit/display/Notice.tsx'
import { useManualScreen } from './manual-screen-state.ts'
import { AgentLine, StepCard } from './StepCard.tsx'
import { WaitingButton } from './WaitingButton.tsx'
import { StepFailure, WorkingLine } from './WorkingCard.tsx'

type PaidProps = { readonly paid: ManualPaidCard }

export function PaidStepCard({ step }: { readonly step: ManualStepView }) {
  const { paid } = useManualScreen().session
  const extraWhy = paid?.kind === 'offer' ? paid.why : null
  const hasButtons = paid && (paid.kind !== 'offer' || paid.offer.kind !== 'unpriced')
  const isPaid = paid?.kind === 'offer' && paid.offer.kind === 'ready' && paid.offer.amount === 0
  const line = isPaid
    ? t('This step is paid for already. Press, and I collect what was ordered: it costs nothing more.')
    : t('This step spends credits, so it waits for your press.')
  return (
    <AgentLine line={line} focusKey={`${step.id}/paid`}>
      <StepCard
        step={step}
        title={stepName(step.name)}
        actions={hasButtons && <PaidStepButtons paid={paid} />}
      >
        {extraWhy ? <p className="mk-ask">{extraWhy}</p> : <StepFailure step={step} />}
        {paid && <PaidStepOffer paid={paid} />}
      </StepCard>
    </AgentLine>
  )
}

export function PaidStepOffer({ paid }: PaidProps) {
  if (paid.kind === 'reading') {
    return <WorkingLine line={t('Reading your {toolName} balance', { toolName: paid.toolName })} />
  }
  if (paid.kind === 'unread') return <Notice tone="failed">{paid.message}</Notice>
  const { offer } = paid
  if (offer.kind === 'unpriced') return <Notice tone="failed">{offer.message}</Notice>
  const notice = offer.kind === 'blocked' ? offer : offer.overCap
  return (
    <>
      <p className="mk-pays">{translated(offer.job)}</p>
      <p className="mk-balance">
        <Icon name="coin" />
        {capitalised(offer.balance)}
      </p>
      {notice && (
        <Notice tone="cost" role="alert" lead={notice.lead}>
          {notice.rest}
        </Notice>
      )}
    </>
  )
}

export function PaidStepButtons({ paid }: PaidProps) {
  const { control, run, make } = useManualScreen()
  function checkAgain() {
    // The pressed button goes when the balance is fine, and would take the keyboard's place with it.
    document.activeElement?.closest('[data-step]')?.querySelector<HTMLElement>('[data-card-title]')?.focus()
    return run(control.recheck)
  }
  const recheck = (label: string) => (
    <WaitingButton icon="redo" onPress={checkAgain}>
      {label}
    </WaitingButton>
  )
  if (paid.kind === 'unread') return recheck(t('Check again'))
  if (paid.kind === 'reading') {
    const why = t('Reading your {toolName} balance, one moment.', { toolName: paid.toolName })
    return (
      <WaitingButton variant="primary" icon="coin" why={why}>
        {t('Reading your balance')}
      </WaitingButton>
    )
  }
  const { step, offer } = paid
  if (offer.kind === 'unpriced') return null
  const blocked = offer.kind === 'blocked' ? offer : undefined
  return (
    <>
      <WaitingButton
        variant="primary"
        icon="coin"
        why={blocked && `${blocked.lead} ${blocked.rest}`}
        onPress={() => make(() => control.makePaid(step, offer.amount))}
      >
        {offer.label}
      </WaitingButton>
      {!blocked && (
        <span className="mk-quiet">{t('Pressing it is your OK to this cost. Nothing is spent before.')}</span>
      )}
      {blocked?.why === 'balance' && recheck(t('Check my balance again'))}
      {blocked?.why === 'not_connected' && recheck(t('Check again'))}
    </>
  )
}
