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
  type AiDefaults,
} from '@vellora/records/accounts/ai-accounts.ts'
import { t } from '@vellora/records/core/words.ts'
import type { ReactNode } from 'react'
import { guideTarget } from '../guides/guide-targets.ts'
import { classNames } from '../kit/class-names.ts'
import { Badge } from '../kit/controls/Chip.tsx'
import { Icon } from '../kit/display/Icon.tsx'
import { SectionHead } from '../kit/display/PageHeader.tsx'
import { Row } from '../kit/display/Row.tsx'
import { FailedBox, LoadingLine } from '../kit/display/StateBoxes.tsx'
import {
  type AccountBadge,
  aiAccountBadge,
  defaultAiAccount,
  describeModelAndEffort,
} from '../logic/ai-account-words.ts'
import { AiAccountTile } from '../shared/tools/ToolTile.tsx'
import type { AccountsView } from '../shared/tools/use-accounts-view.ts'
import './Accounts.css'

type YourAiSectionProps = {
  readonly view: AccountsView<AiAccountsState>
  readonly reload: () => void
  readonly bar: ReactNode
  readonly signingIn: readonly AiAccount[]
  readonly opened: AiAccount | undefined
  readonly onOpen: (account: AiAccount) => void
}

export function YourAiSection({ view, reload, bar, signingIn, opened, onOpen }: YourAiSectionProps) {
  return (
    <section className="your-ai" aria-label={t('Your AI')} aria-busy={view.phase === 'looking'}>
      <SectionHead
        title={t('Your AI')}
        {...(view.phase === 'ready' && {
          lead: t('Yours, on this computer'),
          ...guideTarget('connections.ai'),
        })}
      />
      {view.phase === 'failed' && (
        <FailedBox
          title={t('Vellora could not look at your AI Accounts')}
          message={view.message}
          onRetry={reload}
        />
      )}
      {view.phase === 'looking' && (
        <LoadingLine>{t('Looking for Claude Code and Codex on this computer…')}</LoadingLine>
      )}
      {bar}
      {view.phase === 'ready' && (
        <div className="connection-grid">
          {AI_ACCOUNTS.map(account => (
            <YourAiTile
              key={account}
              account={account}
              status={view.statuses[account]}
              defaults={view.defaults}
              isDefault={account === defaultAiAccount(view.defaults.account, view.statuses)}
              waiting={signingIn.includes(account)}
              open={opened === account}
              onOpen={() => onOpen(account)}
            />
          ))}
        </div>
      )}
    </section>
  )
}

type Opening = { readonly open: boolean; readonly onOpen: () => void }

type YourAiTileProps = Opening & {
  readonly account: AiAccount
  readonly status: AiAccountStatus
  readonly defaults: AiDefaults
  readonly isDefault: boolean
  readonly waiting: boolean
}

export function YourAiTile({ account, status, defaults, isDefault, waiting, ...opening }: YourAiTileProps) {
  const isInUse = isDefault && makesPosts(account, status)
  const line = isInUse
    ? t('Default · {model}', {
        model: describeModelAndEffort(account, defaults.choices[account]),
      })
    : t('{app} on this computer', { app: AI_APP_NAMES[account] })
  return (
    <ConnectionTile
      {...opening}
      mark={<AiAccountTile account={account} />}
      name={AI_ACCOUNT_NAMES[account]}
      line={line}
      badge={aiAccountBadge(account, status, waiting)}
      bad={status.state === 'not_allowed'}
      guide={isInUse ? 'connections.default' : undefined}
    />
  )
}

type ConnectionTileProps = Opening & {
  readonly mark: ReactNode
  readonly name: string
  readonly line: string
  readonly badge: AccountBadge
  readonly bad: boolean
  readonly guide?: string
}

export function ConnectionTile({ mark, name, line, badge, bad, open, guide, onOpen }: ConnectionTileProps) {
  return (
    <button
      type="button"
      className={classNames('connection-tile vl-card vl-card-pressable', bad && 'is-bad')}
      aria-pressed={open}
      onClick={onOpen}
      {...(guide && guideTarget(guide))}
    >
      <Row as="span" mark={mark} title={name} note={line} />
      <span className="connection-tile-foot">
        <Badge tone={badge.tone}>{badge.label}</Badge>
        <Icon name="chevronRight" />
      </span>
    </button>
  )
}
