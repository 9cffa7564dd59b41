import { fieldsOf, jsonText, type ReadResult } from '../core/parsed.ts'
import { otherSettings, type WrittenStep } from '../recipes/step-settings.ts'

export const TRANSCRIBE_ACTION = 'transcribe_words'

/** How the local transcriber hears a voice; without a language it finds that out itself. */
export type TranscriberSettings = { readonly model: string; readonly language?: string }

const MODEL = /^[a-z0-9][a-z0-9._-]{0,31}$/
const LANGUAGE = /^[a-z]{2,3}$/

/** Reads the transcriber's settings out of an object that the problems call `where`. */
export function readTranscriber(
  settings: Readonly<Record<string, unknown>>,
  where: string,
  problems: string[],
): TranscriberSettings | undefined {
  const { model, language } = settings
  const isModel = typeof model === 'string' && MODEL.test(model)
  const isLanguage = typeof language === 'string' && LANGUAGE.test(language)
  if (!isModel)
    problems.push(
      `needs ${where}.model, the transcriber's model, such as "small.en" (it has ${jsonText(model)}).`,
    )
  if (!isLanguage && language !== undefined)
    problems.push(`has ${where}.language ${jsonText(language)}, which is not a language code such as "en".`)
  if (!isModel || (!isLanguage && language !== undefined)) return undefined
  return isLanguage ? { model, language } : { model }
}

export function parseTranscribeStep({
  settings: written,
  reads = [],
}: WrittenStep): ReadResult<TranscriberSettings> {
  const settings = fieldsOf(written)
  const problems: string[] = []
  if (settings.action !== TRANSCRIBE_ACTION)
    problems.push(
      `needs settings.action "transcribe_words", the action that transcribes the voice (it has ${jsonText(settings.action)}).`,
    )
  const transcriber = readTranscriber(settings, 'settings', problems)
  for (const name of otherSettings(settings, ['action', 'model', 'language']))
    problems.push(`has the setting "${name}", which the transcriber does not take (only model and language).`)
  if (reads.length !== 1 && reads.length !== 2)
    problems.push(`reads the voice, and a song's lyrics second, and it reads ${reads.length} files.`)
  return transcriber && problems.length === 0 ? { ok: true, value: transcriber } : { ok: false, problems }
}

/** What the transcriber is called with; it writes "transcript.json" into the work folder. */
export function transcribeArguments(
  { model, language }: TranscriberSettings,
  voicePath: string,
  workFolder: string,
): readonly string[] {
  const arguments_ = ['transcribe', voicePath, '--dir', workFolder, '--model', model]
  return language === undefined ? arguments_ : [...arguments_, '--language', language]
}
