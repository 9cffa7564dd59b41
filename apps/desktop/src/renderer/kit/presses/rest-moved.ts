import { LATE_PRESS_MS } from './late-press.ts'

/** What changes within this time of a person's own press in a list came of that. */
const OWN_CHANGE_MS = 1000
const LEAST_MOVE_PX = 3
/** What takes presses without being a button says so. */
const PRESSED = 'button, [data-presses]'

type ButtonPlaces = ReadonlyMap<HTMLElement, DOMRect>

const pressedAt = new WeakMap<HTMLElement, number>()
const rests = new WeakMap<HTMLElement, ReturnType<typeof setTimeout>>()

export function buttonPlaces(list: HTMLElement | null): ButtonPlaces {
  const buttons = list?.querySelectorAll<HTMLElement>(PRESSED) ?? []
  return new Map([...buttons].map(button => [button, button.getBoundingClientRect()]))
}

/**
 * A press may be on its way to what was there before, so a button that moved or came takes none from the pointer for a
 * moment. The first buttons of a list take presses at once, and so do those that the person's own press brought.
 */
export function restMoved(list: HTMLElement, before: ButtonPlaces): void {
  if (before.size === 0 || performance.now() - (pressedAt.get(list) ?? -OWN_CHANGE_MS) < OWN_CHANGE_MS) return
  for (const [button, place] of buttonPlaces(list)) if (!isInPlace(place, before.get(button))) rest(button)
}

/** A resting button lets a press through, which is not meant for what lies under it either. */
export function holdRestingPresses(list: HTMLElement): () => void {
  function onClick(event: MouseEvent) {
    const resting = [...list.querySelectorAll('[data-resting]')]
    if (resting.some(button => isOver(event, button))) event.stopPropagation()
    else pressedAt.set(list, performance.now())
  }
  list.addEventListener('click', onClick, true)
  return () => list.removeEventListener('click', onClick, true)
}

function isInPlace(place: DOMRect, before: DOMRect | undefined): boolean {
  if (!before) return false
  return Math.hypot(place.left - before.left, place.top - before.top) < LEAST_MOVE_PX
}

function isOver({ clientX, clientY }: MouseEvent, button: Element): boolean {
  const { left, right, top, bottom } = button.getBoundingClientRect()
  return clientX >= left && clientX < right && clientY >= top && clientY < bottom
}

function rest(button: HTMLElement) {
  clearTimeout(rests.get(button))
  button.dataset.resting = ''
  rests.set(
    button,
    setTimeout(() => delete button.dataset.resting, LATE_PRESS_MS),
  )
}
