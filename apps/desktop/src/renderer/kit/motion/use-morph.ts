/*
 * Turns a change of a block's content into motion: the block's height, the parts that stay, those
 * that come and those that go are each animated from the last measure to a new one. The measure is
 * refreshed after renders and resizes, so it describes the old layout when a new key arrives. All
 * running animations and ghosts sit in one mutable record, which is emptied before the next morph
 * measures, and when the component unmounts.
 */
import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react'
import { durationToken, ghostOf, tokenText } from './motion-timing.ts'
import { prefersReducedMotion } from './use-reduced-motion.ts'

type Offset = { readonly x: number; readonly y: number }
type PartBox = Offset & { readonly width: number; readonly height: number }
type Measure = { readonly height: number; readonly parts: ReadonlyMap<Element, PartBox> }
type Scrolled = { readonly box: Element; readonly top: number }
type Timing = { readonly duration: number; readonly easing: string; readonly fade: number }

type Morph = {
  measure: Measure | undefined
  height: Animation | undefined
  moves: Map<Element, Animation>
  fades: Animation[]
  ghosts: Set<HTMLElement>
}

const NOWHERE: Offset = { x: 0, y: 0 }

/** Gives the reference of a block that, under a new key, moves from its old height and its parts' old places. */
export function useMorph<Block extends HTMLElement = HTMLDivElement>(key: unknown): RefObject<Block | null> {
  const block = useRef<Block>(null)
  const drawnKey = useRef(key)
  const morph = useRef<Morph>({
    measure: undefined,
    height: undefined,
    moves: new Map(),
    fades: [],
    ghosts: new Set(),
  }).current
  // A shorter block makes the page engine scroll back at once, so the place is noted before it is drawn.
  const scrolled = Object.is(key, drawnKey.current) ? undefined : scrolledAround(block.current)

  useLayoutEffect(() => {
    const element = block.current
    if (!element) return
    const keyChanged = !Object.is(key, drawnKey.current)
    drawnKey.current = key
    // The first drawing has no earlier measure, so it only takes one. Renders under the same key
    // do likewise, which keeps the starting places fresh.
    if (keyChanged && morph.measure && !prefersReducedMotion()) {
      startMorph(element, morph, morph.measure, scrolled)
    } else {
      remeasure(element, morph)
    }
  })

  useEffect(() => {
    const element = block.current
    if (!element) return
    const observer = new ResizeObserver(() => {
      // A height animation resizes the block at each frame; measuring then would be wasted layout.
      if (!morph.height) remeasure(element, morph)
    })
    observer.observe(element)
    return () => {
      observer.disconnect()
      stopMorph(morph)
    }
  }, [morph])

  return block
}

function startMorph(element: HTMLElement, morph: Morph, before: Measure, scrolled: Scrolled | undefined) {
  // What is still moving must be read before `stopMorph`, which drops it to its final place. The
  // new measure must come after, or it would hold passing heights.
  const heightBefore = morph.height ? element.offsetHeight : before.height
  const offsets = new Map([...morph.moves.keys()].map(part => [part, offsetNow(part)]))
  stopMorph(morph)
  const after = measure(element)
  morph.measure = after

  const duration = durationToken(element, '--duration-glide', 400)
  const easing = tokenText(element, '--ease-spring', 'ease-out')
  const timing = { duration, easing, fade: Math.round(duration * 0.6) }
  animateHeight(element, morph, heightBefore, after.height, timing)
  // The height animation now holds the block at its old height, so the box has room again for the
  // scroll position it lost.
  if (scrolled && scrolled.box.scrollTop < scrolled.top) scrolled.box.scrollTop = scrolled.top
  moveParts(element, morph, before, after, offsets, timing)
  fadeNewParts(morph, before, after, timing)
  leaveGhosts(element, morph, before, timing)
}

function stopMorph(morph: Morph) {
  for (const animation of [morph.height, ...morph.moves.values(), ...morph.fades]) animation?.cancel()
  for (const ghost of morph.ghosts) ghost.remove()
  morph.height = undefined
  morph.moves.clear()
  morph.fades = []
  morph.ghosts.clear()
}

function animateHeight(element: HTMLElement, morph: Morph, from: number, to: number, timing: Timing) {
  if (Math.abs(to - from) <= 0.5) return
  const clipped = { overflow: 'hidden', boxSizing: 'border-box' }
  const keyframes = [from, to].map(height => ({ ...clipped, height: `${height}px` }))
  const running = element.animate(keyframes, timing)
  morph.height = running
  running.onfinish = () => {
    // A later morph may have put its own animation here, which must stay.
    if (morph.height === running) morph.height = undefined
  }
}

/** Parts move with their parents, so a part's own way is what its place in its parent changed by. */
function moveParts(
  element: HTMLElement,
  morph: Morph,
  before: Measure,
  after: Measure,
  offsets: ReadonlyMap<Element, Offset>,
  timing: Timing,
) {
  const inParent = ({ parts }: Measure, part: Element): Offset | undefined => {
    const box = parts.get(part)
    const parent =
      part.parentElement === element ? NOWHERE : part.parentElement && parts.get(part.parentElement)
    return box && parent ? { x: box.x - parent.x, y: box.y - parent.y } : undefined
  }
  for (const part of after.parts.keys()) {
    const from = inParent(before, part)
    const to = inParent(after, part)
    // A part without a place in both layouts has no way to go, and `translate` has no effect on
    // inline boxes.
    if (!from || !to || getComputedStyle(part).display === 'inline') continue
    const running = offsets.get(part) ?? NOWHERE
    // The start is the old place plus what was left of an interrupted move, seen from the new
    // place. A part that was at 40, was still 10 off and now lies at 100 starts at 40 + 10 - 100 =
    // -50 and ends at 0.
    const x = from.x + running.x - to.x
    const y = from.y + running.y - to.y
    if (Math.abs(x) < 0.5 && Math.abs(y) < 0.5) continue
    const move = part.animate({ translate: [`${x}px ${y}px`, '0px 0px'] }, timing)
    morph.moves.set(part, move)
    move.onfinish = () => {
      if (morph.moves.get(part) === move) morph.moves.delete(part)
    }
  }
}

function fadeNewParts(morph: Morph, before: Measure, after: Measure, { fade }: Timing) {
  for (const part of after.parts.keys()) {
    const parent = part.parentElement
    // Content inside a new parent appears with that parent; fading it too would apply the opacity
    // twice.
    const parentIsNew = parent && after.parts.has(parent) && !before.parts.has(parent)
    if (before.parts.has(part) || parentIsNew) continue
    // With a duration of 400 the fade takes 240 after a delay of 80. The backwards fill keeps the
    // part unseen during that delay.
    const timing = { duration: fade, delay: fade / 3, fill: 'backwards' } as const
    morph.fades.push(part.animate({ opacity: [0, getComputedStyle(part).opacity] }, timing))
  }
}

function leaveGhosts(element: HTMLElement, morph: Morph, before: Measure, { fade }: Timing) {
  for (const [part, { x, y, width, height }] of before.parts) {
    if (element.contains(part)) continue
    // The ghost of a parent is a deep copy, so it already shows the parts that went with it.
    const parentWentToo = part.parentElement && before.parts.has(part.parentElement)
    const ghost = parentWentToo ? undefined : ghostOf(part)
    if (!ghost) continue
    ghost.dataset.morphGhost = ''
    // Places are measured from the block's outer edge; taking off the border widths makes them
    // count from inside the border.
    Object.assign(ghost.style, {
      left: `${x - element.clientLeft}px`,
      top: `${y - element.clientTop}px`,
      width: `${width}px`,
      height: `${height}px`,
    })
    element.append(ghost)
    morph.ghosts.add(ghost)
    // The forwards fill keeps the ghost transparent until the handler has removed it.
    const fading = ghost.animate({ opacity: [1, 0] }, { duration: fade, fill: 'forwards' })
    fading.onfinish = () => {
      ghost.remove()
      morph.ghosts.delete(ghost)
    }
  }
}

function remeasure(element: HTMLElement, morph: Morph) {
  const fresh = measure(element, morph.moves)
  // While the height animates, the measured one is a passing value, so the height the block is
  // heading for is kept.
  morph.measure = morph.height && morph.measure ? { ...fresh, height: morph.measure.height } : fresh
}

/** The boxes of a block's parts as laid out: without the offsets of those that are still moving. */
function measure(element: HTMLElement, moving: ReadonlyMap<Element, Animation> = new Map()): Measure {
  const origin = element.getBoundingClientRect()
  const parts = new Map<Element, PartBox>()
  const walk = (parent: Element, carried: Offset) => {
    for (const part of parent.children) {
      // Ghosts are children of the block but no part of its content; measured, they would be taken
      // for parts that stay or go.
      if (part instanceof HTMLElement && part.dataset.morphGhost !== undefined) continue
      const own = moving.has(part) ? offsetNow(part) : NOWHERE
      // A moving parent shifts everything inside it, so offsets add up on the way down. With a
      // parent 10 off and a part 5 off, 15 is taken from the part's measured place.
      const offset = { x: carried.x + own.x, y: carried.y + own.y }
      const { left, top, width, height } = part.getBoundingClientRect()
      parts.set(part, { x: left - origin.left - offset.x, y: top - origin.top - offset.y, width, height })
      // The insides of an SVG are not walked: it moves as one part.
      if (part instanceof HTMLElement) walk(part, offset)
    }
  }
  walk(element, NOWHERE)
  return { height: element.offsetHeight, parts }
}

function offsetNow(part: Element): Offset {
  // The computed value is `none` without a move, which parses to NaN, and leaves out the second
  // length when that is zero.
  const [x = 0, y = 0] = getComputedStyle(part).translate.split(' ').map(Number.parseFloat)
  return Number.isNaN(x) ? NOWHERE : { x, y }
}

function scrolledAround(element: Element | null): Scrolled | undefined {
  for (let box = element?.parentElement; box; box = box.parentElement) {
    // Finds the nearest ancestor whose content overflows and is not simply left visible.
    if (box.scrollHeight > box.clientHeight && getComputedStyle(box).overflowY !== 'visible') {
      return { box, top: box.scrollTop }
    }
  }
  return undefined
}
