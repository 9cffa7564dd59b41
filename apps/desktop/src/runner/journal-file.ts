// biome-ignore lint/style/noRestrictedImports: The journal waits by its making's clock.
import { readFile, rename } from 'node:fs/promises'
import { join } from 'node:path'
import { sentence } from '@vellora/records/core/sentence.ts'
import { parseStepJournal, type StepJournal } from '@vellora/records/making/journal/step-journal.ts'
import { type Clock, systemClock } from '../base/clock.ts'
import { hasCode, isFileLocked } from '../base/error-code.ts'
import { messageOf } from '../base/error-message.ts'
import { PermanentStepFailure } from '../base/permanent-step-failure.ts'
import { writeAndSync } from '../files/write-atomically.ts'

export const JOURNAL_FILE = 'journal.json'

const JOURNAL_RETRY_FIRST_MS = 25
const JOURNAL_RETRY_LONGEST_MS = 400
/** No new wait begins once they add up to this. */
const JOURNAL_RETRY_BUDGET_MS = 5000

/** What the jobs of one order may add. */
const ROOM_FOR_JOBS = 64 * 1024

const NO_JOURNAL: StepJournal = { steps: {} }

/** The journal is there, and damaged. */
export class UnreadableJournal extends PermanentStepFailure {}

/** Throws for a journal that does not read: what it paid for would be paid again. */
export async function readJournal(postFolder: string): Promise<StepJournal> {
  const file = join(postFolder, JOURNAL_FILE)
  const text = await readFile(file, 'utf8').catch((error: unknown) => {
    if (hasCode(error, 'ENOENT')) return undefined
    throw error
  })
  if (text === undefined) return NO_JOURNAL
  const journal = parseStepJournal(parse(text, file))
  if (!journal.ok) throw unreadable(file, journal.problems.join(' '))
  return journal.value
}

/**
 * Returns once the disk has the whole journal. Until then the old one stands. The file that it is written to first
 * has one name, so that a making cut off leaves no more than one: writes of a journal must not overlap.
 */
export async function writeJournal(
  postFolder: string,
  journal: StepJournal,
  wait: (ms: number) => Promise<void>,
): Promise<void> {
  const text = `${JSON.stringify(journal, null, 2)}\n`
  const file = join(postFolder, JOURNAL_FILE)
  let waited = 0
  let pause = JOURNAL_RETRY_FIRST_MS
  for (;;) {
    try {
      await writeAndSync(`${file}.tmp`, text)
      await rename(`${file}.tmp`, file)
      return
    } catch (error) {
      if (!isFileLocked(error) || waited >= JOURNAL_RETRY_BUDGET_MS) throw error
      await wait(pause)
      waited += pause
      pause = Math.min(pause * 2, JOURNAL_RETRY_LONGEST_MS)
    }
  }
}

/**
 * Takes room on the disk for the next write of the journal. A paid order goes out only after it, since its answer
 * has to be written down even when the disk is full by then.
 */
export async function reserveRoomForJournal(postFolder: string, journal: StepJournal): Promise<void> {
  const bytes = JSON.stringify(journal, null, 2).length * 2 + ROOM_FOR_JOBS
  await writeAndSync(join(postFolder, `${JOURNAL_FILE}.tmp`), Buffer.alloc(bytes, ' '))
}

export function writeStepJournal(
  postFolder: string,
  journal: StepJournal,
  clock: Clock = systemClock,
): Promise<void> {
  return writeJournal(postFolder, journal, fileWait(clock))
}

/** How a clock waits for a file: a stop of the making never cuts it short. */
export function fileWait(clock: Clock): (ms: number) => Promise<void> {
  return clock.waitForFile ?? (ms => clock.wait(ms, new AbortController().signal))
}

function parse(text: string, file: string): unknown {
  try {
    return JSON.parse(text)
  } catch (cause) {
    throw unreadable(file, messageOf(cause), cause)
  }
}

function unreadable(file: string, why: string, cause?: unknown): Error {
  return new UnreadableJournal(sentence('The journal {file} cannot be read: {why}', { file, why }), { cause })
}
