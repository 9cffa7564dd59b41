/*
 * Runs the first-run wizard: it holds the record of how far the person got and shows the one step
 * that the record names. Steps change nothing themselves. They send events, `nextFirstRunStep`
 * works out the next record from the event and the facts of the moment, and an effect reports each
 * new record to the parent. What was typed or made is held beside the record, because a step is
 * unmounted when the person leaves it.
 */
import { hasAiForPosts } from '@vellora/records/accounts/ai-account-status.ts'
import type { Platform } from '@vellora/records/channels/channel.ts'
import type { WizardChannel } from '@vellora/records/channels/wizard-channels.ts'
import { typedText } from '@vellora/records/core/parsed.ts'
import { t } from '@vellora/records/core/words.ts'
import type { FirstRun } from '@vellora/records/people/first-run.ts'
import type { MyPage } from '@vellora/records/people/my-pages.ts'
import type { MadePipeline } from '@vellora/records/pipelines/first-pipeline.ts'
import type { WindowCallAnswer } from '@vellora/records/window/window-call.ts'
import { useEffect, useEffectEvent, useState } from 'react'
import { useLoginPoll } from '../connections/use-login-poll.ts'
import { useRead } from '../kit/state/use-read.ts'
import { type FirstRunEvent, firstRunFor, firstRunRail, nextFirstRunStep } from '../logic/first-run.ts'
import { useTypedWords } from '../shared/frame/typed-words.ts'
import { useAiAccounts } from '../shared/tools/use-ai-accounts.ts'
import { AiAccountStep } from './AiAccountStep.tsx'
import { ChannelsStep } from './ChannelsStep.tsx'
import { FirstPipelineStep } from './FirstPipelineStep.tsx'
import { FirstRunFrame } from './FirstRunFrame.tsx'
import { useJoinInvitations } from './JoinInvitations.tsx'
import { type MadePage, NEW_PAGE, PageStep } from './PageStep.tsx'

type FirstRunWizardProps = {
  readonly kept: FirstRun | undefined
  readonly pages: readonly MyPage[]
  readonly username: string
  /** Given every new record, to be stored. */
  readonly onChange: (run: FirstRun) => void
  readonly onPageMade: () => void
  /** Told also when the person goes on in the Pipeline that they just made. */
  readonly onFinished: (run: FirstRun, opensPipeline: boolean) => void
}

export function FirstRunWizard({
  kept,
  pages,
  username,
  onChange,
  onPageMade,
  onFinished,
}: FirstRunWizardProps) {
  // The one source for which step is shown. Change it through `send`, so that the rules in
  // `nextFirstRunStep` apply.
  const [run, setRun] = useRunOn(kept, pages)
  const [madePage, setMadePage] = useState<MadePage>()
  const [madePipeline, setMadePipeline] = useState<MadePipeline>()
  // Kept here, so that what is typed outlives a visit to another step.
  const [pageDraft, setPageDraft] = useState(NEW_PAGE)
  const [goal, setGoal] = useState('')
  const [opensPipeline, setOpensPipeline] = useState(false)
  // Hands the typed goal over under a place of its own, and takes it back through `giveBack`. A
  // blank goal counts as no words.
  useTypedWords({
    place: 'first-run/goal',
    words: goal.trim() === '' ? undefined : goal,
    // Words given back pass through `typedText` before they become the goal.
    giveBack: words => setGoal(typedText(words)),
  })
  const accounts = useAiAccounts()
  const { channels, connected, connecting, setConnecting } = useWizardChannels(run)

  const aiConnected = accounts.view.phase === 'ready' && hasAiForPosts(accounts.view.statuses)
  // Made anew in each render, from what is connected now. While accounts or Channels are still
  // being read they count as not connected.
  const facts = { aiConnected, channelsConnected: connected.length }
  // Builds on the latest record and not on the one of this render, so two events in a row both
  // count.
  const send = (event: FirstRunEvent) => setRun(now => nextFirstRunStep(now, event, facts))
  const joinRows = useJoinInvitations(run.step === 'page', pages, id => send({ kind: 'page_joined', id }))

  // An effect event sees the newest `onChange`, `onFinished` and `opensPipeline` without listing
  // them below. As dependencies they would report the same record again whenever the parent passed
  // new functions.
  const notify = useEffectEvent(() => {
    onChange(run)
    if (run.step === 'done') onFinished(run, opensPipeline)
  })
  // Runs after the first render too, so the parent is also given the record that the wizard
  // started with.
  useEffect(() => notify(), [run])

  const { step, pageId } = run
  // A Page made here counts only while the record still points at it. If the record moves to
  // another Page, its logo note must not follow.
  const made = madePage?.page.id === pageId ? madePage : undefined
  // The made Page comes first, as it may not be in `pages` yet and carries the logo just stored.
  const page = made?.page ?? pages.find(({ id }) => id === pageId)
  const pageName = page?.name ?? t('your Page')
  const moves = {
    onBack: () => send({ kind: 'back' }),
    onSkip: () => send({ kind: 'skip' }),
    onContinue: () => send({ kind: 'continue' }),
  }

  return (
    <FirstRunFrame rail={firstRunRail(run, facts)} username={username}>
      {step === 'ai' && <AiAccountStep {...moves} {...accounts} connected={aiConnected} />}
      {step === 'page' && (
        <PageStep
          {...moves}
          page={page}
          joined={run.route === 'joined'}
          joinRows={joinRows}
          logoNote={made?.logoNote}
          draft={pageDraft}
          onDraft={setPageDraft}
          onMade={next => {
            setMadePage(next)
            send({ kind: 'page_made', id: next.page.id })
            onPageMade()
          }}
        />
      )}
      {step === 'channels' && pageId && (
        <ChannelsStep
          {...moves}
          pageId={pageId}
          pageName={pageName}
          channels={channels}
          connecting={connecting}
          onConnecting={setConnecting}
          note={made?.logoNote}
        />
      )}
      {step === 'pipeline' && pageId && (
        <FirstPipelineStep
          {...moves}
          pageId={pageId}
          pageName={pageName}
          pipelineId={run.pipelineId}
          made={madePipeline}
          connectedChannels={connected}
          aiConnected={aiConnected}
          goal={goal}
          onGoal={setGoal}
          onConnectAi={() => send({ kind: 'go_to', step: 'ai' })}
          onOpenPipeline={() => {
            // Both updates are handled in one go, so `opensPipeline` is already true when the
            // effect finds the record done.
            setOpensPipeline(true)
            moves.onContinue()
          }}
          onMade={pipeline => {
            setMadePipeline(pipeline)
            // The goal now lives in the made Pipeline. Emptying it also takes it out of the typed
            // words.
            setGoal('')
            send({ kind: 'pipeline_made', id: pipeline.id })
          }}
        />
      )}
    </FirstRunFrame>
  )
}

/** The wizard's record, brought in line with the person's Pages at the start and whenever the first of them changes. */
function useRunOn(kept: FirstRun | undefined, pages: readonly MyPage[]) {
  // The record is set right during render, before anything is painted with the old one. With Pages
  // a, b, a new list c, a, b changes the first id from a to c and `firstRunFor` runs again; a, b,
  // d does not.
  const [run, setRun] = useState(() => firstRunFor(kept, pages))
  const firstId = pages[0]?.id
  const [checkedId, setCheckedId] = useState(firstId)
  if (firstId !== checkedId) {
    // Has to be set along with the record, or the comparison would stay true and the render would
    // repeat without end.
    setCheckedId(firstId)
    setRun(now => firstRunFor(now, pages))
  }
  return [run, setRun] as const
}

function useWizardChannels({ route, pageId }: FirstRun) {
  // Somebody who joined a Page gets no id here, and so an empty list without a call.
  const ownPageId = route === 'own' ? pageId : undefined
  const [connecting, setConnecting] = useState<Platform>()
  const channels = useRead(() => readChannels(ownPageId), ownPageId ?? '', { refreshOnFocus: true })
  const connected = channels.phase === 'ready' ? channels.value.filter(channel => channel.connected) : []
  // Waiting ends once the awaited platform shows up as connected, which also stops the poll below.
  if (connected.some(({ platform }) => platform === connecting)) setConnecting(undefined)
  useLoginPoll(connecting !== undefined, () => channels.phase === 'ready' && channels.reload())
  return { channels, connected, connecting, setConnecting }
}

async function readChannels(pageId: string | undefined): Promise<WindowCallAnswer<readonly WizardChannel[]>> {
  return pageId === undefined ? { ok: true, value: [] } : window.vellora.firstRun.channels(pageId)
}
