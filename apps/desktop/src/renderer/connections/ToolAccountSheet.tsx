import {
  TOOL_ACCOUNT_NAMES,
  type ToolAccount,
  type ToolAccountStatus,
} from '@vellora/records/accounts/tool-accounts.ts'
import { t } from '@vellora/records/core/words.ts'
import { Fragment, useEffect, useRef } from 'react'
import { Button, type ButtonProps } from '../kit/controls/Button.tsx'
import { Badge } from '../kit/controls/Chip.tsx'
import { Notice } from '../kit/display/Notice.tsx'
import { takeLostFocus } from '../kit/focus/take-lost-focus.ts'
import { ToolAccountLogo } from '../shared/tools/AddonLogo.tsx'
import { AccountSheet } from './AccountSheet.tsx'
import {
  toolAccountBadge,
  toolAccountFacts,
  toolAccountHint,
  toolAccountWarning,
} from './tool-account-words.ts'
import type { ToolAccountActions, ToolAccountMessage } from './use-tool-account-actions.ts'
import './Accounts.css'

type ToolAccountSheetProps = {
  readonly tool: ToolAccount
  readonly status: ToolAccountStatus
  /** Its sign-in is open in the browser. */
  readonly waiting: boolean
  readonly busy: boolean
  readonly message: ToolAccountMessage | undefined
  readonly origin?: Element | null
  readonly actions: ToolAccountActions & { readonly changeKey: () => void; readonly close: () => void }
  readonly now?: number
}

/** The label is in English. */
type FootButton = Pick<ButtonProps, 'variant' | 'icon'> & {
  readonly label: string
  readonly action: keyof ToolAccountActions | 'changeKey'
}

const CHECK_AGAIN: FootButton = { label: 'Check again', action: 'checkAgain' }
const SIGN_OUT: FootButton = { label: 'Sign out', action: 'signOut', variant: 'ghost' }

const BUTTONS: Readonly<Record<ToolAccountStatus['state'] | 'waiting', readonly FootButton[]>> = {
  waiting: [
    { ...CHECK_AGAIN, icon: 'redo' },
    { label: 'Sign in again', action: 'signIn', variant: 'ghost' },
  ],
  connected: [SIGN_OUT],
  out_of_credits: [CHECK_AGAIN, SIGN_OUT],
  sign_in_ended: [{ label: 'Reconnect', action: 'signIn', variant: 'primary', icon: 'redo' }, SIGN_OUT],
  signed_out: [{ label: 'Sign in', action: 'signIn' }],
  closed: [{ label: 'Try again', action: 'signIn', icon: 'redo' }, SIGN_OUT],
  could_not_check: [CHECK_AGAIN],
}

export function ToolAccountSheet(props: ToolAccountSheetProps) {
  const { tool, status, waiting, origin = null, actions, now = Date.now() } = props
  const badge = toolAccountBadge(tool, status, waiting)
  const warning = waiting ? undefined : toolAccountWarning(tool, status, now)
  const message = props.message?.tool === tool ? props.message : undefined
  return (
    <AccountSheet
      name={TOOL_ACCOUNT_NAMES[tool]}
      mark={<ToolAccountLogo tool={tool} size="md" />}
      origin={origin}
      foot={<FootButtons {...props} />}
      onClose={actions.close}
    >
      <dl className="account-facts">
        <dt className="vl-muted">{t('Status')}</dt>
        <dd aria-live="polite">
          <Badge tone={badge.tone}>{badge.label}</Badge>
        </dd>
        {toolAccountFacts(tool, status, waiting, now).map(({ term, text }) => (
          <Fragment key={term}>
            <dt className="vl-muted">{term}</dt>
            <dd>{text}</dd>
          </Fragment>
        ))}
      </dl>
      {warning && (
        <Notice role="status" icon="alert" tone={warning.tone}>
          {warning.text}
        </Notice>
      )}
      <p className="vl-small vl-muted">{toolAccountHint(tool)}</p>
      {message?.kind === 'problem' && <Notice tone="failed">{message.text}</Notice>}
      {message?.kind === 'note' && <Notice role="status">{message.text}</Notice>}
    </AccountSheet>
  )
}

function FootButtons({ tool, status: { state }, waiting, busy, actions }: ToolAccountSheetProps) {
  const standing = waiting ? 'waiting' : state
  const buttons = tool === 'heygen' ? keyButtons(state) : BUTTONS[standing]
  const first = useRef<HTMLButtonElement>(null)
  const shown = useRef(standing)
  // The button that was pressed goes with the state that it changed.
  useEffect(() => {
    if (shown.current !== standing) takeLostFocus(first.current)
    shown.current = standing
  }, [standing])
  // Not `disabled`, which would drop the focus out of the sheet.
  return buttons.map(({ label, action, ...look }, place) => (
    <Button
      key={label}
      {...look}
      ref={place === 0 ? first : undefined}
      aria-disabled={busy}
      onClick={() => busy || actions[action](tool)}
    >
      {t(label)}
    </Button>
  ))
}

function keyButtons(state: ToolAccountStatus['state']): readonly FootButton[] {
  if (state === 'signed_out')
    return [{ label: 'Add your HeyGen key', action: 'changeKey', variant: 'primary' }]
  return [
    {
      label: 'Change key',
      action: 'changeKey',
      variant: state === 'sign_in_ended' ? 'primary' : 'secondary',
    },
    { ...SIGN_OUT, label: 'Remove' },
  ]
}
