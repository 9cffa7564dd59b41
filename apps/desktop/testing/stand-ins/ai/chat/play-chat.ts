import { setTimeout as sleep } from 'node:timers/promises'
import { noteToolCall } from '../calls.ts'
import type { Conversation } from './conversation.ts'
import type { ToolClient } from './tool-client.ts'

const WORD_MS = 15

export type Stage = {
  readonly tools: ToolClient | undefined
  readonly folder: string | undefined
  readonly print: (event: object) => void
  readonly wordMs?: number
}

/** Prints a turn as Claude Code streams it, a step for each tool call, and returns the last step's words. */
export async function playChat(
  conversation: Conversation,
  { tools, folder, print, wordMs = WORD_MS }: Stage,
): Promise<string> {
  const stream = (event: object) => print({ type: 'stream_event', event })
  let words = ''

  function block(content: object) {
    stream({ type: 'content_block_start', content_block: content })
  }

  stream({ type: 'message_start' })
  await conversation({
    async say(text) {
      block({ type: 'text', text: '' })
      for (const word of text.match(/\s*\S+/g) ?? []) {
        words += word
        stream({ type: 'content_block_delta', delta: { type: 'text_delta', text: word } })
        if (wordMs > 0) await sleep(wordMs)
      }
      stream({ type: 'content_block_stop' })
    },
    async call(tool, input) {
      block({ type: 'tool_use', name: `mcp__vellora__${tool}`, input: {} })
      stream({
        type: 'content_block_delta',
        delta: { type: 'input_json_delta', partial_json: JSON.stringify(input) },
      })
      stream({ type: 'content_block_stop' })
      stream({ type: 'message_stop' })
      const answer = (await tools?.call(tool, input)) ?? { text: 'No such tool available.', isError: true }
      noteToolCall(folder, { tool, input, ...answer })
      words = ''
      stream({ type: 'message_start' })
      return answer
    },
  })
  stream({ type: 'message_stop' })
  return words
}
