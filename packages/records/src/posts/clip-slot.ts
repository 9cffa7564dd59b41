export const CLIP_NO_FREE_SLOT_LINE =
  'This Pipeline has no time left in its Cadence to post this Clip. Pick a time, or post it now.'

/** Whether approving posts at once. A Clip goes to its Pipeline's next free time instead. */
export function approvalPostsNow({
  missed,
  clip,
}: {
  readonly missed: boolean
  readonly clip: boolean
}): boolean {
  return missed && !clip
}
