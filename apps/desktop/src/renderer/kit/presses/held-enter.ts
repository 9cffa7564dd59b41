/** Lets an Enter that is held down press once. Each repeat would press whatever that press has brought. */
export function guardHeldEnter(): void {
  window.addEventListener(
    'keydown',
    event => {
      // Writing goes on with new lines.
      if (event.key !== 'Enter' || !event.repeat || event.target instanceof HTMLTextAreaElement) return
      event.preventDefault()
      event.stopImmediatePropagation()
    },
    true,
  )
}
