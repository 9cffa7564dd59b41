import type { FrameBox, ShotProps } from '@vellora/records/compositions/reel/reel-props.ts'
import { clamp } from '@vellora/records/core/clamp.ts'
import { postRandom } from '@vellora/records/core/post-random.ts'
import type { Context2D, FilmSize } from '../composition.ts'
import { LIFE_KINDS, type Seed } from './reel-life-kinds.ts'
import type { Puffs } from './reel-puffs.ts'

/** Details fade out over this many pixels as they near the words. */
const CALM_FEATHER = 120

/** Paints a shot's living details at a second of the film. A kind that nobody knows draws nothing. */
export function lifePainter({ life, plate, calm }: ShotProps, { width, height }: FilmSize, puffs: Puffs) {
  const details = life.flatMap(({ kind: name, ...placed }, index) => {
    const kind = LIFE_KINDS.get(name)
    if (!kind) return []
    const { x, y, w, h } = { ...kind.box, ...placed }
    const box = { x: x * width, y: y * height, w: w * width, h: h * height }
    const twins = life.slice(0, index).filter(other => other.kind === name).length
    const random = postRandom(`${plate} ${name} ${twins}`)
    const seeds = Array.from(
      { length: kind.count },
      (_, at): Seed => ({ turn: at / kind.count, a: random(), b: random(), c: random() }),
    )
    return [{ kind, box, seeds }]
  })

  return (context: Context2D, seconds: number): void => {
    const fade = (opacity: number, x: number, y: number) => {
      context.globalAlpha = clamp(opacity, 0, 1) * clearOf(calm, x, y)
    }
    for (const { kind, box, seeds } of details) {
      for (const seed of seeds) {
        context.save()
        kind.paint({ context, box, seconds, puffs, fade }, seed)
        context.restore()
      }
    }
  }
}

/** 0 well inside the calm box, 1 well outside it. */
function clearOf(calm: FrameBox | undefined, x: number, y: number): number {
  if (!calm) return 1
  const outside = Math.max(calm.x - x, x - calm.x - calm.w, calm.y - y, y - calm.y - calm.h)
  return clamp(0.5 + outside / CALM_FEATHER, 0, 1)
}
