/*
 * Runs Chatterbox's commands one after another under one shared time limit and turns each way they
 * can go wrong into an error for the user. A run counts as good only if it was not stopped, ended
 * with code 0 and left a file with something in it. Technical details go to the transcriber's log,
 * and the error carries plain words.
 */
import { sentence, sentenceBy } from '@vellora/records/core/sentence.ts'
import type { AddonCommand } from '../../addons/run/chatterbox-check.ts'
import { messageOf } from '../../base/error-message.ts'
import { howLong } from '../../base/how-long.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { sizeIfThere } from '../../files/file-size.ts'
import { stoppedError } from '../../programs/program-failures.ts'
import { endedWith, lastWords, runProgram } from '../../programs/run-program.ts'
import { type ProgressLine, progressLines } from './chatterbox-takes.ts'
import { logTranscriber } from './transcriber-log.ts'

/** Runs a command of Chatterbox's that has to write `out`. */
export type RunChatterbox = (
  command: AddonCommand,
  out: string,
  onLine?: (line: ProgressLine) => void,
) => Promise<void>

/** All its runs share `timeoutMs`. The hearings between them don't count: the first may fetch a large model. */
export function chatterboxRunner(timeoutMs: number, signal: AbortSignal): RunChatterbox {
  // Read when a run starts and lowered when it ends, so the runs must not overlap. With 60 s in
  // all, a first run of 45 s leaves 15 s for the next.
  let leftMs = timeoutMs
  return async ({ program, args, cwd, env }, out, onLine = () => {}) => {
    const startedAt = performance.now()
    // A used-up limit still gives 1 ms, never zero or less, so the next run simply times out.
    const options = { cwd, env, signal, timeoutMs: Math.max(1, leftMs) }
    const run = await runProgram(program, args, { ...options, onStdout: progressLines(onLine) }).catch(
      error => {
        throw logged(
          `Chatterbox could not be started (${program}): ${messageOf(error)}`,
          'Chatterbox would not start on this Computer. Installing it again from Add-ons usually fixes it, then make this step again.',
        )
      },
    )
    leftMs -= performance.now() - startedAt
    // Stops are looked at before the exit code: a killed program has no code 0 either, and would
    // be told as a failure of its own.
    if (run.stopped === 'abort') throw stoppedError()
    if (run.stopped === 'timeout') {
      throw new PermanentStepFailure(
        sentence(
          'Chatterbox had not finished after {time}, so Vellora stopped it. It is slow on a Computer without a strong graphics card.',
          { time: sentenceBy(() => howLong(timeoutMs)) },
        ),
      )
    }
    if (run.code !== 0) {
      throw logged(
        `Chatterbox ended with ${endedWith(run.code, run.signal)}: ${lastWords(run.stderr)}`,
        'Chatterbox could not speak the narration. What it said is in the making log. Making this step again may fix it.',
      )
    }
    // An empty file counts as missing, because its size of 0 is falsy too.
    if (!(await sizeIfThere(out))) throw noVoice(`Chatterbox ended well but wrote no voice to ${out}.`)
  }
}

export function noVoice(logLine: string): PermanentStepFailure {
  return logged(logLine, 'Chatterbox finished but made no voice. Making this step again may fix it.')
}

/**
 * Logs as soon as the error is made, so call it only where the error is thrown.
 */
function logged(logLine: string, sentence: string): PermanentStepFailure {
  logTranscriber(logLine)
  return new PermanentStepFailure(sentence)
}
