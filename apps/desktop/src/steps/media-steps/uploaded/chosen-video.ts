/** The first checks of a video that somebody hands in; the step and the look process share them. */

import { stat } from 'node:fs/promises'
import { basename } from 'node:path'
import { BYTES_IN_A_MEGABYTE, megabytesUp } from '@vellora/records/core/file-size.ts'
import { isPositive } from '@vellora/records/core/parsed.ts'
import { asSentence, sentence } from '@vellora/records/core/sentence.ts'
import { clockLength } from '@vellora/records/footage/uploaded/uploaded-clip-info.ts'
import { isUploadableVideo, NOT_A_VIDEO_WORDS } from '@vellora/records/footage/uploaded/uploaded-video.ts'
import { UPLOAD_MAX_BYTES } from '@vellora/records/library/upload.ts'
import { hasCode } from '../../../base/error-code.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { endsEarly } from '../../../programs/media-end.ts'
import { type MediaFacts, probeMedia } from '../../../programs/probe-media.ts'
import { isRefusal } from '../../../programs/program-failures.ts'
import { isDiskFull } from '../../../runner/no-room.ts'

export type VideoPicture = NonNullable<MediaFacts['video']>

/** A video that nothing can be made of, whatever is tried. */
export class UnusableVideo extends PermanentStepFailure {}

export async function chosenFile(source: string): Promise<{ readonly name: string; readonly bytes: number }> {
  const name = basename(source)
  if (!isUploadableVideo(name)) throw new PermanentStepFailure(asSentence(NOT_A_VIDEO_WORDS))
  const bytes = await videoBytes(source)
  if (bytes > UPLOAD_MAX_BYTES.video) {
    const limit = UPLOAD_MAX_BYTES.video / BYTES_IN_A_MEGABYTE
    throw new PermanentStepFailure(
      sentence(
        'The video {file} is {size} MB, and the online service takes a video of at most {limit} MB. Export it smaller and choose it again.',
        { file: name, size: megabytesUp(bytes), limit },
      ),
    )
  }
  return { name, bytes }
}

/** Fails for good when the path is no regular file; any other trouble is thrown as it is. */
export async function videoBytes(source: string): Promise<number> {
  const status = await stat(source).catch((error: unknown) => {
    if (hasCode(error, 'ENOENT') || hasCode(error, 'ENOTDIR')) return undefined
    throw error
  })
  if (status?.isFile()) return status.size
  throw new PermanentStepFailure(
    sentence('The video {file} is not there any more. Choose it again.', { file: basename(source) }),
  )
}

export function pictureOf(name: string, { video }: MediaFacts): VideoPicture {
  if (!video || video.width <= 0 || video.height <= 0) {
    throw new UnusableVideo(sentence('The video {file} has no picture.', { file: name }))
  }
  if (!isPositive(video.seconds)) {
    throw new UnusableVideo(
      sentence('Vellora cannot tell how long the video {file} is. Export it again and choose it again.', {
        file: name,
      }),
    )
  }
  return video
}

export function probeVideo(ffprobe: string, file: string, signal: AbortSignal): Promise<MediaFacts> {
  return probeMedia(ffprobe, file, { signal })
}

/** Refuses a video that was not copied whole, which FFmpeg takes for a shorter one. */
export async function refuseHalf(
  ffprobe: string,
  { name, source }: { readonly name: string; readonly source: string },
  signal: AbortSignal,
): Promise<void> {
  const end = await endsEarly(ffprobe, source, signal)
  if (!end) return
  throw new UnusableVideo(
    sentence(
      '{file} ends after {endsAt} of its {length}, so it may not have been copied whole. Copy or download it again, and choose it again.',
      { file: name, endsAt: clockLength(end.endsAt), length: clockLength(end.length) },
    ),
  )
}

/** Blames the chosen file when a program refuses it; a crash, a time-out, a full disk or a stop is thrown as it is. */
export async function asNotTakenIn<Result>(
  name: string,
  signal: AbortSignal,
  work: Promise<Result>,
): Promise<Result> {
  try {
    return await work
  } catch (cause) {
    if (!isRefusal(cause, signal) || isDiskFull(cause.message)) throw cause
    throw new UnusableVideo(
      sentence(
        'Vellora could not take {file} in as a video: it may be damaged, or in a format an MP4 cannot hold as it is. Export it as an MP4 (H.264 video, AAC sound) and choose it again.',
        { file: name },
      ),
      { cause },
    )
  }
}
