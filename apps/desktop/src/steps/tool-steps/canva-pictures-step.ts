import type { Step } from '@vellora/records/recipes/recipe.ts'
import {
  canvaFreeWayNote,
  canvaPictureWords,
  type PictureWords,
} from '@vellora/records/steps/tools/canva-picture-words.ts'
import { CANVA_PICTURES_ACTION, type CanvaPictures } from '@vellora/records/steps/tools/canva-step.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { createWarnings, type WarningLog } from '../../base/warnings.ts'
import { remove } from '../../files/move-and-remove.ts'
import { DEFAULT_DOWNLOAD_RETRY_MS } from '../../runner/paid/paid-download.ts'
import { toolCall } from '../../runner/paid/tool-call.ts'
import type { StepContext, StepExecutor } from '../../runner/run-types.ts'
import { readMade } from '../../runner/step-io.ts'
import { describeFailure } from '../../session/describe-failure.ts'
import { CANVA, type ToolAccountRecord } from '../../tool-accounts/accounts.ts'
import { connectToMcp } from '../../tool-accounts/mcp-client.ts'
import { currentSignIn, type SignInStore, signInTokens } from '../../tool-accounts/sign-in-renewal.ts'
import { canBeRenewed, signInHasEnded } from '../../tool-accounts/stored-sign-in.ts'
import { CanvaNotUsable, viaCanva, whyNotCanva } from './canva-pictures.ts'

export type CanvaPicturesStepDeps = {
  readonly store: SignInStore
  readonly account?: ToolAccountRecord
  /** The runner of the Built-in steps. */
  readonly freeWay: StepExecutor
  /** For all of Canva's work. */
  readonly timeoutMs?: number
  readonly downloadRetryMs?: number
  readonly logger?: WarningLog
}

/**
 * Three minutes for sign-in, edits, export and downloads together; the free way is not held to it.
 */
const CANVA_PICTURES_TIMEOUT_MS = 180_000

/** Makes a Post's pictures from the Member's Canva template; whenever Canva cannot, the free Built-in way. */
export function canvaPicturesStep(deps: CanvaPicturesStepDeps): StepExecutor {
  const { freeWay, timeoutMs = CANVA_PICTURES_TIMEOUT_MS } = deps
  const { warn } = createWarnings(deps.logger)

  return async (step, context) => {
    const call = toolCall(step, 'canva', CANVA_PICTURES_ACTION)
    // Read outside the `try`, so words that cannot be read fail the step and do not lead to the
    // free way.
    const words = await readMade(context.postFolder, call.input, 'the words for the pictures', answer =>
      canvaPictureWords(call, answer),
    )
    const limit = new AbortController()
    const timer = setTimeout(
      () => limit.abort(new Error('Canva did not make the pictures in time.')),
      timeoutMs,
    )
    let note: string
    try {
      // The `await` matters: without it a rejection would skip the `catch` below, and the timer
      // would be cleared while Canva is still at work.
      return await tryCanva(
        call,
        words,
        { ...context, signal: AbortSignal.any([context.signal, limit.signal]) },
        deps,
      )
    } catch (error) {
      // Looks at the caller's own signal, not the joined one, so running out of time still leads
      // to the free way.
      if (context.signal.aborted || error instanceof PermanentStepFailure) throw error
      warn(`Canva did not make the pictures of step "${step.id}": ${describeFailure(error)}`)
      // The time limit is asked about first, because the error that an abort causes may say
      // nothing about time.
      note = canvaFreeWayNote(limit.signal.aborted ? 'Canva did not answer in time' : whyNotCanva(error))
    } finally {
      clearTimeout(timer)
    }
    await context.recordNote(note)
    // Canva may have failed on picture 3 with pictures 1 and 2 already written; those must not mix
    // with the free ones.
    await remove(context.output)
    await freeWay(builtInStep(step, call), {
      ...context,
      // Puts the reason in front of the free way's own note, so that the later note still says why
      // Canva was not used.
      recordNote: own => context.recordNote(`${note} ${own}`),
    })
  }
}

async function tryCanva(
  call: CanvaPictures,
  words: readonly PictureWords[],
  context: StepContext,
  { store, account = CANVA, downloadRetryMs = DEFAULT_DOWNLOAD_RETRY_MS }: CanvaPicturesStepDeps,
): Promise<void> {
  const signIn = await currentSignIn(account, store)
  if (!signIn) throw new CanvaNotUsable('Vellora is not signed in to Canva')
  // A sign-in that has ended but can be renewed goes on to the connection, which gets its tokens
  // from `signInTokens`.
  if (signInHasEnded(signIn, Date.now()) && !canBeRenewed(signIn)) {
    throw new CanvaNotUsable('your Canva sign-in has expired')
  }
  const connection = await connectToMcp(account, signInTokens(account, store, signIn), context.signal)
  try {
    await viaCanva(call, words, connection, context, { account, downloadRetryMs })
  } finally {
    await connection.close()
  }
}

function builtInStep({ id, name, reads, writes }: Step, { standIn }: CanvaPictures): Step {
  return { id, name, kind: 'built_in', reads, writes, settings: structuredClone(standIn.settings) }
}
