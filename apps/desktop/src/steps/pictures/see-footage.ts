/** What the footage seer's own process does. */
import { readFile, writeFile } from 'node:fs/promises'
import * as runtime from 'onnxruntime-node'
import { fileIn } from '../../first-use/kit-records.ts'
import { FOOTAGE_SEER_KIT, FOOTAGE_SEER_MODEL_FILE } from '../../first-use/script-kits.ts'
import { type OnnxModel, withModel } from '../../programs/onnx-runtime.ts'
import { modelFolder, printProgress } from '../speech/own-scripts.ts'
import { colourPlanes, imageNetLevel } from './colour-planes.ts'

export async function runFootageSeer(args: readonly string[], kit = FOOTAGE_SEER_KIT): Promise<void> {
  const [picturesFile, width, height, answerFile, models] = args
  if (!picturesFile || !answerFile || !models) {
    throw new Error('usage: <pictures.rgb> <width> <height> <sights.json> <models>')
  }
  const shape = [1, 3, Number(height), Number(width)]
  const pictureBytes = shape.reduce((product, length) => product * length)
  const pictures = await readFile(picturesFile)
  const folder = await modelFolder('the footage seer', kit, models)
  const sights: number[][] = []
  await withModel(runtime, fileIn(folder, FOOTAGE_SEER_MODEL_FILE), async model => {
    for (let end = pictureBytes; end <= pictures.length; end += pictureBytes) {
      sights.push(await sightOf(model, pictures.subarray(end - pictureBytes, end), shape))
      printProgress('pictures', (100 * end) / pictures.length)
    }
  })
  await writeFile(answerFile, JSON.stringify({ sights }))
}

/** The model's first token sums up the whole picture. */
async function sightOf(model: OnnxModel, rgb: Uint8Array, shape: readonly number[]): Promise<number[]> {
  const picture = new runtime.Tensor('float32', colourPlanes(rgb, imageNetLevel), shape)
  const { last_hidden_state: tokens } = await model.run({ pixel_values: picture }, ['last_hidden_state'])
  if (!(tokens?.data instanceof Float32Array)) throw new Error('The picture model gave no numbers.')
  const summary = Array.from(tokens.data.subarray(0, tokens.dims.at(-1)))
  const length = Math.hypot(...summary) || 1
  return summary.map(value => value / length)
}
