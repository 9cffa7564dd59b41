/*
 * Checks the pictures a layout names and puts them where the composition reads them. The checks go
 * from cheap to costly: first that each file is there, then that FFmpeg can decode it. Covering
 * then paints over the boxes of a shot, writes the result as a new PNG and copies the untouched
 * pictures beside it. The layout it returns names the new files and must replace the old one from
 * there on. Problems with the pictures are thrown as permanent failures that name the shot or the
 * plate.
 */
import { copyFile, stat, writeFile } from 'node:fs/promises'
import { join, parse } from 'node:path'
import { planSources } from '@vellora/records/checks/plan-check.ts'
import type { CoverBox, LayoutShot, ReelLayout } from '@vellora/records/compositions/reel/reel-layout.ts'
import { frameInput } from '@vellora/records/core/media-input.ts'
import { asSentence, sentence } from '@vellora/records/core/sentence.ts'
import { coverPainting } from '@vellora/records/drawing/cover-fill.ts'
import { mapInParallel } from '../../../base/map-in-parallel.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { isFileOnDisk } from '../../../files/is-file.ts'
import { remove } from '../../../files/move-and-remove.ts'
import { argv } from '../../../programs/argv.ts'
import type { FfmpegPrograms } from '../../../programs/find-ffmpeg.ts'
import { decodesAsPicture, probeMedia } from '../../../programs/probe-media.ts'
import { runToEnd } from '../../../programs/run-to-end.ts'
import type { RgbPicture } from '../../tool-steps/plate-fitting/picture-resize.ts'

/**
 * `plates` is the path of a folder, to which the names in a layout are joined.
 */
export type Plates = {
  readonly plates: string
  readonly ffmpeg: FfmpegPrograms
  readonly signal: AbortSignal
}

/**
 * `feather` may be undefined as long as no shot with a plate has boxes to cover.
 */
type PlatesToCover = Plates & {
  readonly publicFolder: string
  readonly work: string
  /** In pixels. */
  readonly feather: number | undefined
}

const timeoutMs = 60_000
/** FFmpeg's default conversion leaves a JPEG's greys about a level darker than a JPEG decoder does. */
const PAINTING_TO_RGB =
  'scale=flags=accurate_rnd+full_chroma_int+full_chroma_inp+bitexact:in_range=full:out_range=full,format=rgb24'

export async function checkPlates(layout: ReelLayout, plates: string): Promise<void> {
  // A path that cannot be read and one that leads to a file both end in the same message.
  const folder = await stat(plates).catch(() => undefined)
  if (!folder?.isDirectory())
    throw new PermanentStepFailure(sentence('The plates folder ({plates}) is not a folder.', { plates }))
  // Goes in the order of the sources and stops at the first that is missing, so the message names
  // the earliest.
  for (const { shot, what, name } of planSources(layout)) {
    if (await isFileOnDisk(join(plates, name))) continue
    throw new PermanentStepFailure(
      sentence(`Shot {shot}'s {what} "{name}" is not in the plates folder.`, {
        shot,
        what: asSentence(what),
        name,
      }),
    )
  }
}

export async function checkPicturesRead(
  layout: ReelLayout,
  { plates, ffmpeg, signal }: Plates,
): Promise<void> {
  // Finds files that are there but hold no picture, which `checkPlates` does not look into.
  await mapInParallel(planSources(layout), async ({ shot, what, name }) => {
    if (await decodesAsPicture(ffmpeg.ffmpeg, join(plates, name), { signal, timeoutMs })) return
    throw new PermanentStepFailure(
      sentence("Shot {shot}'s {what} {name} could not be read as a picture.", {
        shot,
        what: asSentence(what),
        name,
      }),
    )
  })
}

export async function readRgb(
  { ffmpeg, ffprobe }: FfmpegPrograms,
  plate: string,
  signal: AbortSignal,
): Promise<RgbPicture> {
  const { video } = await probeMedia(ffprobe, plate, { signal, timeoutMs })
  // A width or height of 0 counts as unreadable too.
  if (!video?.width || !video.height) {
    throw new PermanentStepFailure(sentence('The plate {plate} could not be read as a picture.', { plate }))
  }
  // Raw output carries no size, which is why the probe comes first. A plate of 216x384 arrives as
  // 216 x 384 x 3 = 248,832 bytes.
  const args = argv`-v error ${frameInput(plate)} -frames:v 1 -vf ${PAINTING_TO_RGB} -f rawvideo -pix_fmt rgb24 -`
  const { stdout } = await runToEnd('Reading a painting', ffmpeg, args, { signal, timeoutMs })
  return { width: video.width, height: video.height, rgb: stdout }
}

/**
 * Puts every picture of the layout into the public folder, with its boxes painted over. Returns the layout that names
 * them.
 */
export async function coverPlates(layout: ReelLayout, job: PlatesToCover): Promise<ReelLayout> {
  // From a plate with its boxes to the file made for them, so shots that share both are painted
  // once.
  const covered = new Map<string, string>()
  // Lower case, since a file system may not tell cases apart.
  const taken = new Set(planSources(layout).map(({ name }) => name.toLowerCase()))

  async function coveredShot(shot: LayoutShot, number: number): Promise<LayoutShot> {
    const { plate, coverBoxes } = shot
    if (plate === null || coverBoxes.length === 0) return shot
    if (job.feather === undefined) {
      throw new PermanentStepFailure(
        sentence(
          'Shot {number} has boxes to cover, but the step has no director/cover.json in its settings to cover them by.',
          { number },
        ),
      )
    }
    // The boxes are part of the key: the same plate with other boxes needs a file of its own.
    const key = JSON.stringify([plate, coverBoxes])
    const name = covered.get(key) ?? freeName(plate, number, taken)
    if (!covered.has(key)) await writeCovered(plate, coverBoxes, name, job.feather, job)
    covered.set(key, name)
    taken.add(name.toLowerCase())
    return { ...shot, plate: name }
  }

  const shots: LayoutShot[] = []
  // One shot after another, since each reads and adds to `covered` and `taken` around an await.
  // Run side by side, two shots could pick the same free name.
  for (const shot of layout.shots) shots.push(await coveredShot(shot, shots.length + 1))
  const made = new Set(covered.values())
  for (const { name } of planSources({ shots })) {
    // The new layout also names the files just made. They are in the public folder already and not
    // in the plates folder, so copying them would fail.
    if (!made.has(name)) await copyFile(join(job.plates, name), join(job.publicFolder, name))
  }
  return { shots }
}

/**
 * For "a.png" in shot 3 it tries "a-covered.png", then "a-covered-3.png", then
 * "a-covered-3-3.png". The extension is dropped, so "a.jpg" starts from the same name.
 */
function freeName(plate: string, shot: number, taken: ReadonlySet<string>): string {
  let stem = `${parse(plate).name}-covered`
  while (taken.has(`${stem}.png`.toLowerCase())) stem += `-${shot}`
  return `${stem}.png`
}

async function writeCovered(
  plate: string,
  boxes: readonly CoverBox[],
  name: string,
  feather: number,
  { plates, publicFolder, work, ffmpeg, signal }: PlatesToCover,
): Promise<void> {
  const { rgb, width, height } = await readRgb(ffmpeg, join(plates, plate), signal)
  const raw = join(work, `${name}.rgb`)
  await writeFile(raw, coverPainting(rgb, width, height, boxes, feather))
  // The raw file has no header, so the size and pixel format given here must be those `readRgb`
  // returned. `-update 1` writes one picture under the exact name instead of a numbered series.
  const args = argv`-y -v error -f rawvideo -pix_fmt rgb24 -s ${`${width}x${height}`} -i ${raw} -frames:v 1 -update 1
    ${join(publicFolder, name)}`
  await runToEnd('Covering a painting', ffmpeg.ffmpeg, args, { signal, timeoutMs })
  await remove(raw)
}
