import { SCREEN_NAME } from '@vellora/records/actions/action-asking.ts'
import type { AgentShownBlock, RefusalBlock } from '@vellora/records/agent/chat/agent-shown.ts'
import { t, wordsLanguage } from '@vellora/records/core/words.ts'
import { ALL_GUIDES } from '@vellora/records/help/guides/guides.ts'
import { helpSourceAddress } from '@vellora/records/help/help.ts'
import type { HelpSourceBlock } from '@vellora/records/help/help-source.ts'
import { useState } from 'react'
import { ShowMeWhere } from '../guides/ShowMeWhere.tsx'
import { Icon } from '../kit/display/Icon.tsx'
import { useFrame } from '../shared/frame/frame-context.ts'
import { OutsideLink } from '../shared/OutsideLink.tsx'
import { ChangeCardOf } from './change-cards/ChangeCardOf.tsx'
import { inOrder } from './in-order.tsx'
import { PageNumbers } from './PageNumbers.tsx'
import './ShownBlocks.css'

type ShownBlocksProps = {
  readonly blocks: readonly AgentShownBlock[]
  /** None while the reply is being written. */
  readonly messageId?: string
  readonly which?: 'all' | 'changes' | 'others'
}

type BlockProps<Block> = {
  readonly block: Block
  readonly messageId: string | undefined
  readonly place: number
}

export function ShownBlocks({ blocks, messageId, which = 'all' }: ShownBlocksProps) {
  return inOrder(
    blocks,
    (block, place) =>
      (which === 'all' || (block.kind === 'change') === (which === 'changes')) && (
        <ShownBlock block={block} messageId={messageId} place={place} />
      ),
  )
}

export function ShownBlock({ block, ...at }: BlockProps<AgentShownBlock>) {
  switch (block.kind) {
    case 'help_source':
      return <HelpSource block={block} />
    case 'page_numbers':
      return <PageNumbers block={block} />
    case 'refusal':
      return <Refusal block={block} {...at} />
    case 'change':
      return <ChangeCardOf key={block.id} block={block} />
  }
}

function HelpSource({ block }: { readonly block: HelpSourceBlock }) {
  const address = helpSourceAddress(block, wordsLanguage())
  return (
    <>
      <ShowMeWhere block={block} />
      <p className="shown-source vl-small vl-muted">
        {sourceWords(block)}
        {address && (
          <>
            {' · '}
            <OutsideLink href={address}>{t('Read more')}</OutsideLink>
          </>
        )}
      </p>
    </>
  )
}

function sourceWords({ source, id }: HelpSourceBlock): string {
  if (source === 'help') return t("From Vellora's Help")
  if (source === 'getting_started') return t('From Getting started')
  const guide = ALL_GUIDES.find(each => id.startsWith(`${each.id}.`))
  return t('From the {name} Guide', { name: t(guide?.name ?? 'Agent panel') })
}

function Refusal(props: BlockProps<RefusalBlock>) {
  const { why, sentence, screen, page } = props.block
  const { openScreen } = useFrame()
  return (
    <div className="shown-refusal vl-well" role="note">
      <Icon name="cannot" />
      <p dir="auto">{sentence}</p>
      {why === 'unknown' ? (
        <TellTeam {...props} />
      ) : (
        screen && (
          <button type="button" className="chat-link" onClick={() => openScreen(screen, { pageId: page })}>
            {why === 'access'
              ? t('See who the Managers are')
              : t('Open {name}', { name: SCREEN_NAME[screen][wordsLanguage()] })}
          </button>
        )
      )}
    </div>
  )
}

function TellTeam({ block, messageId, place }: BlockProps<RefusalBlock>) {
  const [isTelling, setTelling] = useState(false)
  const [problem, setProblem] = useState<string>()

  async function tellTeam() {
    if (messageId === undefined) return
    setTelling(true)
    setProblem(undefined)
    const answer = await window.vellora.agentChat.tellTeam(messageId, place).catch(() => undefined)
    setTelling(false)
    if (!answer) setProblem(t('Vellora could not tell its team just now. Try again in a moment.'))
    else if (!answer.ok) setProblem(answer.problem)
  }

  if (block.told) {
    return (
      <p className="vl-small vl-muted" role="status">
        {t("Vellora's team will hear of it")}
      </p>
    )
  }
  return (
    <>
      {problem && (
        <p className="chat-problem" role="alert">
          {problem}
        </p>
      )}
      <button
        type="button"
        className="chat-link"
        disabled={isTelling || messageId === undefined}
        onClick={tellTeam}
      >
        {t("Tell Vellora's team you want this")}
      </button>
    </>
  )
}
