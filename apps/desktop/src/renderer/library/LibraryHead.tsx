/*
 * Draws the line above the items, with the name of the open Folder and its count, and the box
 * shown when there are no Assets to list.
 */
import { t } from '@vellora/records/core/words.ts'
import type { LibraryFolder } from '@vellora/records/library/library.ts'
import { Button } from '../kit/controls/Button.tsx'
import { EmptyBox } from '../kit/display/StateBoxes.tsx'
import { assetCountWords, shownFolderName } from '../logic/library.ts'
import type { Command } from './library-commands.ts'

type LibraryHeadProps = {
  readonly folder: LibraryFolder | undefined
  readonly count: number
  /**
   * May be undefined, and then there is no button.
   */
  readonly onNewFolder: Command
}

export function LibraryHead({ folder, count, onNewFolder }: LibraryHeadProps) {
  return (
    <div className="lib-head">
      <h2 className="vl-truncate">
        <bdi>{folder ? shownFolderName(folder) : t('All')}</bdi>
      </h2>
      <span className="lib-head-count vl-muted">{assetCountWords(count)}</span>
      {onNewFolder && (
        <Button variant="ghost" size="sm" icon="folderPlus" onClick={onNewFolder}>
          {t('New Folder')}
        </Button>
      )}
    </div>
  )
}

type NoAssetsProps = { readonly isSearch: boolean; readonly isAll: boolean; readonly onAddFiles: Command }

export function NoAssets({ isSearch, isAll, onAddFiles }: NoAssetsProps) {
  // The search comes first: without matches in an empty Folder, the words are what to change, so
  // the box speaks of them and not of the Folder.
  if (isSearch)
    return (
      <EmptyBox
        icon="search"
        title={t('No Asset matches')}
        text={t('Try other words, or another kind of file.')}
      />
    )
  // All goes on to the last box, since only there does an empty list mean an empty Library.
  if (!isAll)
    return (
      <EmptyBox
        icon="folderOpen"
        title={t('This Folder is empty')}
        text={t('Assets that are moved or pasted here show up in it.')}
      />
    )
  // Without a command the box shows its words alone.
  return (
    <EmptyBox
      icon="upload"
      title={t('The Library is empty')}
      text={t("Logos, fonts, music, pictures and footage for the Page's Posts live here.")}
    >
      {onAddFiles && (
        <Button variant="primary" icon="upload" onClick={onAddFiles}>
          {t('Add files')}
        </Button>
      )}
    </EmptyBox>
  )
}
