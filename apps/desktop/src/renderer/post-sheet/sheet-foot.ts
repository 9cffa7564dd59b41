import { joinedWithAnd } from '@vellora/records/core/joined-words.ts'
import { t } from '@vellora/records/core/words.ts'
import { canTakeOver } from '@vellora/records/making/take-over.ts'
import type { PostSheetFootInput } from '@vellora/records/post-sheet/foot-facts.ts'
import type { PostSheet } from '@vellora/records/post-sheet/post-sheet.ts'
import { postSheetActions } from '@vellora/records/post-sheet/post-sheet-actions.ts'
import type { PostSheetFoot } from '@vellora/records/post-sheet/post-sheet-buttons.ts'
import { postGoesOut, postSheetSlotLabel } from '@vellora/records/post-sheet/post-sheet-times.ts'
import { postPlaces } from '@vellora/records/posts/post-places.ts'
import { publishingTime } from '@vellora/records/posts/publishing-time.ts'
import { localTimeZone } from '../logic/dates.ts'
import { goesOutTimes } from '../logic/posts/goes-out-words.ts'
import { dayAndTime } from '../logic/posts/post-channels.ts'
import type { SheetEdits } from './sheet-edits.ts'

export function sheetFoot(
  post: PostSheet,
  edits: SheetEdits,
  now: number,
  seen: Pick<PostSheetFootInput, 'olderShown' | 'approvalProblem'>,
): PostSheetFoot {
  const zone = localTimeZone()
  const latest = post.versions.at(-1)
  const { channels } = edits.channels.plan
  const times = goesOutTimes({ ...post, channels }, publishingTime(post), now, zone)
  const channelTimes = channels.filter(({ included }) => included).map(({ publishAt }) => publishAt)
  const foot = postSheetActions({
    ...post,
    ...seen,
    channels: postPlaces({ ...post, channels }),
    slotLabel: postSheetSlotLabel(post.slotAt, now, zone),
    goesOut: postGoesOut({ ...post, channelTimes }, now, zone),
    ...(times.others && { ownTimes: { ...times, postTime: dayAndTime(times.at, now, zone) } }),
    checks: latest?.checks ?? null,
    fix: latest?.fix ?? null,
    redo: latest?.redo ?? null,
    recipeChange: latest?.recipeChange ?? null,
    costWait: post.costWait ?? null,
    now,
    heldBack: post.heldBack !== undefined,
    clip: post.clip !== undefined,
    creditMissing: edits.creditMissing,
    takeOver: canTakeOver({ ...post, maker: post.making ?? null }, post.access, now),
    edit: edits.changed ? { problem: edits.problem } : null,
  })
  const title = t('Not saved yet: {names}.', { names: joinedWithAnd(edits.names) })
  return {
    ...foot,
    buttons: foot.buttons.map(button => (button.id === 'discard' ? { ...button, title } : button)),
  }
}
