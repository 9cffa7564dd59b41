import { randomUUID } from 'node:crypto'
import { text } from 'node:stream/consumers'
import { setTimeout as sleep } from 'node:timers/promises'
import type { AiAccount } from '@vellora/records/accounts/ai-accounts.ts'
import type { StepSchema } from '@vellora/records/recipes/answer-schema.ts'
import { aiBehaviour, claimFault, type Fault } from './behaviour.ts'
import { aiCalls, noteCall } from './calls.ts'
import { choosePiece } from './choose-piece.ts'
import { keepLast } from './keep-last.ts'

export type Asked = {
  readonly account: AiAccount
  readonly args: readonly string[]
  readonly folder: string | undefined
  /** A step has a schema; a chat turn or a question has a system text. */
  readonly schema?: StepSchema
  readonly system?: string
  readonly resume?: string | undefined
}

export type TakenCall = {
  readonly session: string
  readonly answer: unknown
  readonly fault: Fault['is'] | undefined
  /** When a usage limit ends. */
  readonly resetsAt: number
  /** Takes as long as the stand-in is told to: for ever when it hangs. */
  readonly think: () => Promise<void>
}

const HOUR_MS = 3_600_000

/** Reads the prompt and works out the answer, for either tool. `undefined`: the session to carry on is not known. */
export async function takeCall({
  account,
  args,
  folder,
  schema,
  system,
  resume,
}: Asked): Promise<TakenCall | undefined> {
  const given = await text(process.stdin)
  const earlier = aiCalls(folder)
  const prompt = resume ? earlier.find(({ session }) => session === resume)?.prompt : given
  if (prompt === undefined) return undefined

  // Loaded only now, so that a status question is answered quickly.
  const { kindFor } = await import('./answers/kinds.ts')
  const kind = kindFor({ prompt, schema, system })
  const fault = claimFault(folder, kind.name)
  const cwd = process.cwd()
  const used = earlier.map(call => call.piece)
  let piece: string | undefined
  const good = kind.answer({
    prompt,
    schema,
    system,
    cwd,
    failsCheck: fault?.is === 'failed_check',
    choose(pieces) {
      const chosen = choosePiece(pieces, { prompt, used, seed: folder ? undefined : cwd + prompt })
      piece = chosen.title
      return chosen
    },
  })
  const session = resume ?? randomUUID()
  const wrong = schema ? { unasked: 'for' } : 'I would rather talk about the weather.'
  const answer = fault?.is === 'wrong_answer' ? wrong : keepLast(prompt, good, schema)
  noteCall(folder, {
    account,
    pid: process.pid,
    session,
    kind: kind.name,
    args,
    cwd,
    prompt: given,
    fault: fault?.is,
    piece,
    // Only a step is asked for its answer again.
    ...(schema && { answer }),
  })

  return {
    session,
    answer,
    fault: fault?.is,
    resetsAt: fault?.resetsAt ?? Date.now() + HOUR_MS,
    think: () => sleep(fault?.is === 'hang' ? 24 * HOUR_MS : (aiBehaviour(folder).delayMs ?? 0)),
  }
}

export function print(event: object): void {
  console.log(JSON.stringify(event))
}

/** The value of "--name=value" or "--name value". */
export function optionOf(args: readonly string[], name: string): string | undefined {
  const joined = args.find(arg => arg.startsWith(`${name}=`))
  if (joined) return joined.slice(name.length + 1)
  return args.includes(name) ? args[args.indexOf(name) + 1] : undefined
}

/** "2:54 PM": both tools drop the seconds. */
export function clockTime(at: number): string {
  return new Date(at).toLocaleTimeString('en-US', { hour: 'numeric', minute: '2-digit' }).replace(/\s/, ' ')
}
