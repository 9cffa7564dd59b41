import { type ComponentProps, type RefObject, useImperativeHandle, useLayoutEffect, useRef } from 'react'
import { classNames } from '../class-names.ts'
import { Icon } from '../display/Icon.tsx'
import type { IconName } from '../display/icons.ts'
import { isFocusFree } from '../focus/take-lost-focus.ts'
import { isDrawn } from '../motion/drawn.ts'
import { useOwnPress } from '../presses/own-press.ts'
import './Button.css'

export type ButtonProps = ComponentProps<'button'> & {
  readonly variant?: 'primary' | 'secondary' | 'ghost' | 'danger' | 'inverse'
  readonly size?: 'sm' | 'md' | 'lg'
  /** For a button that deletes: red words, or on red where it is the primary one. */
  readonly destructive?: boolean
  readonly icon?: IconName
  readonly iconRight?: IconName
  /** It stands where another button was just pressed, whose second press it must not take. */
  readonly tookPlace?: boolean
}

/** A button with an icon and no content needs an `aria-label`. */
export function Button({
  ref,
  variant = 'secondary',
  size = 'md',
  destructive,
  icon,
  iconRight,
  tookPlace = false,
  className,
  type = 'button',
  onClick,
  children,
  ...rest
}: ButtonProps) {
  const button = useRef<HTMLButtonElement>(null)
  useImperativeHandle<HTMLButtonElement | null, HTMLButtonElement | null>(ref, () => button.current, [])
  useFocusKept(button, rest.disabled)
  const ownPress = useOwnPress(onClick, tookPlace)
  const iconSize = size === 'sm' ? 14 : 16
  const classes = classNames(
    'vl-btn',
    `vl-btn-${variant}`,
    size !== 'md' && `vl-btn-${size}`,
    destructive && 'vl-btn-destructive',
    icon && !isDrawn(children) && 'vl-btn-icon',
    className,
  )
  return (
    <button {...rest} {...ownPress} ref={button} type={type} className={classes}>
      {icon && <Icon name={icon} size={iconSize} />}
      {children}
      {iconRight && <Icon name={iconRight} size={iconSize} />}
    </button>
  )
}

/** Turned off while it works, a button loses the focus. It takes it back unless the person has moved on. */
function useFocusKept(button: RefObject<HTMLButtonElement | null>, disabled = false) {
  const hadFocus = useRef(false)
  useLayoutEffect(() => {
    const element = button.current
    // Some browsers take the focus away at once, others with the next frame.
    const noteLoss = () => {
      hadFocus.current = element?.disabled ?? false
    }
    element?.addEventListener('blur', noteLoss)
    return () => element?.removeEventListener('blur', noteLoss)
  }, [button])
  useLayoutEffect(() => {
    if (disabled) return
    if (hadFocus.current && isFocusFree()) button.current?.focus()
    hadFocus.current = false
  }, [button, disabled])
}
