/*
 * Turns the markdown of a chat message into React elements. The words are read into blocks, which
 * Blocks and MarkdownBlock draw by calling each other for quotes, lists and timeline steps; pieces
 * and MarkdownPiece do the same for the text inside a block. Only a timeline step holds state, for
 * whether it is unfolded.
 */
import { type ChatBlock, readChatMarkdown } from '@vellora/records/agent/chat/chat-blocks.ts'
import type { ChatPiece } from '@vellora/records/agent/chat/chat-inline.ts'
import type { TimelineStep } from '@vellora/records/agent/chat/chat-timeline.ts'
import { t } from '@vellora/records/core/words.ts'
import { memo, useId, useState } from 'react'
import { Icon } from '../kit/display/Icon.tsx'
import { PlatformMark } from '../kit/display/PlatformMark.tsx'
import { OutsideLink } from '../shared/OutsideLink.tsx'
import { inOrder } from './in-order.tsx'
import { Unfold } from './Unfold.tsx'
import './MarkdownView.css'

/** Of a longer timeline, only the first step starts open. */
const ALL_OPEN_STEPS_MAX = 4

/**
 * memo keeps words that did not change from being read again when the chat around them is redrawn.
 * live is passed on to the reader.
 */
export const MarkdownView = memo(({ words, live }: { readonly words: string; readonly live?: boolean }) => (
  <div className="md" dir={directionOf(words)}>
    <Blocks blocks={readChatMarkdown(words, live)} />
  </div>
))

/**
 * A kind of block without a case here falls through the switch and draws nothing, so a new kind
 * needs its own case.
 */
export function MarkdownBlock({ block }: { readonly block: ChatBlock }) {
  switch (block.kind) {
    case 'paragraph':
      return <p>{pieces(block.inline)}</p>
    case 'heading':
      // Levels 1 and 2 become h4 and deeper ones h5, so an answer's headings stay below h1 to h3.
      return block.level < 3 ? (
        <h4 className="md-h2">{pieces(block.inline)}</h4>
      ) : (
        <h5 className="md-h3">{pieces(block.inline)}</h5>
      )
    case 'quote':
      return (
        <blockquote>
          <Blocks blocks={block.blocks} />
        </blockquote>
      )
    case 'code':
      // Code reads left to right even inside a right-to-left answer.
      return <pre dir="ltr">{block.text}</pre>
    case 'rule':
      return <hr />
    case 'list': {
      // An item is itself a list of blocks, which is how lists nest.
      const items = inOrder(block.items, blocks => (
        <li>
          <Blocks blocks={blocks} />
        </li>
      ))
      // start keeps the numbering of a list that does not begin at 1.
      return block.ordered ? <ol start={block.start}>{items}</ol> : <ul>{items}</ul>
    }
    case 'timeline':
      return <MarkdownTimeline steps={block.steps} />
  }
}

/**
 * With 4 steps all start open; with 5 only the first does.
 */
export function MarkdownTimeline({ steps }: { readonly steps: readonly TimelineStep<ChatBlock>[] }) {
  return (
    <ol className="md-timeline" aria-label={t('Steps')}>
      {inOrder(steps, (step, index) => (
        <Step step={step} startsOpen={index === 0 || steps.length <= ALL_OPEN_STEPS_MAX} />
      ))}
    </ol>
  )
}

export function MarkdownPiece({ piece }: { readonly piece: ChatPiece }) {
  switch (piece.kind) {
    case 'text':
      return piece.text
    case 'break':
      return <br />
    case 'strong':
      return <strong>{pieces(piece.children)}</strong>
    case 'em':
      return <em>{pieces(piece.children)}</em>
    case 'code':
      return <code className="md-code">{piece.text}</code>
    // The title shows the real address, as the link's words may say something else.
    case 'link':
      return (
        <OutsideLink href={piece.href} title={piece.href}>
          {pieces(piece.children)}
        </OutsideLink>
      )
    // bdi keeps the direction of a quoted name from reordering the sentence around it, such as a
    // Latin name in a Hebrew line.
    case 'quoted':
      return <bdi className="md-chip">{piece.text}</bdi>
    case 'tag':
      return <bdi className="md-tag">{piece.text}</bdi>
    case 'platform':
      return (
        <span className="md-platform">
          <PlatformMark platform={piece.platform} size="sm" decorative />
          {piece.text}
        </span>
      )
  }
}

function Step({
  step,
  startsOpen,
}: {
  readonly step: TimelineStep<ChatBlock>
  readonly startsOpen: boolean
}) {
  const id = useId()
  // Undefined until the step is pressed. Until then the step follows startsOpen, so the second
  // step folds when a fifth is added; after a press the person's choice holds.
  const [chosen, setChosen] = useState<boolean>()
  const hasBody = step.body.length > 0
  // A step without a body is not open and its button is disabled. The click flips isOpen, what is
  // seen, and not chosen, which may still be undefined.
  const isOpen = hasBody && (chosen ?? startsOpen)
  return (
    <li>
      <button
        type="button"
        className="md-step"
        disabled={!hasBody}
        {...(hasBody && { 'aria-expanded': isOpen, 'aria-controls': id })}
        onClick={() => setChosen(!isOpen)}
      >
        <b>{pieces(step.title)}</b>
        {step.when && (
          <span className="md-when vl-small vl-muted">
            <Icon name="calendar" size={12} />
            <bdi>{step.when}</bdi>
          </span>
        )}
        {hasBody && <Icon name="chevronDown" size={14} className="chat-chevron" />}
      </button>
      <Unfold id={id} open={isOpen}>
        <Blocks blocks={step.body} />
      </Unfold>
    </li>
  )
}

function Blocks({ blocks }: { readonly blocks: readonly ChatBlock[] }) {
  return inOrder(blocks, block => <MarkdownBlock block={block} />)
}

function pieces(inline: readonly ChatPiece[]) {
  return inOrder(inline, piece => <MarkdownPiece piece={piece} />)
}

/** Not by the first letter: a Hebrew answer often begins with a name, such as Vellora's. */
function directionOf(words: string): 'rtl' | 'auto' {
  const count = (letters: RegExp) => words.match(letters)?.length ?? 0
  // Hebrew wins unless there are at least twice as many Latin letters: 10 Hebrew and 19 Latin give
  // 20 > 19 and so rtl, but 20 Latin give auto. Words with neither script also give auto, which
  // leaves the direction to the browser.
  return 2 * count(/\p{Script=Hebrew}/gu) > count(/\p{Script=Latin}/gu) ? 'rtl' : 'auto'
}
