import type { ToolAnswer } from '@vellora/records/agent/tools/tool-answer.ts'

/** What the stand-in can do during a chat turn. */
export type Agent = {
  /** Streams words into the present step. */
  readonly say: (text: string) => Promise<void>
  /** Ends the step with a call of one of Vellora's tools, and waits for its answer. */
  readonly call: (tool: string, input: object) => Promise<ToolAnswer>
}

/** The answer to a chat turn. It plays out over time, so it is a function and no text. */
export type Conversation = (agent: Agent) => Promise<void>

/** One step of a scripted turn. "{answer}" in `say` stands for the text of the last tool's answer. */
export type ChatStep =
  { readonly say: string } | { readonly tool: string; readonly input: object } | { readonly hang: true }

export function isConversation(answer: unknown): answer is Conversation {
  return typeof answer === 'function'
}

export function scripted(steps: readonly ChatStep[]): Conversation {
  return async ({ say, call }) => {
    let answer = ''
    for (const step of steps) {
      if ('say' in step) await say(step.say.replaceAll('{answer}', () => answer))
      else if ('tool' in step) answer = (await call(step.tool, step.input)).text
      else await new Promise(() => setInterval(() => {}, 60_000))
    }
  }
}
