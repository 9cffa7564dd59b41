const PRESSABLE = 'a, button, input, label, select, summary, textarea, [role], [tabindex]'
const DIALOG = '[role="dialog"], [role="alertdialog"]'
/** The halves of a double click are closer together. */
const OWN_PRESS_MS = 200

/** A press, with what was around its target: that may be gone by the next one. */
type Press = { readonly target: Element | null; readonly around: readonly Element[]; readonly at: number }

/**
 * Lets the later presses of a double or triple click press only what the first one pressed. They would otherwise fall on
 * a dialog that the first one opened, or on what lies under one that it closed. What the first one unfolded stays so.
 */
export function guardDoubleClicks(): void {
  let last: Press = { target: null, around: [], at: 0 }

  function onPress(event: MouseEvent) {
    const target = event.target instanceof Element ? (event.target.closest(PRESSABLE) ?? event.target) : null
    const press = { target, around: ancestorsOf(target), at: event.timeStamp }
    const isOwn = event.detail < 2 || isNextCross(press, last)
    if (event.type === 'mousedown') last = isOwn ? press : { ...last, at: press.at }
    if (isOwn || (target === last.target && !target?.ariaExpanded)) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }

  window.addEventListener('mousedown', onPress, true)
  window.addEventListener('click', onPress, true)
}

/** Whoever clears a row presses one small cross after another, as each comes to where the last one was. */
function isNextCross({ target, around, at }: Press, last: Press): boolean {
  if (!last.target || last.target.isConnected || at - last.at < OWN_PRESS_MS) return false
  const row = last.around.find(element => element.isConnected)
  const isInRow =
    row !== undefined && around.includes(row) && dialogAmong(around) === dialogAmong(last.around)
  const areCrosses = [target, last.target].every(element => element?.matches('[data-removes]'))
  return isInRow && areCrosses && target?.className === last.target.className
}

const dialogAmong = (elements: readonly Element[]) => elements.find(element => element.matches(DIALOG))

function ancestorsOf(element: Element | null): readonly Element[] {
  const parent = element?.parentElement
  return parent ? [parent, ...ancestorsOf(parent)] : []
}
