import { t } from '@vellora/records/core/words.ts'
import { type ReactNode, type Ref, useEffect, useRef, useState } from 'react'
import { classNames } from '../kit/class-names.ts'
import { Button } from '../kit/controls/Button.tsx'
import { Icon } from '../kit/display/Icon.tsx'
import { IconTile } from '../kit/display/IconTile.tsx'
import { takeLostFocus } from '../kit/focus/take-lost-focus.ts'
import { useMorph } from '../kit/motion/use-morph.ts'
import { lessonOffWords } from '../logic/agent/ideas-and-lessons.ts'
import { type HomeTip, keepsNeedingYouWords, tipCardWords } from '../logic/home-tips.ts'
import { useFrame } from '../shared/frame/frame-context.ts'
import { useCall } from '../shared/use-call.ts'
import { CardNames, keyed, NamedText } from './change-cards/ChangeBody.tsx'
import { ChangeHead } from './change-cards/ChangeCard.tsx'
import './TipChatCard.css'

type NoteTip = Extract<HomeTip, { kind: 'note' }>
type NeedingTip = Exclude<HomeTip, NoteTip>

type TipChatCardProps = {
  readonly tip: HomeTip
  readonly onFix: (tip: NeedingTip) => void
  readonly onKept: () => void
  readonly onLeave: () => void
}

/** `known`: the note was a Lesson already, so there is nothing to undo. */
type Kept = 'no' | 'added' | 'known' | 'undone'

/** A tip from Home, taken into the chat. A note is kept as a Lesson at once, without the agent. */
export function TipChatCard({ tip, onFix, onKept, onLeave }: TipChatCardProps) {
  const words = tipCardWords(tip)
  const [kept, setKept] = useState<Kept>('no')
  const { run, isBusy, problem } = useCall(message => message)
  const isKept = kept === 'added' || kept === 'known'
  const card = useMorph(isKept)
  const keptLine = useRef<HTMLParagraphElement>(null)

  useEffect(() => {
    if (kept !== 'no') takeLostFocus(keptLine.current ?? card.current)
  }, [kept, card])

  async function keep({ pageId, note }: NoteTip) {
    const answer = await run(() =>
      window.vellora.postSheet.keepNote(pageId, note.postId, note.version, note.note),
    )
    if (!answer) return
    setKept(answer.value.added ? 'added' : 'known')
    onKept()
  }

  async function undo(noted: NoteTip) {
    if (await run(() => takeLessonOff(noted))) setKept('undone')
  }

  return (
    <TipMessage ref={card} words={words} of={tip} className={classNames(isKept && 'change-card-done')}>
      {isKept ? (
        <>
          <p ref={keptLine} className="tip-chat-kept" role="status" tabIndex={-1}>
            <Icon name="check" size={14} />
            {t('Kept for next time')}
          </p>
          {kept === 'added' && tip.kind === 'note' && (
            <div key="undo" className="change-foot">
              <Button
                size="sm"
                icon="undo"
                tookPlace
                disabled={isBusy}
                aria-busy={isBusy}
                onClick={() => void undo(tip)}
              >
                {t('Undo')}
              </Button>
            </div>
          )}
          {problem && (
            <p className="change-note" role="alert">
              {t('Vellora could not remove the Lesson: {problem}', { problem })}
            </p>
          )}
        </>
      ) : (
        <>
          <p className="tip-chat-question">
            <NamedText text={words.question} />
          </p>
          <div className="change-foot">
            <Button
              size="sm"
              variant="primary"
              tookPlace={kept === 'undone'}
              disabled={isBusy}
              aria-busy={isBusy}
              onClick={() => (tip.kind === 'note' ? void keep(tip) : onFix(tip))}
            >
              {words.act}
            </Button>
            <Button size="sm" variant="ghost" disabled={isBusy} onClick={onLeave}>
              {words.leave}
            </Button>
          </div>
          {problem ? (
            <p className="change-note" role="alert">
              <b>{t('Vellora did not keep the note')}.</b> {problem}
            </p>
          ) : (
            <p className="change-note" role={kept === 'undone' ? 'status' : undefined}>
              {kept === 'undone' ? lessonOffWords() : words.note}
            </p>
          )}
        </>
      )}
    </TipMessage>
  )
}

/** What each of a Pipeline's last Posts needed, above the agent's answer to "Fix it with the agent". */
export function FixChatCard({
  fix,
}: {
  readonly fix: Parameters<typeof keepsNeedingYouWords>[0] & TipSubject
}) {
  const words = keepsNeedingYouWords(fix)
  return (
    <TipMessage words={words} of={fix} className="fix-chat-card">
      <ul className="fix-chat-reasons">
        {words.reasons.map(reason => (
          <li key={reason}>{reason}</li>
        ))}
      </ul>
      <p className="change-note">{words.note}</p>
    </TipMessage>
  )
}

type TipSubject = Pick<HomeTip, 'pageId' | 'pipelineName'>

type TipMessageProps = {
  readonly ref?: Ref<HTMLDivElement>
  readonly words: Readonly<Record<'lead' | 'title' | 'sub' | 'line' | 'from', string>> & {
    readonly quote?: string
    readonly marks: readonly { readonly label: string; readonly on: boolean }[]
  }
  readonly of: TipSubject
  readonly className?: string
  readonly children: ReactNode
}

function TipMessage({ ref, words, of, className, children }: TipMessageProps) {
  const { lead, title, line, quote, marks, from } = words
  const elsewhere = useOtherPage(of.pageId)
  const sub = elsewhere ? `${elsewhere} · ${words.sub}` : words.sub
  return (
    <CardNames value={elsewhere ? [elsewhere, of.pipelineName] : [of.pipelineName]}>
      <div className="msg-ai tip-chat">
        <p>
          <NamedText text={lead} />
        </p>
        {/* biome-ignore lint/a11y/useSemanticElements: a card is no form */}
        <div
          ref={ref}
          role="group"
          aria-label={title}
          tabIndex={-1}
          className={classNames('change-card tip-chat-card', className)}
        >
          <ChangeHead
            tile={<IconTile icon="idea" className="change-tile tip-tile" />}
            title={title}
            sub={sub}
          />
          {quote ? (
            <p className="tip-chat-quote ask-quote" dir="auto">
              {quote}
            </p>
          ) : (
            <p className="tip-chat-line">{line}</p>
          )}
          <ol className="tip-marks" aria-label={sub}>
            {keyed(marks, ({ label, on }) => (
              <li className="tip-mark" title={label} data-on={on ? '' : undefined}>
                <span className="vl-unseen">{label}</span>
              </li>
            ))}
          </ol>
          {children}
        </div>
        <p className="tip-chat-from vl-small vl-muted">
          <NamedText text={from} />
        </p>
      </div>
    </CardNames>
  )
}

/** The name of a Page that is not the one on screen: the chat outlives a change of Page. */
function useOtherPage(pageId: string): string | undefined {
  const { page, pages } = useFrame()
  if (page?.id === pageId || pages.phase !== 'ready') return undefined
  return pages.value.find(({ id }) => id === pageId)?.name
}

/** A Lesson that was removed elsewhere meanwhile counts as taken off. */
async function takeLessonOff({ pageId, pipelineId, note }: NoteTip) {
  const { lessons } = window.vellora
  const read = await lessons.read(pageId, pipelineId)
  const lesson = read.ok ? read.value.find(({ key }) => key === note.key) : undefined
  return lesson ? lessons.remove(pageId, pipelineId, lesson.id) : read
}
