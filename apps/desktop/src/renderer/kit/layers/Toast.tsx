import { t } from '@vellora/records/core/words.ts'
import type { ComponentProps, ReactNode } from 'react'
import { classNames } from '../class-names.ts'
import { Icon } from '../display/Icon.tsx'
import type { IconName } from '../display/icons.ts'
import { ProgressBar } from '../display/Progress.tsx'
import { useOwnPress } from '../presses/own-press.ts'
import './Toast.css'

export type ToastTone = 'info' | 'error' | 'success'

export type ToastAction = {
  readonly label: string
  readonly onPress?: () => void
  /** Makes the action a link. */
  readonly href?: string
}

type ToastProps = Omit<ComponentProps<'div'>, 'title'> & {
  readonly tone?: ToastTone
  /** In the place of the tone's icon. */
  readonly mark?: ReactNode
  readonly title: ReactNode
  readonly text?: ReactNode
  readonly action?: ToastAction
  readonly onDismiss?: () => void
}

const TONE_ICONS: Readonly<Record<ToastTone, IconName>> = {
  info: 'info',
  error: 'alert',
  success: 'checkCircle',
}

export function Toast({
  tone = 'info',
  mark,
  title,
  text,
  action,
  onDismiss,
  className,
  children,
  ...rest
}: ToastProps) {
  return (
    <div
      {...rest}
      className={classNames('vl-toast', `vl-toast-${tone}`, className)}
      role={tone === 'error' ? 'alert' : 'status'}
    >
      {mark ?? <Icon name={TONE_ICONS[tone]} size={18} />}
      <div className="vl-toast-body">
        <p className="vl-toast-title">{title}</p>
        {text && <p className="vl-toast-text">{text}</p>}
        {children}
        {action && <ToastActionControl {...action} />}
      </div>
      {onDismiss && (
        <button
          type="button"
          className="vl-toast-dismiss"
          data-removes=""
          aria-label={t('Dismiss')}
          title={t('Dismiss')}
          onClick={onDismiss}
        >
          <Icon name="x" size={14} />
        </button>
      )}
    </div>
  )
}

/** A toast's progress: a bar and the same in words; nothing while there is no figure. */
export function ToastProgress({
  percent,
  words,
  name,
}: {
  readonly percent: number | null | undefined
  readonly words: string
  /** The bar's name for screen readers. */
  readonly name: string
}) {
  if (percent === undefined || percent === null) return null
  return (
    <div className="vl-toast-progress">
      <ProgressBar className="vl-toast-bar" tabIndex={-1} label={name} percent={percent} words={words} />
      <span className="vl-toast-percent" aria-hidden="true">
        {words}
      </span>
    </div>
  )
}

/** A toast may come up under the pointer that has just pressed. */
export function ToastButton({ onClick, ...props }: ComponentProps<'button'>) {
  return <button type="button" className="vl-toast-action" {...props} {...useOwnPress(onClick, true)} />
}

function ToastActionControl({ label, onPress, href }: ToastAction) {
  if (href === undefined) return <ToastButton onClick={onPress}>{label}</ToastButton>
  return (
    <a className="vl-toast-action" href={href} onClick={onPress}>
      {label}
    </a>
  )
}
