import { randomUUID } from 'node:crypto'
import { mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { AiAccount } from '@vellora/records/accounts/ai-accounts.ts'
import type { ChatStep } from './chat/conversation.ts'

export type SignIn = 'subscription' | 'signed_out' | 'api_key'

export type Fault = {
  readonly is:
    | 'wrong_answer' // a step's answer breaks its schema; a question gets prose for a reply
    | 'failed_check' // the look at a Post's pictures fails its words
    | 'hang'
    | 'limit'
    | 'busy' // the service is tried again once, and then answers
    | 'refused_model'
    | 'error_after_answer'
    | 'open_sandbox' // Codex's sandbox lets a command read any file
  /** Only calls of this kind of answer, such as 'kinetic'. */
  readonly kind?: string
  /** How many calls it strikes; all of them when left out. */
  readonly times?: number
  /** When a limit ends, in milliseconds; in an hour when left out. */
  readonly resetsAt?: number
}

/** The content of "behaviour.json" in the stand-in's folder. It is read at every call, and may be edited by hand. */
export type Behaviour = Readonly<Record<AiAccount, SignIn>> & {
  readonly fault?: (Fault & { readonly id?: string }) | undefined
  /** How long it thinks before each answer. */
  readonly delayMs?: number
  /** The pause after each word of a chat's reply. */
  readonly wordMs?: number
  /** Played in every chat turn in place of its own answers, until it is set to `undefined`. */
  readonly chat?: readonly ChatStep[] | undefined
}

const AS_USUAL: Behaviour = { claude: 'subscription', codex: 'signed_out' }

/** Changes how the stand-in behaves from its next call on. `{ fault: undefined }` ends a fault. */
export function setAiBehaviour(folder: string, change: Partial<Behaviour>): void {
  const fault = change.fault && { fault: { ...change.fault, id: randomUUID() } }
  const partial = join(folder, `behaviour.${process.pid}.partial`)
  mkdirSync(folder, { recursive: true })
  writeFileSync(partial, JSON.stringify({ ...aiBehaviour(folder), ...change, ...fault }, null, 2))
  renameSync(partial, join(folder, 'behaviour.json'))
}

export function aiBehaviour(folder: string | undefined): Behaviour {
  if (!folder) return AS_USUAL
  try {
    return { ...AS_USUAL, ...JSON.parse(readFileSync(join(folder, 'behaviour.json'), 'utf8')) }
  } catch {
    return AS_USUAL
  }
}

/** The fault that strikes a call of this kind. Each strike is claimed as a file, since calls may overlap. */
export function claimFault(folder: string | undefined, kind: string): Fault | undefined {
  const { fault } = aiBehaviour(folder)
  const only = fault?.kind ?? (fault?.is === 'failed_check' ? 'look' : kind)
  if (!folder || !fault || only !== kind) return undefined
  if (fault.times === undefined) return fault
  for (let strike = 1; strike <= fault.times; strike++) {
    try {
      writeFileSync(join(folder, `strike-${fault.id}-${strike}`), '', { flag: 'wx' })
      return fault
    } catch {
      // An earlier call took this one.
    }
  }
  return undefined
}
