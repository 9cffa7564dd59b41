/*
 * Speaks a step's narration into a WAV file. The executor reads the settings and the narration
 * first, then gets the runtime, the Kokoro files and eSpeak NG ready, and gathers vocabulary,
 * voice and phonemizer for the model to speak with. The output is written in one go at the very
 * end, so a run that fails earlier leaves nothing there. The abort signal reaches the downloads,
 * the phonemizing and the speaking.
 */
import { readFile } from 'node:fs/promises'
import { espeakVoiceFor, parseKokoroVoiceStep } from '@vellora/records/steps/tools/kokoro-voice-step.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { writeWhole } from '../../files/write-atomically.ts'
import { ESPEAK_NG_KIT, systemEspeakNg } from '../../first-use/espeak-ng-kit.ts'
import { fileIn } from '../../first-use/kit-records.ts'
import { KOKORO_MODEL_FILE, KOKORO_TOKENIZER_FILE, kokoroVoiceFile } from '../../first-use/kits.ts'
import { noEspeakWords, voiceKits } from '../../first-use/kits-of-steps.ts'
import { type FirstUseSettings, firstUseLog, getReady } from '../../first-use/step-kits.ts'
import { loadOnnxRuntime, withModel } from '../../programs/onnx-runtime.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import { settingsOf } from '../../runner/step-io.ts'
import { ESPEAK_WOULD_NOT_START, type EspeakNg, findEspeakNg, phonemize } from './espeak.ts'
import { readVocabulary, readVoice } from './kokoro-sounds.ts'
import { SAMPLE_RATE, speakWithKokoro } from './kokoro-speech.ts'
import { narrationOf } from './step-narration.ts'
import { wavFile } from './wav-file.ts'

export function kokoroVoiceStep({ firstUse }: { readonly firstUse?: FirstUseSettings } = {}): StepExecutor {
  return async (step, context) => {
    const { output, signal } = context
    const { voice, speed } = settingsOf(step, parseKokoroVoiceStep)
    const narration = await narrationOf(step, context)
    const log = firstUseLog(firstUse)
    const { runtimeFolder, kokoroFolder, espeak } = await voiceReady(signal, firstUse)
    // A voice without an eSpeak voice of its own is read as 'en-us', and so counts as English
    // below.
    const language = espeakVoiceFor(voice) ?? 'en-us'
    const runtime = await loadOnnxRuntime(runtimeFolder, log)
    const tokenizer = await readFile(fileIn(kokoroFolder, KOKORO_TOKENIZER_FILE), 'utf8')
    const kokoro = {
      runtime,
      vocabulary: readVocabulary(JSON.parse(tokenizer)),
      voice: readVoice(await readFile(fileIn(kokoroFolder, kokoroVoiceFile(voice)))),
      english: language.startsWith('en'),
      phonemize: (texts: readonly string[]) => phonemize(espeak, language, texts, { signal, log }),
      signal,
    }
    // Opened last, so that an unreadable tokenizer or voice file fails before the model is loaded.
    const speech = await withModel(runtime, fileIn(kokoroFolder, KOKORO_MODEL_FILE), model =>
      speakWithKokoro(narration, speed, { ...kokoro, model }),
    )
    await writeWhole(output, wavFile(speech, SAMPLE_RATE))
  }
}

/**
 * Throws a permanent failure when eSpeak NG is missing, whether it should come from the system or
 * from its kit.
 */
async function voiceReady(signal: AbortSignal, firstUse: FirstUseSettings | undefined) {
  const kits = voiceKits(firstUse)
  // Looked for first, so that nothing is fetched for a voice that could not speak.
  const ofTheSystem = kits.includes(ESPEAK_NG_KIT) ? undefined : await theSystemsEspeak()
  // Taken by position, so the order of `voiceKits` matters. Without the eSpeak NG kit the third
  // folder is not used, since `ofTheSystem` is set then.
  const [runtimeFolder = '', kokoroFolder = '', espeakFolder = ''] = await getReady(
    'the voice',
    kits,
    signal,
    firstUse,
  )
  const espeak = ofTheSystem ?? (await findEspeakNg(espeakFolder))
  if (espeak) return { runtimeFolder, kokoroFolder, espeak }
  // The folder is told in the log alone, as the error's message is a fixed one.
  firstUseLog(firstUse)(`eSpeak NG was not found in ${espeakFolder}.`)
  throw new PermanentStepFailure(ESPEAK_WOULD_NOT_START)
}

async function theSystemsEspeak(): Promise<EspeakNg> {
  const exe = await systemEspeakNg()
  if (exe === undefined) throw new PermanentStepFailure(noEspeakWords())
  return { exe }
}
