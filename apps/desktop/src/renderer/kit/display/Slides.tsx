import {
  type ComponentProps,
  type ElementType,
  type Ref,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
} from 'react'
import { classNames } from '../class-names.ts'
import { afterAnimations, ghostOf } from '../motion/motion-timing.ts'
import { buttonPlaces, holdRestingPresses, restMoved } from '../presses/rest-moved.ts'

type SlidesProps = Omit<ComponentProps<'div'>, 'ref'> & {
  readonly as?: ElementType
  /** Whether the items are those to show; nothing moves before. */
  readonly ready?: boolean
  /** Whether the first items arrive, too. */
  readonly arriveFirst?: boolean
  /** What the container shows; when that changes, nothing moves. */
  readonly view?: unknown
  /** Others change the items while a person aims at one, so that a button which moved takes no press for a moment. */
  readonly othersChange?: boolean
  readonly elementRef?: Ref<HTMLElement>
}

type Place = {
  readonly element: HTMLElement
  readonly left: number
  readonly top: number
  readonly width: number
  readonly height: number
  readonly inWindow: boolean
}

type Places = ReadonlyMap<string, Place>

const NOWHERE: Places = new Map()

/** A container whose items slide to their new places. Each that takes part carries its key in `data-slide`. */
export function Slides({
  as: Element = 'div',
  ready = true,
  arriveFirst = false,
  view,
  othersChange = false,
  elementRef,
  className,
  ...rest
}: SlidesProps) {
  const container = useRef<HTMLElement>(null)
  const last = useRef<{ readonly ready: boolean; readonly view: unknown }>(undefined)
  const isPainted = useRef(false)
  const mayMove = isPainted.current && Object.is(last.current?.view, view)
  // The page still shows the items as they were before this update. Until it has shown any, nothing is measured: that
  // would hold up their first picture.
  const before = mayMove ? placesIn(container.current) : NOWHERE
  const buttonsBefore = buttonPlaces(othersChange && mayMove ? container.current : null)

  useLayoutEffect(() => {
    const frame = requestAnimationFrame(() => {
      isPainted.current = true
    })
    return () => cancelAnimationFrame(frame)
  }, [])
  useEffect(() => {
    if (othersChange && container.current) return holdRestingPresses(container.current)
  }, [othersChange])
  useImperativeHandle<HTMLElement | null, HTMLElement | null>(elementRef, () => container.current, [])

  useLayoutEffect(() => {
    const previous = isPainted.current ? last.current : undefined
    last.current = { ready, view }
    if (!container.current || !ready) return
    if (!previous?.ready) {
      if (arriveFirst) arrive(inReadingOrder(placesIn(container.current)))
    } else if (Object.is(previous.view, view)) {
      restMoved(container.current, buttonsBefore)
      moveOn(container.current, before)
    }
  })

  return <Element {...rest} ref={container} className={classNames('vl-slides', className)} />
}

function moveOn(container: HTMLElement, before: Places) {
  for (const { element } of before.values()) clearMark(element)
  const after = placesIn(container)
  const came = [...after].filter(([key, place]) => !before.has(key) && place.inWindow)
  const gone = [...before].filter(([key, place]) => !after.has(key) && place.inWindow)
  const stayed = [...after].filter(([key]) => before.has(key))
  if (stayed.length === 0 && came.length > 0 && gone.length > 0) return

  for (const [key, place] of stayed) slide(before.get(key), place)
  for (const [, place] of gone) if (!place.element.isConnected) leaveGhost(container, place)
  arrive(came.map(([, place]) => place))
}

function slide(from: Place | undefined, to: Place) {
  if (!from || !(from.inWindow || to.inWindow)) return
  const across = from.left - to.left
  const down = from.top - to.top
  if (Math.abs(across) < 1 && Math.abs(down) < 1) return
  mark(to.element, 'sliding', { '--slide-x': `${across}px`, '--slide-y': `${down}px` })
}

function arrive(places: readonly Place[]) {
  for (const [index, { element }] of places.entries()) mark(element, 'slideIn', { '--i': String(index) })
}

const markClearings = new WeakMap<HTMLElement, () => void>()

/** Marks an item for the style sheet to move, until its own animation has ended: not those inside it. */
function mark(
  element: HTMLElement,
  name: 'sliding' | 'slideIn',
  properties: Readonly<Record<string, string>>,
) {
  clearMark(element)
  for (const [property, value] of Object.entries(properties)) element.style.setProperty(property, value)
  element.dataset[name] = ''
  const waiting = new AbortController()
  markClearings.set(element, () => {
    waiting.abort()
    delete element.dataset[name]
    for (const property of Object.keys(properties)) element.style.removeProperty(property)
  })
  afterAnimations([element], () => waiting.signal.aborted || clearMark(element), { subtree: false })
}

function clearMark(element: HTMLElement) {
  markClearings.get(element)?.()
  markClearings.delete(element)
}

function leaveGhost(container: HTMLElement, { element, left, top, width, height }: Place) {
  const ghost = ghostOf(element)
  if (!ghost) return
  delete ghost.dataset.slide
  ghost.dataset.slideGone = ''
  Object.assign(ghost.style, {
    left: `${left}px`,
    top: `${top}px`,
    width: `${width}px`,
    height: `${height}px`,
  })
  container.append(ghost)
  afterAnimations([ghost], () => ghost.remove(), { subtree: false })
}

function placesIn(container: HTMLElement | null): Places {
  const places = new Map<string, Place>()
  if (!container) return places
  const origin = container.getBoundingClientRect()
  for (const element of container.querySelectorAll<HTMLElement>('[data-slide]')) {
    if (element.closest('.vl-slides') !== container) continue
    const key = element.dataset.slide
    const box = element.getBoundingClientRect()
    if (key === undefined || (box.width === 0 && box.height === 0)) continue
    places.set(key, {
      element,
      left: box.left - origin.left - container.clientLeft + container.scrollLeft,
      top: box.top - origin.top - container.clientTop + container.scrollTop,
      width: box.width,
      height: box.height,
      inWindow: box.right > 0 && box.bottom > 0 && box.left < innerWidth && box.top < innerHeight,
    })
  }
  return places
}

function inReadingOrder(places: Places): Place[] {
  const toward = document.documentElement.dir === 'rtl' ? -1 : 1
  return [...places.values()]
    .filter(place => place.inWindow)
    .sort((one, other) => one.top - other.top || toward * (one.left - other.left))
}
