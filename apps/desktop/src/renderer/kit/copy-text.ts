import { t } from '@vellora/records/core/words.ts'

/** Puts a text on the clipboard; fails when the system refuses it. */
export async function copyText(text: string): Promise<void> {
  try {
    await navigator.clipboard.writeText(text)
  } catch {
    if (!copyBySelection(text)) throw new Error(t('The clipboard refused the text.'))
  }
}

function copyBySelection(text: string): boolean {
  const holder = document.createElement('textarea')
  holder.value = text
  holder.readOnly = true
  holder.style.cssText = 'position: fixed; opacity: 0; pointer-events: none'
  const focused = document.activeElement
  document.body.append(holder)
  try {
    holder.select()
    return document.execCommand('copy')
  } finally {
    holder.remove()
    if (focused instanceof HTMLElement) focused.focus({ preventScroll: true })
  }
}
