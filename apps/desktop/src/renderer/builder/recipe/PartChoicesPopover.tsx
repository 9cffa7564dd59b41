import { t } from '@vellora/records/core/words.ts'
import type { PartChoices } from '@vellora/records/planning/compose/part-choices.ts'
import { type KeyboardEvent, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { arrowMove } from '../../kit/controls/arrow-move.ts'
import { Button } from '../../kit/controls/Button.tsx'
import { Notice } from '../../kit/display/Notice.tsx'
import { useEscape } from '../../kit/focus/presses.ts'
import { placeChoices } from './chart-layout.ts'
import './PartChoicesPopover.css'

export type OpenChoices = {
  readonly choices: PartChoices
  /** The id of the choice that is being saved. */
  readonly saving?: string
  readonly problem?: string
}

type PartChoicesPopoverProps = {
  readonly id: string
  readonly open: OpenChoices
  readonly onChoose: (choiceId: string) => void
  readonly onClose: () => void
  readonly onTellAgent: () => void
}

const WINDOW_MARGIN = 8
/** The top bar, the pick that it would stand above, and a margin. */
const ROOM_ABOVE = 106

/** The other ways in which one Part of the chart can be made. It stands inside the Part's `.ch-place`. */
export function PartChoicesPopover({ id, open, onChoose, onClose, onTellAgent }: PartChoicesPopoverProps) {
  const { question, choices, chosen } = open.choices
  const selected = open.saving ?? chosen
  const isSaving = open.saving !== undefined
  const popover = useRef<HTMLDivElement>(null)
  const [focused, setFocused] = useState(() =>
    Math.max(
      0,
      choices.findIndex(choice => choice.id === selected),
    ),
  )

  useLayoutEffect(() => {
    const element = popover.current
    if (!element) return
    placeChoices(element)
    const { top, bottom, height } = element.getBoundingClientRect()
    const opensAbove = bottom > innerHeight - WINDOW_MARGIN && height + ROOM_ABOVE < top
    if (opensAbove) element.style.removeProperty('top')
    element.dataset.side = opensAbove ? 'above' : 'below'
    element.scrollIntoView({ block: 'nearest' })
  }, [])

  useEffect(() => {
    popover.current?.querySelectorAll<HTMLElement>('[role="radio"]')[focused]?.focus({ preventScroll: true })
  }, [focused])

  const closeIfOutside = useEffectEvent(({ target }: Event) => {
    if (target instanceof Node && !popover.current?.closest('.ch-place')?.contains(target)) onClose()
  })
  useEffect(() => {
    const listening = new AbortController()
    for (const name of ['pointerdown', 'focusin']) {
      document.addEventListener(name, event => closeIfOutside(event), {
        capture: true,
        signal: listening.signal,
      })
    }
    return () => listening.abort()
  }, [])

  function closeToPick() {
    popover.current
      ?.closest('.ch-place')
      ?.querySelector<HTMLElement>('.ch-pick')
      ?.focus({ preventScroll: true })
    onClose()
  }
  useEscape(closeToPick)

  function press(choiceId: string) {
    if (isSaving) return
    if (choiceId === chosen) closeToPick()
    else onChoose(choiceId)
  }

  function moveFocus(event: KeyboardEvent) {
    const next = arrowMove(event.key, focused, choices.length)
    if (next === undefined) return
    event.preventDefault()
    setFocused(next)
  }

  return (
    <div
      ref={popover}
      id={id}
      className="ch-choices vl-arrive"
      role="dialog"
      aria-labelledby={`${id}-question`}
      tabIndex={-1}
    >
      <h3 id={`${id}-question`}>{t(question)}</h3>
      <div role="radiogroup" aria-labelledby={`${id}-question`} aria-busy={isSaving} onKeyDown={moveFocus}>
        {choices.map((choice, index) => (
          // biome-ignore lint/a11y/useSemanticElements: arrow keys would pick a native radio, and a pick saves
          <button
            key={choice.id}
            type="button"
            role="radio"
            className="ch-choice"
            aria-checked={choice.id === selected}
            aria-disabled={isSaving}
            tabIndex={index === focused ? 0 : -1}
            onFocus={() => setFocused(index)}
            onClick={() => press(choice.id)}
          >
            <span className="ch-choice-dot" />
            <span className="vl-row-words">
              <b>{t(choice.label)}</b> <span className="vl-row-note">{t(choice.small)}</span>
            </span>
          </button>
        ))}
      </div>
      {open.problem && <Notice tone="failed">{open.problem}</Notice>}
      <Button variant="ghost" size="sm" icon="sparkles" onClick={onTellAgent}>
        {t('Something else? Tell the agent.')}
      </Button>
    </div>
  )
}
