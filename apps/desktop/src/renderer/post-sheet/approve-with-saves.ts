import type { ApproveAction } from './actions/approve-action.ts'
import type { SheetEdits } from './sheet-edits.ts'

/** A save that fails ends it: the Post would go to Channels that were unticked, or to the wrong audience. */
export async function approveWithSaves(
  edits: SheetEdits,
  approve: ApproveAction,
  { button, publishAt }: { readonly button?: Element; readonly publishAt?: string } = {},
): Promise<boolean> {
  const { plan } = edits.channels
  if (!(await edits.save(true))) return false
  const isApproved = await approve.press(button, {
    publishAt,
    ...(edits.hasCaptions && { captions: edits.sent }),
    ...(plan.changed && { channels: plan.channels }),
    ...(edits.tiktok.plan.changed && { tiktok: true }),
    ...(edits.creditMissing && { anyway: true }),
  })
  if (isApproved) edits.approved()
  return isApproved
}
