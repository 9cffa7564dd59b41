import { clamp } from '@vellora/records/core/clamp.ts'
import { frameInput } from '@vellora/records/core/media-input.ts'
import type { FaceFrame } from '@vellora/records/footage/talking/talking-face.ts'
import { mapInParallel } from '../../base/map-in-parallel.ts'
import { fileIn } from '../../first-use/kit-records.ts'
import { ONNXRUNTIME_KIT, YUNET_KIT, YUNET_MODEL_FILE } from '../../first-use/kits.ts'
import { type FirstUseSettings, firstUseLog, getReady } from '../../first-use/step-kits.ts'
import { argv } from '../../programs/argv.ts'
import { loadOnnxRuntime, type OnnxModel, type OnnxRuntime, withModel } from '../../programs/onnx-runtime.ts'
import { stoppedError } from '../../programs/program-failures.ts'
import { runToEnd } from '../../programs/run-to-end.ts'
import { showStepStatus } from '../../programs/step-status.ts'
import {
  decodeYunet,
  type FoundFace,
  YUNET_FRAME_BYTES,
  YUNET_OUTPUTS,
  YUNET_SIDE,
  yunetInput,
  yunetOutputs,
  yunetPlacement,
} from './yunet.ts'

type Size = { readonly width: number; readonly height: number }

export type FaceJob = {
  /** The FFmpeg program. */
  readonly ffmpeg: string
  readonly video: string
  readonly size: Size
  readonly seconds: number
  /** The moments to look at, in seconds. */
  readonly times?: readonly number[]
  /** The status line meanwhile. */
  readonly line?: string
  readonly signal: AbortSignal
}

export type ScoredFaceFrame = Omit<FaceFrame, 'faces'> & { readonly faces: readonly FoundFace[] }

const FACE_KITS = [ONNXRUNTIME_KIT, YUNET_KIT]
const FINDING_CAMERA_LINE = "Looking for the Creator's camera in a few frames of the Clip."
const CAMERA_FACE_SCORE = 0.6
const FACE_FRAMES = 8
const FRAME_TIMEOUT_MS = 60_000

/** The faces in each frame that could be read, in the video's own pixels. */
export async function lookForFaces(
  job: FaceJob,
  firstUse?: FirstUseSettings,
): Promise<readonly ScoredFaceFrame[]> {
  const [runtimeFolder = '', modelFolder = ''] = await getReady(
    'the face finder',
    FACE_KITS,
    job.signal,
    firstUse,
  )
  showStepStatus(job.line ?? FINDING_CAMERA_LINE)
  try {
    const runtime = await loadOnnxRuntime(runtimeFolder, firstUseLog(firstUse))
    return await withModel(runtime, fileIn(modelFolder, YUNET_MODEL_FILE), model =>
      findFaces(job, runtime, model),
    )
  } finally {
    showStepStatus(null)
  }
}

/** The middles of equal slices, to the millisecond. */
export function faceFrameTimes(seconds: number, count = FACE_FRAMES): readonly number[] {
  return Array.from(
    { length: count },
    (_, slice) => Math.round(((slice + 0.5) * seconds * 1000) / count) / 1000,
  )
}

async function findFaces(
  job: FaceJob,
  runtime: OnnxRuntime,
  model: OnnxModel,
): Promise<readonly ScoredFaceFrame[]> {
  const { width, height } = job.size
  const shown = yunetPlacement(width, height)
  const frames = await mapInParallel(job.times ?? faceFrameTimes(job.seconds), async time => {
    if (job.signal.aborted) throw stoppedError()
    const square = await squareAt(job, time, shown)
    if (square.length !== YUNET_FRAME_BYTES) return undefined
    const input = new runtime.Tensor('float32', yunetInput(square), [1, 3, YUNET_SIDE, YUNET_SIDE])
    const outputs = yunetOutputs(await model.run({ input }, [...YUNET_OUTPUTS.keys()]))
    const faces = decodeYunet(outputs, CAMERA_FACE_SCORE).flatMap(
      face => inVideo(face, shown.scale, job.size) ?? [],
    )
    return { width, height, faces }
  })
  return frames.filter(frame => frame !== undefined)
}

async function squareAt(
  { ffmpeg, video, signal }: FaceJob,
  time: number,
  { width, height }: Size,
): Promise<Buffer> {
  const filter = `scale=${width}:${height}:flags=area,pad=${YUNET_SIDE}:${YUNET_SIDE}:0:0:color=black,format=bgr24`
  const args = argv`-v error ${frameInput(video, time.toFixed(3))} -frames:v 1 -vf ${filter} -f rawvideo -`
  const options = { signal, timeoutMs: FRAME_TIMEOUT_MS }
  return (await runToEnd('FFmpeg taking a frame to look for faces in', ffmpeg, args, options)).stdout
}

/** Cuts the box to the picture; `undefined` when none of it is on the picture. */
function inVideo(face: FoundFace, scale: number, { width, height }: Size): FoundFace | undefined {
  const x = clamp(face.x / scale, 0, width)
  const y = clamp(face.y / scale, 0, height)
  const w = clamp((face.x + face.w) / scale, 0, width) - x
  const h = clamp((face.y + face.h) / scale, 0, height) - y
  return w > 0 && h > 0 ? { x, y, w, h, score: face.score } : undefined
}
