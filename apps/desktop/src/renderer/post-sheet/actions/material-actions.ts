import type { ReadResult } from '@vellora/records/core/parsed.ts'
import { t, tn } from '@vellora/records/core/words.ts'
import type { MusicEdit } from '@vellora/records/post-sheet/changes/post-changes.ts'
import type { MusicAnswer, PicturesRange } from '@vellora/records/posts/picture-post.ts'
import { useState } from 'react'
import { preparePictureFile } from '../pictures/prepare-picture.ts'
import { partsToSnap } from '../talking/kept-edits.ts'
import { readCoverFile } from './cover-file.ts'
import { type SheetContext, useSheetAction } from './use-sheet-action.ts'

export type PictureActions = ReturnType<typeof usePictureActions>

export function useCoverChange(sheet: SheetContext) {
  const { postSheet } = window.vellora
  const { pageId, id } = sheet.post
  const { working, run } = useSheetAction(sheet)
  const [picking, setPicking] = useState(false)
  const failure = t('Vellora did not change the cover')

  async function change(call: () => ReturnType<typeof postSheet.chooseCover>): Promise<void> {
    const answer = await run({
      call,
      failure,
      words: () => ({
        title: t('Cover changed.'),
        text: t('Each platform is given it when the Post goes out.'),
      }),
    })
    if (answer?.ok) setPicking(false)
  }

  return {
    picking,
    changing: working,
    open: () => setPicking(true),
    close: () => setPicking(false),
    choose: (version: number, frame: number) =>
      change(() => postSheet.chooseCover(pageId, id, version, frame)),
    async upload(version: number, file: File): Promise<void> {
      const bytes = bytesOrToast(sheet, await readCoverFile(file), failure)
      if (bytes) await change(() => postSheet.uploadCover(pageId, id, version, bytes))
    },
  }
}

export function useMusicActions(sheet: SheetContext) {
  const { pageId, id } = sheet.post
  const { working, run } = useSheetAction(sheet)

  function edit(change: MusicEdit, words?: { readonly title: string; readonly text: string }) {
    return run({
      call: () => window.vellora.postSheet.editMusic(pageId, id, change),
      failure: t('Vellora did not change the music'),
      overlay: (post, { music }) => ({ ...post, music }),
      words: () => words,
    })
  }

  return {
    changing: working,
    remove: () => edit({ action: 'remove' }),
    add: () => edit({ action: 'add' }),
    change: ({ assetId, name }: MusicAnswer['choices'][number], version: number) =>
      edit(
        { action: 'change', assetId, version },
        {
          title: t('Sent back with new music'),
          text: t('The Post is being made again with {name}. It needs approval again when it is ready.', {
            name,
          }),
        },
      ),
  }
}

/** Each returns the Version's pictures, or `undefined` when nothing changed. */
export function usePictureActions(sheet: SheetContext) {
  const { postSheet } = window.vellora
  const { pageId, id } = sheet.post
  const { working, run } = useSheetAction(sheet)
  return {
    changing: working,
    async edit(version: number, was: readonly number[], now: readonly number[]) {
      const answer = await run({
        call: () => postSheet.editPictures(pageId, id, version, { was, now }),
        failure: t('Vellora did not change the pictures'),
      })
      return answer?.ok ? answer.value : undefined
    },
    async add(version: number, file: File, ratio: PicturesRange['ratio']) {
      const failure = t('Vellora did not add the picture')
      const bytes = bytesOrToast(sheet, await preparePictureFile(file, ratio), failure)
      const answer =
        bytes && (await run({ call: () => postSheet.addPicture(pageId, id, version, bytes), failure }))
      return answer?.ok ? answer.value : undefined
    },
  }
}

export function useSnapAction(sheet: SheetContext) {
  const { pageId, pipelineId, id, versions, snapped } = sheet.post
  const { working, runOnVersion } = useSheetAction(sheet, { untilRead: true })

  async function press(): Promise<void> {
    const parts = partsToSnap(versions.at(-1)?.talkingKept, snapped).map(({ from, to }) => ({ from, to }))
    if (parts.length === 0) return
    await runOnVersion({
      call: version => window.vellora.postSheet.snap(pageId, pipelineId, id, version, parts),
      failure: t('Vellora did not snap into reels'),
      words: ({ posts }) =>
        posts.some(({ toPickUp }) => toPickUp)
          ? {
              title: tn(
                posts.length,
                '{count} new Post waits to be picked up.',
                '{count} new Posts wait to be picked up.',
              ),
              text: t('This pays for tools, so the price is shown at the pick up.'),
            }
          : {
              title: tn(
                posts.length,
                '{count} new Post is being made. It waits in Needs you.',
                '{count} new Posts are being made. Each waits in Needs you.',
              ),
            },
    })
  }

  return { snapping: working, press }
}

function bytesOrToast(
  { showToast }: SheetContext,
  read: ReadResult<Uint8Array>,
  title: string,
): Uint8Array | undefined {
  if (read.ok) return read.value
  showToast({ tone: 'error', title, text: read.problems.join(' ') })
  return undefined
}
