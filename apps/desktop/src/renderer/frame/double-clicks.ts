const PRESSABLE = 'a, button, input, label, select, summary, textarea, [role], [tabindex]'

/**
 * Lets the later presses of a double or triple click press only what the first one pressed. They would otherwise fall on
 * a dialog that the first one opened, or on what lies under one that it closed. What the first one unfolded stays so.
 */
export function guardDoubleClicks(): void {
  let pressed: Element | null = null

  function onPress(event: MouseEvent) {
    const target = event.target instanceof Element ? (event.target.closest(PRESSABLE) ?? event.target) : null
    if (event.type === 'mousedown' && event.detail === 1) pressed = target
    if (event.detail < 2 || (target === pressed && !target?.ariaExpanded)) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }

  window.addEventListener('mousedown', onPress, true)
  window.addEventListener('click', onPress, true)
}
