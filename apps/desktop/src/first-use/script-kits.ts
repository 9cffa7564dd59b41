/** The models that the song hearer and the footage seer fetch for themselves. script/pin finds their fingerprints. */
import { huggingFace, NEWEST_REVISION } from '@vellora/records/addons/catalogue/pin-addresses.ts'
import { type FirstUseKit, pin, UNKNOWN } from './kit-records.ts'

export const FOOTAGE_SEER_MODEL_FILE = 'onnx/model_quantized.onnx'

/** This export of Whisper also gives the attention weights that word times are read from. */
export const SONG_HEARER_KIT = modelKit('whisper-small', 'onnx-community/whisper-small_timestamped', [
  'config.json',
  'generation_config.json',
  'preprocessor_config.json',
  'tokenizer.json',
  'tokenizer_config.json',
  'onnx/encoder_model_quantized.onnx',
  'onnx/decoder_model_merged_quantized.onnx',
])

export const FOOTAGE_SEER_KIT = modelKit('dinov2-small', 'Xenova/dinov2-small', [FOOTAGE_SEER_MODEL_FILE])

function modelKit(id: string, repository: string, files: readonly string[]): FirstUseKit {
  return {
    id,
    version: 'q8',
    files: files.map(name => pin(name, huggingFace(repository, NEWEST_REVISION, name), UNKNOWN)),
  }
}
