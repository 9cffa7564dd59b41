/** Enough to see that something else lies under the pointer now. */
const RESTS_MS = 700
const LEAST_MOVE_PX = 3

type ButtonPlaces = ReadonlyMap<HTMLElement, DOMRect>

export function buttonPlaces(list: HTMLElement | null): ButtonPlaces {
  const buttons = list?.querySelectorAll<HTMLElement>('button') ?? []
  return new Map([...buttons].map(button => [button, button.getBoundingClientRect()]))
}

/**
 * A press may be on its way to what was there before, so a button that moved or came takes none from the pointer for a
 * moment. The first buttons of a list take presses at once.
 */
export function restMoved(list: HTMLElement, before: ButtonPlaces): void {
  if (before.size === 0) return
  for (const [button, place] of buttonPlaces(list)) if (!isInPlace(place, before.get(button))) rest(button)
}

function isInPlace(place: DOMRect, before: DOMRect | undefined): boolean {
  if (!before) return false
  return Math.hypot(place.left - before.left, place.top - before.top) < LEAST_MOVE_PX
}

const rests = new WeakMap<HTMLElement, ReturnType<typeof setTimeout>>()

function rest(button: HTMLElement) {
  clearTimeout(rests.get(button))
  button.dataset.resting = ''
  rests.set(
    button,
    setTimeout(() => delete button.dataset.resting, RESTS_MS),
  )
}
