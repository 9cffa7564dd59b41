import { milliseconds } from '@vellora/records/core/rounding.ts'
import { sumOf } from '@vellora/records/core/sums.ts'

const STRETCH_SECONDS = 8

/** In seconds of its video. */
type Stretch = { readonly from: number; readonly seconds: number }

export type FootageVideo = { readonly name: string; readonly file: string; readonly seconds: number }

/** Which stretches of the videos make up footage of at most `limit` seconds. Each video gives by its length. */
export function picturesStretches(
  seed: string,
  videos: readonly FootageVideo[],
  limit: number,
): readonly (FootageVideo & Stretch)[] {
  const total = sumOf(videos.map(({ seconds }) => seconds))
  return videos.flatMap(video =>
    total <= limit
      ? [{ ...video, from: 0 }]
      : pictureStretches(`${seed}:${video.name}`, video.seconds, (limit * video.seconds) / total).map(
          stretch => ({ ...video, ...stretch }),
        ),
  )
}

/** One stretch of one video, of the longest one when none lasts that long. Of too short a video it comes again. */
export function oneTake(
  seed: string,
  videos: readonly [FootageVideo, ...FootageVideo[]],
  wanted: number,
): readonly (FootageVideo & Stretch)[] {
  const [longest] = videos.toSorted((one, other) => other.seconds - one.seconds)
  const video = videos.find(({ seconds }) => seconds >= wanted) ?? longest ?? videos[0]
  const from = Math.floor(seedShare(`${seed}:${video.name}`) * Math.max(0, video.seconds - wanted))
  const stretch = { ...video, from, seconds: Math.min(wanted, video.seconds) }
  return Array.from({ length: Math.ceil(wanted / stretch.seconds) }, () => stretch)
}

/** Short stretches spread over a long video; one stretch of a video that is hardly longer than its share. */
function pictureStretches(seed: string, length: number, limit: number): readonly Stretch[] {
  const share = seedShare(seed)
  if (length < 1.5 * limit || limit < 2 * STRETCH_SECONDS) {
    return [{ from: Math.floor(share * Math.max(0, length - limit)), seconds: Math.min(limit, length) }]
  }
  const count = Math.floor(limit / STRETCH_SECONDS)
  return Array.from({ length: count }, (_, place) => ({
    from: milliseconds(((place + share) / count) * (length - STRETCH_SECONDS)),
    seconds: STRETCH_SECONDS,
  }))
}

function seedShare(seed: string): number {
  const hash = [...`${seed}:from`].reduce(
    (sum, letter) => (sum * 31 + (letter.codePointAt(0) ?? 0)) % 2 ** 32,
    0,
  )
  return (hash % 1000) / 1000
}
