import type { HeygenKeyRefusal } from './heygen-key.ts'
import type { ToolAccount, ToolAccountStatus } from './tool-accounts.ts'

export type ToolAccountStatuses = Readonly<Record<ToolAccount, ToolAccountStatus>>

export type ToolAccountsState =
  | { readonly phase: 'looking' }
  | {
      readonly phase: 'ready'
      readonly statuses: ToolAccountStatuses
      /** The tools whose sign-in is open in the browser. */
      readonly signingIn: readonly ToolAccount[]
    }

export type ToolAccountResult = { readonly ok: true } | { readonly ok: false; readonly message: string }

/** What became of a pasted key. It never holds the key. */
export type HeygenKeyResult =
  | { readonly ok: true; readonly fullAccess: boolean; readonly expiresAt: string | null }
  | { readonly ok: false; readonly message: string; readonly refusal?: HeygenKeyRefusal }
