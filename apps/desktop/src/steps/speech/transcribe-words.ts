import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { asSentence, sentence, sentences } from '@vellora/records/core/sentence.ts'
import { type HeardWord, readTranscript } from '@vellora/records/timings/word-timings.ts'
import { hasCode } from '../../base/error-code.ts'
import { messageOf } from '../../base/error-message.ts'
import { WordedError, wordingOf } from '../../base/worded-error.ts'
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
  throw new WordedError(
    sentence("The transcriber's transcript cannot be used: {problems}", {
      problems: sentences(...words.problems),
    }),
  )
}

export async function readTranscriptFile(file: string): Promise<unknown> {
  const text = await readFile(file, 'utf8').catch((cause: unknown) => {
    const wording = hasCode(cause, 'ENOENT')
      ? 'The transcriber ended well but wrote no transcript.json, so there are no word timings.'
      : sentence('Cannot read {what} ({file}): {problem}', {
          what: asSentence('the transcript'),
          file,
          problem: messageOf(cause),
        })
    throw new WordedError(wording, { cause })
  })
  try {
    return JSON.parse(withoutBom(text))
  } catch (cause) {
    throw new WordedError(
      sentence('The transcript is not JSON: {problem}', { problem: asSentence(wordingOf(cause)) }),
      { cause },
    )
  }
}
