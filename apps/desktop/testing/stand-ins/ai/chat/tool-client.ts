import { readFileSync } from 'node:fs'
import type { IncomingMessage } from 'node:http'
import { text } from 'node:stream/consumers'
import type { ToolAnswer } from '@vellora/records/agent/tools/tool-answer.ts'

export type ToolClient = { readonly call: (tool: string, input: object) => Promise<ToolAnswer> }

const REVISION = '2025-11-25'

/** Greets the server of a config file with the requests that Claude Code makes. `undefined` when that fails. */
export async function connectTools(configFile: string): Promise<ToolClient | undefined> {
  try {
    const { url, headers } = JSON.parse(readFileSync(configFile, 'utf8')).mcpServers.vellora
    let id = 0
    const send = (method: string, message?: object) => exchange(url, method, headers, message)
    const ask = async (method: string, params: object = {}) =>
      messageIn(await send('POST', { id: id++, method, params }))

    await ask('server/discover')
    await ask('initialize', {
      protocolVersion: REVISION,
      capabilities: {},
      clientInfo: { name: 'stand-in', version: '1' },
    })
    await send('POST', { method: 'notifications/initialized' })
    await send('GET')
    await ask('tools/list')
    return {
      async call(name, input) {
        const { result, error } = await ask('tools/call', {
          name,
          arguments: input,
          _meta: { progressToken: id },
        })
        return result
          ? { text: result.content[0].text, isError: result.isError }
          : { text: error.message, isError: true }
      },
    }
  } catch {
    return undefined
  }
}

/** Not `fetch`, which gives up on an answer after five minutes: a card may wait for an hour. */
async function exchange(url: string, method: string, headers: object, message?: object): Promise<string> {
  // Loading it takes as long as all else that most answers need.
  const { request } = await import('node:http')
  const response = await new Promise<IncomingMessage>((resolve, reject) => {
    const accepts = { 'Content-Type': 'application/json', Accept: 'application/json, text/event-stream' }
    request(url, { method, agent: false, headers: { ...headers, ...accepts } }, resolve)
      .on('error', reject)
      .end(message && JSON.stringify({ jsonrpc: '2.0', ...message }))
  })
  return text(response)
}

/** A plain JSON answer, or the last event of a stream. */
function messageIn(body: string) {
  return JSON.parse(
    body
      .trim()
      .split('\n')
      .at(-1)
      ?.replace(/^data: /, '') ?? '',
  )
}
