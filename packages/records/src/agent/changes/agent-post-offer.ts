import { quoted } from '../../core/agent-quoted.ts'
import type { PostSheet } from '../../post-sheet/post-sheet.ts'
import { postSheetActions } from '../../post-sheet/post-sheet-actions.ts'
import type { PostSheetButtonId, PostSheetFoot } from '../../post-sheet/post-sheet-buttons.ts'
import { postGoesOut, postSheetSlotLabel } from '../../post-sheet/post-sheet-times.ts'

/** The foot of the Post's sheet as this Member would see it now, worded for the agent. */
export function postSheetOffer(sheet: PostSheet, now: number, timeZone: string): PostSheetFoot {
  const latest = sheet.versions.at(-1)
  const { maker, pause, failure, manual, format } = sheet
  return postSheetActions({
    state: sheet.state,
    access: sheet.access,
    // A Viewer's note names the Page.
    pageName: quoted(sheet.pageName),
    channels: [...sheet.channels, ...(sheet.stories ?? [])],
    slotLabel: postSheetSlotLabel(sheet.slotAt, now, timeZone),
    goesOut: postGoesOut(postTimesOf(sheet), now, timeZone),
    checks: latest?.checks ?? null,
    fix: latest?.fix ?? null,
    redo: latest?.redo ?? null,
    recipeChange: latest?.recipeChange ?? null,
    costWait: sheet.costWait ?? null,
    maker,
    pause,
    failure,
    now,
    manual,
    autopilot: sheet.autopilot,
    heldBack: sheet.heldBack !== undefined,
    clip: sheet.clip !== undefined,
    edit: null,
    format,
  })
}

export function isOffered({ buttons }: PostSheetFoot, id: PostSheetButtonId): boolean {
  return buttons.some(button => button.id === id && !button.disabled)
}

/** When a Post goes out on the Channels that are ticked. */
export function postTimesOf({ slotAt, publishAt, channels }: PostSheet) {
  const ticked = channels.filter(({ included }) => included)
  return { slotAt, publishAt, channelTimes: ticked.map(channel => channel.publishAt) }
}
