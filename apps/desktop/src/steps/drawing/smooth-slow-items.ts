/*
 * Gives slowed footage smooth copies to play from, in place of its own files. The slowed items of
 * all footage parts are gathered into one list, their shots go to `smoothSlowClips` together, and
 * each copy finds its item again by its place in that list. The result is a new Blueprint, and the
 * given one is not changed.
 */
import { mkdir } from 'node:fs/promises'
import { join, resolve } from 'node:path'
import type { MeasuredBlueprint, MeasuredFootage } from '@vellora/records/blueprint/measured-blueprint.ts'
import { remove } from '../../files/move-and-remove.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { type SlowShot, smoothSlowClips } from '../pictures/smooth-slow-clips.ts'
import { defaultConcurrency } from './remotion-render.ts'

type Item = MeasuredFootage['items'][number]

type SlowShotsPlace = {
  readonly ffmpeg: FfmpegPrograms
  readonly post: string
  /** Where the copies go. */
  readonly folder: string
  readonly signal: AbortSignal
}

/** The last new pictures of a shot are made towards the ones that follow it. */
export const SPARE_FRAMES = 2

/** The Blueprint with its slowed footage played from smooth copies. An item whose copy failed stays as it was. */
export async function withSmoothSlowShots(
  blueprint: MeasuredBlueprint,
  { ffmpeg, post, folder, signal }: SlowShotsPlace,
): Promise<MeasuredBlueprint> {
  const { fps } = blueprint
  const slowed = blueprint.parts
    .flatMap(part => (part.kind === 'footage' ? part.items : []))
    .flatMap(item => {
      const shot = slowShotOf(item, post, fps)
      return shot ? [{ item, shot }] : []
    })
  // Without slowed items the folder is left untouched.
  if (slowed.length === 0) return blueprint

  await remove(folder)
  await mkdir(folder, { recursive: true })
  const copies = await smoothSlowClips(
    ffmpeg,
    slowed.map(({ shot }) => shot),
    { folder, fps, name: place => `slow-${place}.mp4`, signal, atOnce: defaultConcurrency() },
  )
  // Keyed by the item object itself, so `smooth` must meet the same objects that were gathered
  // above.
  const copyOf = new Map(slowed.map(({ item }, place) => [item, copies[place]]))
  // The copy starts at the shot's first picture and is already slow, so a kept `rate` or
  // `sourceFrame` would slow or shift it twice.
  const smooth = (item: Item): Item => {
    const copy = copyOf.get(item)
    return copy ? { ...item, rate: undefined, file: join(folder, copy), sourceFrame: 0 } : item
  }
  const parts = blueprint.parts.map(part =>
    part.kind === 'footage' ? { ...part, items: part.items.map(smooth) } : part,
  )
  return { ...blueprint, parts }
}

function slowShotOf(item: Item, post: string, fps: number): SlowShot | undefined {
  if (!('rate' in item) || item.rate === undefined || item.rate >= 1 || item.file === undefined)
    return undefined
  const { file, from, to, rate, sourceFrame } = item
  // Footage time, not screen time: 60 frames on screen at rate 0.5 and 30 fps need (60 * 0.5 + 2)
  // / 30, about 1.07 seconds.
  const seconds = ((to - from) * rate + SPARE_FRAMES) / fps
  return { file: resolve(post, file), from: sourceFrame / fps, seconds, rate }
}
