import { type Blueprint, hasBeatCut, type PartKind } from '../../blueprint/blueprint.ts'
import { READING_ARRIVALS, READING_SOUNDS, type ReadingLook } from '../../checks/reference/reading-look.ts'
import { PACE_SHOT_SECONDS, type ReadingMeasures } from '../../checks/reference/reading-measures.ts'
import type { ReferenceReading } from '../../checks/reference/reference-reading.ts'
import { SHOT_SECONDS } from '../../timings/shots/beat-shots.ts'
import type { RequestPart } from '../fit/fit-answer.ts'

/** What a liked video can have that Vellora's tools may not be able to copy. */
export const READING_TRAITS = ['beat_cuts', 'slow_motion', 'zooms', 'arrival', 'sound'] as const
export type ReadingTrait = (typeof READING_TRAITS)[number]

type Arrival = (typeof READING_ARRIVALS)[number]
type Sound = (typeof READING_SOUNDS)[number]

/** What of a video's style the tools can copy. */
export type ToolsMake = {
  readonly arrivals: readonly Arrival[]
  readonly sounds: readonly Sound[]
  readonly zooms: boolean
  readonly slowMotion: boolean
  /** The shortest shot that is cut on the beat. */
  readonly beatCutSeconds: number
}

export const TOOLS_MAKE: ToolsMake = {
  arrivals: READING_ARRIVALS,
  sounds: READING_SOUNDS,
  zooms: true,
  slowMotion: false,
  beatCutSeconds: SHOT_SECONDS.min,
}

/** The shares from which on a Post without them goes without something. */
export const CUTS_ON_BEAT_SHARE = 0.6
export const SLOW_MOTION_LEFT_OUT_SHARE = 0.1

/** From where on a trait is what a video is about. */
const HEART = {
  beatShare: 0.8,
  beatShotSeconds: PACE_SHOT_SECONDS.quick,
  slowShare: 0.5,
  zoomsPerSecond: 0.25,
}

const ARRIVAL_SAYS: Readonly<Record<Arrival, string>> = {
  cut: 'just there, whole',
  rise: 'word by word, rising',
  slam: 'the whole line at once with a hit',
  type: 'typed out',
  sweep: 'sliding across',
  fade: 'fading in',
}
const SOUND_SAYS: Readonly<Record<Exclude<Sound, 'none'>, string>> = {
  music: 'music',
  voice: 'a voice',
  voice_and_music: 'a voice with music',
}

/** A trait of a liked video that the Post can't have. */
export type ReadingGap = {
  readonly trait: ReadingTrait
  readonly kind: PartKind
  /** Whether it is what the video is about. */
  readonly point: boolean
  /** What it is, for the agent. */
  readonly says: string
}

type FoundGap = Omit<ReadingGap, 'point'>

/** What the tools can copy for a Post: footage is slowed only where the Member's own is cut on the beat. */
export function toolsMakeFor(made: readonly Pick<RequestPart, 'kind' | 'cannot'>[] | Blueprint): ToolsMake {
  const slowMotion =
    'parts' in made ? hasBeatCut(made) : made.some(({ kind, cannot }) => kind === 'footage' && !cannot)
  return { ...TOOLS_MAKE, slowMotion }
}

/** What a video is about, when it is about one of its traits. */
export function definingTrait({ measured, looked }: ReferenceReading): ReadingTrait | undefined {
  const { seconds, slowMotion, zooms } = measured
  const { words } = looked
  if (onBeatShare(measured) >= HEART.beatShare && shotSeconds(measured) < HEART.beatShotSeconds) {
    return 'beat_cuts'
  }
  if (slowMotion.share >= HEART.slowShare) return 'slow_motion'
  if (seconds > 0 && zooms.count / seconds >= HEART.zoomsPerSecond) return 'zooms'
  return words !== 'none' && words.size === 'big' && words.arrive !== 'cut' ? 'arrival' : undefined
}

/** What a Post can't have of a liked video. */
export function readingGapsOf(
  reading: ReferenceReading,
  make: ToolsMake = TOOLS_MAKE,
): readonly ReadingGap[] {
  const { measured, looked } = reading
  const heart = definingTrait(reading)
  return [
    beatCutGap(measured, make),
    slowMotionGap(measured, make),
    zoomGap(measured, make),
    arrivalGap(looked, make),
    soundGap(looked, make),
  ].flatMap(gap => (gap ? [{ ...gap, point: gap.trait === heart }] : []))
}

function onBeatShare({ beat }: ReadingMeasures): number {
  return beat.found ? (beat.onBeatShare ?? 0) : 0
}

function shotSeconds({ cuts }: ReadingMeasures): number {
  return cuts.shotSeconds.average
}

function beatCutGap(measured: ReadingMeasures, { beatCutSeconds }: ToolsMake): FoundGap | undefined {
  const average = shotSeconds(measured)
  if (onBeatShare(measured) < CUTS_ON_BEAT_SHARE || average >= beatCutSeconds) return undefined
  return {
    trait: 'beat_cuts',
    kind: 'footage',
    says: `cuts that land on the beat, a shot only ${Math.round(average * 10) / 10} s long on average (Vellora cuts on the beat no faster than a shot every ${beatCutSeconds} s)`,
  }
}

function slowMotionGap(
  { slowMotion }: ReadingMeasures,
  { slowMotion: canSlow }: ToolsMake,
): FoundGap | undefined {
  if (canSlow || slowMotion.share < SLOW_MOTION_LEFT_OUT_SHARE) return undefined
  return {
    trait: 'slow_motion',
    kind: 'footage',
    says: `slow motion through about ${Math.round(slowMotion.share * 100)}% of it (Vellora slows footage only when it cuts the Member's own footage on the beat, and this Post has none to cut)`,
  }
}

function zoomGap({ zooms }: ReadingMeasures, { zooms: canZoom }: ToolsMake): FoundGap | undefined {
  if (canZoom || zooms.count === 0) return undefined
  const count = zooms.count === 1 ? 'a zoom' : `${zooms.count} zooms`
  return {
    trait: 'zooms',
    kind: 'footage',
    says: `${count} in and out of its shots (Vellora cannot zoom a shot)`,
  }
}

function arrivalGap({ words }: ReadingLook, { arrivals }: ToolsMake): FoundGap | undefined {
  if (words === 'none' || arrivals.includes(words.arrive)) return undefined
  return {
    trait: 'arrival',
    kind: 'words',
    says: `words that arrive ${ARRIVAL_SAYS[words.arrive]} (Vellora cannot make words arrive that way)`,
  }
}

function soundGap({ sound }: ReadingLook, { sounds }: ToolsMake): FoundGap | undefined {
  if (sound === 'none' || sounds.includes(sound)) return undefined
  return {
    trait: 'sound',
    kind: 'sound',
    says: `${SOUND_SAYS[sound]} under it (Vellora cannot make that kind of sound)`,
  }
}
