import {
  type AiAccountStatus,
  type AiAccountsState,
  makesPosts,
} from '@vellora/records/accounts/ai-account-status.ts'
import {
  AI_ACCOUNT_NAMES,
  AI_ACCOUNTS,
  AI_APP_NAMES,
  type AiAccount,
  whyStepsAreOff,
} from '@vellora/records/accounts/ai-accounts.ts'
import { t } from '@vellora/records/core/words.ts'
import { useState } from 'react'
import { classNames } from '../kit/class-names.ts'
import { Button } from '../kit/controls/Button.tsx'
import { Badge } from '../kit/controls/Chip.tsx'
import { Icon } from '../kit/display/Icon.tsx'
import { Notice } from '../kit/display/Notice.tsx'
import { LoadingLine } from '../kit/display/StateBoxes.tsx'
import { Toast } from '../kit/layers/Toast.tsx'
import { aiAccountBadge, aiAccountChoiceLine } from '../logic/ai-account-words.ts'
import { AiAccountTile } from '../shared/tools/ToolTile.tsx'
import type { AccountsView } from '../shared/tools/use-accounts-view.ts'
import { StepHeading } from './FirstRunFrame.tsx'
import { ContinueButton, StepButtons, StepProblem, useStepCall } from './step-parts.tsx'

type AiAccountStepProps = {
  readonly view: AccountsView<AiAccountsState>
  readonly reload: () => void
  readonly connected: boolean
  readonly onContinue: () => void
  readonly onSkip: () => void
}

const DESCRIPTIONS: Readonly<Record<AiAccount, string>> = {
  claude: 'Your Claude plan, through Claude Code.',
  codex: 'Your ChatGPT plan, through Codex.',
}

export function AiAccountStep({ view, reload, connected, onContinue, onSkip }: AiAccountStepProps) {
  const { aiAccounts, firstRun } = window.vellora
  const [waiting, setWaiting] = useState<readonly AiAccount[]>([])
  const { run, problem } = useStepCall()
  const statuses = view.phase === 'ready' ? view.statuses : undefined
  const stillWaiting = waiting.filter(account => statuses?.[account].state !== 'connected')
  if (stillWaiting.length < waiting.length) setWaiting(stillWaiting)

  async function signIn(account: AiAccount) {
    if (await run(() => aiAccounts.signIn(account))) setWaiting(before => [...before, account])
  }
  const checkAgain = () => run(() => aiAccounts.rescan().then(() => ({ ok: true })))

  return (
    <div className="step">
      <StepHeading
        step="ai"
        title={t('Connect an AI Account')}
        lede={t(
          'Vellora makes Posts with your own Claude plan, using Claude Code on this computer. That one account is enough.',
        )}
      />
      {view.phase === 'failed' && (
        <StepProblem
          title={t('Vellora could not look at your AI Accounts')}
          problem={view.message}
          onRetry={reload}
        />
      )}
      {view.phase === 'looking' && (
        <LoadingLine>{t('Looking for Claude Code and Codex on this computer…')}</LoadingLine>
      )}
      {statuses &&
        AI_ACCOUNTS.map(account => (
          <AiAccountChoice
            key={account}
            account={account}
            status={statuses[account]}
            waiting={waiting.includes(account)}
            onSignIn={() => void signIn(account)}
            onGetApp={() => void run(() => firstRun.getAiApp(account))}
            onCheckAgain={() => void checkAgain()}
          />
        ))}
      {statuses?.codex.state === 'connected' && <p className="start-fine">{whyStepsAreOff('codex')}</p>}
      <StepProblem title={t('That did not work')} problem={problem} />
      {!problem && waiting.length > 0 && (
        <Toast title={t('Sign in')} text={t('A terminal opened. Sign in there, then press Check again.')} />
      )}
      {!connected && (
        <Notice
          icon="eye"
          lead={t('Skip for now')}
          action={
            <Button size="sm" onClick={onSkip}>
              {t('Skip')}
            </Button>
          }
        >
          {t(
            "and you can still view and approve Posts. You can't make Posts or chat with the agent until you connect one.",
          )}
        </Notice>
      )}
      <StepButtons>
        <ContinueButton disabled={!connected} onClick={onContinue} />
      </StepButtons>
    </div>
  )
}

type AiAccountChoiceProps = {
  readonly account: AiAccount
  readonly status: AiAccountStatus
  /** Its sign-in is open in a terminal. */
  readonly waiting: boolean
  readonly onSignIn: () => void
  readonly onGetApp: () => void
  readonly onCheckAgain: () => void
}

export function AiAccountChoice(props: AiAccountChoiceProps) {
  const { account, status, waiting } = props
  const name = AI_ACCOUNT_NAMES[account]
  const { tone, words } = aiAccountChoiceLine(account, status, waiting)
  return (
    <section
      className={classNames('step-choice vl-card', makesPosts(account, status) && 'is-on')}
      aria-label={name}
    >
      <AiAccountTile account={account} />
      <div className="step-choice-words">
        <b>{name}</b>
        <p className="vl-small vl-muted">{t(DESCRIPTIONS[account])}</p>
        <p className={`step-status vl-small is-${tone}`} role="status">
          {words}
        </p>
      </div>
      <div className="step-choice-end">
        <ChoiceAction {...props} />
      </div>
    </section>
  )
}

function ChoiceAction({ account, status, waiting, onSignIn, onGetApp, onCheckAgain }: AiAccountChoiceProps) {
  const { state } = status
  if (state === 'connected') {
    const isReady = makesPosts(account, status)
    return (
      <Badge tone={isReady ? 'published' : 'neutral'} small>
        {isReady && <Icon name="check" size={12} strokeWidth={3} />}
        {aiAccountBadge(account, status, waiting).label}
      </Badge>
    )
  }
  if (state === 'not_installed') {
    return (
      <>
        <Button size="sm" icon="external" onClick={onGetApp}>
          {t('Get {app}', { app: AI_APP_NAMES[account] })}
        </Button>
        <button type="button" className="start-link vl-small" onClick={onCheckAgain}>
          {t('I installed it, check again')}
        </button>
      </>
    )
  }
  if (waiting || state === 'could_not_check') {
    return (
      <Button size="sm" variant={waiting ? 'ghost' : 'secondary'} onClick={onCheckAgain}>
        {t('Check again')}
      </Button>
    )
  }
  return (
    <Button size="sm" variant={whyStepsAreOff(account) ? 'secondary' : 'primary'} onClick={onSignIn}>
      {t('Sign in')}
    </Button>
  )
}
