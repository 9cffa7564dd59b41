import { t, tn } from '@vellora/records/core/words.ts'
import { isStartFromScratchNote } from '@vellora/records/making/redo/redo-note.ts'
import { type PipelineFormat, testPostName } from '@vellora/records/pipelines/pipeline-format.ts'
import { postHasSlot } from '@vellora/records/posts/post-slot.ts'
import { postSheetSlot } from '@vellora/records/posts/sheet/post-sheet-times.ts'
import type { PostVersion } from '@vellora/records/posts/sheet/post-version.ts'
import { dayAndTime } from './post-channels.ts'

export function versionRow(
  version: PostVersion,
  now: number,
  zone: string,
): Readonly<Record<'label' | 'title' | 'detail', string>> {
  const { number, createdAt, redo, checks, creditsUsed } = version
  const cost = redo && !checks ? t('Being made') : tn(creditsUsed, '{count} credit', '{count} credits')
  return {
    label: `v${number}`,
    title: versionTitle(version),
    detail: `${dayAndTime(createdAt, now, zone)} · ${cost}`,
  }
}

/** `own.at` is the Post's own time, when it was given one in place of its Slot. */
export function slotLine(
  slotAt: string,
  now: number,
  zone: string,
  format?: PipelineFormat,
  own?: { readonly at: string | null },
): string {
  if (!postHasSlot(slotAt))
    return t('{testPostTitle} · never published', { testPostTitle: testPostName(format) })
  const { day, time, until } = postSheetSlot(own?.at ?? slotAt, now, zone)
  const value = until ? ` · ${until}` : ''
  return own?.at ? `${day} ${time}${value}` : t('Slot {day} {time}{value}', { day, time, value })
}

function versionTitle({ number, redoNote }: PostVersion): string {
  if (number === 1) return t('First version')
  if (!redoNote) return t('Remade')
  return isStartFromScratchNote(redoNote)
    ? t('Made again from scratch')
    : t('Redo: "{redoNote}"', { redoNote })
}
