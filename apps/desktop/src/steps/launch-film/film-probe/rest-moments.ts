/*
 * Lists, for each asked frame, the groups of words on show and the other elements that might cover
 * them. measureRest seeks to the frame first, then groupsWith picks the groups, and only then can
 * the others be told apart as what lies in no group. Groups and others are measured at that same
 * frame, so the boxes of one moment can be compared.
 */
import type { DrawingBox } from '@vellora/records/drawing/drawing-marks.ts'
import type { RestGroup, RestMoment } from '@vellora/records/launch-film/self-check/rest-findings.ts'
import type { MeasuringTools } from '../../drawing/measuring-tools.ts'
import type { FilmElements } from './film-elements.ts'
import type { TypedLines } from './typed-lines.ts'

/** Measures where a film's words stand, and all that could cover them. */
export function restMoments(tools: MeasuringTools, elements: FilmElements, { findLine }: TypedLines) {
  type Role = RestGroup['role']

  const WORDS = '[data-film="heading"], [data-film="text"], [data-film="pill"], [data-film="toast"]'
  const NEVER_COVERS = '[data-film="background"], [data-film="logo"], [data-film="caret"]'
  return { measureRest }

  function measureRest(
    frames: readonly number[],
    texts: readonly string[],
    fps: number,
  ): readonly RestMoment[] {
    return frames.map(frame => {
      tools.seekTo(frame / fps)
      const groups = groupsWith(texts)
      // contains is true for the element itself too, so neither a group nor its inner parts turn
      // up among the others.
      const isInGroup = (element: Element) => groups.some(([group]) => group.contains(element))
      const others = elements.drawn().filter(element => !isInGroup(element) && !element.closest(NEVER_COVERS))
      return {
        seconds: frame / fps,
        groups: groups.flatMap(([element, role]) => groupOf(element, role)),
        others: others.flatMap(otherOf),
      }
    })
  }

  /** The marked words that are shown, and the typed lines that are in none of them. */
  function groupsWith(texts: readonly string[]): readonly (readonly [Element, Role])[] {
    const groups: (readonly [Element, Role])[] = []
    for (const element of elements.all(WORDS)) {
      const role = elements.roleOf(element)
      if (role && tools.opacityOf(element) !== null) groups.push([element, role])
    }
    for (const line of texts.map(findLine)) {
      // every is true for an empty list, so the line is tested again below. Lines already added
      // count as groups too, so one found for two texts is added once.
      const isApart = groups.every(([group]) => line && !group.contains(line) && !line.contains(group))
      if (line && isApart) groups.push([line, 'typed'])
    }
    return groups
  }

  function groupOf(element: Element, role: Role): readonly RestGroup[] {
    const rectangle = element.getBoundingClientRect()
    const ink = tools.inkOf(element, false)
    // Dropped only if the box is off the screen and there is no ink either.
    if (!tools.isOnScreen(rectangle) && !ink) return []
    const input = role === 'typed' ? element.closest('.vf-input[data-vf]') : null
    const seen = (box: DrawingBox) => (input ? across(box, input) : box)
    return [
      {
        role,
        label: elements.labelOf(element),
        opacity: tools.rounded(tools.opacityOf(element) ?? 0),
        box: seen(tools.boxOf(rectangle)),
        ink: ink && seen(ink),
        clipped: ink && !input ? tools.clippedBy(element, ink) : 0,
        input: input !== null,
      },
    ]
  }

  /** A real input scrolls a long line, so only what lies across it counts. */
  function across([left, top, width, height]: DrawingBox, input: Element): DrawingBox {
    const { left: from, right: to } = input.getBoundingClientRect()
    // With text from 100 to 1000 and an input from 300 to 700, start is 300 and the width is 700 -
    // 300 = 400. A text wholly outside gets the width 0, not a negative one.
    const start = Math.max(left, from)
    return [tools.rounded(start), top, tools.rounded(Math.max(0, Math.min(left + width, to) - start)), height]
  }

  function otherOf(element: Element): RestMoment['others'] {
    const opacity = tools.opacityOf(element) ?? 0
    // Faint elements, and those not shown, do not count as covering anything.
    if (opacity < 0.3) return []
    const other = { label: elements.labelOf(element), opacity: tools.rounded(opacity) }
    if (!element.matches('img, video, canvas')) {
      const box = tools.inkOf(element, true)
      return box ? [{ kind: 'text', ...other, box }] : []
    }
    const rectangle = element.getBoundingClientRect()
    // Media that fill at least half the frame are left out.
    const isSmall = tools.isOnScreen(rectangle) && !elements.fillsHalf(rectangle)
    return isSmall ? [{ kind: 'media', ...other, box: tools.boxOf(rectangle) }] : []
  }
}
