import { StringDecoder } from 'node:string_decoder'
import { type AgentWords, agentWordsOn, agentWordsShown, agentWordsStart } from './agent-words.ts'
import { type ChatEvent, readClaudeChatLine } from './claude-chat.ts'

type EventOf<Kind extends ChatEvent['kind']> = Extract<ChatEvent, { readonly kind: Kind }>

/** What Claude Code's output has brought so far. */
export type TurnOutput = {
  readonly words: AgentWords
  /** Trouble in the start-up line. Nothing after it counts. */
  readonly refusal?: EventOf<'api_key' | 'tools_failed'>
  readonly result?: EventOf<'done' | 'failed'>
}

export type TurnStream = {
  readonly push: (chunk: Buffer) => void
  /** Reads a last line that has no line feed. */
  readonly end: () => void
  readonly output: () => TurnOutput
}

export type TurnStreamListeners = {
  readonly onWords: (shown: string) => void
  readonly onRefusal: () => void
  readonly onDone: () => void
}

/** Follows the output of one turn. Nothing after a refusal or a successful result is read. */
export function createTurnStream({ onWords, onRefusal, onDone }: TurnStreamListeners): TurnStream {
  const decoder = new StringDecoder('utf8')
  let output: TurnOutput = { words: agentWordsStart() }
  let unended = ''

  function read(line: string) {
    if (output.refusal || output.result?.kind === 'done') return
    const event = readClaudeChatLine(line)
    if (!event) return
    if (event.kind === 'api_key' || event.kind === 'tools_failed') {
      output = { ...output, refusal: event }
      onRefusal()
    } else if (event.kind === 'done' || event.kind === 'failed') {
      output = { ...output, result: event }
      if (event.kind === 'done') onDone()
    } else {
      const before = agentWordsShown(output.words)
      output = { ...output, words: agentWordsOn(output.words, event) }
      const shown = agentWordsShown(output.words)
      if (shown !== before) onWords(shown)
    }
  }

  return {
    push(chunk) {
      const lines = (unended + decoder.write(chunk)).split('\n')
      unended = lines.pop() ?? ''
      for (const line of lines) read(line)
    },
    end: () => read(unended + decoder.end()),
    output: () => output,
  }
}
