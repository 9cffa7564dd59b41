import { withoutQuoteMarks } from '@vellora/records/core/agent-quoted.ts'

/** What a chat stream says of the agent's words. A step is one message of the model's. */
export type WordsEvent =
  | { readonly kind: 'step' | 'step_end' }
  | { readonly kind: 'tool_call'; readonly asks: boolean }
  | { readonly kind: 'text'; readonly text: string }

/** The words of a step are held back, so that the agent's notes to itself before a read are never shown. */
export type AgentWords = {
  readonly shown: string
  readonly step: string
  /** Text arrives inside steps. */
  readonly framed: boolean
  /** The current step may be shown. */
  readonly released: boolean
  readonly toolCalled: boolean
}

/** From this length on, a step is an answer rather than a note, and streams. */
const AGENT_NOTE_HOLD = 160

export function agentWordsStart(): AgentWords {
  return { shown: '', step: '', framed: false, released: false, toolCalled: false }
}

export function agentWordsOn(words: AgentWords, event: WordsEvent): AgentWords {
  switch (event.kind) {
    case 'step':
      return { ...withStepEnded(words), framed: true, toolCalled: false }
    case 'step_end':
      return withStepEnded(words)
    case 'text':
      return withText(words, event.text)
    case 'tool_call': {
      // The line before a change card belongs to the card.
      const released = words.released || event.asks
      return { ...words, step: released ? words.step : '', released, toolCalled: true }
    }
  }
}

export function agentWordsShown({ shown, step, released }: AgentWords): string {
  return withoutQuoteMarks(released ? joined(shown, step) : shown)
}

function withText(words: AgentWords, text: string): AgentWords {
  if (!words.framed) return { ...words, shown: words.shown + text }
  if (words.toolCalled && !words.released) return words
  const step = words.step + text
  return { ...words, step, released: words.released || step.trim().length >= AGENT_NOTE_HOLD }
}

function withStepEnded(words: AgentWords): AgentWords {
  const isKept = words.released || !words.toolCalled
  return {
    ...words,
    shown: isKept ? joined(words.shown, words.step) : words.shown,
    step: '',
    released: false,
  }
}

function joined(first: string, second: string): string {
  return first && second ? `${first}\n\n${second}` : first + second
}
