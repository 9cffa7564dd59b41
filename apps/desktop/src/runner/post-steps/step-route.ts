import { isOneOf, isRecord, isText } from '@vellora/records/core/parsed.ts'
import { asSentence, sentence } from '@vellora/records/core/sentence.ts'
import { STEP_SAVE_REFUSALS, stepSaveRefusalText } from '@vellora/records/making/step-results.ts'
import { isPostState } from '@vellora/records/posts/post-states.ts'
import { onlineAnswered } from '../../session/failure-sentences.ts'
import { LibraryCacheError } from '../../session/library-cache-error.ts'
import type { OnlineAnswered } from '../../session/online-service.ts'
import { MAKES_ITS_POSTS } from '../../session/version-path.ts'

const POST_GONE = 'The Post is not there any more, so the results of its steps are not kept online.'

/** Whether a refusal says that the Post is no longer this Computer's to make. */
export function isNotOursToMake(refusal: string): boolean {
  const saysSo = [
    stepSaveRefusalText('not_maker', null),
    stepSaveRefusalText('not_making', 'unclaimed'),
    stepSaveRefusalText('not_making', 'expired'),
    stepSaveRefusalText('not_making', 'needs_approval'),
    POST_GONE,
  ].includes(refusal)
  // Its Maker left the Page, or only looks on now.
  return saysSo || refusal.startsWith(MAKES_ITS_POSTS)
}

/** What a call to one of the routes of a Version's steps says of its refusals. */
export function stepRoute(what: string) {
  return {
    what,
    forbidden: MAKES_ITS_POSTS,
    refusals: { 403: readsNotMaker },
    otherwise: (_: unknown, answer: OnlineAnswered) => stepRouteRefusal(answer, what),
  }
}

/** The failure of an answer that is no success, on the routes of a Version's steps. */
export function stepRouteRefusal({ status, body }: OnlineAnswered, what: string): LibraryCacheError {
  const { error, state } = isRecord(body) ? body : {}
  if (isOneOf(STEP_SAVE_REFUSALS, error)) {
    return new LibraryCacheError(stepSaveRefusalText(error, isPostState(state) ? state : null), false)
  }
  if (status === 404) return new LibraryCacheError(POST_GONE, false)
  if (status === 400) {
    return new LibraryCacheError(
      sentence('The online service did not accept what Vellora sent to {what}.', { what: asSentence(what) }),
      false,
    )
  }
  const code = isText(error) ? ` (${error})` : ''
  const detail = `the online service answered ${status}${code} when Vellora tried to ${what}`
  return onlineAnswered(status, what, false, detail)
}

/** The sentence of a 403 that says the Post is somebody else's to make. */
export function readsNotMaker(body: unknown): string | undefined {
  return isRecord(body) && body.error === 'not_maker' ? stepSaveRefusalText('not_maker', null) : undefined
}
