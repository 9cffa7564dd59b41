import type { Finding, FindingOwner } from '@vellora/records/checks/checks.ts'
import { judgeWatchedPicture, type WatchFinding, watchPicture } from '@vellora/records/checks/look/watch.ts'
import type { ReadableVideo, VideoRules } from '@vellora/records/checks/video-facts.ts'
import type { FfmpegPrograms } from '../../../programs/find-ffmpeg.ts'
import { watchFrames } from '../watch-frames.ts'

type VideoToWatch = {
  readonly ffmpeg: FfmpegPrograms
  readonly video: string
  readonly facts: ReadableVideo
  readonly rules: VideoRules
  /** The plates are Library pictures or plain colours, not paintings. */
  readonly standIns: boolean
  readonly signal: AbortSignal
}

/** A wrong frame size has no owner here: the video's facts show it already. */
const WATCH_OWNERS: Readonly<Partial<Record<WatchFinding['rule'], FindingOwner>>> = {
  fill: 'director',
  plain: 'plates',
  repeat: 'director',
}

/** Check 2's findings on bars, plain stretches and shots that are shown again. */
export async function watchedPicture({
  ffmpeg,
  video,
  facts,
  rules,
  standIns,
  signal,
}: VideoToWatch): Promise<readonly Finding[]> {
  const { width, height, seconds } = facts
  const watched = watchPicture(await watchFrames(ffmpeg.ffmpeg, video, signal), {
    size: { width, height },
    seconds,
  })
  return judgeWatchedPicture(watched, rules, standIns).flatMap(ownedFinding)
}

function ownedFinding(found: WatchFinding): readonly Finding[] {
  const owner = WATCH_OWNERS[found.rule]
  return owner ? [{ owner, ...found }] : []
}
