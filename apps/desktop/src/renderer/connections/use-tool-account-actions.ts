import type { ToolAccount } from '@vellora/records/accounts/tool-accounts.ts'
import type { ToolAccountResult } from '@vellora/records/accounts/tool-accounts-state.ts'
import { t } from '@vellora/records/core/words.ts'
import { useRef, useState } from 'react'
import { answered } from '../kit/state/reader.ts'

export type ToolAccountMessage = {
  readonly tool: ToolAccount
  readonly kind: 'problem' | 'note'
  readonly text: string
}
export type ToolAccountActions = ReturnType<typeof useToolAccountActions>['actions']

export function useToolAccountActions() {
  const { toolAccounts } = window.vellora
  const [busy, setBusy] = useState(false)
  const [message, setMessage] = useState<ToolAccountMessage>()
  const isRunning = useRef(false)

  async function ask(tool: ToolAccount, call: () => Promise<ToolAccountResult>): Promise<void> {
    setMessage(undefined)
    const answer = await answered(call, value => t('Vellora could not ask: {problem}', { problem: value }))
    if (!answer.ok) setMessage({ tool, kind: 'problem', text: answer.message })
  }

  async function askBusily(tool: ToolAccount, call: () => Promise<ToolAccountResult>): Promise<void> {
    if (isRunning.current) return
    isRunning.current = true
    setBusy(true)
    await ask(tool, call)
    isRunning.current = false
    setBusy(false)
  }

  const actions = {
    // Without the busy mark: the call lasts as long as the sign-in in the browser.
    signIn: (tool: ToolAccount) => void ask(tool, () => toolAccounts.signIn(tool)),
    signOut: (tool: ToolAccount) => void askBusily(tool, () => toolAccounts.signOut(tool)),
    checkAgain: (tool: ToolAccount) =>
      void askBusily(tool, () => toolAccounts.rescan().then(() => ({ ok: true }))),
  }
  return { busy, message, clearMessage: () => setMessage(undefined), actions }
}
