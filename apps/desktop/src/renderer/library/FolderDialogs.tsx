/*
 * Holds the dialogs that make, rename and move a Folder, and the list of places that a move
 * chooses from. Making and renaming only fill in the shared name dialog; moving keeps the chosen
 * place in state and hands it to the list, which reports each choice back. The actions do the work
 * once the main button is pressed. A chosen place of null is the top of the Library, while
 * undefined means that nothing is chosen yet.
 */
import { t } from '@vellora/records/core/words.ts'
import { FOLDER_NAME_MAX, type LibraryFolder } from '@vellora/records/library/library.ts'
import {
  checkFolderPlace,
  folderAndInside,
  folderPlaceProblemText,
  folderTreeRows,
} from '@vellora/records/library/library-tree.ts'
import type { LibraryView } from '@vellora/records/library/library-view.ts'
import { useEffect, useId, useRef, useState } from 'react'
import { ChoiceRow } from '../kit/controls/ChoiceRow.tsx'
import { Icon } from '../kit/display/Icon.tsx'
import { focusTyped } from '../kit/focus/typed-name.ts'
import { folderCountsLine, folderPathWords, quotedName, shownFolderName } from '../logic/library.ts'
import { sortedFolders } from '../logic/library-listing.ts'
import { folderIcon } from './asset-kinds.ts'
import { type DialogBase, LibraryDialog, NameDialog } from './LibraryDialog.tsx'

type FolderDialogProps = DialogBase & { readonly folder: LibraryFolder }

/** A Folder's id, or null for the top of the Library. */
type Place = string | null

export function NewFolderDialog({ view, actions, parentId }: DialogBase & { readonly parentId: Place }) {
  return (
    <NameDialog
      actions={actions}
      title={t('New Folder')}
      lead={
        parentId === null
          ? t('It goes at the top of the Library.')
          : t('It goes in {path}.', { path: folderPathWords(view.folders, parentId) })
      }
      label={t('Folder name')}
      name=""
      maxLength={FOLDER_NAME_MAX}
      confirm={t('Make Folder')}
      onConfirm={name => actions.makeFolder(name, parentId)}
    />
  )
}

/**
 * The title has the shown name, but the field starts from the stored one, because that is what the
 * typed text is compared with.
 */
export function RenameFolderDialog({ actions, folder }: FolderDialogProps) {
  return (
    <NameDialog
      actions={actions}
      title={t('Rename {quoted}', { quoted: quotedName(shownFolderName(folder)) })}
      lead={t('Everything in it stays. Pipelines that link it keep the link.')}
      label={t('Folder name')}
      name={folder.name}
      maxLength={FOLDER_NAME_MAX}
      confirm={t('Rename')}
      onConfirm={name => actions.renameFolder(folder.id, name)}
    />
  )
}

export function MoveFolderDialog({ view, actions, folder }: FolderDialogProps) {
  // Starts undefined and not null, since null is a real choice. Until a row is picked `onConfirm`
  // stays undefined, which disables the main button.
  const [chosen, choose] = useState<Place>()
  // A move shows at once, and the list must not change under it.
  const [parentNow] = useState(folder.parentId)
  // A Folder cannot go into itself or anything inside it, so these rows are left out and not
  // merely disabled. With A holding B, a move of A offers neither A nor B.
  const itself = folderAndInside(view.folders, folder.id)
  return (
    <LibraryDialog
      actions={actions}
      title={t('Move {quoted}', { quoted: quotedName(shownFolderName(folder)) })}
      lead={t('Everything in it moves with it. Pipelines that link it keep the link.')}
      confirm={t('Move here')}
      onConfirm={chosen === undefined ? undefined : () => actions.moveFolder(folder.id, chosen)}
    >
      <FolderOptions
        view={view}
        withTop={parentNow !== undefined}
        offers={({ id, isBrand }) => !isBrand && !itself.has(id)}
        whyNot={parentId =>
          parentId === parentNow
            ? t('It is in this Folder now')
            : folderPlaceProblemText(checkFolderPlace(view.folders, { folderId: folder.id, parentId }) ?? '')
        }
        chosen={chosen}
        onChoose={choose}
      />
    </LibraryDialog>
  )
}

type FolderOptionsProps = {
  readonly view: LibraryView
  readonly withTop?: boolean
  readonly offers?: (folder: LibraryFolder) => boolean
  /** A place with a reason is shown, but cannot be chosen. */
  readonly whyNot?: (place: Place) => string | undefined
  readonly chosen: Place | undefined
  readonly onChoose: (place: Place) => void
}

/**
 * Filters after the tree is laid out, so that the rows that remain keep the depth they have in the
 * whole tree.
 */
export function FolderOptions({
  view,
  withTop,
  offers = () => true,
  whyNot,
  chosen,
  onChoose,
}: FolderOptionsProps) {
  // One name for all the radios makes them a single group, and `useId` keeps it apart from other
  // lists.
  const name = useId()
  const group = useRef<HTMLDivElement>(null)

  function option(place: Place, line: () => string) {
    // Any reason disables the row and takes the place of its usual line, which is a function so
    // that it is worked out only when it shows.
    const reason = whyNot?.(place)
    return {
      name,
      note: reason ?? line(),
      disabled: reason !== undefined,
      checked: chosen === place,
      onChange: () => onChoose(place),
    }
  }

  // The dialog itself has the focus when it opens.
  useEffect(() => {
    const dialog = group.current?.closest<HTMLElement>('[role="dialog"]')
    function onKeyDown(event: KeyboardEvent) {
      // There it is a press, and not the next letter of a name.
      if (event.key === ' ' && event.target instanceof HTMLButtonElement) return
      // Read afresh at each key, because the effect runs only once while the rows and what is
      // disabled may change.
      const radios = [...(group.current?.querySelectorAll<HTMLElement>('[type="radio"]:enabled') ?? [])]
      // The match is by the text of the `b` in the radio's label. Focus alone would not choose the
      // row, so it is clicked as well.
      focusTyped(event, radios, radio => radio.closest('label')?.querySelector('b')?.textContent)?.click()
    }
    dialog?.addEventListener('keydown', onKeyDown)
    return () => dialog?.removeEventListener('keydown', onKeyDown)
  }, [])

  return (
    <div ref={group} role="radiogroup" aria-label={t('Folders')} className="lib-options">
      {withTop && (
        <ChoiceRow
          {...option(null, () => t('Beside Brand and the other Folders'))}
          mark={<Icon name="grid" />}
          title={t('Top of the Library')}
        />
      )}
      {folderTreeRows(sortedFolders(view.folders))
        .filter(({ folder }) => offers(folder))
        .map(({ folder, depth }) => (
          <div key={folder.id} className="lib-option" style={{ '--depth': depth }}>
            <ChoiceRow
              {...option(folder.id, () => folderCountsLine(view, folder.id))}
              mark={<Icon name={folderIcon(folder)} />}
              title={<bdi>{shownFolderName(folder)}</bdi>}
            />
          </div>
        ))}
    </div>
  )
}
