import { appendFileSync, existsSync, mkdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { AiAccount } from '@vellora/records/accounts/ai-accounts.ts'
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
}

const CALLS_FILE = 'calls.jsonl'

/** Every call so far, oldest first. A call is noted before it is answered, so a hanging one is there too. */
export function aiCalls(folder: string | undefined): readonly AiCall[] {
  if (!folder || !existsSync(join(folder, CALLS_FILE))) return []
  const lines = readFileSync(join(folder, CALLS_FILE), 'utf8').split('\n')
  return lines.slice(0, -1).map(line => JSON.parse(line))
}

export function noteCall(folder: string | undefined, call: AiCall): void {
  if (!folder) return
  mkdirSync(folder, { recursive: true })
  appendFileSync(join(folder, CALLS_FILE), `${JSON.stringify(call)}\n`)
}
