/*
 * Paints with klein the plates that are still missing, and keeps each picture so that a later run
 * need not ask for it again. `kleinGaps` comes first: it matches the gaps with the plate list and
 * adds prompt, seed and reference. `paintGaps` then works through them in order, within the free
 * limit as long as klein allows it and past it where the caller does. Fitted plates go to the
 * step's folder, klein's own pictures to a folder of the Post.
 */
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { sentence } from '@vellora/records/core/sentence.ts'
import { readPlateList } from '@vellora/records/making/paid/plate-list.ts'
import { grokPlateKey, plateSeed } from '@vellora/records/steps/tools/grok-plates.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { readIfThere } from '../../../files/read-if-there.ts'
import { writeWhole } from '../../../files/write-atomically.ts'
import type { FfmpegPrograms } from '../../../programs/find-ffmpeg.ts'
import { stoppedError } from '../../../programs/program-failures.ts'
import type { StepContext } from '../../../runner/run-types.ts'
import { FreeAllowanceUsed } from '../../../runner/step-failures.ts'
import { usable } from '../../../runner/step-io.ts'
import { toPlate } from '../plate-fitting/to-plate.ts'
import { kleinRefusedSentence, kleinRepaintStoppedSentence, kleinStoppedSentence } from './klein-words.ts'

type Gap = { readonly shot: number; readonly file: string; readonly key: string }

/** What klein paints from. `reference` is the path of the character's picture in the plates repository. */
type Painting = { readonly prompt: string; readonly seed: number; readonly reference?: string }

export type KleinGap = Gap & Painting

export type KleinDeps = {
  /**
   * A painted plate whose `over` is not null counts as past the free limit. `stopped` means that
   * no picture was made; sending the request again with `over: true` asks to go past the limit.
   */
  readonly klein: (
    request: Painting & { readonly post: string; readonly over?: true },
  ) => Promise<
    | { readonly kind: 'painted'; readonly bytes: Uint8Array; readonly over: number | null }
    | { readonly kind: 'stopped'; readonly over: { readonly of: number } | null }
    | { readonly kind: 'refused' }
  >
  readonly ffmpeg: FfmpegPrograms
  readonly post: { readonly postId: string }
}

/** In the Post's folder, so that what klein sent outlives the emptying of the step's folder. */
const KEPT_FOLDER = 'klein'

/** What klein needs to paint the gaps, from the plate list that Grok's request was made from. */
export async function kleinGaps(
  gaps: readonly Gap[],
  list: string,
  reference: string,
): Promise<readonly KleinGap[]> {
  const plates = usable(
    readPlateList(await readFile(list, 'utf8')),
    'The plate list cannot be read, so klein cannot paint the plates Grok left.',
  )
  return gaps.map(({ shot, file, key }) => {
    // Shots count from 1, the list from 0.
    const plate = plates[shot - 1]
    if (!plate) {
      throw new PermanentStepFailure(
        sentence(
          'The plate list has no shot {shot}, so klein cannot paint the plate Grok left for it. Make the Visual script step again.',
          { shot },
        ),
      )
    }
    // A plate without a seed gets one from its place, as it did for the request: in the tests shot
    // 2 gets 2001.
    const { prompt, seed = plateSeed(shot - 1), character } = plate
    // The key is made from seed and prompt, so a changed prompt or a moved plate no longer fits.
    // Without this check klein would paint something other than what Grok was asked for.
    if (grokPlateKey(seed, prompt) !== key) {
      throw new PermanentStepFailure(
        sentence(
          'The plate list is not the one the request to Grok was made from (shot {shot} is not the same), so klein is not asked to paint from it. Make the Visual script step again.',
          { shot },
        ),
      )
    }
    return { shot, file, key, prompt, seed, ...(character && { reference }) }
  })
}

/** Paints every gap into the step's folder, or fails. Resolves to how many went past the day's free limit. */
export async function paintGaps(
  gaps: readonly KleinGap[],
  { klein, ffmpeg, post, pastLimit = true }: KleinDeps & { readonly pastLimit?: boolean },
  { postFolder, output, signal, reportProgress }: StepContext,
): Promise<number> {
  // Shared by the gaps of one call: after the first stop, the later requests carry `over` from the
  // start.
  let isOver = false
  let past = 0

  async function paint(gap: KleinGap): Promise<Uint8Array> {
    const { prompt, seed, reference } = gap
    const answer = await klein({
      post: post.postId,
      prompt,
      seed,
      ...(isOver && { over: true }),
      ...(reference !== undefined && { reference }),
    })
    if (answer.kind === 'refused') throw new PermanentStepFailure(kleinRefusedSentence(gap.shot))
    if (answer.kind === 'painted') {
      // Goes by klein's answer and not by `isOver`, so a plate that was still free is not counted.
      if (answer.over !== null) past += 1
      return answer.bytes
    }
    // This gap and those after it. If shot 2 of 1, 2 and 3 is stopped, that is 2 and 3.
    const left = gaps.slice(gaps.indexOf(gap)).map(({ shot }) => shot)
    // The caller can forbid going past the limit; the first stop then ends the call.
    if (!pastLimit) throw new FreeAllowanceUsed(kleinRepaintStoppedSentence(left))
    if (isOver) throw new PermanentStepFailure(kleinStoppedSentence(left, answer.over))
    isOver = true
    // Asks for the same gap again, now with `over`. As `isOver` is set, another stop throws above,
    // so this goes no deeper than one level.
    return paint(gap)
  }

  for (const gap of gaps) {
    if (signal.aborted) throw stoppedError()
    // Named by key, so a new prompt or seed does not pick up an old picture.
    const keptFile = join(postFolder, KEPT_FOLDER, `${gap.key}.img`)
    const kept = await readIfThere(keptFile)
    if (!kept) reportProgress({ note: `klein is painting shot ${gap.shot}` })
    const picture = kept ?? (await paint(gap))
    await toPlate(ffmpeg, picture, join(output, gap.file), { signal })
    // Kept only after `toPlate` has succeeded; a picture that cannot be fitted is asked for anew
    // next time. A kept picture sends no request and adds nothing to `past`.
    if (!kept) await writeWhole(keptFile, picture)
  }
  return past
}
