import { createRequire } from 'node:module'
import { join } from 'node:path'
import type { InferenceSession, Tensor } from 'onnxruntime-node'
import { messageOf } from '../base/error-message.ts'
import { PermanentStepFailure } from '../base/permanent-step-failure.ts'

export type OnnxRuntime = {
  readonly InferenceSession: typeof InferenceSession
  readonly Tensor: typeof Tensor
}
export type OnnxModel = InferenceSession

/** Without it ONNX Runtime tells its maker about this computer, and keeps an id for that in the person's folders. */
export const NO_REPORTS = { ORT_DISABLE_TELEMETRY: '1' } as const

const require = createRequire(import.meta.url)

/** Loads it from a folder with its packages. Node keeps what has loaded, and tries again what has not. */
export async function loadOnnxRuntime(folder: string, log: (line: string) => void): Promise<OnnxRuntime> {
  Object.assign(process.env, NO_REPORTS)
  try {
    const runtime: Partial<OnnxRuntime> = require(join(folder, 'node_modules', 'onnxruntime-node'))
    const { InferenceSession, Tensor } = runtime
    if (InferenceSession?.create && Tensor) return { InferenceSession, Tensor }
    throw new Error('it cannot open a model or has no tensors')
  } catch (cause) {
    log(`onnxruntime did not load from ${folder}: ${messageOf(cause)}`)
    throw new PermanentStepFailure(
      "The part of Vellora that runs voices and pictures on this computer would not start. A security program blocking it is the usual reason, or this computer missing Microsoft's Visual C++ runtime (it is a free download from Microsoft). Allow Vellora in the security program or install the runtime, then make this step again.",
      { cause },
    )
  }
}

/** Opens a model for some work, and releases it afterwards. */
export async function withModel<Result>(
  runtime: OnnxRuntime,
  file: string,
  work: (model: OnnxModel) => Promise<Result>,
): Promise<Result> {
  const model = await openModel(runtime, file)
  try {
    return await work(model)
  } finally {
    await model.release().catch(() => {})
  }
}

/** Without the arena and the memory plan, a model gives its memory back after each run. */
function openModel(runtime: OnnxRuntime, file: string): Promise<OnnxModel> {
  return runtime.InferenceSession.create(file, {
    executionProviders: ['cpu'],
    logSeverityLevel: 3,
    enableCpuMemArena: false,
    enableMemPattern: false,
  })
}
