import { t } from '@vellora/records/core/words.ts'
import type { User } from '@vellora/records/people/user.ts'
import { USER_PHOTO_MIME, userPhotoProblemText } from '@vellora/records/people/user-photo.ts'
import { useRef, useState } from 'react'
import { Icon } from '../kit/display/Icon.tsx'
import { PopupMenuHolder } from '../kit/layers/PopupMenu.tsx'
import type { MenuPlace } from '../kit/layers/placement.ts'
import { Presence } from '../kit/motion/Presence.tsx'
import { Avatar } from '../shared/pictures/Avatar.tsx'
import { useCall } from '../shared/use-call.ts'
import { PhotoEditor } from './PhotoEditor.tsx'
import { photoFileProblem } from './photo-drawing.ts'
import { Problem } from './SettingsProblem.tsx'
import type { SettingsToast } from './settings-toast.ts'

type ProfilePhotoProps = {
  readonly user: User
  readonly onPhoto: (photoId: string | null) => void
  readonly toast: SettingsToast
}

export function ProfilePhoto({ user, onPhoto, toast }: ProfilePhotoProps) {
  const picker = useRef<HTMLInputElement>(null)
  const [menu, setMenu] = useState<MenuPlace>()
  const [file, setFile] = useState<File>()
  const [fileProblem, setFileProblem] = useState<string>()
  const removal = useCall()

  function openPicker() {
    setFile(undefined)
    setFileProblem(undefined)
    removal.clear()
    picker.current?.click()
  }

  async function readPicked(input: HTMLInputElement) {
    const picked = input.files?.[0]
    // Else picking the same file again would go unnoticed.
    input.value = ''
    if (!picked) return
    const problem = await photoFileProblem(picked)
    setFileProblem(problem && userPhotoProblemText(problem))
    if (!problem) setFile(picked)
  }

  async function remove() {
    setFileProblem(undefined)
    if (!(await removal.run(() => window.vellora.userPhoto.remove()))) return
    onPhoto(null)
    toast(t('Photo removed'), t('Your initials are back.'))
  }

  function showSaved(photoId: string) {
    setFile(undefined)
    onPhoto(photoId)
    toast(t('Photo changed'), t('The people on your Pages see it the next time they open Vellora.'))
  }

  function press(button: HTMLElement) {
    if (user.photo) setMenu(menu ? undefined : { button: button.getBoundingClientRect() })
    else openPicker()
  }

  return (
    <div className="profile-photo">
      <button
        type="button"
        aria-label={user.photo ? t('Your photo. Change or remove it.') : t('Add your photo')}
        aria-haspopup={user.photo ? 'menu' : undefined}
        aria-disabled={removal.isBusy}
        onClick={event => press(event.currentTarget)}
      >
        <Avatar user={user} size={88} />
        <span className="profile-photo-badge">
          <Icon name="camera" size={14} />
        </span>
      </button>
      <b className="vl-title-3">
        <bdi>{user.displayName}</bdi>
      </b>
      <span className="vl-small vl-muted">
        {user.photo ? t('Tap your photo to change it') : t('Tap your photo to add one')}
      </span>
      <Problem message={fileProblem ?? removal.problem} />
      <input
        ref={picker}
        type="file"
        hidden
        aria-label={t('Photo file')}
        accept={Object.values(USER_PHOTO_MIME).join(',')}
        onChange={event => void readPicked(event.currentTarget)}
      />
      <PopupMenuHolder
        open={menu}
        label={t('Your photo')}
        onClose={() => setMenu(undefined)}
        entries={[
          { key: 'change', label: t('Change photo'), run: openPicker },
          { key: 'remove', label: t('Remove photo'), danger: true, run: () => void remove() },
        ]}
      />
      <Presence>
        {file && (
          <PhotoEditor
            userId={user.id}
            file={file}
            onClose={() => setFile(undefined)}
            onPickAnother={openPicker}
            onSaved={showSaved}
          />
        )}
      </Presence>
    </div>
  )
}
