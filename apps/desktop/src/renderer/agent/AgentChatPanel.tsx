import type { AgentContext } from '@vellora/records/agent/chat/agent-chat.ts'
import type { AgentChatState } from '@vellora/records/agent/chat/agent-chat-state.ts'
import { t } from '@vellora/records/core/words.ts'
import type { MyPage } from '@vellora/records/people/my-pages.ts'
import { useEffect, useState } from 'react'
import { guideTarget } from '../guides/guide-targets.ts'
import { Button } from '../kit/controls/Button.tsx'
import { Chip, StateDot } from '../kit/controls/Chip.tsx'
import { Icon } from '../kit/display/Icon.tsx'
import { Notice } from '../kit/display/Notice.tsx'
import { Dialog } from '../kit/layers/Dialog.tsx'
import { Layer } from '../kit/layers/Layer.tsx'
import { Toast } from '../kit/layers/Toast.tsx'
import { useDismissTimer } from '../kit/layers/use-dismiss-timer.ts'
import { Presence } from '../kit/motion/Presence.tsx'
import type { PendingUpload } from '../library/filing/filing-store.ts'
import { aiAccountChip } from '../logic/connections.ts'
import { uploadQuestionWords } from '../logic/library-drops.ts'
import type { ChatSubject } from '../shared/frame/frame-context.ts'
import { AGENT_PANEL_ID } from './AgentToggle.tsx'
import type { AgentChatControl } from './agent-chat-control.ts'
import { ALL_PAGES_SCOPE } from './ChatEmptyState.tsx'
import { ChatLog } from './ChatLog.tsx'
import { AgentComposer, COMPOSER_ID } from './composer/Composer.tsx'
import type { ChatDraft } from './composer/chat-draft.ts'
import { answerUpload } from './composer/chat-drops.ts'
import { ACCOUNT_TONES } from './composer/ModelMenu.tsx'
import { useFileDrop } from './composer/use-file-drop.ts'
import { EarlierChats } from './EarlierChats.tsx'
import { PipelineStrip } from './pipeline-cards/PipelineStrip.tsx'
import './AgentChatPanel.css'

type AgentChatPanelProps = {
  readonly control: AgentChatControl
  readonly context: AgentContext
  readonly pages: readonly MyPage[]
  /** What it was last opened on. A new one closes the list of earlier chats. */
  readonly subject: ChatSubject | undefined
  readonly onClose: () => void
  readonly onOpenPipeline: (pageId: string, pipelineId: string) => void
}

export function AgentChatPanel({
  control,
  context,
  pages,
  subject,
  onClose,
  onOpenPipeline,
}: AgentChatPanelProps) {
  const { state, actions, opening, cardProblem, upload } = control
  const { current, planning, writing, saveProblem } = state ?? {}
  const ready = state?.phase === 'ready'
  const [list, setList] = useState<{ readonly subject: ChatSubject | undefined }>()
  if (list && (writing || (subject && subject !== list.subject))) setList(undefined)
  const showsList = list !== undefined

  const pageOf = (pageId: string | undefined) => (ready ? pages.find(({ id }) => id === pageId) : undefined)
  const planningPage = pageOf(planning?.pageId)
  const dropPage = planningPage ?? (current || planning || writing ? undefined : pageOf(context.pageId))
  const drop = useFileDrop(
    dropPage &&
      (async paths => {
        setList(undefined)
        if (planning || (await actions.beginPlanning(dropPage))) await actions.dropFiles(dropPage, paths)
      }),
  )

  useFocusKept(writing !== undefined)
  useFocusKept(decidedCards(current))
  useFocusKept(opening === undefined)

  function showLog() {
    setList(undefined)
    focusComposer()
  }

  return (
    <aside
      id={AGENT_PANEL_ID}
      className="agent-chat"
      aria-label={t('Agent')}
      data-focus-heir={COMPOSER_ID}
      {...drop.zone}
    >
      <header className="agent-head">
        <Heading state={state} context={context} />
        <div className="agent-tools">
          <Button
            variant="ghost"
            size="sm"
            icon="plus"
            disabled={!ready || writing !== undefined || !(current || planning)}
            onClick={() => actions.newChat().then(showLog)}
          >
            {t('New chat')}
          </Button>
          <Button
            variant="ghost"
            size="sm"
            icon="clock"
            aria-pressed={showsList}
            onClick={() => setList(showsList ? undefined : { subject })}
          >
            {t('Earlier chats')}
          </Button>
          <Button
            variant="ghost"
            size="sm"
            icon="x"
            aria-label={t('Close agent chat')}
            title={t('Close agent chat')}
            onClick={onClose}
          />
        </div>
      </header>
      {showsList ? (
        <EarlierChats control={control} onOpened={showLog} />
      ) : (
        <>
          <PipelineStrip chat={current} onOpen={onOpenPipeline} />
          <ChatLog {...{ state, actions, context, opening, cardProblem }} openPipeline={onOpenPipeline} />
        </>
      )}
      <div className="agent-foot">
        <ChatToast toast={control.toast} onDismiss={() => actions.say(undefined)} />
        {saveProblem && <Notice tone="failed">{saveProblem}</Notice>}
        <AgentComposer control={control} context={context} planningPage={planningPage} />
      </div>
      {drop.over && dropPage && (
        <div className="agent-drop vl-dashed">
          <Icon name="upload" size={24} />
          <b>
            {drop.over === 'videos'
              ? t('Drop to add to your message')
              : t("Drop to add to {pageName}'s Library", { pageName: dropPage.name })}
          </b>
          <span className="vl-muted">{t('The agent plans with them.')}</span>
        </div>
      )}
      <Presence>{upload && <UploadQuestion upload={upload} />}</Presence>
    </aside>
  )
}

export function focusComposer(): void {
  const composer = document.getElementById(COMPOSER_ID)
  composer?.focus({ preventScroll: true })
  // In a low window the panel scrolls.
  const panel = composer?.closest('aside')
  panel?.scrollTo({ top: panel.scrollHeight })
}

export function ChatToast({
  toast,
  onDismiss,
}: {
  readonly toast: ChatDraft['toast']
  readonly onDismiss: () => void
}) {
  const dismissHandlers = useDismissTimer(toast, onDismiss)
  return (
    <Presence>
      {toast && (
        <Layer kind="toast">
          <Toast className="chat-toast" title={toast.text} onDismiss={onDismiss} {...dismissHandlers} />
        </Layer>
      )}
    </Presence>
  )
}

function Heading({
  state,
  context: { section, scope },
}: {
  readonly state: AgentChatState | undefined
  readonly context: AgentContext
}) {
  const { text, tone } = aiAccountChip(state?.account.name ?? 'claude', state?.account.state ?? 'unknown')
  const plansFor = state?.planning?.pageName
  return (
    <>
      <div className="agent-title">
        <h2>{t('Agent')}</h2>
        <Chip title={text}>
          <StateDot tone={ACCOUNT_TONES[tone]} />
          {text.replaceAll(' ', '\u00a0')}
        </Chip>
      </div>
      <p className="agent-context vl-small vl-muted" {...guideTarget('agent.context')}>
        <Icon name="eye" size={14} />
        <span className="vl-truncate">
          {t('Looking at')} <b>{section}</b>
          {scope !== '' && ' · '}
          <bdi>{scope === ALL_PAGES_SCOPE ? t('All Pages') : scope}</bdi>
        </span>
      </p>
      {plansFor !== undefined && plansFor !== scope && (
        <p className="agent-context vl-small vl-muted">
          <Icon name="sparkles" size={14} />
          <span className="vl-truncate">
            {t('Planning Pipelines for')} <b dir="auto">{plansFor}</b>
          </span>
        </p>
      )}
    </>
  )
}

function UploadQuestion({ upload }: { readonly upload: PendingUpload }) {
  const { title, lead } = uploadQuestionWords(upload.measure)
  return (
    <Dialog
      title={title}
      text={lead}
      onClose={() => answerUpload(false)}
      foot={
        <>
          <Button variant="ghost" onClick={() => answerUpload(false)}>
            {t('Cancel')}
          </Button>
          <Button variant="primary" onClick={() => answerUpload(true)}>
            {t('Upload')}
          </Button>
        </>
      }
    />
  )
}

/** Most buttons of the log go or are disabled once pressed. The composer then takes the focus they had. */
function useFocusKept(pressed: boolean | number) {
  useEffect(() => {
    const focused = document.activeElement
    if (pressed && (focused === document.body || focused?.closest(':disabled, [inert]'))) focusComposer()
  }, [pressed])
}

function decidedCards(chat: AgentChatState['current']): number {
  const decisions = (chat?.messages ?? []).flatMap(message =>
    message.role === 'agent'
      ? [message.buildAgain?.startedAt, ...(message.plan?.proposals ?? []).map(card => card.decision)]
      : [],
  )
  return decisions.filter(Boolean).length
}
