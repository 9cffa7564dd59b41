import { t } from '@vellora/records/core/words.ts'
import type { User } from '@vellora/records/people/user.ts'
import { useRef } from 'react'
import { Icon } from '../kit/display/Icon.tsx'
import { Layer } from '../kit/layers/Layer.tsx'
import { Presence } from '../kit/motion/Presence.tsx'
import { FilledText } from '../shared/FilledText.tsx'
import { useUnsavedGuard } from '../shared/frame/unsaved-edits.ts'
import { useSignOut } from '../shared/frame/use-sign-out.ts'
import { Avatar } from '../shared/pictures/Avatar.tsx'
import { useFirstRun } from '../start/FirstRunProvider.tsx'
import { NameLines } from './NameLines.tsx'
import { useSideMenu } from './use-side-menu.ts'
import './side-menus.css'
import './ProfileMenu.css'

type ProfileMenuProps = {
  readonly user: Pick<User, 'id' | 'displayName' | 'username' | 'photo'>
  readonly computer: { readonly name: string }
  readonly onChecklistShown?: () => void
}

/** Who is signed in, at the foot of the side column, and the way out. */
export function ProfileMenu({ user, computer, onChecklistShown }: ProfileMenuProps) {
  const area = useRef<HTMLDivElement>(null)
  const button = useRef<HTMLButtonElement>(null)
  const popover = useRef<HTMLDivElement>(null)
  const { isOpen, toggle, closeToButton, ...side } = useSideMenu(area, button, popover)
  const { ask } = useUnsavedGuard()
  const { signOut, isRunning, hasFailed } = useSignOut(() => ask('app'))
  const { known, run, show } = useFirstRun()
  const { displayName, username } = user

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only hears where the focus goes.
    <div ref={area} className="me-area" onBlur={isRunning ? undefined : side.onBlur}>
      <button
        ref={button}
        type="button"
        className="me"
        aria-label={t('Your profile, {name}, @{username}', { name: displayName, username })}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={toggle}
      >
        <Avatar user={user} />
        <NameLines name={displayName} note={`@${username}`} />
      </button>
      <Presence>
        {isOpen && (
          <Layer kind="menu">
            <div
              ref={popover}
              className="me-popover"
              role="dialog"
              aria-label={t('Your profile')}
              style={side.style}
            >
              <p className="me-hint">
                <FilledText
                  text={t('Signed in as {username} on {name}.')}
                  places={{
                    username: (
                      <b>
                        <bdi>@{username}</bdi>
                      </b>
                    ),
                    name: <bdi>{computer.name}</bdi>,
                  }}
                />
              </p>
              {hasFailed && (
                <p className="me-problem" role="alert">
                  {t('Vellora could not sign you out. Try again.')}
                </p>
              )}
              {known && run?.checklistHidden && (
                <button
                  type="button"
                  className="me-item"
                  onClick={() => {
                    show()
                    closeToButton()
                    onChecklistShown?.()
                  }}
                >
                  <Icon name="checkCircle" />
                  {t('Show setup checklist')}
                </button>
              )}
              <button type="button" className="me-item" aria-disabled={isRunning} onClick={signOut}>
                <Icon name="logout" />
                {t('Sign out')}
              </button>
            </div>
          </Layer>
        )}
      </Presence>
    </div>
  )
}
