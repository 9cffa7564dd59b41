import { t } from '../core/words.ts'
import { canRetryStepNow, retryStepRefusalText, type SheetFailure } from '../making/making-failure.ts'
import { ORDER_AGAIN_LABEL, orderAgainNote } from '../making/paid/paid-order-check.ts'
import { WORKING_FILES_DAYS, workingFilesAreDue } from '../making/working-files.ts'
import { stepName } from '../recipes/step-name.ts'
import { capAmount, footButton, type PostSheetFoot, primaryButton } from './post-sheet-buttons.ts'

/** A clause; its end says where the Post is made. */
export const filesDeleted = `Its working files were deleted ${WORKING_FILES_DAYS} days after it failed, so Retry step makes the whole Post again`

/** What can be done about a Post that failed in making. */
export function failureActions(failure: SheetFailure, now?: number): PostSheetFoot {
  const { kind, maker, slotCame } = failure
  if (maker === 'gone') {
    return { buttons: [], note: t('Its Maker is no longer on this Page, so nobody can make it again.') }
  }
  if (kind === 'may_have_charged') return orderAgain(failure)
  if (slotCame) return { buttons: [retryStep(true)], note: slotCameText() }
  return kind === 'credit_cap'
    ? afterCreditCap(failure, retryNote(failure, now))
    : { buttons: [retryStep()], note: retryNote(failure, now) }
}

function orderAgain({ maker, tool, slotCame }: SheetFailure): PostSheetFoot {
  if (maker !== 'you') {
    return { buttons: [], note: t('Only its Maker can order it again, on their computer.') }
  }
  const button = primaryButton('order_again', t(ORDER_AGAIN_LABEL), { icon: 'redo', disabled: slotCame })
  if (slotCame) return { buttons: [button], note: slotCameText() }
  return {
    buttons: [button],
    note: tool === null ? t('The tool charges for it again if it made the first.') : orderAgainNote(tool),
  }
}

function afterCreditCap(failure: SheetFailure, note: string): PostSheetFoot {
  const { tool, cap, creditCap, step } = failure
  const raiseCap = t('Raise Credit cap')
  if (cap === null || canRetryStepNow(failure, creditCap)) {
    return {
      buttons: [retryStep(), footButton('raise_cap', raiseCap)],
      note: t('The Credit cap is now {capAmount}. {made}', {
        capAmount: capAmount(tool, creditCap),
        made: note,
      }),
    }
  }
  return {
    buttons: [
      primaryButton('raise_cap', raiseCap),
      footButton('retry_step', t('Retry step'), { icon: 'redo', disabled: true }),
    ],
    note: t('Raise the Credit cap first: {step} stopped at {cap} and would stop at the same call again.', {
      step: stepName(step),
      cap: capAmount(tool, cap),
    }),
  }
}

/** What Retry step makes. */
function retryNote({ maker, at, step, remake }: SheetFailure, now: number | undefined): string {
  const onTheirs = maker === 'you' ? '' : t(", on its Maker's computer")
  if (now !== undefined && workingFilesAreDue(at, now)) return `${t(filesDeleted)}${onTheirs}.`
  return remake === undefined
    ? t('Makes only {step} again{onTheirs}. The steps that finished are kept.', {
        step: stepName(step),
        onTheirs,
      })
    : t('Makes {step} again{onTheirs}, and the steps after it.', { step: stepName(remake), onTheirs })
}

function retryStep(disabled = false) {
  return primaryButton('retry_step', t('Retry step'), { icon: 'redo', disabled })
}

function slotCameText(): string {
  return retryStepRefusalText('slot_came', 'failed')
}
