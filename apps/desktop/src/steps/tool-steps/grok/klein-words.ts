/*
 * Words what klein did, or why it stopped, for a list of shot numbers. What was painted comes back
 * as a plain string, while the reasons for stopping or refusing are `Sentence` values built from a
 * template and its parts. Both kinds take the wording of the shots from `shotsPhrase`, so one shot
 * and several read alike everywhere.
 */
import { shotsPhrase } from '@vellora/records/checks/fixes/plate-repaint.ts'
import { asSentence, type Sentence, sentence, sentenceBy } from '@vellora/records/core/sentence.ts'

/** `past`: how many of the plates went past the day's free limit. */
export function kleinSentence(shots: readonly number[], past: number): string {
  const painted = `klein painted ${inSentence(shots)}.`
  // With `past` 0 the cost is left out; 1 gives "One plate went past", 3 gives "3 plates went
  // past".
  if (past === 0) return painted
  const plates = past === 1 ? 'One plate' : `${past} plates`
  return `${painted} ${plates} went past today's free limit, at about a third of a cent each.`
}

export function kleinRepaintedSentence(shots: readonly number[]): string {
  return `klein painted ${inSentence(shots)} again, with a new seed.`
}

export function kleinStoppedSentence(
  shots: readonly number[],
  over: { readonly of: number } | null,
): Sentence {
  // `over` is set when the reel's own count of extra plates ended the painting, and its `of` is
  // that count. With null the reason is the daily free limit instead.
  const why = over
    ? sentence('this reel has used its {count} extra plates', { count: over.of })
    : asSentence("Cloudflare says today's free painting is used up")
  // Singular and plural are two whole templates, not one with a swapped verb. Only a list of
  // exactly one shot takes the first.
  return sentence(
    shots.length === 1
      ? '{shots} is not painted: klein has painted all it may today, and {why}. Make the Plates step again after 00:00 UTC. What klein has painted is kept, and it paints the rest then.'
      : '{shots} are not painted: klein has painted all it may today, and {why}. Make the Plates step again after 00:00 UTC. What klein has painted is kept, and it paints the rest then.',
    { shots: sentenceBy(() => shotsPhrase(shots)), why },
  )
}

export function kleinRepaintStoppedSentence(shots: readonly number[]): Sentence {
  return sentence(
    shots.length === 1
      ? "{shots} is not painted again yet: klein has painted all it may today, and a new painting never goes past today's free allowance. klein can paint again after 00:00 UTC."
      : "{shots} are not painted again yet: klein has painted all it may today, and a new painting never goes past today's free allowance. klein can paint again after 00:00 UTC.",
    { shots: sentenceBy(() => shotsPhrase(shots)) },
  )
}

export function kleinRefusedSentence(shot: number): Sentence {
  return sentence(
    "klein's safety check refused shot {shot} with three different seeds, so it cannot paint it. Change what that shot shows in the Visual script and make the Post again.",
    { shot },
  )
}

/**
 * The phrase stands in the middle of a sentence here, after "klein painted", so it is lower-cased.
 * The `Sentence` templates open with it and use it as it comes.
 */
function inSentence(shots: readonly number[]): string {
  return shotsPhrase(shots).toLowerCase()
}
