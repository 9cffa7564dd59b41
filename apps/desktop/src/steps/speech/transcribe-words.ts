import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { type HeardWord, readTranscript } from '@vellora/records/timings/word-timings.ts'
import { hasCode } from '../../base/error-code.ts'
import { messageOf } from '../../base/error-message.ts'
import { withoutBom } from '../../files/json-file.ts'
import { runTranscriber, TRANSCRIPT_FILE, type Transcription } from './run-transcriber.ts'

export type WordsToHear = Omit<Transcription, 'folder'> & {
  /** A folder that exists. */
  readonly work: string
  /** A Check takes silence for an answer, and words whose starts are out of order. */
  readonly forChecks?: boolean
}

export async function transcribeWords(job: WordsToHear): Promise<readonly HeardWord[]> {
  await runTranscriber({ ...job, folder: job.work })
  return wordsHeardIn(job.work, job.forChecks)
}

/** The words of the transcript that a hearer left in its work folder. */
export async function wordsHeardIn(work: string, forChecks = false): Promise<readonly HeardWord[]> {
  const words = readTranscript(await readTranscriptFile(join(work, TRANSCRIPT_FILE)), forChecks)
  if (words.ok) return words.value
  throw new Error(`The transcriber's transcript cannot be used: ${words.problems.join(' ')}`)
}

export async function readTranscriptFile(file: string): Promise<unknown> {
  const text = await readFile(file, 'utf8').catch((cause: unknown) => {
    const message = hasCode(cause, 'ENOENT')
      ? 'The transcriber ended well but wrote no transcript.json, so there are no word timings.'
      : `Cannot read the transcript (${file}): ${messageOf(cause)}`
    throw new Error(message, { cause })
  })
  try {
    return JSON.parse(withoutBom(text))
  } catch (cause) {
    throw new Error(`The transcript is not JSON: ${messageOf(cause)}`, { cause })
  }
}
