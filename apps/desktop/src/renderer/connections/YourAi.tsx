import type { AiAccount } from '@vellora/records/accounts/ai-accounts.ts'
import { t } from '@vellora/records/core/words.ts'
import { useState } from 'react'
import { Icon } from '../kit/display/Icon.tsx'
import { Presence } from '../kit/motion/Presence.tsx'
import { type AccountNeed, accountsStatusBar } from '../logic/connections.ts'
import { useRepressEntry } from '../shared/frame/section-repress.ts'
import { useAiAccounts } from '../shared/tools/use-ai-accounts.ts'
import { useComputerName } from '../shared/use-computer-name.ts'
import { AccountsStatusBar } from './AccountsStatusBar.tsx'
import { AiAccountSheet } from './AiAccountSheet.tsx'
import { useAiAccountActions } from './use-ai-account-actions.ts'
import { YourAiSection } from './YourAiSection.tsx'

/** The AI Accounts of this Computer, with the sheet of the one that is open. */
export function YourAi() {
  const computerName = useComputerName()
  const { view, reload } = useAiAccounts()
  const { signingIn, busy, message, clearMessage, actions } = useAiAccountActions(view)
  const [opened, setOpened] = useState<AiAccount>()
  const isSignedIn =
    view.phase === 'ready' && Object.values(view.statuses).some(({ state }) => state === 'connected')
  const bar = view.phase === 'ready' ? accountsStatusBar(view.statuses) : undefined

  function open(account: AiAccount | undefined) {
    setOpened(account)
    clearMessage()
  }
  const close = () => open(undefined)
  useRepressEntry(opened && { close })

  function fix({ account: needy }: AccountNeed) {
    if (needy.kind !== 'ai') return
    open(needy.account)
    actions.signIn(needy.account)
  }

  return (
    <>
      <YourAiSection
        view={view}
        reload={reload}
        bar={bar && <AccountsStatusBar bar={bar} busy={busy} onFix={fix} />}
        signingIn={signingIn}
        opened={opened}
        onOpen={account => open(account === opened ? undefined : account)}
      />
      <p className="your-ai-computer vl-small vl-muted">
        <Icon name="monitor" />
        {isSignedIn ? (
          <span>
            {t('Your AI is signed in on')}{' '}
            <b>
              <bdi>{computerName}</bdi>
            </b>
            {t('. Each computer you make Posts on signs in on its own.')}
          </span>
        ) : (
          <span>{t('Each computer you make Posts on signs in on its own.')}</span>
        )}
      </p>
      <Presence>
        {opened && view.phase === 'ready' && (
          <AiAccountSheet
            account={opened}
            statuses={view.statuses}
            defaults={view.defaults}
            waiting={signingIn.includes(opened)}
            busy={busy}
            message={message?.account === opened ? message : undefined}
            actions={actions}
            onClose={close}
          />
        )}
      </Presence>
    </>
  )
}
