/*
 * Draws a model by running Blender once for each picture. `blenderDrawing` settles the Add-on's
 * folder when it is made, but `installed` and `draw` look for the program anew each time, so a
 * Blender added later is found without making the drawing again. `draw` resolves only when Blender
 * ends with code 0, and gives every other end an error of its own.
 */
import { createHash } from 'node:crypto'
import { BLENDER_ADDON } from '@vellora/records/addons/addon-layout.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import type { AddonFolders } from '../../addons/run/addon-python.ts'
import { WordedError } from '../../base/worded-error.ts'
import { stoppedError } from '../../programs/program-failures.ts'
import { exitWording, lastWords, runProgram } from '../../programs/run-program.ts'
import { BLENDER_RENDER_MODEL_PY, blenderRenderCommand, findBlender } from './addon-commands.ts'

/** Draws glTF models to square pictures with a transparent background. */
export type ModelDrawing = {
  /** Changes with the render script; drawn pictures are kept under it. */
  readonly version: string
  readonly installed: () => Promise<boolean>
  readonly draw: (model: string, out: string, size: number, signal: AbortSignal) => Promise<void>
}

const DRAW_TIMEOUT_MS = 5 * 60_000

/**
 * Works without the Add-on too: `installed` then answers false and `draw` rejects.
 */
export function blenderDrawing(
  addons: AddonFolders | undefined,
  environment?: NodeJS.ProcessEnv,
): ModelDrawing {
  const folder = addons?.folders[BLENDER_ADDON]
  return {
    version: createHash('sha256').update(BLENDER_RENDER_MODEL_PY).digest('hex').slice(0, 8),
    installed: async () => folder !== undefined && (await findBlender(folder)) !== undefined,
    async draw(model, out, size, signal) {
      if (folder === undefined) throw new Error('The 3D Add-on is not installed on this computer.')
      const command = await blenderRenderCommand({ folder, model, out, size, environment })
      if (!command) throw new Error("Blender is not in the 3D Add-on's folder.")
      const { program, args, cwd, env } = command
      const run = await runProgram(program, args, { cwd, env, signal, timeoutMs: DRAW_TIMEOUT_MS })
      // Both stops are looked at before the exit code, or a run ended from here would be told as a
      // failure of Blender's own.
      if (run.stopped === 'abort') throw stoppedError()
      if (run.stopped === 'timeout') throw new Error('Blender took too long to draw the model.')
      if (run.code === 0) return
      // Standard output serves only when the error output has no words.
      const output = lastWords(run.stderr) || lastWords(run.stdout.toString('utf8'))
      throw new WordedError(
        sentence('Blender ended with {code}: {output}', { code: exitWording(run.code, run.signal), output }),
      )
    },
  }
}
