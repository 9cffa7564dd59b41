import { t } from '@vellora/records/core/words.ts'
import { Button } from '../kit/controls/Button.tsx'
import { Notice } from '../kit/display/Notice.tsx'
import { accountFixLabels } from '../logic/ai-account-words.ts'
import type { AccountNeed, AccountsStatusBarWords } from '../logic/connections.ts'

type FixProps = { readonly busy: boolean; readonly onFix: (need: AccountNeed) => void }

export function AccountsStatusBar({ bar, ...fixing }: FixProps & { readonly bar: AccountsStatusBarWords }) {
  if (bar.kind === 'all_set')
    return (
      <Notice tone="published" lead={bar.headline}>
        {bar.detail}
      </Notice>
    )
  const [only, second] = bar.needs
  if (only && !second) {
    return (
      <Notice tone="failed" lead={bar.headline} action={<AccountFixButton need={only} {...fixing} />}>
        {only.text}
      </Notice>
    )
  }
  return (
    <Notice tone="failed" lead={bar.headline}>
      {bar.needs.map(need => (
        <div key={need.name} className="account-need">
          {need.text} <AccountFixButton need={need} {...fixing} />
        </div>
      ))}
    </Notice>
  )
}

export function AccountFixButton({ need, busy, onFix }: FixProps & { readonly need: AccountNeed }) {
  const label = t(accountFixLabels[need.fix])
  const icon = need.account.kind === 'ai' ? 'terminal' : 'redo'
  return (
    <Button
      size="sm"
      variant={need.fix === 'check_again' ? 'secondary' : 'primary'}
      icon={need.fix === 'change_key' ? undefined : icon}
      aria-label={`${label} ${need.name}`}
      disabled={busy}
      onClick={() => onFix(need)}
    >
      {label}
    </Button>
  )
}
