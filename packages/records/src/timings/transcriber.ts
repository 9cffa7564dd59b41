import { jsonText } from '../core/parsed.ts'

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

/** What the transcriber is called with; it writes "transcript.json" into the work folder. */
export function transcribeArguments(
  { model, language }: TranscriberSettings,
  voicePath: string,
  workFolder: string,
): readonly string[] {
  const arguments_ = ['transcribe', voicePath, '--dir', workFolder, '--model', model]
  return language === undefined ? arguments_ : [...arguments_, '--language', language]
}
