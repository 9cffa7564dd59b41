/*
 * Converts an encoded painting into the finished plate file by way of two FFmpeg runs. The first
 * decodes the bytes to raw RGB, `fitToPlate` brings them to plate size in memory, and the second
 * encodes them as PNG. Pixels pass through pipes, so the only files touched are the output and its
 * `.part` neighbour.
 */
import { mediaInput } from '@vellora/records/core/media-input.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import { WordedError } from '../../../base/worded-error.ts'
import { discard, moveOver } from '../../../files/move-and-remove.ts'
import { argv } from '../../../programs/argv.ts'
import type { FfmpegPrograms } from '../../../programs/find-ffmpeg.ts'
import { runToEnd } from '../../../programs/run-to-end.ts'
import { fitToPlate, PLATE_HEIGHT, PLATE_WIDTH } from './fit-to-plate.ts'
import type { RgbPicture } from './picture-resize.ts'

type PlateOptions = { readonly signal: AbortSignal; readonly timeoutMs?: number }

const DEFAULT_TIMEOUT_MS = 5 * 60_000
/**
 * Matches only 8-bit colour, where each pixel takes three bytes.
 */
const PPM_HEADER = /^P6\n(\d+) (\d+)\n255\n/

/** Writes a painting of any size and format as a plate's PNG, whole or not at all. */
export async function toPlate(
  { ffmpeg }: FfmpegPrograms,
  painting: Uint8Array,
  output: string,
  { signal, timeoutMs = DEFAULT_TIMEOUT_MS }: PlateOptions,
): Promise<string> {
  const { rgb } = fitToPlate(await readPixels(ffmpeg, painting, { signal, timeoutMs }))
  // FFmpeg writes here first, and the move happens only once its run has resolved, so a failed or
  // stopped run leaves an existing `output` as it was. The name does not end in .png, so the
  // arguments state codec and format.
  const part = `${output}.part`
  const args = argv`-v error -y -f rawvideo -pixel_format rgb24 -video_size ${`${PLATE_WIDTH}x${PLATE_HEIGHT}`}
    -i pipe:0 -frames:v 1 -c:v png -f image2 -update 1 ${part}`
  try {
    await runToEnd('FFmpeg saving the plate', ffmpeg, args, { signal, timeoutMs, input: rgb })
    await moveOver(part, output)
  } finally {
    await discard(part)
  }
  return output
}

async function readPixels(
  ffmpeg: string,
  input: Uint8Array,
  options: Required<PlateOptions>,
): Promise<RgbPicture> {
  const args = argv`-v error -err_detect explode ${mediaInput('pipe:0')} -frames:v 1 -pix_fmt rgb24 -c:v ppm -f image2pipe -`
  const { stdout } = await runToEnd('FFmpeg reading the picture', ffmpeg, args, { ...options, input })
  // Latin-1 maps each byte to one character, so the length of the match is also the offset of the
  // first pixel. The header of a 1080 by 1920 picture takes 17 bytes, well within the 32 read.
  const header = PPM_HEADER.exec(stdout.toString('latin1', 0, 32))
  if (!header) throw new Error('FFmpeg gave the picture in a form Vellora does not know.')
  const [width, height] = [Number(header[1]), Number(header[2])]
  const rgb = stdout.subarray(header[0].length)
  // A cut or overlong picture must not reach the resize, which finds rows by `width` alone.
  const size = width * height * 3
  if (rgb.length === size) return { width, height, rgb }
  throw new WordedError(
    sentence('FFmpeg gave {length} bytes for a picture of {width} by {height}, which takes {size}.', {
      length: rgb.length,
      width,
      height,
      size,
    }),
  )
}
