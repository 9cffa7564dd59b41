/*
 * Draws one chat message: a person's bubble, a failed reply with its notice, or an answer with its
 * words, cards and questions. ChatMessage picks the case from the role and the problem mark and
 * hands the same props on. An answer is laid out as the words above its change cards, the cards,
 * the words under them, then questions, proposals, other blocks and the copy button. Nothing here
 * holds state: what is open, picked or answered comes in as props, and a pick leaves through the
 * actions.
 */
import type { AgentMessage, AgentReply, PersonMessage } from '@vellora/records/agent/chat/agent-chat.ts'
import { type AgentShownBlock, wordsBesideRefusals } from '@vellora/records/agent/chat/agent-shown.ts'
import { t } from '@vellora/records/core/words.ts'
import { translated } from '@vellora/records/making/failure-words.ts'
import type { RoundPicks } from '@vellora/records/planning/agent-plan.ts'
import { choiceMessage, MORE_CHOICES_MESSAGE } from '@vellora/records/planning/chat-choices.ts'
import { FORMAT_NAMES, type PipelineFormat } from '@vellora/records/posts/pipeline-format.ts'
import { memo } from 'react'
import { classNames } from '../kit/class-names.ts'
import { Button } from '../kit/controls/Button.tsx'
import { Notice } from '../kit/display/Notice.tsx'
import type { ChoiceState } from '../logic/agent/agent.ts'
import type { ChatActions } from './agent-chat-control.ts'
import { ChoiceCards } from './ChoiceCards.tsx'
import { CopyAnswerButton } from './CopyAnswerButton.tsx'
import { useCardScope } from './card-scope.ts'
import { splitAtCards } from './chat-log-memory.ts'
import { FormatQuestion } from './FormatQuestion.tsx'
import { inOrder } from './in-order.tsx'
import { MarkdownView } from './MarkdownView.tsx'
import { FilesChip, PickChips, VideosChip } from './MessageChips.tsx'
import { BuildAgainCard } from './pipeline-cards/BuildAgainCard.tsx'
import { PlannedPipelineCard } from './pipeline-cards/PlannedPipelineCard.tsx'
import { QuestionRound } from './QuestionRound.tsx'
import { ShownBlocks } from './ShownBlocks.tsx'

/**
 * Generic, so that ChatMessage can spread one set of props into each case while the message itself
 * is narrowed to a person's message or a reply.
 */
type MessageProps<Message> = {
  readonly message: Message
  readonly actions: ChatActions
  /**
   * Plays the arrival motion on the whole message, where streamed plays it only on the part after
   * the words.
   */
  readonly arrives: boolean
  /** Its words were written out live, so only what follows them arrives. */
  readonly streamed: boolean
  /** The words before its change cards. */
  readonly before: string | undefined
  /** It is the last message, and nothing is being written. */
  readonly open: boolean
  /**
   * Unlike open, this does not depend on whether a reply is running, only on whether a message
   * follows.
   */
  readonly isLast: boolean
  /** The next message's answers to its round. */
  readonly answers: RoundPicks | undefined
  /**
   * Without a state the choice cards are not drawn, even if the message carries choices.
   */
  readonly choiceState: ChoiceState | undefined
  /** The Format that answered this message, or that this message is the answer of. */
  readonly format: PipelineFormat | null
}

/**
 * memo compares props by identity, so a message is skipped on a redraw only while each object
 * passed to it stays the same one.
 */
export const ChatMessage = memo(({ message, ...props }: MessageProps<AgentMessage>) => {
  // The role is tested first because problem is read from replies alone. A reply with a problem is
  // drawn as a failure even if it carries a plan or choices, and those are then left out.
  if (message.role === 'person') return <Mine message={message} {...props} />
  return message.problem ? <Problem message={message} {...props} /> : <Answer message={message} {...props} />
})

/** The change cards of the reply under way, and the words that came after them. */
export function WritingChanges({
  blocks,
  under,
}: {
  readonly blocks: readonly AgentShownBlock[]
  readonly under: string
}) {
  // The words still being written are inert and hidden from screen readers, so no link in them can
  // be focused or pressed, and no half sentence is read out.
  return (
    <div className="msg-ai">
      <ShownBlocks blocks={blocks} which="changes" />
      {under !== '' && (
        <div aria-hidden="true" inert>
          <MarkdownView words={under} live />
        </div>
      )}
    </div>
  )
}

/**
 * FormatQuestion sends the untranslated name of a Format as the message text. When format is set,
 * the bubble shows that name through t instead of the raw text, so it reads in the language of the
 * app.
 */
function Mine({
  message: { text, picks, files, videos, picked },
  format,
  arrives,
}: MessageProps<PersonMessage>) {
  return (
    <div className={classNames('msg-mine', arrives && 'vl-arrive')}>
      <Speaker name={t('You')} />
      <p className={classNames('msg-bubble', picks && 'msg-answers')} dir="auto">
        {format ? t(FORMAT_NAMES[format]) : text}
      </p>
      {files && <FilesChip files={files} sent />}
      {videos && <VideosChip videos={videos} sent />}
      {picked && <PickChips picks={picked} />}
    </div>
  )
}

/**
 * Blocks the reply had already shown stay above the notice. Trying again is offered only on an
 * open message, so an older failure loses its button once the chat has gone on.
 */
function Problem({ message: { id, text, shown = [] }, arrives, open, actions }: MessageProps<AgentReply>) {
  return (
    <div className={classNames('msg-ai', arrives && 'vl-arrive')}>
      <Speaker name={t('Agent')} />
      <ShownBlocks blocks={shown} messageId={id} />
      <Notice tone="failed">{translated(text)}</Notice>
      {open && (
        <Button className="msg-retry" size="sm" icon="redo" onClick={actions.retry}>
          {t('Try again')}
        </Button>
      )}
    </div>
  )
}

function Answer(props: MessageProps<AgentReply>) {
  const { message, before, arrives, streamed, open, actions } = props
  const { id, text, shown = [], plan, choices, buildAgain } = message
  const words = wordsBesideRefusals(text, shown)
  // The cards go between the words only if the split point is known and a change block exists.
  // ShownBlocks is then used twice, with 'changes' inside and 'others' after the words; otherwise
  // once, with 'all'. These values must stay paired, or change cards would be drawn twice or not
  // at all.
  const cardsInside = before !== undefined && shown.some(({ kind }) => kind === 'change')
  const { above, under } = splitAtCards(words, cardsInside ? before : undefined)
  // Refusals are drawn as blocks of their own, so their sentences are gathered here to be part of
  // what gets copied.
  const refusals = shown.flatMap(block => (block.kind === 'refusal' ? [block.sentence] : []))
  // Words " Done. " and one refusal "Not this." give "Done.", a blank line and "Not this.". Empty
  // parts are dropped, so a reply with neither gives an empty string and no copy button.
  const copy = [words.trim(), ...refusals].filter(Boolean).join('\n\n')
  return (
    <div
      className={classNames('msg-ai', arrives && 'vl-arrive')}
      // The Formats are taller than the log, and the words may say why they are asked again.
      data-hold-top={plan?.askFormat && open ? '' : undefined}
    >
      <Speaker name={t('Agent')} />
      {above.trim() !== '' && <MarkdownView words={above} />}
      {cardsInside && <ShownBlocks blocks={shown} messageId={id} which="changes" />}
      {under !== '' && <MarkdownView words={under} />}
      <div className={classNames('msg-after', streamed && 'vl-arrive')}>
        {(plan || choices) && <Questions {...props} />}
        {inOrder(plan?.proposals ?? [], (card, index) => (
          <PlannedPipelineCard card={card} place={{ messageId: id, index }} />
        ))}
        {buildAgain && <BuildAgainCard messageId={id} offer={buildAgain} />}
        <ShownBlocks blocks={shown} messageId={id} which={cardsInside ? 'others' : 'all'} />
        {copy !== '' && <CopyAnswerButton text={copy} report={actions.say} />}
      </div>
    </div>
  )
}

/** Place and colour tell who speaks only to those who see them. */
function Speaker({ name }: { readonly name: string }) {
  // The colon and space keep the name apart from the words that follow it when read aloud.
  return <span className="vl-unseen">{name}: </span>
}

/**
 * A message can ask for a Format, offer choices and hold a round of questions, and each is drawn
 * on its own condition. A Format or a choice is sent as ordinary words, a round through answer.
 * The round counts as answered in words as soon as any message follows, and its picks come from
 * that next message if it has them.
 */
function Questions({
  message: { plan, choices },
  open,
  isLast,
  answers,
  choiceState,
  format,
}: MessageProps<AgentReply>) {
  // These actions come from the card scope, not from the actions prop, which is left unread here.
  const { busy, actions } = useCardScope()
  return (
    <>
      {plan?.askFormat && (
        <FormatQuestion
          picked={format}
          open={open}
          busy={busy}
          onPick={picked => actions.sendWords(FORMAT_NAMES[picked])}
        />
      )}
      {choices && choiceState && (
        <ChoiceCards
          choices={choices}
          state={choiceState}
          busy={busy}
          onPick={index => choices.options[index] && actions.sendWords(choiceMessage(choices.options[index]))}
          onMore={() => actions.sendWords(MORE_CHOICES_MESSAGE)}
        />
      )}
      {plan?.round && (
        <QuestionRound
          round={plan.round}
          picks={answers}
          open={open}
          answeredInWords={!isLast}
          onSend={actions.answer}
        />
      )}
    </>
  )
}
