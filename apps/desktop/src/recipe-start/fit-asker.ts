import { readFitReply } from '@vellora/records/planning/fit/fit-answer.ts'
import type { FitRequest } from '@vellora/records/planning/fit/fit-chat.ts'
import { fitPrompt, fitSystemPrompt } from '@vellora/records/planning/fit/fit-prompt.ts'
import { type FitResult, fitTest, type RefusalRule } from '@vellora/records/planning/fit/fit-test.ts'
import { EXAMPLES, type ExampleId } from '@vellora/records/recipes/examples.ts'
import { type AskAccountDeps, type AskFailed, askAccount, unanswered, warn } from './ask-account.ts'
import { examplePosts } from './example-posts.ts'

export type FitAsked = { readonly ok: true; readonly fit: FitResult } | AskFailed

type FitAskerDeps = AskAccountDeps & {
  /** The Examples that the AI is told of and that may be offered; all unless given. */
  readonly examples?: readonly { readonly id: ExampleId; readonly steps?: readonly string[] }[]
  readonly refusals?: readonly RefusalRule[]
}

const FIT_TIMEOUT_MS = 90_000

/** Runs the Fit test of a planning chat's request, with one ask. Never throws. */
export function fitAsker(deps: FitAskerDeps): (request: FitRequest) => Promise<FitAsked> {
  const { examples = EXAMPLES, refusals } = deps
  const known = examples.map(({ id }) => id)
  const couldNot = 'Could not ask the AI Account for the Fit test: '

  return async request => {
    const judged = examples.map(async example => ({ ...example, posts: await examplePosts(example.id) }))
    const system = fitSystemPrompt({ examples: await Promise.all(judged), refusals })
    const prompt = fitPrompt(request)
    const { reply, why } = await askAccount(deps, { prompt, system, couldNot, timeoutMs: FIT_TIMEOUT_MS })
    if (reply === undefined) return unanswered(why)
    const answer = readFitReply(reply)
    if (!answer.ok) {
      const problem = answer.problems.join(' ')
      warn(deps, `The AI Account's Fit test answer could not be used: ${problem}`)
      return { ok: false, problem }
    }
    const offered = request.offered?.filter(id => known.includes(id)) ?? known
    return { ok: true, fit: fitTest(answer.value, { refusals, offered, reading: request.reading }) }
  }
}
