import { useAccountsView } from './use-accounts-view.ts'

export function useAiAccounts() {
  return useAccountsView(window.vellora.aiAccounts)
}
