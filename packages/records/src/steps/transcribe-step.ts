/*
 * Checks a transcribe step and gives back the transcriber's settings. All checks write to one list
 * of problems, which is also handed to the transcriber's own reader.
 */
import { fieldsOf, jsonText, type ReadResult } from '../core/parsed.ts'
import { otherSettings, type WrittenStep } from '../recipes/step-settings.ts'
import { readTranscriber, type TranscriberSettings } from '../timings/transcriber.ts'

export const TRANSCRIBE_ACTION = 'transcribe_words'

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
  // The reader adds its sentences to the same list, so they stand between those about the action
  // and those about unknown settings.
  const transcriber = readTranscriber(settings, 'settings', problems)
  for (const name of otherSettings(settings, ['action', 'model', 'language']))
    problems.push(`has the setting "${name}", which the transcriber does not take (only model and language).`)
  if (reads.length !== 1 && reads.length !== 2)
    problems.push(`reads the voice, and a song's lyrics second, and it reads ${reads.length} files.`)
  // Both tests are needed: the transcriber's settings can be good while the action, another
  // setting or the number of files is wrong.
  return transcriber && problems.length === 0 ? { ok: true, value: transcriber } : { ok: false, problems }
}
