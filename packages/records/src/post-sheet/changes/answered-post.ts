import { isTime } from '../../core/parsed.ts'
import type { AddProblem } from '../../core/read-fields.ts'
import { t } from '../../core/words.ts'

// What several answers about a Post hold. Each reader says what is wrong in the place of the value.

/** The id of the Post that was asked about. */
export function answeredPostId(id: unknown, askedId: string, addProblem: AddProblem): string | undefined {
  return id === askedId
    ? askedId
    : addProblem(t('The online service answered with another Post than the one asked for.'))
}

/** The state of a Post that is made again. */
export function answeredRemakeState(state: unknown, addProblem: AddProblem): 'changes_requested' | undefined {
  return state === 'changes_requested' ? state : addProblem(t('The Post is not being remade in the answer.'))
}

export function answeredTime(time: unknown, addProblem: AddProblem): string | undefined {
  return isTime(time) ? time : addProblem(t('The answer has no time.'))
}
