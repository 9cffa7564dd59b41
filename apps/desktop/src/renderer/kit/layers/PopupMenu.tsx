import {
  type KeyboardEvent,
  type ReactNode,
  type RefObject,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { classNames } from '../class-names.ts'
import { moveFocus } from '../focus/move-focus.ts'
import { isRightToLeft, useEscape } from '../focus/presses.ts'
import { useFocusBack } from '../focus/use-focus-back.ts'
import { Presence, useLeaving } from '../motion/Presence.tsx'
import { Layer } from './Layer.tsx'
import { type MenuPlace, type PlacedMenu, placeMenu } from './placement.ts'
import './menu-panel.css'
import './PopupMenu.css'

export type PopupMenuItem = {
  readonly key: string
  readonly label: string
  readonly icon?: ReactNode
  /** The shortcut, in words. */
  readonly keys?: string
  readonly danger?: boolean
  readonly disabled?: boolean
  readonly run: () => void
}

export type PopupMenuEntry = PopupMenuItem | 'line'

type PopupMenuProps = {
  readonly at: MenuPlace
  readonly label: string
  readonly entries: readonly PopupMenuEntry[]
  readonly onClose: () => void
}

/** Shows a popup menu while it has a place to be open at. */
export function PopupMenuHolder({
  open,
  ...menu
}: Omit<PopupMenuProps, 'at'> & { readonly open: MenuPlace | undefined }) {
  return (
    <Presence>
      {open && (
        <Layer kind="menu">
          <PopupMenu {...menu} at={open} />
        </Layer>
      )}
    </Presence>
  )
}

export function PopupMenu({ at, label, entries, onClose }: PopupMenuProps) {
  const menu = useRef<HTMLDivElement>(null)
  const leaving = useLeaving()
  const [place, setPlace] = useState<PlacedMenu>()

  useLayoutEffect(() => {
    if (!menu.current) return
    const size = { width: menu.current.offsetWidth, height: menu.current.offsetHeight }
    setPlace(placeMenu(at, size, { width: innerWidth, height: innerHeight }, isRightToLeft()))
  }, [at])

  useFocusInside(menu, place !== undefined)
  useEscape(onClose)
  useCloseFromAfar(menu, onClose)

  function onKeyDown(event: KeyboardEvent) {
    if (event.key === 'Tab') onClose()
    else if (!moveFocus(itemsOf(menu.current), event.key)) return
    event.preventDefault()
    event.stopPropagation()
  }

  function press(item: PopupMenuItem) {
    if (item.disabled || leaving) return
    onClose()
    item.run()
  }

  return (
    <div
      ref={menu}
      className="lib-menu"
      role="menu"
      tabIndex={-1}
      aria-label={label}
      dir={isRightToLeft() ? 'rtl' : 'ltr'}
      style={
        place
          ? { left: place.left, top: place.top, transformOrigin: place.origin }
          : { left: 0, top: 0, visibility: 'hidden' }
      }
      onKeyDown={onKeyDown}
      onContextMenu={event => event.preventDefault()}
    >
      {entries.map((entry, index) =>
        entry === 'line' ? (
          <hr key={`line-${index}`} className="lib-menu-line" />
        ) : (
          <button
            key={entry.key}
            type="button"
            role="menuitem"
            tabIndex={-1}
            className={classNames('lib-menu-item', entry.danger && 'lib-menu-danger')}
            aria-disabled={entry.disabled || undefined}
            onClick={() => press(entry)}
          >
            {entry.icon}
            <span className="lib-menu-label">{entry.label}</span>
            {entry.keys && (
              <kbd className="lib-menu-keys" dir="ltr">
                {entry.keys}
              </kbd>
            )}
          </button>
        ),
      )}
    </div>
  )
}

function itemsOf(menu: HTMLElement | null): HTMLElement[] {
  return [...(menu?.querySelectorAll<HTMLElement>('[role="menuitem"]') ?? [])]
}

/** The first item takes the focus once it can be seen. At the close it goes back, unless something else has it. */
function useFocusInside(menu: RefObject<HTMLElement | null>, placed: boolean) {
  useLayoutEffect(() => {
    if (placed) itemsOf(menu.current)[0]?.focus({ preventScroll: true })
  }, [placed, menu])

  useFocusBack(() => {
    const { activeElement } = document
    const isFree = !activeElement || activeElement === document.body || activeElement.closest('.lib-menu')
    return Boolean(isFree) && document.querySelector('.lib-layer') === null
  }, menu)
}

/** Closes the menu on a press elsewhere, on scrolling, and when the window changes or loses the focus. */
function useCloseFromAfar(menu: RefObject<HTMLElement | null>, onClose: () => void) {
  const leaving = useLeaving()
  const close = useEffectEvent(onClose)

  useEffect(() => {
    if (leaving) return
    const closeUnlessInside = (event: Event) => {
      if (!(event.target instanceof Node && menu.current?.contains(event.target))) close()
    }
    const closeNow = () => close()
    const ended = new AbortController()
    const options = { capture: true, signal: ended.signal }
    addEventListener('pointerdown', closeUnlessInside, options)
    addEventListener('scroll', closeUnlessInside, options)
    addEventListener('resize', closeNow, options)
    window.addEventListener('blur', closeNow, { signal: ended.signal })
    return () => ended.abort()
  }, [leaving, menu])
}
