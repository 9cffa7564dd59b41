import type { ToolAccountRecord } from './accounts.ts'
import { connectToMcp, type McpConnection } from './mcp-client.ts'
import type { TokenSource } from './sign-in-renewal.ts'

/** One call without arguments, on a connection of its own that is closed again. The limit covers all of it. */
export async function askTool(
  account: ToolAccountRecord,
  tokens: TokenSource,
  tool: string,
  timeoutMs: number,
): Promise<unknown> {
  const limit = new AbortController()
  const reason = new Error(`${account.name} did not answer in ${timeoutMs / 1000} seconds.`)
  const timer = setTimeout(() => limit.abort(reason), timeoutMs)
  let connection: McpConnection | undefined
  try {
    connection = await connectToMcp(account, tokens, limit.signal)
    return await connection.callTool(tool, {})
  } finally {
    clearTimeout(timer)
    await connection?.close()
  }
}
