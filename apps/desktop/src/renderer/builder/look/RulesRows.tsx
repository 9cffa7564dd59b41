import type { Platform } from '@vellora/records/channels/channel.ts'
import { t, tn } from '@vellora/records/core/words.ts'
import { type ReactNode, useRef, useState } from 'react'
import { Button } from '../../kit/controls/Button.tsx'
import { Field } from '../../kit/controls/Field.tsx'
import { RemoveCross } from '../../kit/controls/RemoveCross.tsx'
import { PlatformMark } from '../../kit/display/PlatformMark.tsx'
import '../TabPieces.css'
import './RulesRows.css'

type RulesRowProps = {
  /** The title and the about line are English texts for `t`. */
  readonly title: string
  /** Which of its meanings the title has. */
  readonly sense?: string
  readonly about: string
  readonly titleId?: string
  readonly platform?: Platform
  readonly end?: ReactNode
  readonly children?: ReactNode
}

export function RulesRow({ title, sense, about, titleId, platform, end, children }: RulesRowProps) {
  return (
    <div className="rules-row">
      <div className="vl-row-words">
        <b id={titleId}>
          {platform && <PlatformMark platform={platform} size="lg" decorative />}
          {t(title, sense ? { sense } : undefined)}
        </b>
        <span className="vl-row-note">{t(about)}</span>
      </div>
      {end}
      {children && <div className="rules-row-body">{children}</div>}
    </div>
  )
}

type RulesListProps = {
  readonly name: string
  readonly noun: string
  readonly items: readonly string[]
  readonly most: number
  readonly mostChars: number
  readonly editable: boolean
  /** `undefined` for a text that is no item. */
  readonly read: (typed: string) => string | undefined
  readonly notAnItem: string
  readonly swatches?: boolean
  readonly onChange: (items: readonly string[]) => void
}

export function RulesList({
  name,
  noun,
  items,
  most,
  mostChars,
  editable,
  read,
  notAnItem,
  swatches,
  onChange,
}: RulesListProps) {
  const [typed, setTyped] = useState('')
  const [error, setError] = useState<string>()
  const field = useRef<HTMLInputElement>(null)
  const isFull = items.length >= most
  const mayAdd = !isFull && typed.trim() !== ''

  function add() {
    const item = read(typed)
    if (item === undefined) return setError(notAnItem)
    setTyped('')
    if (items.every(other => other.toLowerCase() !== item.toLowerCase())) onChange([...items, item])
  }

  function remove(item: string) {
    onChange(items.filter(other => other !== item))
    requestAnimationFrame(() => field.current?.focus())
  }

  return (
    <>
      {items.length > 0 && (
        <ul className="rules-items vl-chips" aria-label={name}>
          {items.map(item => (
            <li key={item}>
              {swatches && <i style={{ background: item }} />}
              <bdi dir={swatches ? 'ltr' : undefined}>{item}</bdi>
              {editable && (
                <RemoveCross aria-label={t('Remove {item}', { item })} onClick={() => remove(item)} />
              )}
            </li>
          ))}
        </ul>
      )}
      {items.length === 0 && !editable && <p className="vl-muted">{t('None set.')}</p>}
      {editable && (
        <form
          className="tab-add-row"
          onSubmit={event => {
            event.preventDefault()
            if (!mayAdd) return
            add()
            field.current?.focus()
          }}
          // What was typed counts without a press on Add; another window may hold a word to copy.
          onBlur={({ currentTarget, relatedTarget }) => {
            if (mayAdd && document.hasFocus() && !currentTarget.contains(relatedTarget)) add()
          }}
        >
          <Field
            ref={field}
            small
            aria-label={t('Add a {noun}', { noun })}
            placeholder={
              isFull
                ? t('Up to {most} {things}', { most, things: name.toLowerCase() })
                : t('Add a {noun}', { noun })
            }
            maxLength={mostChars}
            disabled={isFull}
            value={typed}
            error={error}
            onChange={event => {
              setTyped(event.currentTarget.value)
              setError(undefined)
            }}
          />
          <Button type="submit" size="sm" icon="plus" disabled={!mayAdd}>
            {t('Add')}
          </Button>
        </form>
      )}
    </>
  )
}

type PostCountStepperProps = {
  readonly name: string
  readonly value: number
  readonly most: number
  readonly editable: boolean
  readonly onChange: (value: number) => void
}

export function PostCountStepper({ name, value, most, editable, onChange }: PostCountStepperProps) {
  return (
    <fieldset className="tab-stepper post-count" aria-label={name}>
      <Button
        size="sm"
        icon="minus"
        aria-label={t('Fewer')}
        disabled={!editable || value <= 0}
        onClick={() => onChange(value - 1)}
      />
      <b className="vl-tabular" aria-live="polite">
        {value === 0 ? t('Off') : tn(value, '{count} Post', '{count} Posts')}
      </b>
      <Button
        size="sm"
        icon="plus"
        aria-label={t('More')}
        disabled={!editable || value >= most}
        onClick={() => onChange(value + 1)}
      />
    </fieldset>
  )
}
