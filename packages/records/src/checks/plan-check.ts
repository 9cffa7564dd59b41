/*
 * Holds the plan of a video to its rules while it is still only frame counts and a layout.
 * checkPlan compares the shots with the end of the narration, checkSources looks for the pictures
 * the shots name, and checkCameraMoves looks at pairs of neighbouring shots. They share no state
 * and can be called in any order. A plan in order gives an empty list, and shots are numbered from
 * 1 in what is told.
 */
import type { ReelLayout } from '../compositions/reel/reel-layout.ts'
import { shownCamera } from '../compositions/reel/reel-props.ts'
import { sumOf } from '../core/sums.ts'
import { t, tn } from '../core/words.ts'
import type { Finding } from './checks.ts'
import { EPSILON } from './code-measures.ts'
import { places, seconds } from './words/shown-values.ts'
import { worded } from './words/worded.ts'

/** What the plan of a Raradevir video is held to, in seconds. */
export type PlanRules = {
  readonly fps: number
  /** How long the picture goes on after the last word. */
  readonly holdMin: number
  readonly holdMax: number
  readonly minShot: number
  readonly minAverageShot: number
}

/**
 * The shots are counted in frames but the last word is timed in seconds from the start, so `fps`
 * must be the rate the frames were counted at.
 */
export type Plan = { readonly shotFrames: readonly number[]; readonly lastWordEnd: number }

/** A picture that a shot is drawn from. */
export type PlanSource = {
  /** The first shot that names it, from 1. */
  readonly shot: number
  readonly what: 'plate' | 'depth map'
  readonly name: string
}

/** Holds the length of the shots to the narration and to the rules. */
export function checkPlan({ shotFrames, lastWordEnd }: Plan, rules: PlanRules): readonly Finding[] {
  // The checks below work in seconds. At 30 frames a second, shots of 30 and 60 frames become 1
  // and 2 s, 3 s in total; a last word at 2.4 s then leaves a hold of 0.6 s.
  const lengths = shotFrames.map(frames => frames / rules.fps)
  const total = sumOf(lengths)
  return [
    wrongHold(total - lastWordEnd, rules),
    shortShots(lengths, rules),
    shortOnAverage(total / lengths.length, rules),
  ].flatMap(found => (found ? [{ owner: 'script', ...found }] : []))
}

/** Every plate and depth map that the shots name, each once. */
export function planSources({ shots }: Pick<ReelLayout, 'shots'>): readonly PlanSource[] {
  // Keyed by file name, so a picture used by several shots is listed once. A Map keeps the order
  // of adding, so the sources come out in the order of the shots.
  const sources = new Map<string, PlanSource>()
  for (const [index, { plate, depth }] of shots.entries()) {
    const named = [
      { what: 'plate', name: plate },
      { what: 'depth map', name: depth },
    ] as const
    for (const { what, name } of named) {
      // Passes over a shot without a plate or depth map. The first shot that names a file is kept,
      // as later ones do not replace it.
      if (name && !sources.has(name)) sources.set(name, { shot: index + 1, what, name })
    }
  }
  return [...sources.values()]
}

export function checkSources(
  layout: Pick<ReelLayout, 'shots'>,
  isThere: (name: string) => boolean,
): readonly Finding[] {
  // Whether a file is there is asked of the caller, once per name, so nothing here touches a disk.
  return planSources(layout)
    .filter(({ name }) => !isThere(name))
    .map(({ shot, what, name }) => ({
      owner: 'plates',
      ...worded(() =>
        what === 'plate'
          ? t("Shot {shot}'s plate {name} is not in the plates folder.", { shot, name })
          : t("Shot {shot}'s depth map {name} is not in the plates folder.", { shot, name }),
      ),
      fix: `Make the ${what} ${name} again.`,
    }))
}

/** Says why the shots are plain colours, when free pictures were to stand in for paintings and none could. */
export function checkStandInPictures(arePlainColours: boolean): readonly Finding[] {
  if (!arePlainColours) return []
  return [
    {
      owner: 'plates',
      kind: 'worth-knowing',
      ...worded(() =>
        t(
          "The shots are plain colours, because the Pipeline's Folders have no picture that Vellora can open. Add some as JPEG or PNG.",
        ),
      ),
      fix: 'Link pictures that can be opened to the Pipeline.',
    },
  ]
}

/** Finds where a painting goes on after a cut from where its first shot began, not from where that ended. */
export function checkCameraMoves({ shots }: Pick<ReelLayout, 'shots'>): readonly Finding[] {
  const jumps = shots.flatMap((shot, index) => {
    const before = shots[index - 1]
    // The first shot has none before it. Two shots without a plate are equal by their null but
    // share no painting, so null is ruled out before the two are compared.
    if (!before || shot.plate === null || shot.plate !== before.plate) return []
    // The move is that of the shot before the cut, asked with its own index. It can differ from
    // the `camera` field: a painted-in shot counts as moved even when that says locked.
    const move = shownCamera(before, index - 1)
    // `index` counts from 0, so it is also the number from 1 of the shot before: at index 1 the
    // place reads "shots 1 and 2 (drift left)".
    return move === 'locked' ? [] : [`shots ${index} and ${index + 1} (${move.replace('_', ' ')})`]
  })
  if (jumps.length === 0) return []
  return [
    {
      owner: 'layout',
      ...worded(
        () =>
          tn(
            jumps.length,
            'The camera jumps back at a cut: two shots in a row use the same painting after a camera move, so the move snaps back to where it began.',
            'The camera jumps back at {count} cuts: two shots in a row use the same painting after a camera move, so the move snaps back to where it began.',
          ),
        () => places(jumps),
      ),
      fix: "Give the second shot its own painting, or hold the first shot's camera locked.",
    },
  ]
}

type Found = Omit<Finding, 'owner'>

function wrongHold(hold: number, { holdMin: min, holdMax: max }: PlanRules): Found | undefined {
  // Both ends are allowed, and EPSILON keeps a hold that misses a limit by a rounding error of the
  // division from being told.
  if (hold >= min - EPSILON && hold <= max + EPSILON) return undefined
  // A negative hold means that the voice outlasts the picture, so it gets its own sentence and is
  // shown without the minus. The limits go to `seconds` with the value so that a near miss does
  // not look like the limit: 1.001 s is not shown as 1 s. The fix names the middle of the range,
  // 0.75 s for 0.5 to 1.
  return {
    ...worded(() =>
      hold < 0
        ? t(
            'The picture ends {seconds} before the last word is said; it should go on {min} to {max} s after it.',
            { seconds: seconds(-hold), min, max },
          )
        : t('The picture ends {seconds} after the last word; it should end {min} to {max} s after it.', {
            seconds: seconds(hold, min, max),
            min,
            max,
          }),
    ),
    fix: `Hold the last shot for about ${seconds((min + max) / 2)} after the voice ends.`,
  }
}

function shortShots(lengths: readonly number[], { minShot, minAverageShot }: PlanRules): Found | undefined {
  // Each short shot becomes a place with its number and length. At 30 frames a second, a first
  // shot of 29 frames under a least of 1 s reads "shot 1 (0.97 s)".
  const short = lengths.flatMap((length, index) =>
    length < minShot ? [`shot ${index + 1} (${seconds(length, minShot)})`] : [],
  )
  if (short.length === 0) return undefined
  return {
    ...worded(
      () =>
        tn(
          short.length,
          '{count} shot is shorter than {seconds}.',
          '{count} shots are shorter than {seconds}.',
          { seconds: seconds(minShot) },
        ),
      () => places(short),
    ),
    fix: `Hold every picture for at least ${seconds(minAverageShot)}; let one shot carry two or three short sentences.`,
  }
}

function shortOnAverage(average: number, { minAverageShot: least }: PlanRules): Found | undefined {
  // Without shots there is no average.
  if (!(average < least - EPSILON)) return undefined
  return {
    ...worded(() =>
      t('The shots average {average}; the average must be at least {least}.', {
        average: seconds(average, least),
        least: seconds(least),
      }),
    ),
    fix: `Use fewer shots, so that they average at least ${seconds(least)}.`,
  }
}
