import type { ManualMakingState, ManualRefusal } from '@vellora/records/making/manual/manual-making-state.ts'
import { answered } from '../../kit/state/reader.ts'
import { usePushed } from '../../kit/state/use-pushed.ts'
import { type ActionPage, runListedAction } from '../../shared/listed-action.ts'

export type ManualMakingControl = ReturnType<typeof useManualMaking>

const CLOSED: ManualMakingState = { phase: 'closed' }

/** Follows the keeper's state, and gives one press for each of its operations. No press rejects. */
export function useManualMaking(pageOf: (pageId: string) => ActionPage | undefined) {
  const api = window.vellora.manualMaking
  const state = usePushed({ read: api.state, onChange: api.onChange }) ?? CLOSED
  const openPage = state.phase === 'open' ? state.session.pageId : undefined

  /** With an `action`, the Action list checks the person's access first. Who the Maker is, the service checks. */
  function press<Args extends readonly unknown[], Answer>(
    call: (...args: Args) => Promise<Answer>,
    action?: string,
    pageId = openPage,
  ) {
    return async (...args: Args): Promise<Answer | ManualRefusal> => {
      const send = async () => ({ ok: true, value: await call(...args) }) as const
      const page = pageId === undefined ? undefined : pageOf(pageId)
      const answer = await answered(() =>
        action && page ? runListedAction(action, { ...page, isMaker: true }, send) : send(),
      )
      return answer.ok ? answer.value : answer
    }
  }

  return {
    state,
    open: (pageId: string, postId: string, pickUp: boolean) =>
      press(api.open, pickUp ? undefined : 'manual_making_start', pageId)(pageId, postId, pickUp),
    close: press(api.close),
    looksGood: press(api.looksGood, 'manual_making'),
    edit: press(api.edit, 'manual_making'),
    change: press(api.change, 'manual_making'),
    tryAgain: press(api.tryAgain, 'manual_making'),
    stop: press(api.stop, 'manual_making'),
    pick: press(api.pick, 'manual_making'),
    makePaid: press(api.makePaid, 'manual_making_paid'),
    runChecks: press(api.runChecks, 'manual_making'),
    finish: press(api.finish, 'manual_making_finish'),
    recheck: press(api.recheck),
    labelAiMade: press(api.labelAiMade, 'manual_making'),
    chooseVideo: press(api.chooseVideo, 'manual_making'),
    uploadVideo: press(api.uploadVideo, 'manual_making'),
    makeStepsInstead: press(api.makeStepsInstead, 'manual_making'),
  }
}
