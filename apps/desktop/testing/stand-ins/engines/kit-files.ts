/** Lays out the folders that stand in for the first-use kits. */
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { TALKING_ICONS } from '@vellora/records/footage/talking/talking-icons.ts'
import { KOKORO_VOICES } from '@vellora/records/steps/tools/kokoro-voice-step.ts'
import { BACKGROUND_MODELS } from '@vellora/records/steps/tools/remove-background-step.ts'
import {
  BACKGROUND_MODEL_FILES,
  fluentIconFile,
  KOKORO_MODEL_FILE,
  KOKORO_TOKENIZER_FILE,
  kokoroVoiceFile,
  YUNET_MODEL_FILE,
} from '../../../src/first-use/kits.ts'
import { findOnPathSync } from '../../../src/programs/find-program.ts'
import { STYLE_SIZE } from '../../../src/steps/speech/kokoro-sounds.ts'
import { backgroundModel, faceModel, voiceModel } from './tiny-models.ts'
import { topicPicture } from './topic-pictures.ts'

const STYLE_ROWS = 32

const [folder = '.'] = process.argv.slice(2)

const runtime = JSON.stringify(join(import.meta.dirname, 'speaking-runtime.ts'))
put('onnxruntime/node_modules/onnxruntime-node/index.js', `module.exports = require(${runtime})\n`)

// The words reach the voice as capitals in place of phonemes, which nothing on the way changes.
if (process.platform !== 'win32') put('espeak-ng/program/espeak-ng', '#!/bin/sh\nexec tr a-z A-Z\n', 0o755)
else {
  // A script is no program there. script/on-windows has one that does the same.
  const capitals = findOnPathSync('capitals', { path: process.env.PATH })
  if (capitals.ok) put('espeak-ng/program/espeak-ng.exe', readFileSync(capitals.file))
}
mkdirSync(join(folder, 'espeak-ng/program/espeak-ng-data'))

// A symbol's token is its code point, and every number of a style is the number of its row.
const symbols = [...Array(0x400).keys(), 0x2014, 0x2026].map(point => [String.fromCodePoint(point), point])
const styles = Float32Array.from({ length: STYLE_ROWS * STYLE_SIZE }, (_, at) => Math.floor(at / STYLE_SIZE))
put(`kokoro/${KOKORO_MODEL_FILE}`, voiceModel())
put(`kokoro/${KOKORO_TOKENIZER_FILE}`, JSON.stringify({ model: { vocab: Object.fromEntries(symbols) } }))
for (const voice of KOKORO_VOICES) put(`kokoro/${kokoroVoiceFile(voice)}`, styles)

put(`yunet/${YUNET_MODEL_FILE}`, faceModel())
for (const model of BACKGROUND_MODELS) {
  const { kit, file } = BACKGROUND_MODEL_FILES[model]
  put(`${kit.id}/${file}`, backgroundModel(model))
}
for (const [index, icon] of TALKING_ICONS.entries())
  put(`fluent-icons/${fluentIconFile(icon)}`, topicPicture(icon, index))

function put(path: string, content: string | NodeJS.ArrayBufferView, mode?: number): void {
  mkdirSync(dirname(join(folder, path)), { recursive: true })
  writeFileSync(join(folder, path), content, { mode })
}
