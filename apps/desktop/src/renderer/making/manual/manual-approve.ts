import { t } from '@vellora/records/core/words.ts'
import { blankLine } from '@vellora/records/making/manual/manual-fields.ts'
import { stepName } from '@vellora/records/recipes/step-name.ts'
import { blanksIn, type ManualPart, manualPartsOf } from './manual-parts.ts'
import type { ManualScreen } from './manual-screen-state.ts'

/** These three match the animations in StepCard.css. */
const CHECK_MS = 240
const HOLD_MS = 160
const LEAVE_MS = 180
const LEAVE_MARGIN_MS = 120

/** Approves the shown part of the step that waits for its OK, or all its parts. The last one OKs the step. */
export async function approveCard(screen: ManualScreen, part: ManualPart, all: boolean): Promise<void> {
  const { session, wait, control } = screen
  const step = session.view.steps.find(({ state }) => state === 'judge')
  if (!step) return
  if (wait.why) return wait.tell(wait.why)
  const fields = screen.fieldsOf(step.id)
  const parts = manualPartsOf(fields)
  const blanks = blanksIn(all ? parts : [part], fields)
  if (blanks.length > 0) return wait.tell(blankLine(blanks))

  const finishes = all || screen.unapprovedParts(step.id).every(({ id }) => id === part.id)
  // Also a part's edits are saved at once: the parts after it may be made from them.
  if (finishes && screen.holdsEdits()) return
  if (!(await screen.save(step.id))) return
  const approving = { step: step.id, part: part.id, finishes }
  if (finishes) screen.setChanging(undefined)
  screen.setApproving({ ...approving, leaving: false })
  await new Promise(resolve => setTimeout(resolve, CHECK_MS + HOLD_MS))
  screen.setApproving({ ...approving, leaving: true })
  await waitForCardLeave()

  if (!finishes) {
    screen.setApproved(step.id, [part], true)
    screen.announce(t('{label} approved.', { label: part.label }))
  } else if (await screen.run(() => control.looksGood(step.id))) {
    screen.setApproved(step.id, parts, true)
    screen.announce(t('{name} approved.', { name: stepName(step.name) }))
  }
  screen.setApproving(undefined)
}

/** Also settles when no animation runs, as in a hidden window. */
export async function waitForCardLeave(): Promise<void> {
  const { promise, resolve } = Promise.withResolvers<void>()
  const listening = new AbortController()
  const timer = setTimeout(resolve, LEAVE_MS + LEAVE_MARGIN_MS)
  for (const type of ['animationend', 'animationcancel'] as const) {
    document.addEventListener(
      type,
      ({ animationName }) => animationName.startsWith('mk-leave') && resolve(),
      {
        signal: listening.signal,
      },
    )
  }
  await promise
  clearTimeout(timer)
  listening.abort()
}
