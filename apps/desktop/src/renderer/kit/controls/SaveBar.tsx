import { t } from '@vellora/records/core/words.ts'
import { useContext, useId, useLayoutEffect, useRef } from 'react'
import { createPortal } from 'react-dom'
import { classNames } from '../class-names.ts'
import { Icon } from '../display/Icon.tsx'
import { PresenceContext } from '../motion/Presence.tsx'
import { Button } from './Button.tsx'
import './SaveBar.css'

/** Several bars in one host stand in this order. */
const KINDS = ['recipe', 'text_style', 'rules', 'channels', 'cadence', 'handoff'] as const

export type SaveBarProps = {
  readonly host: Element | null | undefined
  readonly kind: (typeof KINDS)[number]
  readonly label: string
  readonly text: string
  readonly isProblem?: boolean
  /** The buttons' names are English texts for `t`. */
  readonly saveName: string
  readonly discardName?: string
  readonly canSave?: boolean
  readonly saving: boolean
  readonly onDiscard: () => void
  readonly onSave: () => unknown
}

/** The bar of an unsaved edit, drawn into its host. Put it in a `Presence`, so that it fades when it goes. */
export function SaveBar({ host, ...bar }: SaveBarProps) {
  return host ? createPortal(<Bar {...bar} />, host) : null
}

function Bar({
  kind,
  label,
  text,
  isProblem = false,
  saveName,
  discardName = 'Discard',
  canSave = true,
  saving,
  onDiscard,
  onSave,
}: Omit<SaveBarProps, 'host'>) {
  const textId = useId()
  const bar = useRef<HTMLElement>(null)
  const { leaving, attach } = useContext(PresenceContext)
  useLayoutEffect(() => (bar.current ? attach(bar.current) : undefined), [attach])
  useLayoutEffect(() => {
    // The pressed button goes with its bar; the sheet around it keeps the keyboard.
    if (!leaving || !bar.current) return
    const { activeElement, body } = document
    if (activeElement !== body && !bar.current.contains(activeElement)) return
    bar.current.closest<HTMLElement>('[tabindex="-1"]')?.focus({ preventScroll: true })
  }, [leaving])

  return (
    <section
      ref={bar}
      aria-label={label}
      className={classNames('vl-save-bar', isProblem && 'is-problem', leaving && 'is-leaving')}
      style={{ order: KINDS.indexOf(kind) }}
      data-kind={kind}
      data-guide-bar=""
      inert={leaving}
    >
      <div className="vl-save-bar-line">
        <Icon name="pen" />
        <p key={String(isProblem)} id={textId} role={isProblem ? 'alert' : 'status'}>
          {text}
        </p>
        <div className="vl-save-bar-buttons">
          <Button variant="ghost" size="sm" disabled={saving} onClick={onDiscard}>
            {t(discardName)}
          </Button>
          <Button
            variant="primary"
            size="sm"
            aria-describedby={textId}
            disabled={saving || !canSave}
            onClick={() => onSave()}
          >
            {t(saveName)}
          </Button>
        </div>
      </div>
    </section>
  )
}
