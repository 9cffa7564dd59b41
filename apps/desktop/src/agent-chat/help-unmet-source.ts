import type { UnmetRequest } from '@vellora/records/planning/unmet-requests.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { onlineCalls } from '../session/online-calls.ts'

/** Sends Vellora's team a question that Help has no answer to, and nothing else of the chat. */
export function onlineHelpUnmet(deps: SourceDependencies): (question: UnmetRequest) => Promise<void> {
  const online = onlineCalls(deps)
  return async question => {
    await online.send({
      method: 'POST',
      path: '/unmet-requests',
      json: question,
      what: "keep the question for Vellora's list",
      forbidden: 'The online service would not keep it',
      success: [204],
    })
  }
}
