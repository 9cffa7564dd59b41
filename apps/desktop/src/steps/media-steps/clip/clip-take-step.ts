import { copyFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { roundTo2 } from '@vellora/records/core/rounding.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import type { Clip } from '@vellora/records/footage/clip/clip.ts'
import { clockLength } from '@vellora/records/footage/uploaded/uploaded-clip-info.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { sizeIfThere } from '../../../files/file-size.ts'
import { discard, moveOver } from '../../../files/move-and-remove.ts'
import { emptyFolder } from '../../../files/work-folders.ts'
import { CLIP_VIDEO, clipVideoIn } from '../../../handoff/clip-store.ts'
import type { FfmpegPrograms } from '../../../programs/find-ffmpeg.ts'
import { endsEarly } from '../../../programs/media-end.ts'
import type { MediaFacts } from '../../../programs/probe-media.ts'
import { orUnreadable } from '../../../programs/program-failures.ts'
import type { StepExecutor } from '../../../runner/run-types.ts'
import { writeJson } from '../../../runner/step-io.ts'
import { probeVideo } from '../uploaded/chosen-video.ts'

export type ClipTakeDeps = {
  readonly ffmpeg: FfmpegPrograms
  readonly clip: Clip | undefined
  readonly clipsFolder: string | undefined
}

/** Copies Vellora's own copy of the Post's Clip into the Post's folder. */
export function clipTakeStep({ ffmpeg, clip, clipsFolder }: ClipTakeDeps): StepExecutor {
  return async ({ id }, { output, signal }) => {
    if (!clip) {
      throw new PermanentStepFailure(
        sentence('Step "{id}": This Post was not made from a Clip, so there is no Clip video to take in.', {
          id,
        }),
      )
    }
    if (!clipsFolder) {
      throw new PermanentStepFailure(
        sentence(
          `Step "{id}": this computer was not told where Vellora keeps the Clips it has taken, so it cannot find this one's video.`,
          { id },
        ),
      )
    }
    const source = clipVideoIn(clipsFolder, clip.id)
    const bytes = await sizeIfThere(source)
    if (bytes === undefined) {
      throw new PermanentStepFailure(
        "This Clip's video is not on this computer. Vellora keeps its own copy of each Clip it takes, on the computer that took it, and this one has none. A Post cannot be made without the video, so it can only be let go.",
      )
    }
    const video = await copyInto(dirname(output), source)
    const facts = await orUnreadable(signal, () => probeVideo(ffmpeg.ffprobe, video, signal))
    if (!hasPicture(facts?.video)) {
      throw new PermanentStepFailure(
        "Vellora's copy of this Clip's video cannot be read as a video, so the Post cannot be made from it. It may be damaged.",
      )
    }
    const end = await endsEarly(ffmpeg.ffprobe, video, signal)
    if (end) {
      throw new PermanentStepFailure(
        sentence(
          "This Clip's video ends after {endsAt} of its {length}, so it may not have been copied whole. Put the whole video into the Clip's folder and try again, or let this Post go.",
          { endsAt: clockLength(end.endsAt), length: clockLength(end.length) },
        ),
      )
    }
    const { seconds, width, height, fps } = facts.video
    await writeJson(output, { seconds, bytes, width, height, fps: roundTo2(fps), hasSound: !!facts.audio })
  }
}

export function hasPicture(video: MediaFacts['video']): video is NonNullable<MediaFacts['video']> {
  return !!video && video.width > 0 && video.height > 0 && Number.isFinite(video.seconds) && video.seconds > 0
}

async function copyInto(folder: string, source: string): Promise<string> {
  const [partial, video] = [join(folder, 'clip.partial.mp4'), join(folder, CLIP_VIDEO)]
  await emptyFolder(folder)
  try {
    await copyFile(source, partial)
    await moveOver(partial, video)
  } finally {
    await discard(partial)
  }
  return video
}
