import { appendFileSync, existsSync, mkdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { AiAccount } from '@vellora/records/accounts/ai-accounts.ts'
import type { ToolAnswer } from '@vellora/records/agent/tools/tool-answer.ts'
import type { Fault } from './behaviour.ts'

/** A step or a question that the stand-in was given. Status questions are not noted. */
export type AiCall = {
  readonly account: AiAccount
  readonly pid: number
  readonly session: string
  /** The kind of answer that it was taken for. */
  readonly kind: string
  readonly args: readonly string[]
  readonly cwd: string
  readonly prompt: string
  readonly fault?: Fault['is'] | undefined
  /** The title of the written piece that it chose. */
  readonly piece?: string | undefined
  readonly answer?: unknown
}

/** A call of one of Vellora's tools in a chat turn, with its answer. */
export type AiToolCall = ToolAnswer & { readonly tool: string; readonly input: object }

const CALLS_FILE = 'calls.jsonl'
const TOOL_CALLS_FILE = 'tool-calls.jsonl'

/** Every call so far, oldest first. A call is noted before it is answered, so a hanging one is there too. */
export function aiCalls(folder: string | undefined): readonly AiCall[] {
  return linesOf(folder, CALLS_FILE)
}

/** Every tool call that was answered so far, oldest first. */
export function aiToolCalls(folder: string | undefined): readonly AiToolCall[] {
  return linesOf(folder, TOOL_CALLS_FILE)
}

export function noteCall(folder: string | undefined, call: AiCall): void {
  addLine(folder, CALLS_FILE, call)
}

export function noteToolCall(folder: string | undefined, call: AiToolCall): void {
  addLine(folder, TOOL_CALLS_FILE, call)
}

function linesOf(folder: string | undefined, file: string) {
  if (!folder || !existsSync(join(folder, file))) return []
  const lines = readFileSync(join(folder, file), 'utf8').split('\n')
  return lines.slice(0, -1).map(line => JSON.parse(line))
}

function addLine(folder: string | undefined, file: string, line: object): void {
  if (!folder) return
  mkdirSync(folder, { recursive: true })
  appendFileSync(join(folder, file), `${JSON.stringify(line)}\n`)
}
