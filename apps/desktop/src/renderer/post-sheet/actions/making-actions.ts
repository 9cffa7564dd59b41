import { t } from '@vellora/records/core/words.ts'
import { remakePlaceLine } from '@vellora/records/making/remake-place.ts'
import type { SheetCostWait } from '@vellora/records/post-sheet/changes/cost-approval-answers.ts'
import type { PostSheet } from '@vellora/records/post-sheet/post-sheet.ts'
import { testPostName } from '@vellora/records/posts/pipeline-format.ts'
import { comesBackLine, postHasSlot } from '@vellora/records/posts/post-slot.ts'
import type { WindowCallFailure } from '@vellora/records/window/window-call.ts'
import { useEffect, useState } from 'react'
import { localTimeZone } from '../../logic/dates.ts'
import { dayAndTime } from '../../logic/posts/post-channels.ts'
import { costOkedWords } from '../../logic/posts/post-sheet-words.ts'
import { useManualMakingOpener } from '../../making/manual/ManualMakingProvider.tsx'
import { focusSheetIfLost } from '../SheetDialog.tsx'
import { type SheetContext, useSheetAction, withState } from './use-sheet-action.ts'

export function useCostAnswer(sheet: SheetContext) {
  const { postSheet } = window.vellora
  const { pageId, id, pipelineName } = sheet.post
  const oking = useSheetAction(sheet)
  const stopping = useSheetAction(sheet)
  // Kept as it was opened: the OK is for the amount that the person saw.
  const [receipt, setReceipt] = useState<SheetCostWait>()
  const [refused, setRefused] = useState<WindowCallFailure>()

  function open(wait: SheetCostWait | undefined): void {
    sheet.showToast(undefined)
    setRefused(undefined)
    setReceipt(wait)
  }

  async function answer(isOk: boolean): Promise<void> {
    if (!receipt) return
    const { tool, extra } = receipt.wait
    const answered = await (isOk ? oking : stopping).run<Pick<PostSheet, 'state'>>({
      call: () => (isOk ? postSheet.costOk(pageId, id, { tool, extra }) : postSheet.costStop(pageId, id)),
      overlay: (post, moved) => withState({ ...post, costWait: undefined }, moved),
      words: () =>
        isOk
          ? costOkedWords(pipelineName)
          : { title: t('Stopped making "{pipelineName}".', { pipelineName }) },
    })
    if (answered?.ok) setReceipt(undefined)
    else if (answered) setRefused(answered)
  }

  const answering: 'ok' | 'stop' | undefined = oking.working ? 'ok' : stopping.working ? 'stop' : undefined
  return {
    receipt,
    refused,
    answering,
    open,
    close: () => setReceipt(undefined),
    ok: () => answer(true),
    stop: () => answer(false),
  }
}

/** Opens the Post in Manual making. It leaves the sheet as it is, so that the focus can come back to its button. */
export function useMakeByHand({ post: { pageId, id, state }, showToast }: SheetContext) {
  const { open, covers } = useManualMakingOpener()
  const [starting, setStarting] = useState(false)
  // After a pick-up the button that opened the screen is gone.
  useEffect(() => {
    if (!covers) focusSheetIfLost()
  }, [covers])

  async function press(): Promise<void> {
    if (starting) return
    showToast(undefined)
    setStarting(true)
    const answer = await open(pageId, id, state === 'unclaimed')
    setStarting(false)
    if (!answer.ok)
      showToast({ tone: 'error', title: t('Vellora did not open the Post'), text: answer.message })
  }

  return { starting, press }
}

export function useLetGoAction(sheet: SheetContext) {
  const { pageId, id, pipelineName } = sheet.post
  const { working, run } = useSheetAction(sheet)
  const { hideSaved } = useManualMakingOpener()
  function press() {
    hideSaved()
    return run({
      call: () => window.vellora.postSheet.letGo(pageId, id),
      failure: t('Vellora did not let the Post go'),
      overlay: (post, moved) => withState({ ...post, making: undefined }, moved),
      words: () => ({ title: t('"{pipelineName}" is Unclaimed again.', { pipelineName }) }),
    })
  }
  return { letting: working, press }
}

export function useMakeNewPostAction(sheet: SheetContext) {
  const { pageId, id, pipelineName, slotAt } = sheet.post
  const { working, run } = useSheetAction(sheet)
  const [asking, setAsking] = useState(false)
  const [refused, setRefused] = useState<{ readonly title: string; readonly text: string }>()
  const edited = () => setRefused(undefined)

  async function press(at?: string): Promise<void> {
    const title = t('Vellora did not make a new Post')
    const when = dayAndTime(at ?? slotAt, Date.now(), localTimeZone())
    const answer = await run({
      call: () => window.vellora.pipelines.makeNewPost(pageId, id, at),
      failure: at === undefined ? title : undefined,
      words: () => ({
        title: t('A new Post of "{pipelineName}" is made for {when}.', { pipelineName, when }),
      }),
    })
    if (answer?.ok) setAsking(false)
    else if (answer && at !== undefined) setRefused({ title, text: answer.message })
  }

  function start(): void {
    sheet.showToast(undefined)
    edited()
    if (Date.parse(slotAt) <= Date.now()) setAsking(true)
    else void press()
  }

  return { asking, refused, busy: working, start, press, edited, cancel: () => setAsking(false) }
}

/** What whoever waits for a remake can do: have it made here, or keep the Version that there is. */
export function useRemakeAction(sheet: SheetContext) {
  const { pageId, id, pipelineName, slotAt, format, remadeAt = 'here' } = sheet.post
  const { working, run } = useSheetAction(sheet)
  const [asking, setAsking] = useState(false)

  const takeOver = () =>
    run({
      call: () => window.vellora.postSheet.remakeHere(pageId, id),
      failure: t('Vellora did not take the Post over'),
      words: () => ({
        title: t('Making "{pipelineName}" again.', { pipelineName }),
        text: `${remakePlaceLine(remadeAt, 'you')} ${comesBackLine(postHasSlot(slotAt), 'made', format)}`,
      }),
    })

  async function stop(): Promise<void> {
    setAsking(false)
    await run({
      call: () => window.vellora.postSheet.stopRemake(pageId, id),
      failure: t('Vellora did not stop the new version'),
      words: () => ({
        title: t('Stopped the new version of "{pipelineName}".', { pipelineName }),
        text: t('The Post is as it was before.'),
      }),
    })
  }

  return { working, asking, takeOver, ask: () => setAsking(true), keep: () => setAsking(false), stop }
}

export function useStopTrialAction(sheet: SheetContext) {
  const { pageId, pipelineId, format } = sheet.post
  const { working, run } = useSheetAction(sheet)
  const [asking, setAsking] = useState(false)

  async function stop(): Promise<void> {
    setAsking(false)
    const answer = await run({
      call: () => window.vellora.making.stopTrial(pageId, pipelineId, format),
      words: () => ({
        title: t('Stopped making the {testPostName}.', { testPostName: testPostName(format) }),
      }),
    })
    if (answer && !answer.ok) sheet.showToast({ tone: 'error', title: answer.message, text: '' })
  }

  return { asking, stopping: working, ask: () => setAsking(true), keep: () => setAsking(false), stop }
}
