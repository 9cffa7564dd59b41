import type { ToolAccount } from '@vellora/records/accounts/tool-accounts.ts'

/** An outside tool that is reached over MCP with the Member's own account. */
export type ToolAccountRecord = {
  readonly id: ToolAccount
  /** The name in every sentence about it. */
  readonly name: string
  readonly mcpUrl: string
  /** The address that Vellora names itself by; without it, Vellora registers at every sign-in. */
  readonly clientId?: string
  readonly scopes: readonly string[]
}
