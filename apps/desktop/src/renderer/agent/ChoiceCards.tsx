/*
 * Draws a set of ideas as a radio group of cards, with a row below to ask for more. ChoiceCards
 * gives each OptionCard the same open and picked state, and shrinks the set to the picked card
 * once it is closed. OptionCard knows nothing of ideas, and FormatQuestion builds its cards from
 * it too. What an option's tags say is given twice: as marks by Tags and as words for screen
 * readers by tagWords.
 */
import { platformName } from '@vellora/records/channels/channel.ts'
import { t, tn } from '@vellora/records/core/words.ts'
import { type ChoiceOption, type ChoiceSet, formatLabel } from '@vellora/records/planning/chat-choices.ts'
import { type ReactNode, useId } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { Chip } from '../kit/controls/Chip.tsx'
import { moveAmongRadios } from '../kit/controls/radio-keys.ts'
import { Icon } from '../kit/display/Icon.tsx'
import { PlatformMark } from '../kit/display/PlatformMark.tsx'
import type { ChoiceState } from '../logic/agent/agent.ts'
import { FormatPill } from '../shared/posts/FormatPill.tsx'
import './ChoiceCards.css'

type ChoiceCardsProps = {
  readonly choices: ChoiceSet
  readonly state: ChoiceState
  readonly busy: boolean
  readonly onPick: (index: number) => void
  readonly onMore: () => void
}

/**
 * Adds to the shared state what one card needs. A card is chosen when its index equals picked, so
 * both must count positions in the same list.
 */
type OptionCardProps = ChoiceState & {
  readonly index: number
  readonly busy: boolean
  readonly mark: ReactNode
  readonly title: string
  readonly line: string
  /** What the marks under the line say, for screen readers. */
  readonly unseen: string
  readonly format?: string
  readonly onPick: () => void
  readonly children: ReactNode
}

/**
 * Titles serve as React keys, so the options of one set need different titles.
 */
export function ChoiceCards({ choices: { lead, options }, state, busy, onPick, onMore }: ChoiceCardsProps) {
  const { open, picked } = state
  // An open set shows all its cards, and so does one closed without a pick. Closed with picked 2
  // out of 4, only the third card stays, and the line below counts 3 other ideas. Cards are
  // skipped inside map rather than filtered out first, so the one that stays keeps its index 2 and
  // its mark 3.
  const isSettled = !open && picked !== null
  return (
    <div className="choice-set">
      {lead && (
        <p className="vl-strong" dir="auto">
          {lead}
        </p>
      )}
      <div
        className="choice-cards"
        role="radiogroup"
        aria-label={lead || t('Options')}
        aria-disabled={!open || busy}
        onKeyDown={moveAmongRadios}
      >
        {options.map(
          (option, index) =>
            (!isSettled || index === picked) && (
              <OptionCard
                key={option.title}
                {...state}
                index={index}
                busy={busy}
                mark={index + 1}
                title={option.title}
                line={option.why}
                unseen={tagWords(option)}
                onPick={() => onPick(index)}
              >
                <Tags option={option} />
              </OptionCard>
            ),
        )}
      </div>
      {isSettled && (
        <p className="vl-small vl-muted">
          {t('You went with this.')}{' '}
          {tn(options.length - 1, '{count} other idea was offered.', '{count} other ideas were offered.')}
        </p>
      )}
      {open && (
        <div className="chat-row">
          <Button variant="ghost" size="sm" icon="sparkles" disabled={busy} onClick={onMore}>
            {t('More ideas')}
          </Button>
          <span className="vl-small vl-muted">{t('Or type your own below.')}</span>
        </div>
      )}
    </div>
  )
}

/**
 * Draws one card as a radio button. The footer shows on the chosen card, and on the others only
 * while the set is open.
 */
export function OptionCard({ index, open, picked, busy, format, onPick, ...card }: OptionCardProps) {
  // Ties the line, with its unseen words, to the button as its description.
  const lineId = useId()
  const isChosen = index === picked
  // The card is marked with aria-disabled, not disabled, so it can still hold focus. The browser
  // therefore still sends clicks, and onClick must check this itself; it also ignores a click on
  // the card already chosen.
  const isOff = !open || busy
  // Only one card of an open group is reached with Tab: the picked one, or the first while picked
  // is null. In a closed group no card is. The look follows the same state: chosen, plain while
  // nothing is picked, dimmed beside a chosen card.
  return (
    <button
      type="button"
      {...{ role: 'radio', 'aria-checked': isChosen }}
      className="choice-card chat-card"
      data-look={isChosen ? 'chosen' : picked === null ? 'plain' : 'dimmed'}
      data-format={format}
      aria-describedby={lineId}
      aria-disabled={isOff}
      tabIndex={open && index === (picked ?? 0) ? 0 : -1}
      onClick={() => isOff || isChosen || onPick()}
    >
      <span className="choice-head">
        <span className="choice-mark" aria-hidden="true">
          {card.mark}
        </span>
        <b dir="auto">{card.title}</b>
      </span>
      <span id={lineId} className="choice-line vl-small vl-muted" dir="auto">
        {card.line}
        <span className="vl-unseen">{card.unseen}</span>
      </span>
      {card.children}
      {(isChosen || open) && (
        <span className="choice-foot vl-small">
          {isChosen && <Icon name="check" size={14} />}
          {isChosen ? t('Chosen') : t('Go with this')}
        </span>
      )}
    </button>
  )
}

/**
 * Hidden from screen readers as a whole, because tagWords puts the same facts into the card's
 * description. A tag added here needs its words there too.
 */
function Tags({ option: { format, pictures, length, platforms = [] } }: { readonly option: ChoiceOption }) {
  return (
    <span className="choice-tags" aria-hidden="true">
      {format && <FormatPill format={format} pictures={pictures} />}
      {length && <Chip dir="auto">{length}</Chip>}
      {platforms.map(platform => (
        <PlatformMark
          key={platform}
          platform={platform}
          size="sm"
          decorative
          title={platformName(platform)}
        />
      ))}
    </span>
  )
}

function tagWords({ format, pictures, length, platforms = [] }: ChoiceOption): string {
  // Format and length may be missing and are filtered out, so no stray comma is left.
  const tags = [format && formatLabel(format, pictures), length, ...platforms.map(platformName)].filter(
    Boolean,
  )
  // The result is set right behind the option's line, so it starts with a full stop of its own. A
  // length of "30 s" and no other tag gives ". 30 s"; no tags give nothing.
  return tags.length > 0 ? `. ${tags.join(', ')}` : ''
}
