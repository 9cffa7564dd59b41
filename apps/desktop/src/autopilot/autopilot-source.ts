/*
 * Turns the app's questions about Autopilot and the evening OK into requests to the online
 * service, and the answers into typed records or worded errors. The methods share one
 * `onlineCalls`, made from the given dependencies, and keep no state of their own between calls.
 * Each names its own sentence for a forbidden call and, where it needs them, refusals by HTTP
 * status. Calls about one Pipeline carry the Page and Pipeline in the path; the `/computer` calls
 * carry neither there, so the sign-in has to stand for the Computer.
 */
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import {
  type AutopilotOn,
  type AutopilotPickUps,
  readAutopilotPickUps,
  readSwitchOnRefused,
  switchOnRefusalText,
} from '@vellora/records/making/autopilot.ts'
import type { AutopilotOk } from '@vellora/records/making/autopilot-cost.ts'
import { readSwitchRefused } from '@vellora/records/making/manual/manual-switch.ts'
import {
  eveningOkRefusalText,
  readEveningOkRefused,
  readEveningPickUp,
} from '@vellora/records/making/pick-up.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { onlineCalls, PIPELINE_GONE, type Refusals } from '../session/online-calls.ts'
import { mayReadLater } from '../session/unreadable-answer.ts'

/**
 * The methods that return nothing report success by resolving; a refusal arrives as a rejection
 * whose message is meant for a person.
 */
export type AutopilotSource = {
  readonly isOpen: () => Promise<boolean>
  readonly switchOn: (pageId: string, pipelineId: string, ok: AutopilotOk) => Promise<void>
  /** Who holds the evening OK. */
  readonly evening: (pageId: string, pipelineId: string) => Promise<AutopilotOn | null>
  /**
   * Resolves to the holder that the service names in its answer, or to null if the answer names
   * nobody or cannot be read.
   */
  readonly sayEveningOk: (pageId: string, pipelineId: string, ok: AutopilotOk) => Promise<AutopilotOn | null>
  readonly takeBackEveningOk: (pageId: string, pipelineId: string) => Promise<void>
  /** What this Computer is to pick up now. */
  readonly pickUps: () => Promise<AutopilotPickUps>
  /** Tells of all of this Computer's Pipelines that wait for an OK to a higher cost. */
  readonly tellWaiting: (pipelineIds: readonly string[]) => Promise<void>
}

/**
 * Shared by the calls about one Pipeline, so that a 404 is worded the same whether it is read or
 * changed.
 */
const GONE = { 404: PIPELINE_GONE }

/** `refusalOf` words the refusals that it knows; any other is `changed`, and worth another try. */
function okRefusals(refusalOf: (body: unknown) => string | null, changed: string): Refusals {
  // A 409 has several causes, and only its body tells them apart. If `refusalOf` knows the body,
  // its sentence is used; if it returns null, the caller's `changed` sentence becomes a
  // `LibraryCacheError` instead. `refusalOf` must therefore return null, not an empty sentence,
  // for a body that it does not know, because `??` lets an empty string through.
  return {
    ...GONE,
    400: () => new LibraryCacheError('Vellora could not read the cost it was to say OK to. Try again.', true),
    409: body => refusalOf(body) ?? new LibraryCacheError(changed, true),
  }
}

export function onlineAutopilot(deps: SourceDependencies): AutopilotSource {
  const online = onlineCalls(deps)

  return {
    async isOpen() {
      const { body } = await online.send({
        method: 'GET',
        path: '/autopilot',
        what: 'see whether Autopilot is open',
        forbidden: 'This sign-in may not ask that',
      })
      // Only a literal `true` counts as open; a missing field or another value, such as the string
      // "true", reads as closed.
      return fieldsOf(body).open === true
    },

    async switchOn(pageId, pipelineId, ok) {
      // The answer's body is not read: that the request went through is all the caller learns.
      // Whoever needs the new standing has to ask for the Pipeline again.
      await online.send({
        method: 'POST',
        path: `/pages/${pageId}/pipelines/${pipelineId}/autopilot`,
        json: { ok },
        expires: true,
        what: 'switch Autopilot on',
        forbidden: 'Only an Editor or a Manager of the Page can switch Autopilot on',
        refusals: okRefusals(
          switchOnRefusal,
          'Autopilot changed while you were looking. Look at the Pipeline again.',
        ),
      })
    },

    async evening(pageId, pipelineId) {
      const { body } = await online.send({
        method: 'GET',
        path: eveningPath(pageId, pipelineId),
        what: "read who picks this Pipeline's Posts up in the evening",
        forbidden: 'This sign-in may not see this Page',
        refusals: GONE,
      })
      // The reader has three outcomes: a holder, null when nobody holds the OK, and undefined when
      // the answer makes no sense. The test must be against undefined, since a plain truth test
      // would turn the ordinary "nobody" into an error.
      const holder = readEveningPickUp(body)
      if (holder !== undefined) return holder
      throw new LibraryCacheError(
        "The online service sent something that is not who picks this Pipeline's Posts up in the evening.",
        true,
      )
    },

    async sayEveningOk(pageId, pipelineId, ok) {
      const { body } = await online.send({
        method: 'POST',
        path: eveningPath(pageId, pipelineId),
        json: { ok },
        expires: true,
        what: 'say OK to picking Posts up by themselves',
        forbidden: 'Only an Editor or a Manager of the Page can say OK to picking Posts up by themselves',
        refusals: okRefusals(
          eveningRefusal,
          'The Pipeline changed while you were looking. Look at it again.',
        ),
      })
      // Unlike `evening`, an unreadable answer does not throw here: the request itself has already
      // been accepted by now, so undefined is folded into null.
      return readEveningPickUp(body) ?? null
    },

    async takeBackEveningOk(pageId, pipelineId) {
      await online.send({
        method: 'DELETE',
        path: eveningPath(pageId, pipelineId),
        what: 'take the evening OK back',
        forbidden: 'Only an Editor or a Manager of the Page can take the OK back',
        refusals: GONE,
      })
    },

    // Goes through `read` rather than `send`, handing over the reader for the body and what to do
    // with an answer that cannot be read. The 409 is a fixed sentence, as it has one meaning here
    // and its body need not be looked at.
    pickUps: () =>
      online.read(
        {
          method: 'GET',
          path: '/computer/autopilot',
          what: 'read what Autopilot has to make',
          forbidden: 'This sign-in may not make Posts',
          refusals: {
            409: "This sign-in is not a computer's, so Vellora cannot read what Autopilot makes. Sign in again.",
          },
        },
        readAutopilotPickUps,
        mayReadLater('a list of Autopilot Pipelines'),
      ),

    async tellWaiting(pipelineIds) {
      // The ids travel in the body because one call covers Pipelines of several Pages, and no Page
      // is named.
      await online.send({
        method: 'POST',
        path: '/computer/autopilot/waiting',
        json: { pipelineIds },
        what: 'say which Pipelines wait for an OK',
        forbidden: 'This sign-in may not make Posts',
      })
    },
  }
}

/**
 * One address serves all three evening calls; GET reads the holder, POST says OK and DELETE takes
 * it back.
 */
function eveningPath(pageId: string, pipelineId: string): string {
  return `/pages/${pageId}/pipelines/${pipelineId}/evening-pick-up`
}

function switchOnRefusal(body: unknown): string | null {
  // A 409 to switching on comes in two shapes, each with its own reader. A Post being made by hand
  // is looked for first and has a fixed sentence; otherwise the second reader supplies the refusal
  // and the facts its sentence needs.
  if (readSwitchRefused(body))
    return 'A Post of this Pipeline is being made by hand. Finish it or let it go, then switch Autopilot on.'
  const refused = readSwitchOnRefused(body)
  return refused && switchOnRefusalText(refused.refusal, refused)
}

function eveningRefusal(body: unknown): string | null {
  const refused = readEveningOkRefused(body)
  // A null from the reader passes straight through `&&`, which is what makes `okRefusals` fall
  // back to its `changed` sentence.
  return refused && eveningOkRefusalText(refused.refusal, refused.maker)
}
