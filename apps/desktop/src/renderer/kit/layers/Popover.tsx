import {
  type ReactNode,
  type RefObject,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { classNames } from '../class-names.ts'
import { Button, type ButtonProps } from '../controls/Button.tsx'
import { useEscape } from '../focus/presses.ts'
import { Presence } from '../motion/Presence.tsx'
import { Layer } from './Layer.tsx'
import { usePopoverPlacement } from './popover-placement.ts'
import './menu-panel.css'
import './Popover.css'

type PopoverProps = {
  /** The panel's name. */
  readonly label: string
  /** The button that opens the panel, its words as `children`. */
  readonly button: Omit<ButtonProps, 'ref' | 'onClick'>
  readonly role?: 'dialog' | 'group' | 'menu' | 'listbox'
  readonly onOpenChange?: (open: boolean) => void
  /** Takes the focus in the panel's place. */
  readonly initialFocus?: RefObject<HTMLElement | null>
  readonly className?: string
  readonly children: ReactNode | ((close: () => void) => ReactNode)
}

/** A button and its panel, which closes on Escape and when a press or the focus goes elsewhere. */
export function Popover({
  label,
  button,
  role = 'dialog',
  onOpenChange,
  initialFocus,
  className,
  children,
}: PopoverProps) {
  const area = useRef<HTMLDivElement>(null)
  const opener = useRef<HTMLButtonElement>(null)
  const panel = useRef<HTMLDivElement>(null)
  const [isOpen, setIsOpen] = useState(false)
  const place = usePopoverPlacement(isOpen, opener, panel)
  const isShown = isOpen && place !== undefined

  const setOpen = (open: boolean) => {
    setIsOpen(open)
    onOpenChange?.(open)
  }
  const close = () => {
    setOpen(false)
    opener.current?.focus({ preventScroll: true })
  }
  const closeFromOutside = useEffectEvent(({ target }: Event) => {
    if (target instanceof Node && !area.current?.contains(target)) setOpen(false)
  })
  useEscape(close, isOpen)

  useEffect(() => {
    if (!isOpen) return
    const ended = new AbortController()
    for (const type of ['pointerdown', 'focusin']) {
      addEventListener(type, event => closeFromOutside(event), { capture: true, signal: ended.signal })
    }
    return () => ended.abort()
  }, [isOpen])

  useLayoutEffect(() => {
    if (isShown) (initialFocus?.current ?? panel.current)?.focus({ preventScroll: true })
  }, [isShown, initialFocus])

  return (
    <div ref={area} className="vl-popover-area">
      <Button
        size="sm"
        iconRight={button.children ? 'chevronDown' : undefined}
        aria-haspopup={role === 'group' ? undefined : role}
        {...button}
        ref={opener}
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      />
      <Presence>
        {isOpen && (
          <Layer kind="menu">
            <div
              ref={panel}
              {...{ role, 'aria-label': label }}
              tabIndex={-1}
              className={classNames('vl-popover', className)}
              style={place ?? { visibility: 'hidden' }}
            >
              {typeof children === 'function' ? children(close) : children}
            </div>
          </Layer>
        )}
      </Presence>
    </div>
  )
}
