/** Models with the inputs and outputs of those that cannot be had here. Each really works on what it is given. */
import type { BackgroundModel } from '@vellora/records/steps/tools/remove-background-step.ts'
import { YUNET_OUTPUTS, YUNET_SIDE } from '../../../src/steps/pictures/yunet.ts'
import { createGraph, FLOAT, type Graph, INT64 } from './onnx-writer.ts'

/** Written as 16-bit sound, the voice model's numbers are whole again. */
export const FULL_SCALE = 32_767

/** Its waveform shows what it was given: the tokens, the speed in per cent, and the mean of the style. */
export function voiceModel(): Buffer {
  const { op, wholes, model } = createGraph([
    ['input_ids', INT64, [1, 'tokens']],
    ['style', FLOAT, [1, 256]],
    ['speed', FLOAT, [1]],
  ])
  const tokens = op('Reshape', [op('Cast', ['input_ids'], { to: FLOAT }), wholes(-1)])
  const style = op('ReduceMean', ['style'], { axes: [1], keepdims: 0 })
  const shown = op('Concat', [tokens, op('Mul', ['speed', 100]), style], { axis: 0 })
  return model({ waveform: op('Div', [shown, FULL_SCALE]) })
}

/** The background is whatever has the colour of the top left pixel. */
export function backgroundModel(kind: BackgroundModel): Buffer {
  const { op, wholes, model } = createGraph([['picture', FLOAT, [1, 3, 1024, 1024]]])
  const corner = op('Slice', ['picture', wholes(0, 0), wholes(1, 1), wholes(2, 3)])
  const distance = op('ReduceSum', [op('Abs', [op('Sub', ['picture', corner])])], { axes: [1] })
  const logits = op('Mul', [op('Sub', [distance, kind === 'isnet' ? 0.15 : 0.6]), 100])
  return model({ mask: kind === 'isnet' ? op('Sigmoid', [logits]) : logits })
}

/** The one face is the oval that the pixels of a skin's colour make up. */
export function faceModel(): Buffer {
  const graph = createGraph([['input', FLOAT, [1, 3, YUNET_SIDE, YUNET_SIDE]]])
  const { op, floats, wholes, model } = graph
  const skin = skinOf(graph)
  const sum = (value: string) => op('Reshape', [op('ReduceSum', [value]), wholes(1)])
  const area = op('Add', [sum(skin), 0.001])
  const mean = (value: string) => op('Div', [sum(op('Mul', [skin, value])), area])
  const places = Array.from({ length: YUNET_SIDE }, (_, pixel) => (pixel + 0.5) / 32)
  const axes = [floats(places), floats(places, [YUNET_SIDE, 1])]
  const centre = axes.map(mean)
  // An oval is four standard deviations wide.
  const logSizes = axes.map(axis => {
    const deviation = op('Sqrt', [mean(op('Pow', [op('Sub', [axis, mean(axis)]), 2]))])
    return op('Log', [op('Mul', [deviation, 4])])
  })
  const found = op('Mul', [op('Cast', [op('Greater', [area, 150])], { to: FLOAT }), 0.95])
  const firstCell = new Map([
    ['cls_32', [found]],
    ['obj_32', [found]],
    ['bbox_32', [...centre, ...logSizes]],
  ])
  const outputs = Array.from(YUNET_OUTPUTS, ([name, count]) => {
    const first = firstCell.get(name) ?? []
    return [name, op('Concat', [...first, floats(Array(count - first.length).fill(0))], { axis: 0 })]
  })
  return model(Object.fromEntries(outputs))
}

/** Sums a picture up by its mean colour. */
export function pictureModel(): Buffer {
  const { op, wholes, model } = createGraph([['pixel_values', FLOAT, [1, 3, 224, 224]]])
  const colour = op('ReduceMean', ['pixel_values'], { axes: [2, 3] })
  return model({ last_hidden_state: op('Reshape', [colour, wholes(1, 1, 3)]) })
}

/** 1 where red lies 15 to 80 above green and green 10 to 70 above blue, else 0. */
function skinOf({ op, wholes }: Graph): string {
  const plane = (at: number) => op('Slice', ['input', wholes(at), wholes(at + 1), wholes(1)])
  const above = (upper: number, least: number, most: number) => {
    const lead = op('Sub', [plane(upper), plane(upper - 1)])
    return op('And', [op('Greater', [lead, least]), op('Less', [lead, most])])
  }
  return op('Cast', [op('And', [above(2, 15, 80), above(1, 10, 70)])], { to: FLOAT })
}
