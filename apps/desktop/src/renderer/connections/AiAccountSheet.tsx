import type { AiAccountStatuses } from '@vellora/records/accounts/ai-account-status.ts'
import {
  AI_ACCOUNT_NAMES,
  AI_MODELS,
  type AiAccount,
  type AiDefaults,
  whyStepsAreOff,
} from '@vellora/records/accounts/ai-accounts.ts'
import { t } from '@vellora/records/core/words.ts'
import { Fragment, useEffect, useRef } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { Segmented } from '../kit/controls/Segmented.tsx'
import { Notice } from '../kit/display/Notice.tsx'
import { SectionHead } from '../kit/display/PageHeader.tsx'
import { takeLostFocus } from '../kit/focus/take-lost-focus.ts'
import { aiAccountFacts, canSignIn, defaultAiAccount, effortChoices } from '../logic/ai-account-words.ts'
import { AiAccountTile } from '../shared/tools/ToolTile.tsx'
import { AccountSheet } from './AccountSheet.tsx'
import type { AccountMessage, AiAccountActions } from './use-ai-account-actions.ts'

type AiAccountSheetProps = {
  readonly account: AiAccount
  readonly statuses: AiAccountStatuses
  readonly defaults: AiDefaults
  readonly waiting: boolean
  readonly busy: boolean
  readonly message: AccountMessage | undefined
  readonly actions: AiAccountActions
  readonly onClose: () => void
}

export function AiAccountSheet(props: AiAccountSheetProps) {
  const { account, statuses, waiting, message, onClose } = props
  const status = statuses[account]
  return (
    <AccountSheet
      name={AI_ACCOUNT_NAMES[account]}
      mark={<AiAccountTile account={account} />}
      foot={<FootButtons {...props} />}
      onClose={onClose}
    >
      <dl className="account-facts">
        {aiAccountFacts(account, status, waiting).map(({ term, text, command, after }) => (
          <Fragment key={term}>
            <dt className="vl-muted">{t(term)}</dt>
            <dd>
              {text} {command && <code dir="ltr">{command}</code>}
              {after}
            </dd>
          </Fragment>
        ))}
      </dl>
      {status.state === 'connected' && (
        <section className="account-default">
          <SectionHead title={t('Default for new chats')} size="card" as="h3" />
          <DefaultChoices {...props} />
        </section>
      )}
      {message?.kind === 'problem' && <Notice tone="failed">{message.text}</Notice>}
      {message?.kind === 'note' && <Notice role="status">{message.text}</Notice>}
    </AccountSheet>
  )
}

type ChoiceRowProps = {
  readonly label: string
  readonly choices: readonly { readonly id: string; readonly name: string }[]
  readonly current: string
  readonly onPick: (id: string) => void
}

export function ChoiceRow({ label, choices, current, onPick }: ChoiceRowProps) {
  return (
    <div className="account-choice">
      <span className="vl-small vl-muted">{label}</span>
      <Segmented
        label={label}
        options={choices.map(({ id, name }) => ({ id, label: name }))}
        value={current}
        onChange={onPick}
      />
    </div>
  )
}

function DefaultChoices({ account, statuses, defaults, busy, actions }: AiAccountSheetProps) {
  const whyNot = whyStepsAreOff(account)
  if (whyNot) return <p className="vl-muted">{whyNot}</p>
  if (account !== defaultAiAccount(defaults.account, statuses)) {
    return (
      <Button size="sm" disabled={busy} onClick={() => actions.makeDefault(account)}>
        {t('Make {name} my default', { name: AI_ACCOUNT_NAMES[account] })}
      </Button>
    )
  }
  const kept = defaults.choices[account]
  return (
    <>
      <ChoiceRow
        label={t('Model')}
        choices={AI_MODELS[account]}
        current={kept.model}
        onPick={model => actions.setModelAndEffort(account, { model })}
      />
      <ChoiceRow
        label={t('Effort')}
        choices={effortChoices(account)}
        current={kept.effort}
        onPick={effort => actions.setModelAndEffort(account, { effort })}
      />
      <p className="vl-small vl-muted">{t('Kept on this computer.')}</p>
    </>
  )
}

function FootButtons({ account, statuses, waiting, busy, actions }: AiAccountSheetProps) {
  const status = statuses[account]
  const maySignIn = canSignIn(status)
  const checksFirst = maySignIn ? waiting : status.state === 'not_installed'
  const checkAgain = useRef<HTMLButtonElement>(null)
  // "Sign in" goes once it is pressed.
  useEffect(() => {
    if (waiting) takeLostFocus(checkAgain.current)
  }, [waiting])
  // Not `disabled`, which would drop the focus out of the sheet; an action ignores a press while one runs.
  const signIn = { 'aria-disabled': busy, onClick: () => actions.signIn(account) }
  return (
    <>
      {maySignIn && !waiting && (
        <Button {...signIn} variant="primary" icon="terminal">
          {t('Sign in')}
        </Button>
      )}
      <Button
        ref={checkAgain}
        variant={checksFirst ? 'primary' : 'secondary'}
        icon="redo"
        aria-disabled={busy}
        onClick={() => actions.checkAgain(account)}
      >
        {t('Check again')}
      </Button>
      {maySignIn && waiting && (
        <Button {...signIn} variant="ghost">
          {t('Sign in again')}
        </Button>
      )}
    </>
  )
}
