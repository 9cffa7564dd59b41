import {
  AI_ACCOUNT_NAMES,
  AI_ACCOUNTS,
  AI_EFFORTS,
  AI_MODELS,
  type AiAccount,
  type ModelAndEffort,
  modelNameOf,
} from '@vellora/records/accounts/ai-accounts.ts'
import type { AiChoice } from '@vellora/records/agent/chat/agent-chat-choice.ts'
import { t } from '@vellora/records/core/words.ts'
import { type ReactNode, type Ref, useRef } from 'react'
import { StateDot } from '../../kit/controls/Chip.tsx'
import { TickBox } from '../../kit/controls/ChoiceRow.tsx'
import { Segmented } from '../../kit/controls/Segmented.tsx'
import { Icon } from '../../kit/display/Icon.tsx'
import { Popover } from '../../kit/layers/Popover.tsx'
import { useAiAccounts } from '../../shared/tools/use-ai-accounts.ts'
import type { AgentChatControl } from '../agent-chat-control.ts'
import './ModelMenu.css'

type MenuProps = {
  readonly choice: AiChoice
  /** The words for an account that cannot be used, given its name. */
  readonly unusable: (name: string) => string
  readonly onPick: (change: Partial<ModelAndEffort>) => void
  readonly footer?: ReactNode
}

export const ACCOUNT_TONES = { ok: 'published', off: 'failed', quiet: 'neutral' } as const

export function ChatModelButton({ control }: { readonly control: AgentChatControl }) {
  const { state, forNewChats, setForNewChats, pick } = control
  if (!state) return <span className="model-placeholder" />
  return (
    <ModelButton
      choice={state.choice}
      usable={state.phase === 'ready' && !state.writing}
      title={t('The Model and effort of this chat')}
      unusable={name => t('The agent chat cannot ask {name} yet', { name })}
      onPick={pick}
      footer={
        <TickBox checked={forNewChats} onChange={() => setForNewChats(!forNewChats)}>
          <span className="model-words">
            {t('Use for new chats')}
            <span className="vl-small vl-muted">{t('Your default, also set in Connections')}</span>
          </span>
        </TickBox>
      }
    />
  )
}

export function ModelButton({
  usable,
  title,
  ...menu
}: MenuProps & { readonly usable: boolean; readonly title: string }) {
  const chosen = useRef<HTMLButtonElement>(null)
  const { account, model, effort } = menu.choice
  const knownEffort = AI_EFFORTS[account].find(({ id }) => id === effort)
  const effortName = knownEffort ? t(knownEffort.name) : effort
  const children = (
    <span className="vl-truncate">
      <b dir="ltr">{modelNameOf(account, model)}</b> {t('{effort} effort', { effort: effortName })}
    </span>
  )
  return (
    <Popover
      // Made anew, and so closed, when a reply starts.
      key={String(usable)}
      className="model-menu"
      label={t('Model and effort')}
      initialFocus={chosen}
      button={{
        className: 'model-button',
        variant: 'ghost',
        icon: 'sparkles',
        title,
        disabled: !usable,
        children,
      }}
    >
      <ModelMenu {...menu} chosenRef={chosen} />
    </Popover>
  )
}

export function ModelMenu({
  choice,
  unusable,
  onPick,
  footer,
  chosenRef,
}: MenuProps & { readonly chosenRef?: Ref<HTMLButtonElement> }) {
  const { account, model, effort } = choice
  const { view } = useAiAccounts()
  const toneOf = (each: AiAccount) =>
    view.phase !== 'ready' ? 'quiet' : view.statuses[each].state === 'connected' ? 'ok' : 'off'
  return (
    <>
      <p className="vl-label">{t('AI Account')}</p>
      <Segmented
        label={t('AI Account')}
        value={account}
        options={AI_ACCOUNTS.map(id => ({
          id,
          label: AI_ACCOUNT_NAMES[id],
          mark: <StateDot tone={ACCOUNT_TONES[toneOf(id)]} />,
          ...(id !== account && { disabled: true, title: unusable(AI_ACCOUNT_NAMES[id]) }),
        }))}
        onChange={() => {}}
      />
      <p className="vl-label">{t('Model')}</p>
      <fieldset aria-label={t('Model')}>
        {AI_MODELS[account].map(({ id, name, note }) => (
          <button
            key={id}
            ref={id === model ? chosenRef : undefined}
            type="button"
            className="vl-popover-item"
            aria-pressed={id === model}
            onClick={() => onPick({ model: id })}
          >
            <span className="model-words">
              {name}
              <span className="vl-small vl-muted">{t(note)}</span>
            </span>
            {id === model && <Icon name="check" />}
          </button>
        ))}
      </fieldset>
      <p className="vl-label">{t('Effort')}</p>
      <Segmented
        label={t('Effort')}
        value={effort}
        options={AI_EFFORTS[account].map(({ id, name }) => ({ id, label: t(name) }))}
        onChange={id => onPick({ effort: id })}
      />
      <p className="vl-small vl-muted">
        {t('Higher effort thinks longer and uses more of your {name} usage.', {
          name: AI_ACCOUNT_NAMES[account],
        })}
      </p>
      {footer && <hr />}
      {footer}
    </>
  )
}
