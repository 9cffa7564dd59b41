type Press = Pick<KeyboardEvent, 'key' | 'timeStamp' | 'ctrlKey' | 'metaKey' | 'altKey' | 'preventDefault'>

/** After this long, another name begins. */
const PAUSE_MS = 1000

let typed = ''
let typedAt = 0

/** Focuses and returns the next item whose name begins with what is being typed, as the system's own lists do. */
export function focusTyped<Item extends HTMLElement>(
  event: Press,
  items: readonly Item[],
  nameOf: (item: Item) => string | null | undefined,
): Item | undefined {
  const { key, timeStamp, ctrlKey, metaKey, altKey } = event
  const goesOn = timeStamp - typedAt < PAUSE_MS
  if (key.length !== 1 || ctrlKey || metaKey || altKey || (key === ' ' && !goesOn)) return undefined
  event.preventDefault()
  typed = (goesOn ? typed : '') + key.toLocaleLowerCase()
  typedAt = timeStamp
  // The same letter again goes on to the next name with it.
  const [first = ''] = typed
  const isOneLetter = typed === first.repeat(typed.length)
  const sought = isOneLetter ? first : typed
  const from = items.findIndex(item => item.matches(':focus')) + (isOneLetter ? 1 : 0)
  const found = [...items.slice(Math.max(0, from)), ...items.slice(0, Math.max(0, from))].find(item =>
    nameOf(item)?.toLocaleLowerCase().startsWith(sought),
  )
  found?.focus()
  return found
}
