import { type AgentContext, checkAgentMessage } from '@vellora/records/agent/chat/agent-chat.ts'
import { t } from '@vellora/records/core/words.ts'
import type { MyPage } from '@vellora/records/people/my-pages.ts'
import { type KeyboardEvent, type ReactNode, useEffect, useRef } from 'react'
import { guideTarget } from '../../guides/guide-targets.ts'
import { Button } from '../../kit/controls/Button.tsx'
import { typedDirection } from '../../kit/controls/typed-direction.ts'
import { Spinner } from '../../kit/display/Progress.tsx'
import type { AgentChatControl } from '../agent-chat-control.ts'
import { useChangeLive } from '../change-cards/change-live.ts'
import { FilesChip, PickChips, PickChipsHold, VideosChip } from '../MessageChips.tsx'
import { Unfold } from '../Unfold.tsx'
import { ChatModelButton } from './ModelMenu.tsx'
import './Composer.css'

type ComposerProps = {
  readonly id: string
  readonly label: string
  readonly value: string
  readonly placeholder: string
  readonly problem: string | undefined
  readonly canSend: boolean
  readonly writing: boolean
  /** Why the chat cannot go on, and whether that is so now. */
  readonly blocked: { readonly words: string; readonly shown: boolean }
  readonly onChange: (value: string) => void
  readonly onSend: () => void
  readonly onStop: () => void
  readonly picker: ReactNode
  readonly guide: string
  readonly attach: ReactNode
  readonly above: ReactNode
}

type AgentComposerProps = {
  readonly control: AgentChatControl
  readonly context: AgentContext
  /** The Page that the chat plans for, when it takes files. */
  readonly planningPage: MyPage | undefined
}

export const COMPOSER_ID = 'agent-message'

export function AgentComposer({ control, context, planningPage }: AgentComposerProps) {
  const { state, draft, filing } = control
  const writing = state?.writing
  const newestCard = useChangeLive(writing?.changes?.at(-1)?.id ?? '')
  const check = checkAgentMessage(draft)
  const draftProblem = check.ok || draft.trim() === '' ? undefined : check.problems.join(' ')
  return (
    <Composer
      id={COMPOSER_ID}
      label={t('Message the agent')}
      value={draft}
      placeholder={placeholderOf(control, context)}
      problem={control.problem || draftProblem}
      canSend={state?.phase === 'ready' && !writing && check.ok}
      writing={writing !== undefined}
      blocked={{ words: t('Answer the card above to keep chatting.'), shown: newestCard?.phase === 'asking' }}
      onChange={control.setDraft}
      onSend={control.send}
      onStop={control.stop}
      picker={<ChatModelButton control={control} />}
      guide="agent.ask"
      attach={
        planningPage && (
          <Button
            variant="ghost"
            size="sm"
            icon="plus"
            aria-label={t('Add files')}
            title={t('Add files')}
            disabled={filing}
            onClick={() => control.chooseFiles(planningPage)}
          />
        )
      }
      above={
        planningPage ? (
          <DroppedChips control={control} />
        ) : (
          <PickChips picks={control.picks} onLeaveOut={control.leaveOut} />
        )
      }
    />
  )
}

export function Composer({ id, value, problem, canSend, blocked, onSend, ...props }: ComposerProps) {
  const words = useRef<HTMLTextAreaElement>(null)
  useEffect(() => {
    const box = words.current
    box?.focus({ preventScroll: true })
    // A message that was begun before goes on at its end.
    box?.setSelectionRange(box.value.length, box.value.length)
  }, [])

  function sendOnEnter(event: KeyboardEvent) {
    if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing) return
    event.preventDefault()
    if (canSend) onSend()
  }

  /** The pressed button gives way to the other one, and the focus would go with it. */
  const thenType = (press: () => void) => () => {
    press()
    words.current?.focus()
  }

  return (
    <div className="composer">
      <Unfold open={blocked.shown}>
        <p id={`${id}-blocked`} className="composer-blocked vl-small vl-muted">
          {blocked.words}
        </p>
      </Unfold>
      <div className="composer-box" {...guideTarget(props.guide)}>
        {props.above}
        <textarea
          ref={words}
          id={id}
          rows={1}
          dir={value === '' ? undefined : typedDirection(value, 'auto')}
          value={value}
          placeholder={props.placeholder}
          aria-label={props.label}
          aria-describedby={
            [blocked.shown && `${id}-blocked`, problem && `${id}-problem`].filter(Boolean).join(' ') ||
            undefined
          }
          onChange={event => props.onChange(event.target.value)}
          onKeyDown={sendOnEnter}
        />
        <div className="composer-row">
          {props.attach}
          {props.picker}
          {props.writing ? (
            <Button
              key="stop"
              size="sm"
              icon="x"
              tookPlace
              {...named(t('Stop the reply'))}
              onClick={thenType(props.onStop)}
            />
          ) : (
            <Button
              variant="primary"
              size="sm"
              icon="send"
              {...named(t('Send'))}
              disabled={!canSend}
              onClick={thenType(onSend)}
            />
          )}
        </div>
      </div>
      {problem && (
        <p id={`${id}-problem`} className="chat-problem" role="alert">
          {problem}
        </p>
      )}
    </div>
  )
}

function DroppedChips({ control }: { readonly control: AgentChatControl }) {
  const { files, videos, filing, takingVideo, waitsForFiles } = control
  return (
    <PickChipsHold>
      {files.length > 0 && <FilesChip files={files} onRemove={control.removeFiles} />}
      {videos.length > 0 && <VideosChip videos={videos} onRemove={control.removeVideos} />}
      {filing && <StatusChip slide="filing" words={t('Adding to the Library…')} />}
      {takingVideo && <StatusChip slide="taking" words={t('Getting your video ready…')} />}
      {waitsForFiles && <StatusChip slide="waiting" words={t('Sending your message after that…')} />}
    </PickChipsHold>
  )
}

function StatusChip({ slide, words }: { readonly slide: string; readonly words: string }) {
  return (
    <span className="pick-chip" data-slide={slide} role="status">
      <span className="pick-chip-face">
        <Spinner />
        {words}
      </span>
    </span>
  )
}

function placeholderOf({ state, videos, files }: AgentChatControl, { section }: AgentContext): string {
  // The newest set of choices is always open.
  if (state?.current?.messages.some(message => message.role === 'agent' && message.choices)) {
    return t('Or describe your own, like “#2 but for TikTok only”…')
  }
  if (videos.length > 0) return t('Say what to do with this video…')
  if (files.length > 0) return t('Say what these are for…')
  return state?.planning
    ? t('Describe a goal and I will plan Pipelines…')
    : t('Ask about {section}, or plan new content…', { section })
}

function named(label: string) {
  return { 'aria-label': label, title: label }
}
