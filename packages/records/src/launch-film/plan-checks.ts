import { fieldsOf, isNumber, isRecord, isString } from '../core/parsed.ts'
import { lineFrames } from './film-lines.ts'
import { LAUNCH_FILM_RUNTIME } from './film-schedule.ts'
import type { LaunchFilmTrack } from './sound/heard-track.ts'
import { plannedSeconds } from './sound/sound-numbers.ts'
import { inTimeOrder, type LaunchFilmSoundPlan, readLaunchFilmSoundPlan } from './sound/sound-plan.ts'

const TEMPO_TOLERANCE = 0.05

/** The scene of the word "Meet" and the logo. */
export const LAUNCH_FILM_MEET = { id: 'meet', minSeconds: 1.5 } as const

/** How long a feature's result stays before its scene ends. */
export const LAUNCH_FILM_RESULT_STOP = { minSeconds: 1.5, maxSeconds: 3.5 } as const

/** The scene of the swapping line, and how long each of its words is read. */
export const LAUNCH_FILM_SWAP = { id: 'swap', holdSeconds: 1 } as const

/** What lies between the last letter of a heading and the first letter typed into an input after it. */
export const LAUNCH_FILM_INPUT_LEAD = {
  holdSeconds: LAUNCH_FILM_RUNTIME.headingHoldSeconds,
  leaveFrames: LAUNCH_FILM_RUNTIME.leaveFrames,
  placeholderSeconds: LAUNCH_FILM_RUNTIME.placeholderLeadSeconds,
} as const

/** What keeps a plan from being used with the heard track, for the AI that wrote it. */
export function launchFilmPlanProblems(
  value: unknown,
  track: LaunchFilmTrack,
  fps?: number,
): readonly string[] {
  const read = readLaunchFilmSoundPlan(value, fps)
  const { bpm, bars, results } = fieldsOf(value)
  const { min, max } = track.bars
  const ofTrack = [
    isNumber(bpm) &&
      Math.abs(bpm - track.bpm) > TEMPO_TOLERANCE &&
      `The plan's bpm is ${bpm}, and the film is cut to the track's ${track.bpm}: use exactly ${track.bpm}.`,
    isNumber(bars) &&
      (bars < min || bars > max) &&
      `The plan has ${bars} bars; at ${track.bpm} BPM the film has ${min} to ${max}.`,
  ].filter(problem => problem !== false)
  if (!read.ok) return [...read.problems, ...ofTrack]
  const plan = read.value
  return [
    ...ofTrack,
    ...meetProblems(plan),
    ...swapHoldProblems(plan),
    ...inputLeadProblems(plan),
    ...(results === undefined ? [] : resultStopProblems(plan, results)),
  ]
}

function meetProblems(plan: LaunchFilmSoundPlan): readonly string[] {
  const { id, minSeconds } = LAUNCH_FILM_MEET
  const rule = `The film says "Meet" and shows the logo right after the problem line, before the swapping line and the features (rules 1 and 6): give that moment a scene of its own with the id "${id}"`
  const scene = sceneOf(plan, id)
  if (!scene) return [`The plan has no scene with the id "${id}". ${rule}.`]
  if (scene.place === 0 || scene.place === plan.scenes.length - 1) {
    return [
      `The plan's scene "${id}" is the film's ${scene.place === 0 ? 'first' : 'last'} scene. ${rule}, after the problem line's scene.`,
    ]
  }
  const seconds = scene.end - scene.start
  return seconds < minSeconds
    ? [
        `The plan's scene "${id}" is ${seconds.toFixed(1)} s long; the word "Meet" and the logo, which animates once and holds, take at least ${minSeconds} s (a bar or two).`,
      ]
    : []
}

function resultStopProblems(plan: LaunchFilmSoundPlan, results: unknown): readonly string[] {
  if (!Array.isArray(results) || results.length === 0) {
    return ["The plan's results are not a list of each feature's scene and the second its result lands."]
  }
  return results.flatMap(result => resultProblem(plan, result) ?? [])
}

function resultProblem(plan: LaunchFilmSoundPlan, result: unknown): string | undefined {
  if (!isRecord(result) || !isString(result.scene) || !isNumber(result.lands))
    return 'A result of the plan is not { scene, lands }.'
  const { lands } = result
  const named = `The result of "${result.scene}"`
  const scene = sceneOf(plan, result.scene)
  if (!scene) return `${named} names no scene of the plan.`
  const { start, end } = scene
  if (lands <= start || lands >= end)
    return `${named} lands at ${lands} s, outside its scene (${start.toFixed(2)} to ${end.toFixed(2)} s).`
  const { minSeconds, maxSeconds } = LAUNCH_FILM_RESULT_STOP
  const stay = end - lands
  if (stay >= minSeconds && stay <= maxSeconds) return undefined
  const advice =
    stay > maxSeconds
      ? 'Give the feature more of its steps (presses through its flow) before the result, or a shorter scene, never a longer hold.'
      : 'Give the result time to be read: land it earlier or end the scene later.'
  return `${named} lands at ${lands} s and its scene ends at ${end.toFixed(2)} s, so it stays ${stay.toFixed(1)} s; a result stop lasts ${minSeconds} to ${maxSeconds} s (rule 17). ${advice}`
}

function swapHoldProblems(plan: LaunchFilmSoundPlan): readonly string[] {
  const { fps } = plan
  const { id, holdSeconds } = LAUNCH_FILM_SWAP
  const lines = inTimeOrder(plan.typed)
  const scene = sceneOf(plan, id)
  const marked = lines.filter(line => line.swap)
  const words =
    marked.length > 0
      ? marked
      : lines.filter(({ start }) => scene && start >= scene.start && start < scene.end).slice(1)
  const least = Math.ceil(holdSeconds * fps)
  return words.flatMap(word => {
    const next = lines[lines.indexOf(word) + 1]
    if (!next) return []
    const { last } = lineFrames(word, fps)
    const readFrames = lineFrames(next, fps).first - last - 1
    if (readFrames >= least) return []
    return `The swap word "${word.text}" has its last letter at ${(last / fps).toFixed(2)} s and is replaced by "${next.text}" at ${next.start} s, so it is read for only ${(readFrames / fps).toFixed(2)} s; each swap word is read for at least ${holdSeconds} s after its last letter (rule 8). Start "${next.text}" at ${earliestStart(last + 1 + least, fps)} s or later, or type the swap words faster.`
  })
}

function inputLeadProblems({ typed, fps }: LaunchFilmSoundPlan): readonly string[] {
  const { holdSeconds, leaveFrames, placeholderSeconds } = LAUNCH_FILM_INPUT_LEAD
  const least = Math.round(holdSeconds * fps) + 1 + leaveFrames + Math.round(placeholderSeconds * fps)
  const seconds = (frames: number) => (frames / fps).toFixed(2)
  return inTimeOrder(typed).flatMap((line, place, lines) => {
    const heading = line.input && lines.slice(0, place).findLast(before => !before.input)
    if (!heading) return []
    const { last } = lineFrames(heading, fps)
    const gap = lineFrames(line, fps).first - last
    if (gap >= least) return []
    const text = line.text.slice(0, 40)
    return `The input line "${text}" starts at ${line.start} s, ${seconds(gap)} s after the last letter of the heading "${heading.text}" (${seconds(last)} s); the heading holds ${holdSeconds} s and leaves in ${seconds(leaveFrames)} s before the screen is seen, and the input's placeholder is read for ${placeholderSeconds} s before its first letter (rules 8 and 10). Start "${text}" at ${earliestStart(last + least, fps)} s or later, or end the heading sooner.`
  })
}

/** The first scene with the id; it ends where the next one starts. */
function sceneOf(plan: LaunchFilmSoundPlan, id: string) {
  const scenes = inTimeOrder(plan.scenes)
  const place = scenes.findIndex(scene => scene.id === id)
  const scene = scenes[place]
  return scene && { place, start: scene.start, end: scenes[place + 1]?.start ?? plannedSeconds(plan) }
}

function earliestStart(frame: number, fps: number): number {
  return Math.ceil((frame * 100) / fps) / 100
}
