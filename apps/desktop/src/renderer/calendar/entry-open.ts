import type { CalendarEntry, CalendarPage } from '@vellora/records/calendar/calendar.ts'
import { t } from '@vellora/records/core/words.ts'
import type { HTMLAttributes } from 'react'
import { guideTarget } from '../guides/guide-targets.ts'
import type { Tone } from '../kit/display/tone.ts'
import type { PlacedEntry } from '../logic/calendar.ts'
import { postKindName } from '../logic/posts/post-kinds.ts'
import { postStateChip } from '../shared/posts/PostStateBadge.tsx'
import type { PostSheetOpener } from '../shared/posts/post-sheet-opener.ts'
import type { CalendarMoving } from './calendar-moving.ts'

/** What every entry of a grid needs from the screen. */
export type GridContext = {
  readonly today: string
  /** Changes when the range has been read and when "Today" is pressed: today then comes into view. */
  readonly todayDue: string
  readonly pages: ReadonlyMap<string, CalendarPage>
  /** Every Page is shown, so an entry says whose it is. */
  readonly marksPages: boolean
  readonly moving: CalendarMoving
  readonly onOpenDay: (day: string) => void
  readonly onOpenPost: PostSheetOpener['open'] | undefined
}

export function postOpener(
  { pageId, postId }: CalendarEntry,
  open: GridContext['onOpenPost'],
): (() => void) | undefined {
  return postId !== null && open ? () => open(pageId, postId) : undefined
}

export function entryOpenProps(
  entry: CalendarEntry,
  onOpenPost: GridContext['onOpenPost'],
  name: string,
): HTMLAttributes<HTMLElement> & { readonly 'data-focus-key'?: string } {
  const open = postOpener(entry, onOpenPost)
  if (!open) return {}
  return {
    role: 'button',
    'data-focus-key': entry.key,
    'aria-label': name,
    tabIndex: 0,
    onClick: open,
    onKeyDown(event) {
      if (event.key !== 'Enter' && event.key !== ' ') return
      event.preventDefault()
      open()
    },
  }
}

export function entryOpenName({ entry, time }: PlacedEntry): string {
  return t('Open {name}{state}, {time}, {kind}', {
    name: entry.title,
    state: entry.state ? `, ${stateNameOf(entry)}` : '',
    time,
    kind: kindOf(entry),
  })
}

export function stateNameOf({ state, outlook }: CalendarEntry): string | null {
  return state && postStateChip({ state, outlook }).label
}

/** An open Slot has none. */
export function toneOf({ state, outlook }: CalendarEntry): Tone | undefined {
  return state ? postStateChip({ state, outlook }).tone : undefined
}

export function kindOf({ format, pictures, cover }: CalendarEntry): string {
  // A finished video may have been handed in in place of the pictures.
  return postKindName(cover && format === 'picture' ? 'reel' : format, pictures?.count)
}

/** Gives the guide's anchors to the first Post and the first Slot of a grid. */
export function guideAnchors(drawn: readonly PlacedEntry[]) {
  const firsts = ['post', 'slot'].map(kind => drawn.find(({ entry }) => entry.kind === kind))
  return (placed: PlacedEntry) =>
    firsts.includes(placed) ? guideTarget(`calendar.${placed.entry.kind}`) : undefined
}
