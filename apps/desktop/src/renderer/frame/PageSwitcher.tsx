import { t } from '@vellora/records/core/words.ts'
import type { MyPage } from '@vellora/records/people/my-pages.ts'
import { ALL_PAGES, type PageScope, pageScopeOf } from '@vellora/records/people/page-choices.ts'
import { type KeyboardEvent, type ReactNode, useEffect, useRef } from 'react'
import { guideTarget } from '../guides/guide-targets.ts'
import { Icon } from '../kit/display/Icon.tsx'
import { moveFocus } from '../kit/focus/move-focus.ts'
import { focusTyped } from '../kit/focus/typed-name.ts'
import { Layer } from '../kit/layers/Layer.tsx'
import { Presence } from '../kit/motion/Presence.tsx'
import { accessWords } from '../logic/access-words.ts'
import { PageTile } from '../shared/pictures/PageTile.tsx'
import { NameLines } from './NameLines.tsx'
import { useSideMenu } from './use-side-menu.ts'
import './side-menus.css'
import './PageSwitcher.css'

type PageSwitcherProps = {
  readonly pages: readonly MyPage[]
  readonly scope: PageScope
  /** The Pages with new Notifications. */
  readonly unread: ReadonlySet<string>
  readonly onChoose: (scope: PageScope) => void
  readonly onNewPage?: () => void
}

/** Chooses what the frame shows: one Page, or Home and the Calendar of them all. */
export function PageSwitcher({ pages, scope, unread, onChoose, onNewPage }: PageSwitcherProps) {
  const area = useRef<HTMLDivElement>(null)
  const button = useRef<HTMLButtonElement>(null)
  const menu = useRef<HTMLDivElement>(null)
  const { isOpen, isShown, toggle, open, close, closeToButton, ...side } = useSideMenu(area, button, menu)
  const current = scope.kind === 'page' ? pages.find(page => page.id === scope.pageId) : undefined
  const name = current?.name ?? t('All Pages')

  useEffect(() => {
    if (!isShown) return
    menu.current?.querySelector<HTMLElement>('[aria-checked="true"]')?.focus()
    const column = area.current?.closest('.frame-side')
    const ended = new AbortController()
    window.addEventListener('resize', close, { signal: ended.signal })
    column?.addEventListener('scroll', close, { signal: ended.signal })
    return () => ended.abort()
  }, [isShown])

  const choose = (chosen: PageScope) => {
    closeToButton()
    onChoose(chosen)
  }
  const onKeyDown = (event: KeyboardEvent) => {
    const items = [...(menu.current?.querySelectorAll<HTMLElement>('.page-menu-item:enabled') ?? [])]
    if (isOpen && focusTyped(event, items, item => item.querySelector('.name-lines')?.textContent)) return
    if (isOpen ? !moveFocus(items, event.key) : !['ArrowDown', 'ArrowUp'].includes(event.key)) return
    event.preventDefault()
    if (!isOpen) open()
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keys belong to the button and to the menu in it.
    <div ref={area} className="page-switcher" onBlur={side.onBlur} onKeyDown={onKeyDown}>
      <button
        ref={button}
        type="button"
        className="page-area"
        {...guideTarget('home.switcher')}
        title={name}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        aria-controls={isOpen ? 'page-menu' : undefined}
        onClick={toggle}
      >
        {current ? <PageTile {...current} page={current} /> : <AllPagesTile />}
        <NameLines name={name} note={current ? accessWords(current.access) : t('Home and Calendar only')} />
        <Icon name="chevronDown" />
      </button>
      <Presence>
        {isOpen && (
          <Layer kind="menu">
            <div
              ref={menu}
              id="page-menu"
              className="page-menu"
              role="menu"
              aria-label={t('Pages')}
              style={side.style}
            >
              <p className="page-menu-label" aria-hidden="true">
                {t('Your Pages')}
              </p>
              {pages.map(page => (
                <ScopeItem
                  key={page.id}
                  isChosen={page === current}
                  tile={<PageTile {...page} page={page} />}
                  name={page.name}
                  note={accessWords(page.access)}
                  isUnread={unread.has(page.id)}
                  onChoose={() => choose(pageScopeOf(page.id))}
                />
              ))}
              <hr />
              {pages.length > 1 && (
                <ScopeItem
                  isChosen={!current}
                  tile={<AllPagesTile />}
                  name={t('All Pages')}
                  note={t('Home and Calendar of every Page')}
                  onChoose={() => choose(ALL_PAGES)}
                />
              )}
              <button
                type="button"
                role="menuitem"
                tabIndex={-1}
                className="page-menu-item"
                disabled={!onNewPage}
                onClick={() => {
                  closeToButton()
                  onNewPage?.()
                }}
              >
                <span className="page-menu-new">
                  <Icon name="plus" />
                </span>
                {t('New Page')}
              </button>
            </div>
          </Layer>
        )}
      </Presence>
    </div>
  )
}

type ScopeItemProps = {
  readonly isChosen: boolean
  readonly tile: ReactNode
  readonly name: string
  readonly note: string
  readonly isUnread?: boolean
  readonly onChoose: () => void
}

function ScopeItem({ isChosen, tile, name, note, isUnread = false, onChoose }: ScopeItemProps) {
  return (
    <button
      type="button"
      role="menuitemradio"
      aria-checked={isChosen}
      tabIndex={-1}
      className="page-menu-item"
      onClick={onChoose}
    >
      {tile}
      <NameLines name={name} note={note} />
      {isUnread && <span className="page-unread" role="img" aria-label={t('New Notifications')} />}
    </button>
  )
}

function AllPagesTile() {
  return (
    <span className="page-tile page-tile-all" aria-hidden="true">
      <Icon name="grid" size={13} />
    </span>
  )
}
