import { shotsPhrase } from '@vellora/records/checks/fixes/plate-repaint.ts'

/** `past`: how many of the plates went past the day's free limit. */
export function kleinSentence(shots: readonly number[], past: number): string {
  const painted = `klein painted ${inSentence(shots)}.`
  if (past === 0) return painted
  const plates = past === 1 ? 'One plate' : `${past} plates`
  return `${painted} ${plates} went past today's free limit, at about a third of a cent each.`
}

export function kleinRepaintedSentence(shots: readonly number[]): string {
  return `klein painted ${inSentence(shots)} again, with a new seed.`
}

export function kleinStoppedSentence(shots: readonly number[], over: { readonly of: number } | null): string {
  const why = over
    ? `this reel has used its ${over.of} extra plates`
    : "Cloudflare says today's free painting is used up"
  return `${shotsAre(shots)} not painted: klein has painted all it may today, and ${why}. Make the Plates step again after 00:00 UTC. What klein has painted is kept, and it paints the rest then.`
}

export function kleinRepaintStoppedSentence(shots: readonly number[]): string {
  return `${shotsAre(shots)} not painted again yet: klein has painted all it may today, and a new painting never goes past today's free allowance. klein can paint again after 00:00 UTC.`
}

export function kleinRefusedSentence(shot: number): string {
  return `klein's safety check refused shot ${shot} with three different seeds, so it cannot paint it. Change what that shot shows in the Visual script and make the Post again.`
}

function inSentence(shots: readonly number[]): string {
  return shotsPhrase(shots).toLowerCase()
}

function shotsAre(shots: readonly number[]): string {
  return `${shotsPhrase(shots)} ${shots.length === 1 ? 'is' : 'are'}`
}
