import type { ReadResult } from '@vellora/records/core/parsed.ts'
import { t, tn } from '@vellora/records/core/words.ts'
import type { SnapAnswer } from '@vellora/records/footage/talking/talking-snap.ts'
import type { PostSheet } from '@vellora/records/post-sheet/post-sheet.ts'
import type { PicturesRange } from '@vellora/records/posts/picture-post.ts'
import type { WindowCallAnswer } from '@vellora/records/window/window-call.ts'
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
    upload: (version: number, file: File) =>
      change(() => prepared(readCoverFile(file), bytes => postSheet.uploadCover(pageId, id, version, bytes))),
  }
}

export function useMusicActions(sheet: SheetContext) {
  const { choices } = sheet
  const { pageId, id } = sheet.post
  const { working, run, runOnVersion } = useSheetAction(sheet)
  const { editMusic } = window.vellora.postSheet
  const failure = t('Vellora did not change the music')

  const edit = (action: 'remove' | 'add') =>
    run({ call: () => editMusic(pageId, id, { action }), failure, overlay: withMusic })

  /** Has the Post made again with the chosen track. */
  async function change(): Promise<boolean> {
    const { track } = choices.chosen
    if (!track) return false
    const { assetId, name } = track
    const answer = await runOnVersion({
      sends: 'track',
      call: version => editMusic(pageId, id, { action: 'change', assetId, version }),
      failure,
      overlay: withMusic,
      words: () => ({
        title: t('Sent back with new music'),
        text: t('The Post is being made again with {name}. It needs approval again when it is ready.', {
          name,
        }),
      }),
    })
    if (answer?.ok) choices.choose('track', undefined)
    return answer?.ok ?? false
  }

  return { changing: working, remove: () => edit('remove'), add: () => edit('add'), change }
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
      const answer = await run({
        call: () =>
          prepared(preparePictureFile(file, ratio), bytes =>
            postSheet.addPicture(pageId, id, version, bytes),
          ),
        failure: t('Vellora did not add the picture'),
      })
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
      sends: 'nothing',
      call: version => window.vellora.postSheet.snap(pageId, pipelineId, id, version, parts),
      failure: t('Vellora did not snap into reels'),
      words: snappedWords,
    })
  }

  return { snapping: working, press }
}

function snappedWords({ posts }: SnapAnswer): { readonly title: string; readonly text?: string } {
  if (posts.some(({ toPickUp }) => toPickUp)) {
    return {
      title: tn(
        posts.length,
        '{count} new Post waits to be picked up.',
        '{count} new Posts wait to be picked up.',
      ),
      text: t('This pays for tools, so the price is shown at the pick up.'),
    }
  }
  const title = posts.some(({ computerOff }) => computerOff)
    ? tn(
        posts.length,
        '{count} new Post is made once the computer that made this one is on.',
        '{count} new Posts are made once the computer that made this one is on.',
      )
    : tn(
        posts.length,
        '{count} new Post is being made. It waits in Needs you.',
        '{count} new Posts are being made. Each waits in Needs you.',
      )
  return { title }
}

/** Reads a picked picture as part of the call, so that no other press overtakes it. */
async function prepared<Value>(
  reading: Promise<ReadResult<Uint8Array>>,
  send: (bytes: Uint8Array) => Promise<WindowCallAnswer<Value>>,
): Promise<WindowCallAnswer<Value>> {
  const read = await reading
  return read.ok ? send(read.value) : { ok: false, message: read.problems.join(' '), retryable: false }
}

function withMusic(post: PostSheet, { music }: Pick<PostSheet, 'music'>): PostSheet {
  return { ...post, music }
}
