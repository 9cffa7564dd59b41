const PRESSABLE = 'a, button, input, label, select, summary, textarea, [role], [tabindex]'

/**
 * Lets the second half of a double click press only what the first half pressed. It would otherwise fall on a dialog
 * that the first half opened, or on what lies under one that it closed.
 */
export function guardDoubleClicks(): void {
  let pressed: EventTarget | null = null

  function onPress(event: MouseEvent) {
    const target = event.target instanceof Element ? (event.target.closest(PRESSABLE) ?? event.target) : null
    if (event.type === 'mousedown' && event.detail === 1) pressed = target
    if (event.detail !== 2 || target === pressed) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }

  window.addEventListener('mousedown', onPress, true)
  window.addEventListener('click', onPress, true)
}
