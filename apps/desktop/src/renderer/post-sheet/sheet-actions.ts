import { useState } from 'react'
import { useSignedInUser } from '../shared/frame/frame-context.ts'
import { usePostSheetOpener } from '../shared/posts/post-sheet-opener.ts'
import { useApproveAction } from './actions/approve-action.ts'
import {
  useCostAnswer,
  useLetGoAction,
  useMakeByHand,
  useMakeNewPostAction,
  useRemakeAction,
  useStopTrialAction,
} from './actions/making-actions.ts'
import {
  useCoverChange,
  useMusicActions,
  usePictureActions,
  useSnapAction,
} from './actions/material-actions.ts'
import { useMoveAction } from './actions/move-action.ts'
import {
  usePostNowAction,
  usePublishNowAction,
  usePullBackAction,
  useRetryActions,
} from './actions/publish-actions.ts'
import { useFixAction, useKeptNotes, useRedoActions } from './actions/redo-actions.ts'
import type { SheetContext } from './actions/use-sheet-action.ts'
import type { SheetEdits } from './sheet-edits.ts'

/** What each large part of the sheet is drawn from. */
export type SheetParts = {
  readonly sheet: SheetContext
  readonly edits: SheetEdits
  readonly actions: ReturnType<typeof useSheetActions>
  readonly now: number
}

/** Every action of one sheet. */
export function useSheetActions(sheet: SheetContext) {
  const { id, username } = useSignedInUser()
  const opener = usePostSheetOpener()
  const approved = () => opener.approved(sheet.post.id)
  const [dialog, setDialog] = useState<'schedule' | 'pick_up'>()
  const postNow = usePostNowAction(sheet, approved)
  const { versions, state } = sheet.post
  const { number, stamp } = versions.at(-1) ?? {}
  const latest = `${number} ${stamp}`
  const [askedOn, setAskedOn] = useState({ latest, state })
  // What was asked about a Version holds neither for a newer or changed one, nor once somebody has moved the Post on.
  if (askedOn.latest !== latest || askedOn.state !== state) {
    setAskedOn({ latest, state })
    if (askedOn.latest !== latest) setDialog(undefined)
    postNow.cancel()
  }
  return {
    /** The dialogs that belong to no one action. */
    dialog,
    setDialog,
    approve: useApproveAction(sheet, approved),
    postNow,
    publishNow: usePublishNowAction(sheet),
    pullBack: usePullBackAction(sheet, { id, username }),
    move: useMoveAction(sheet),
    retries: useRetryActions(sheet),
    redo: useRedoActions(sheet, id),
    fix: useFixAction(sheet),
    keptNotes: useKeptNotes(sheet),
    cover: useCoverChange(sheet),
    music: useMusicActions(sheet),
    pictures: usePictureActions(sheet),
    snap: useSnapAction(sheet),
    cost: useCostAnswer(sheet),
    byHand: useMakeByHand(sheet),
    letGo: useLetGoAction(sheet),
    makeNew: useMakeNewPostAction(sheet),
    remake: useRemakeAction(sheet),
    stopTrial: useStopTrialAction(sheet),
  }
}
