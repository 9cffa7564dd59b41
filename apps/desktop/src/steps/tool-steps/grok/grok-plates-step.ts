/*
 * Decides what a run of the Grok plates step has to do: send the request, collect its answer or
 * paint named plates again. The first run ends in `GrokWait` after `recordGrok` has stored what
 * was sent. A later run gets that back as `earlierGrok` and goes to `pickUp`. Errors from the
 * three ways meet in one `catch`, which makes the lasting ones permanent.
 */
import { readFile } from 'node:fs/promises'
import { sentence, sentences } from '@vellora/records/core/sentence.ts'
import { readPlateList } from '@vellora/records/making/paid/plate-list.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { type GrokAnswer, grokRequest, grokRequestFile } from '@vellora/records/steps/tools/grok-plates.ts'
import type { GrokPlates } from '@vellora/records/steps/tools/grok-plates-step.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { toolCall } from '../../../runner/paid/tool-call.ts'
import type { StepContext, StepExecutor } from '../../../runner/run-types.ts'
import { GrokWait } from '../../../runner/step-failures.ts'
import { atStep, usable } from '../../../runner/step-io.ts'
import { LibraryCacheError } from '../../../session/library-cache-error.ts'
import type { PickUp } from './grok-pick-up.ts'
import type { Repaint } from './klein-repaint.ts'

type GrokPlatesDeps = {
  readonly send: (
    request: Readonly<Record<'post' | 'via' | 'request' | 'content', string>> & {
      readonly step: Pick<Step, 'id' | 'name'>
    },
  ) => Promise<GrokAnswer>
  readonly post: { readonly postId: string; readonly slotDay?: string }
  readonly pickUp: PickUp
  readonly repaint: Repaint
}

/** Asks Grok for a Post's plates once and waits; later runs collect them, or paint named ones again. */
export function grokPlatesStep(deps: GrokPlatesDeps): StepExecutor {
  return async (step, context) => {
    const call = toolCall(step, 'grok', 'plates')
    try {
      // Asked about first, because a run that repaints can carry `earlierGrok` as well and would
      // otherwise collect Grok's plates once more.
      if (context.repaint) await deps.repaint(step, context.repaint, context, call.reference)
      else if (context.earlierGrok) await deps.pickUp(context.earlierGrok, context, call.reference)
      else await sendRequest(step, call, context, deps)
    } catch (error) {
      // Only a `LibraryCacheError` that is not retryable is made permanent, with its wording kept.
      // Others go on unchanged, `GrokWait` among them.
      const isFinal = error instanceof LibraryCacheError && !error.retryable
      throw isFinal ? new PermanentStepFailure(error.wording, { cause: error }) : error
    }
  }
}

/**
 * Has no normal end, hence `never`: it throws `GrokWait` when the request was sent, and a failure
 * when it was not.
 */
async function sendRequest(
  { id, name }: Step,
  call: GrokPlates,
  { inputs: [list = ''], recordSize, recordGrok }: StepContext,
  { send, post: { postId, slotDay } }: GrokPlatesDeps,
): Promise<never> {
  if (slotDay === undefined) {
    throw new PermanentStepFailure(
      "Vellora's online service did not say which day this reel is for, so the request to Grok cannot be named. Update Vellora and try again. Nothing was sent.",
    )
  }
  // Reading and building come before `send`, so a bad list fails while it is still true that
  // nothing was sent.
  const listed = usable(readPlateList(await readFile(list, 'utf8')), atStep(id))
  const built = grokRequest({ reelDate: slotDay, postId, plates: listed, rules: call.rules })
  if (!built.ok)
    throw new PermanentStepFailure(
      sentence('Step "{id}": {problems} Nothing was sent.', { id, problems: sentences(...built.problems) }),
    )
  const { request, plates } = built.value
  await recordSize({ unit: 'plates', count: plates.length })
  const content = grokRequestFile(built.value)
  const { via, commit, sentAt, lateUntil } = await send({
    post: postId,
    via: call.via,
    request,
    content,
    step: { id, name },
  })
  // Has to finish before the throw below, or the next run would find no `earlierGrok` and send
  // again. Prompts are not stored; `kleinGaps` reads them from the list and uses the key to tell
  // whether it changed.
  await recordGrok({ request, via, commit, sentAt, plates: plates.map(({ key, shot }) => ({ key, shot })) })
  throw new GrokWait(request, { lateUntil })
}
