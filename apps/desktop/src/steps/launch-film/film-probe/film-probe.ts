/*
 * Builds, inside the film's page, the object of functions that answers the questions asked from
 * outside. The handed parts are created in the order of their needs: tools first, then elements,
 * lines and rest. The measurements over time share one timeline, moved by tools.seekTo, so they
 * seek before they read and leave the page at the last frame visited. facts reads the page without
 * seeking.
 */
import type { DrawingBox } from '@vellora/records/drawing/drawing-marks.ts'
import type { PageFacts } from '@vellora/records/launch-film/self-check/self-check.ts'
import type { FrameSize, measuringTools } from '../../drawing/measuring-tools.ts'
import type { filmElements } from './film-elements.ts'
import type { restMoments } from './rest-moments.ts'
import type { typedLines } from './typed-lines.ts'

type Handed = {
  readonly measuringTools: typeof measuringTools
  readonly filmElements: typeof filmElements
  readonly typedLines: typeof typedLines
  readonly restMoments: typeof restMoments
}

/**
 * The first number is the element's place in the elements of the trace, so a row means nothing
 * without that list.
 */
type CompactMark = readonly [element: number, opacity: number, ...box: DrawingBox]
type CompactView = readonly [src: string, ...box: DrawingBox, width: number, height: number]

export type FilmProbe = ReturnType<typeof filmProbe>

/** Measures a film from inside its page, where this runs. */
export function filmProbe(handed: Handed, frame: FrameSize) {
  type FilmWindow = Window & {
    readonly __timelines?: { readonly main?: { readonly seek?: unknown; readonly duration?: () => unknown } }
  }

  const page: FilmWindow = window
  const tools = handed.measuringTools(frame)
  const elements = handed.filmElements(tools, frame)
  const lines = handed.typedLines(tools, elements)
  const { measureRest } = handed.restMoments(tools, elements, lines)
  return { ready, facts, camera, trace, typed: lines.measureTyped, rest: measureRest, seek: tools.seekTo }

  function ready(): boolean {
    return typeof page.__timelines?.main?.seek === 'function'
  }

  function facts(): Omit<PageFacts, 'errors' | 'missing' | 'network'> {
    // A page without the attribute gives the empty text, which parses to NaN and is answered as
    // null, as is a duration that is no number.
    const rootSeconds = Number.parseFloat(
      document.querySelector('[data-duration]')?.getAttribute('data-duration') ?? '',
    )
    const texts = elements
      .textsUnder(document.documentElement)
      .map(({ text }) => text.replace(/\s+/g, ' ').trim())
    const cut = elements.drawn().filter(isCutWithEllipsis)
    return {
      timeline: ready(),
      timelineSeconds: tools.rounded(Number(page.__timelines?.main?.duration?.()) || 0),
      rootSeconds: Number.isFinite(rootSeconds) ? rootSeconds : null,
      texts: Array.from(new Set(texts))
        .filter(Boolean)
        .slice(0, 400)
        .map(text => text.slice(0, 200)),
      cutWithEllipsis: cut.map(element => element.textContent.trim().slice(0, 120)).filter(Boolean),
    }
  }

  // Needs both the style and a real overflow. The extra pixel allows for the rounding of both
  // widths.
  function isCutWithEllipsis(element: Element): boolean {
    return (
      getComputedStyle(element).textOverflow === 'ellipsis' && element.scrollWidth > element.clientWidth + 1
    )
  }

  /** The frames go without field names, since there are thousands. */
  function trace(fps: number, count: number) {
    // The runtime's caret is in the page only while it is shown, so the marks are looked for on every frame.
    const marked = new Set<Element>()
    const frames: (readonly CompactMark[])[] = []
    const views: (CompactView | null)[] = []
    for (let at = 0; at < count; at++) {
      tools.seekTo(at / fps)
      // A Set keeps the first place of each element, so rows written for early frames still point
      // to the right element after others join.
      for (const element of elements.all('[data-handoff], [data-film]')) marked.add(element)
      frames.push(Array.from(marked).flatMap(markOf))
      views.push(camera())
    }
    // Described after the last frame, so roles and labels are those the elements have at the end
    // of the trace.
    const described = Array.from(marked, element => ({
      handOff: element.getAttribute('data-handoff') || null,
      role: elements.roleOf(element),
      label: elements.labelOf(element),
    }))
    return { elements: described, frames, camera: views }
  }

  function markOf(element: Element, index: number): readonly CompactMark[] {
    // An element that is not shown counts as opacity 0 and gives no row. The numbers of the others
    // do not shift, since the index comes from the whole marked list.
    const opacity = tools.opacityOf(element) ?? 0
    if (opacity < 0.05) return []
    const rectangle = element.getBoundingClientRect()
    return tools.isOnScreen(rectangle) ? [[index, tools.rounded(opacity), ...tools.boxOf(rectangle)]] : []
  }

  /** The topmost picture that fills the frame. */
  function camera(): CompactView | null {
    // findLast takes the last fitting image in document order and passes over unloaded ones, whose
    // naturalWidth is 0.
    const picture = Array.from(document.images).findLast(
      each =>
        each.naturalWidth > 0 &&
        elements.fillsHalf(each.getBoundingClientRect()) &&
        (tools.opacityOf(each) ?? 0) >= 0.9,
    )
    if (!picture) return null
    const box = tools.boxOf(picture.getBoundingClientRect())
    return [picture.getAttribute('src') ?? '', ...box, picture.naturalWidth, picture.naturalHeight]
  }
}
