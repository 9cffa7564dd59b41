import { ownValue } from '@vellora/records/core/own-value.ts'
import { t } from '@vellora/records/core/words.ts'
import { cardLabel, choiceName } from '@vellora/records/making/manual/manual-card-text.ts'
import type { CardField } from '@vellora/records/making/manual/manual-making-state.ts'
import { AGENT_CAPTION_PLATFORMS } from '@vellora/records/posts/captions/agent-captions.ts'
import { type ReactNode, useState } from 'react'
import { classNames } from '../../kit/class-names.ts'
import { Button } from '../../kit/controls/Button.tsx'
import { ToggleChip } from '../../kit/controls/Chip.tsx'
import { Field } from '../../kit/controls/Field.tsx'
import { editedField, editField, type FieldEditing } from './field-editing.ts'
import { HashtagChips } from './HashtagChips.tsx'
import { useGoesTo } from './manual-screen-state.ts'
import { PlatformCaptionField } from './PlatformCaptionField.tsx'

const MOST_ROWS = 24
/** `.mk-folded` has as many rows. */
const FOLDED_ROWS = 8
/** About as many fit side by side in a card. */
const ROW_CHARACTERS = 90

type ResultFieldProps = {
  /** As the step wrote it. */
  readonly field: CardField
  readonly editing: FieldEditing
  /** The card's title, when this is its only field: a label that repeats it is left out. */
  readonly title?: string
  /** Whose hashtags these are. */
  readonly chipsOf?: string
}

export function ResultField({ field: own, editing, title, chipsOf }: ResultFieldProps) {
  const field = editedField(editing, own.key) ?? own
  const { editable } = editing
  const goesTo = useGoesTo()
  const label = cardLabel(field.label)
  const shownLabel = label === title ? undefined : label
  const className = classNames(
    'mk-field',
    field.kind !== 'lines' && Object.hasOwn(editing.edits, own.key) && 'mk-changed',
  )
  const ownLines = own.kind === 'lines' ? own.value : []
  const set = (value: string | readonly string[]) => editField(editing, own, value)
  const group = (children: ReactNode) => (
    <fieldset className={className} aria-label={label}>
      {shownLabel && <span className="vl-field-label">{shownLabel}</span>}
      {children}
    </fieldset>
  )

  switch (field.kind) {
    case 'text':
      return (
        <div className={className}>
          <Field
            multiline
            label={shownLabel}
            aria-label={label}
            value={field.value}
            maxLength={field.maxLength}
            readOnly={!editable}
            onChange={({ target }) => set(target.value)}
          />
        </div>
      )
    case 'choice':
      return group(
        <div className="mk-choices vl-chips">
          {field.options.map(option => (
            <ToggleChip
              key={option}
              className="mk-choice"
              pressed={option === field.value}
              disabled={!editable}
              onClick={() => set(option)}
            >
              {choiceName(option)}
            </ToggleChip>
          ))}
        </div>,
      )
    case 'shown':
      return group(<ShownText text={followedValue(editing, field) ?? t(field.value)} />)
    case 'captions':
      return AGENT_CAPTION_PLATFORMS.filter(platform => field.value[platform] && goesTo(platform)).map(
        platform => (
          <PlatformCaptionField
            key={platform}
            field={field}
            own={own.kind === 'captions' ? own.value[platform] : undefined}
            platform={platform}
            editable={editable}
            onChange={written => editField(editing, own, { ...field.value, [platform]: written })}
          />
        ),
      )
    case 'lines':
      return field.chips ? (
        <HashtagChips
          name={chipsOf ? t('{name} hashtags', { name: chipsOf }) : label}
          addName={chipsOf ? t('Add a hashtag to {name}', { name: chipsOf }) : t('Add a hashtag')}
          tags={field.value}
          ownTags={ownLines}
          most={field.maxItems}
          maxLength={field.maxLength}
          editable={editable}
          onChange={set}
        />
      ) : (
        group(
          <ol className="mk-lines">
            {[...field.value.entries()].map(([place, line]) => (
              <li key={place} className={classNames('mk-line', line !== ownLines[place] && 'mk-changed')}>
                <span className="mk-line-no">{place + 1}</span>
                <Field
                  multiline
                  aria-label={t('{label}, line {number}', { label, number: place + 1 })}
                  value={line}
                  maxLength={field.maxLength}
                  readOnly={!editable}
                  onChange={({ target }) => set(field.value.with(place, target.value))}
                />
              </li>
            ))}
          </ol>,
        )
      )
  }
}

/** What is longer than a screen is mostly there for the steps after it. */
function ShownText({ text }: { readonly text: string }) {
  const [showsAll, setShowsAll] = useState(false)
  const lines = text.split('\n')
  const rows = lines.reduce((sum, { length }) => sum + Math.max(1, Math.ceil(length / ROW_CHARACTERS)), 0)
  const isLong = rows > MOST_ROWS
  const isFolded = isLong && !showsAll
  return (
    <>
      <p className={classNames('mk-shown', isFolded && 'mk-folded')}>
        {isFolded ? lines.slice(0, FOLDED_ROWS).join('\n') : text}
      </p>
      {isLong && (
        <Button
          className="mk-more"
          variant="ghost"
          size="sm"
          aria-expanded={showsAll}
          onClick={() => setShowsAll(!showsAll)}
        >
          {showsAll ? t('Show fewer') : t('Show all')}
        </Button>
      )}
    </>
  )
}

function followedValue(editing: FieldEditing, { follows }: CardField): string | undefined {
  const chosen = follows && editedField(editing, follows.key)?.value
  return follows && typeof chosen === 'string' ? ownValue(follows.values, chosen) : undefined
}
