import { t } from '@vellora/records/core/words.ts'
import { type HTMLAttributes, type ReactNode, type RefObject, useId, useRef } from 'react'
import { classNames } from '../class-names.ts'
import { Button } from '../controls/Button.tsx'
import { Notice } from '../display/Notice.tsx'
import { useEscape } from '../focus/presses.ts'
import { trapTab } from '../focus/trap-tab.ts'
import { useFocusInside } from '../focus/use-focus-inside.ts'
import { isDrawn } from '../motion/drawn.ts'
import { useLeaving } from '../motion/Presence.tsx'
import { showInLayer } from './Layer.tsx'
import './Dialog.css'

type DialogProps = Omit<HTMLAttributes<HTMLDivElement>, 'title' | 'onSubmit'> & {
  readonly title: ReactNode
  readonly text?: ReactNode
  readonly problem?: ReactNode
  /** The children are words, which screen readers say as it opens. */
  readonly saysBody?: boolean
  /** The buttons, the confirming one last. */
  readonly foot?: ReactNode
  /** For a form or a list. */
  readonly wide?: boolean
  /** Adds a Close button beside the title. */
  readonly closeButton?: boolean
  /** While set, Escape and the scrim do not close the dialog. */
  readonly busy?: boolean
  readonly onClose: () => void
  /** Makes the dialog a form, sent by Enter and by a button of type "submit". */
  readonly onSubmit?: () => void
  readonly initialFocus?: RefObject<HTMLElement | null>
  readonly container?: Element
  readonly scrimClassName?: string
}

/** A modal question over the whole window. Put it in a `Presence`, so that it fades when it goes. */
export function Dialog({
  title,
  text,
  problem,
  saysBody,
  foot,
  wide,
  closeButton,
  busy,
  onClose,
  onSubmit,
  initialFocus,
  container = document.body,
  scrimClassName,
  className,
  children,
  ...rest
}: DialogProps) {
  const id = useId()
  const panel = useRef<HTMLDivElement>(null)
  const leaving = useLeaving()
  const close = () => {
    if (!busy) onClose()
  }
  useEscape(close)
  useFocusInside(panel, initialFocus)

  const content = (
    <>
      {closeButton && (
        <Button
          className="vl-dialog-close"
          variant="ghost"
          size="sm"
          icon="x"
          aria-label={t('Close')}
          onClick={close}
        />
      )}
      <h2 id={`${id}-title`} className="vl-title-3">
        {title}
      </h2>
      {text && (
        <p id={`${id}-text`} className="vl-dialog-text">
          {text}
        </p>
      )}
      {isDrawn(children) && (
        <div id={`${id}-body`} className="vl-dialog-body">
          {children}
        </div>
      )}
      {problem && <Notice tone="failed">{problem}</Notice>}
      {foot && <div className="vl-dialog-foot">{foot}</div>}
    </>
  )
  return showInLayer(
    // biome-ignore lint/a11y/noStaticElementInteractions: Escape does the same by keyboard
    <div
      className={classNames('vl-dialog-scrim', scrimClassName)}
      onMouseDown={event => {
        if (event.target !== event.currentTarget) return
        // The press would take the focus out of the dialog.
        event.preventDefault()
        close()
      }}
    >
      <div
        role="dialog"
        aria-modal="true"
        aria-labelledby={`${id}-title`}
        aria-describedby={classNames(Boolean(text) && `${id}-text`, saysBody && `${id}-body`) || undefined}
        {...rest}
        ref={panel}
        className={classNames('vl-dialog vl-arrive', wide && 'is-wide', className)}
        tabIndex={-1}
        onKeyDown={event => {
          rest.onKeyDown?.(event)
          trapTab(event)
        }}
      >
        {onSubmit ? (
          <form
            noValidate
            onSubmit={event => {
              event.preventDefault()
              // React would hand it on to a form that the dialog was opened from.
              event.stopPropagation()
              if (!busy && !leaving) onSubmit()
            }}
          >
            {content}
          </form>
        ) : (
          content
        )}
      </div>
    </div>,
    container,
    'dialog',
  )
}
