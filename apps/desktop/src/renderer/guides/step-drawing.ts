import { isRightToLeft } from '../kit/focus/presses.ts'
import { type Box, boxOf, centreOf, clampPoint, grown, type Point, sharedBox, unionOf } from './boxes.ts'
import type { ShownStep } from './guide-steps.ts'
import { guideTargetBox, scrollerOf, scrollTargetsIntoView, visibleTextBoxes } from './guide-target-box.ts'
import { findGuideTargets } from './guide-targets.ts'
import { type NoteSize, placeNote, placeNotes } from './note-placement.ts'
import { type Arrow, arrowEndOnLoop, handArrow, pathThrough, roughLoop, shapeOf } from './pencil-lines.ts'

const ROOM_MARGIN = 16
const LIT_MARGIN = 6
const LOOP_MARGIN = 13
const CONTROLS_MARGIN = 24

/** One step, measured against the screen as it stands. */
export type StepDrawing = {
  readonly lit: Box
  readonly loop: string
  readonly arrows: readonly Arrow[]
  /** The step's own note, then its parts' notes. */
  readonly notes: readonly Point[]
  /** The controls stand at the foot unless the target does. */
  readonly controlsOnTop: boolean
}

type Drawn = {
  readonly overlay: Element
  readonly notes: readonly HTMLElement[]
  readonly controls: HTMLElement
}

/** Brings the step's target into view and works out its drawing; `undefined` when the target has gone. */
export function drawStep(
  step: ShownStep,
  seed: number,
  { overlay, notes, controls }: Drawn,
): StepDrawing | undefined {
  const screen = { x: 0, y: 0, w: window.innerWidth, h: window.innerHeight }
  scrollTargetsIntoView(findGuideTargets(step.target), screen)
  const target = shownBox(step.target, grown(screen, -LOOP_MARGIN / 2))
  const [headSize, ...partSizes] = notes.map(sizeOf)
  if (!target || !headSize) return undefined

  const room = grown(screen, -ROOM_MARGIN)
  const lit = grown(target, LIT_MARGIN)
  const drawn = sharedBox(grown(target, LOOP_MARGIN), grown(screen, -3)) ?? target
  const shape = shapeOf(drawn)
  const loop = { shape, points: roughLoop(shape, seed) }
  const bar = { x: (screen.w - controls.offsetWidth) / 2, w: controls.offsetWidth, h: controls.offsetHeight }
  const atFoot = { ...bar, y: screen.h - CONTROLS_MARGIN - bar.h }
  const controlsOnTop = sharedBox(atFoot, drawn) !== undefined && drawn.y > 2 * CONTROLS_MARGIN + bar.h
  const avoid = [controlsOnTop ? { ...bar, y: CONTROLS_MARGIN } : atFoot]
  const common = { lit, loop: pathThrough(loop.points), controlsOnTop }
  // Aimed at the nearest stretch of a long target, not at its far middle.
  const aim = (at: Box, from: Point) => clampPoint(grown(at, -Math.min(at.w, at.h) / 2), from)

  if (!step.parts?.length) {
    const words = visibleTextBoxes(screen, [overlay])
    const note = placeNote(target, headSize, room, { avoid, drawn, lit, words, rightToLeft: isRightToLeft() })
    const end = arrowEndOnLoop(loop, note.from, aim(target, note.from))
    return { ...common, notes: [note], arrows: [handArrow(note.from, end, seed, room)] }
  }
  const things = step.parts.map(part => (part.target && shownBox(part.target, screen)) || target)
  const { head, parts } = placeNotes(drawn, things, headSize, partSizes, room, avoid)
  const arrows = parts.map(({ from }, place) => {
    const end = arrowEndOnLoop(loop, from, centreOf(things[place] ?? target))
    return handArrow(from, end, seed + place, room, parts[place + 1]?.from)
  })
  return { ...common, notes: [head, ...parts], arrows }
}

/** What can be seen of a target: a long list is cut where it scrolls out of sight. */
function shownBox(key: string, screen: Box): Box | undefined {
  const boxes = findGuideTargets(key).flatMap(element => {
    const box = guideTargetBox(element)
    const scroller = scrollerOf(element)?.getBoundingClientRect()
    const sight = (scroller && sharedBox(boxOf(scroller), screen)) ?? screen
    return (box && sharedBox(box, sight)) ?? []
  })
  return unionOf(boxes)
}

function sizeOf({ offsetWidth, offsetHeight }: HTMLElement): NoteSize {
  return { w: offsetWidth, h: offsetHeight, wordsH: offsetHeight }
}
