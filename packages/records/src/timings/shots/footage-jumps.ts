import { upperMedian } from '../../core/median.ts'
import { type FootageMoment, lookDistance, sightDistance } from './footage-moments.ts'

type Change = {
  /** The change of look and of sight from one moment to the next. */
  readonly look: number
  readonly sight: number
  readonly video: number
}

const LOOK_JUMP = 30
const SIGHT_JUMP = 0.12
const JUMP_OVER_USUAL = 2.5
const SPIKE_OVER_NEAR = 1.8
const NEAR_STEPS = 4

/** For each moment but the last, whether the footage cuts to another view before the next one. */
export function footageJumps(
  moments: readonly FootageMoment[],
  videoAt: (step: number) => number,
): readonly boolean[] {
  const changes = moments.slice(1).map((next, step): Change => {
    const before = moments[step]
    return {
      look: lookDistance(before?.look ?? [], next.look),
      sight: before?.sight && next.sight ? sightDistance(before.sight, next.sight) : 0,
      video: videoAt(step),
    }
  })
  const least = new Map(
    [...Map.groupBy(changes, ({ video }) => video)].map(([video, own]) => [
      video,
      {
        look: Math.max(LOOK_JUMP, JUMP_OVER_USUAL * upperMedian(own.map(({ look }) => look))),
        sight: Math.max(SIGHT_JUMP, JUMP_OVER_USUAL * upperMedian(own.map(({ sight }) => sight))),
      },
    ]),
  )
  return changes.map(({ look, sight, video }, step) => {
    const jump = least.get(video)
    return (jump && (look > jump.look || sight > jump.sight)) || isSpike(changes, step)
  })
}

/** Whether the view changes far more here than just before and after. */
function isSpike(changes: readonly Change[], step: number): boolean {
  const { sight = 0, video } = changes[step] ?? {}
  const near = [
    ...changes.slice(Math.max(0, step - NEAR_STEPS), step),
    ...changes.slice(step + 1, step + 1 + NEAR_STEPS),
  ].filter(change => change.video === video)
  return sight > SIGHT_JUMP && sight > SPIKE_OVER_NEAR * upperMedian(near.map(change => change.sight))
}
