import { ownValue } from '../../core/own-value.ts'
import { type ReadResult, unreadable } from '../../core/parsed.ts'
import type { SafeArea } from '../../text-style/safe-area.ts'
import { BOX_EXTRA_EM, readableLetters, type TextLook } from '../../text-style/text-look.ts'
import { allowedMove, textBoxArea } from '../../text-style/text-place.ts'
import type { BeatGrid } from '../../timings/beat-grid.ts'
import { type DrawnTextStyle, drawnTextStyle } from '../drawn-text-style.ts'
import { type KineticLines, type KineticType, kineticLines } from './kinetic-lines.ts'
import type { KineticBeat, KineticMove, KineticSheet } from './kinetic-sheet.ts'
import type { KineticColours, KineticPalette, KineticRender } from './kinetic-steps.ts'

/** One beat as it is drawn; all times are in frames. */
export type KineticShot = KineticLines & {
  readonly from: number
  readonly frames: number
  readonly move: KineticMove
  readonly side: keyof KineticPalette
  /** How long after the shot's start its words land. */
  readonly landsAt: number
}

/** All that the "Kinetic" composition is drawn from. */
export type KineticProps = {
  readonly width: number
  readonly height: number
  readonly fps: number
  readonly frames: number
  readonly palette: KineticPalette
  /** Where the words stand. */
  readonly safe: SafeArea
  readonly shots: readonly KineticShot[]
  readonly font: { readonly family: string; readonly weight: number; readonly width: number }
  readonly look: TextLook
}

type Landings = { readonly frames: readonly number[]; readonly end: number }

/** No word lands sooner. */
const FIRST_BEAT_AFTER = 0.25
/** Keeps a ratio that is whole but for its rounding from going up by one. */
const ROUNDING = 1e-9
const COVER_LEAD_SECONDS = 0.4

/** Lands each beat of the sheet on a beat of the music. */
export function buildKineticProps(
  render: KineticRender,
  sheet: KineticSheet,
  grid: BeatGrid,
  { font, moves, look, box }: DrawnTextStyle<KineticMove> = drawnTextStyle('kinetic'),
): ReadResult<KineticProps> {
  const { width, height, fps, palettes } = render
  const palette = ownValue(palettes, sheet.palette)
  if (!palette) return unreadable(`The sheet's palette "${sheet.palette}" is not one of the render's.`)
  const landings = landingsOf(sheet.beats, grid.beats, render)
  if (!landings.ok) return landings
  const safe = box ? textBoxArea(box, width, height) : render.safe
  const type = {
    ...render.type,
    scale: look.scale,
    fontWidth: font.width,
    extraWidth: look.look === 'box' ? BOX_EXTRA_EM : 0,
  }
  const inked = (side: KineticColours) => ({
    ...side,
    ink: readableLetters(look.colour, side.background, side.ink),
  })
  return {
    ok: true,
    value: {
      width,
      height,
      fps,
      frames: landings.value.end,
      palette: { base: inked(palette.base), alt: inked(palette.alt) },
      safe,
      shots: shotsOf(sheet.beats, landings.value, moves, safe, type),
      font: { family: font.family, weight: font.weight, width: font.width },
      look: look.look,
    },
  }
}

/** The second of the Reel that makes its cover: when its longest words have landed. */
export function kineticCoverSeconds({ shots, fps }: Pick<KineticProps, 'shots' | 'fps'>): number {
  const lengthOf = ({ lines }: KineticShot) => lines.join(' ').length
  const longest = Math.max(...shots.map(lengthOf))
  const shot = shots.find(each => lengthOf(each) === longest)
  if (!shot) return 0
  return (shot.from + Math.min(shot.frames - 1, shot.landsAt + Math.round(fps * COVER_LEAD_SECONDS))) / fps
}

/** The frame that each beat of the sheet lands on, and the frame that the Reel ends on. */
function landingsOf(
  beats: readonly KineticBeat[],
  music: readonly number[],
  { fps, minWordSeconds, endSeconds }: KineticRender,
): ReadResult<Landings> {
  const last = music.at(-1) ?? 0
  const period = (last - (music[0] ?? 0)) / (music.length - 1)
  const step = Math.max(1, Math.ceil(minWordSeconds / period - ROUNDING))
  let place = music.findIndex(second => second >= FIRST_BEAT_AFTER)
  if (place < 0) return unreadable('The music has no beat after its first quarter second.')
  const frames: number[] = []
  for (const { hold } of beats) {
    const second = music[place]
    if (second === undefined) {
      return unreadable(
        `The music's beats end at ${last.toFixed(1)} s, before the ${beats.length} beats of the sheet have landed.`,
      )
    }
    frames.push(Math.round(second * fps))
    place += step * hold
  }
  const lastHold = step * (beats.at(-1)?.hold ?? 1) * period
  const end = (frames.at(-1) ?? 0) + Math.round(lastHold * fps) + Math.round(endSeconds * fps)
  return { ok: true, value: { frames, end } }
}

function shotsOf(
  beats: readonly KineticBeat[],
  { frames, end }: Landings,
  moves: readonly KineticMove[],
  area: SafeArea,
  type: KineticType,
): readonly KineticShot[] {
  let side: KineticShot['side'] = 'base'
  return beats.map((beat, index) => {
    const move = allowedMove(beat.move, moves, index)
    if (move === 'flip') side = side === 'base' ? 'alt' : 'base'
    const landing = frames[index] ?? 0
    const from = index === 0 ? 0 : landing
    return {
      from,
      frames: (frames[index + 1] ?? end) - from,
      ...kineticLines(beat.words, area, type),
      move,
      side,
      landsAt: landing - from,
    }
  })
}
