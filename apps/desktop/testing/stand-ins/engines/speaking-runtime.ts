/** The real ONNX Runtime, but that the text which the tiny voice model hands back is then really spoken. */
import * as real from 'onnxruntime-node'
import { SAMPLE_RATE } from '../../../src/steps/speech/kokoro-speech.ts'
import { spokenSamples } from './speaking.ts'
import { FULL_SCALE } from './tiny-models.ts'

export const { Tensor } = real

export const InferenceSession = {
  async create(file: string, options: real.InferenceSession.SessionOptions) {
    const model = await real.InferenceSession.create(file, options)
    if (!model.inputNames.includes('input_ids')) return model
    return {
      run: async (inputs: real.InferenceSession.FeedsType) => ({
        waveform: await spoken(await model.run(inputs)),
      }),
      release: () => model.release(),
    }
  },
}

async function spoken({ waveform }: real.InferenceSession.ReturnType): Promise<real.Tensor> {
  const given = waveform?.data instanceof Float32Array ? Array.from(waveform.data) : []
  const numbers = given.map(value => Math.round(value * FULL_SCALE))
  const text = String.fromCodePoint(...numbers.slice(1, -3)).toLowerCase()
  return new Tensor('float32', await spokenSamples(text, (numbers.at(-2) ?? 100) / 100, SAMPLE_RATE))
}
