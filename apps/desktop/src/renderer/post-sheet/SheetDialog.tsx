import { type ComponentProps, useEffect } from 'react'
import { Dialog } from '../kit/layers/Dialog.tsx'

/** A dialog of the Post sheet. The button that opened it may be gone when it closes: then the sheet takes the focus. */
export function SheetDialog(props: ComponentProps<typeof Dialog>) {
  useEffect(() => () => void requestAnimationFrame(focusSheetIfLost), [])
  return <Dialog {...props} />
}

/** An open dialog comes before the sheet behind it. */
export function focusSheetIfLost(): void {
  for (const selector of ['.vl-dialog', '.ps-sheet']) {
    if (document.activeElement === document.body) document.querySelector<HTMLElement>(selector)?.focus()
  }
}
