import type { MeasuredBlueprint, Span } from '../../blueprint/measured-blueprint.ts'
import { arrivalsOf } from './general-drawing-lines.ts'
import { wholeTime } from './general-drawing-motions.ts'
import { isCaption } from './set-page.ts'

/**
 * The frame nearest to a video's middle on which all words of a page stand whole. Captions are only a few words of what
 * is said, so that a picture between them goes first.
 */
export function coverFrame({ parts, frames, fps }: MeasuredBlueprint): number {
  const lines = parts.flatMap(part =>
    part.kind === 'words'
      ? part.items.map(line => ({
          ...line,
          isCaption: isCaption(line),
          whole: wholeTime({ line, arrivals: arrivalsOf(line, fps) }, part.motion),
        }))
      : [],
  )
  const written = lines.filter(line => !line.isCaption).toSorted((one, other) => one.from - other.from)
  const pictures = parts.flatMap(({ kind, items }) =>
    kind === 'footage' || kind === 'pictures' ? items : [],
  )
  const linesOn = (frame: number) => lines.filter(line => isOn(line, frame))

  function areWhole(frame: number): boolean {
    const seen = linesOn(frame)
    // A line that comes while all of these stay belongs to their page.
    const next = written.find(({ from }) => from > frame)
    const isAllThere = !next || seen.some(({ to }) => to < next.to)
    return seen.length > 0 && isAllThere && seen.every(({ whole }) => isOn(whole, frame))
  }

  const middle = Math.floor(frames / 2)
  const nearest = Array.from({ length: frames }, (_, frame) => frame).toSorted(
    (one, other) => Math.abs(one - middle) - Math.abs(other - middle),
  )
  return (
    nearest.find(frame => areWhole(frame) && !linesOn(frame).some(line => line.isCaption)) ??
    nearest.find(frame => linesOn(frame).length === 0 && pictures.some(picture => isOn(picture, frame))) ??
    nearest.find(areWhole) ??
    middle
  )
}

function isOn({ from, to }: Span, frame: number): boolean {
  return from <= frame && frame < to
}
