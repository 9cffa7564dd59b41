import type { AiAccountResult, AiAccountsState } from '@vellora/records/accounts/ai-account-status.ts'
import {
  AI_ACCOUNT_NAMES,
  type AiAccount,
  type ModelAndEffort,
} from '@vellora/records/accounts/ai-accounts.ts'
import { t } from '@vellora/records/core/words.ts'
import { useEffect, useRef, useState } from 'react'
import { answered } from '../kit/state/reader.ts'
import type { AccountsView } from '../shared/tools/use-accounts-view.ts'

export type AccountMessage = {
  readonly account: AiAccount
  readonly kind: 'problem' | 'note'
  readonly text: string
}
export type AiAccountActions = ReturnType<typeof useAiAccountActions>['actions']

/** What can be done to an AI Account, one action at a time. `signingIn`: their sign-in is open in a terminal. */
export function useAiAccountActions(view: AccountsView<AiAccountsState>) {
  const { aiAccounts } = window.vellora
  const [signingIn, setSigningIn] = useState<readonly AiAccount[]>([])
  const [busy, setBusy] = useState(false)
  const [message, setMessage] = useState<AccountMessage>()
  const isRunning = useRef(false)
  const statuses = view.phase === 'ready' ? view.statuses : undefined

  useEffect(() => {
    if (!statuses) return
    const isConnected = (account: AiAccount) => statuses[account].state === 'connected'
    setSigningIn(waiting => waiting.filter(account => !isConnected(account)))
    setMessage(shown => (shown?.kind === 'note' && isConnected(shown.account) ? undefined : shown))
  }, [statuses])

  async function run(account: AiAccount, call: () => Promise<AiAccountResult>): Promise<void> {
    if (isRunning.current) return
    isRunning.current = true
    setBusy(true)
    setMessage(undefined)
    const answer = await answered(call, value => t('Vellora could not ask: {problem}', { problem: value }))
    if (!answer.ok) setMessage({ account, kind: 'problem', text: answer.message })
    isRunning.current = false
    setBusy(false)
  }

  async function checkAgain(account: AiAccount): Promise<AiAccountResult> {
    await aiAccounts.rescan()
    const state = signingIn.includes(account) ? await aiAccounts.state() : undefined
    if (state?.phase === 'ready' && state.statuses[account].state !== 'connected') {
      setSigningIn(waiting => waiting.filter(other => other !== account))
      const text = t(
        '{name} still says it is not signed in. If you closed the terminal, press Sign in to open it again.',
        { name: AI_ACCOUNT_NAMES[account] },
      )
      setMessage({ account, kind: 'note', text })
    }
    return { ok: true }
  }

  async function signIn(account: AiAccount): Promise<AiAccountResult> {
    const answer = await aiAccounts.signIn(account)
    if (answer.ok) {
      setSigningIn(waiting => [...new Set([...waiting, account])])
      setMessage({
        account,
        kind: 'note',
        text: t('A terminal opened. Sign in there, then press Check again.'),
      })
    }
    return answer
  }

  const actions = {
    checkAgain: (account: AiAccount) => void run(account, () => checkAgain(account)),
    signIn: (account: AiAccount) => void run(account, () => signIn(account)),
    setModelAndEffort: (account: AiAccount, change: Partial<ModelAndEffort>) =>
      void run(account, () => aiAccounts.setModelAndEffort(account, change)),
    makeDefault: (account: AiAccount) => void run(account, () => aiAccounts.setDefaultAccount(account)),
  }
  return { signingIn, busy, message, clearMessage: () => setMessage(undefined), actions }
}
