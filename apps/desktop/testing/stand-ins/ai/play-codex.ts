/*
 * Acts out one run of Codex, chosen by the first arguments: a sandbox probe, an exec, a status
 * question, and a login for all else. An exec gets its answer and fault from takeCall and prints
 * them as JSON events, from thread.started to turn.completed or turn.failed. Sign-in matters to
 * the status alone; an exec answers whatever it is.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { aiBehaviour, type SignIn, setAiBehaviour } from './behaviour.ts'
import { clockTime, optionOf, print, type TakenCall, takeCall } from './take-call.ts'

const STATUS: Readonly<Record<SignIn, string>> = {
  subscription: 'Logged in using ChatGPT',
  api_key: 'Logged in using an API key - sk-made-***up',
  signed_out: 'Not logged in',
}
const USAGE = { input_tokens: 1000, cached_input_tokens: 800, output_tokens: 50 }

/** Prints what Codex prints for these arguments, and returns its exit code. */
export async function playCodex(args: readonly string[], folder: string | undefined): Promise<number> {
  const { codex: signIn, fault } = aiBehaviour(folder)
  // The command is what follows "--": "sandbox -- cat ../a" leaves "cat ../a". Without "--",
  // indexOf gives -1 and the whole list is kept.
  if (args[0] === 'sandbox') return probe(args.slice(args.indexOf('--') + 1), fault?.is === 'open_sandbox')
  if (args[0] === 'exec') return exec(args, folder)
  if (args[1] === 'status') {
    console.error(STATUS[signIn])
    return signIn === 'signed_out' ? 1 : 0
  }
  if (folder) setAiBehaviour(folder, { codex: 'subscription' })
  return 0
}

function probe(command: readonly string[], isOpen: boolean): number {
  // A word that starts with ".." counts as a file outside the working folder. It is read only when
  // the sandbox is open; a command without one lists the folder and succeeds either way.
  const file = command.find(word => word.startsWith('..'))
  if (file && !isOpen) {
    console.error(`cat: ${file}: No such file or directory`)
    return 1
  }
  console.log(file ? readFileSync(file, 'utf8') : readdirSync('.').join('\n'))
  return 0
}

async function exec(args: readonly string[], folder: string | undefined): Promise<number> {
  const schema = JSON.parse(readFileSync(optionOf(args, '--output-schema') ?? '', 'utf8'))
  // A bare word here, not an option with dashes: "exec resume abc" gives "abc".
  const resume = optionOf(args, 'resume')
  const call = await takeCall({ account: 'codex', args, folder, schema, resume })
  if (!call) {
    console.error(`Error: thread/resume failed: no rollout found for thread id ${resume}`)
    return 1
  }
  print({ type: 'thread.started', thread_id: call.session })
  print({ type: 'turn.started' })
  if (call.fault === 'busy') print({ type: 'error', message: 'Reconnecting... 1/5 (stream disconnected)' })
  await call.think()
  const message = refusalOf(call, args)
  if (message) {
    print({ type: 'error', message })
    print({ type: 'turn.failed', error: { message } })
    return 1
  }
  // The answer is JSON inside JSON, so a reader has to parse the text once more.
  print({
    type: 'item.completed',
    item: { id: 'item_0', type: 'agent_message', text: JSON.stringify(call.answer) },
  })
  print({ type: 'turn.completed', usage: USAGE })
  // This fault fails the run by its exit code alone, after a complete and valid answer.
  return call.fault === 'error_after_answer' ? 1 : 0
}

function refusalOf({ fault, resetsAt }: TakenCall, args: readonly string[]): string | undefined {
  if (fault === 'limit')
    return `You've hit your usage limit. Upgrade your plan, or try again at ${clockTime(resetsAt)}.`
  return fault === 'refused_model' ? `The '${optionOf(args, '--model')}' model is not supported.` : undefined
}
