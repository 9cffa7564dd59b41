import { describeFileSize } from '@vellora/records/core/file-size.ts'
import { t, wordsLocale } from '@vellora/records/core/words.ts'
import { usedByAsset } from '@vellora/records/library/library-use.ts'
import type { LibraryView, LibraryViewAsset } from '@vellora/records/library/library-view.ts'
import { useMemo, useState } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { Dialog } from '../kit/layers/Dialog.tsx'
import { folderPathWords, itemCountWords, quotedName, shownFolderName } from '../logic/library.ts'
import { usedByFolder, usedByItems, usedByManyWarning, usedByWarning } from '../logic/library-used-by.ts'
import { AssetKind, addedDay, Fact } from './asset/AssetFacts.tsx'
import { UsedByList } from './asset/UsedBy.tsx'
import { FolderOptions } from './FolderDialogs.tsx'
import { clipOf } from './filing/library-clipboard.ts'
import { planPaste } from './filing/paste-plan.ts'
import { type DialogBase, LibraryDialog, overMainArea, UsedByNote } from './LibraryDialog.tsx'
import { bytesOf, gatherItems, type ItemSet, type LibraryItem, outermostItems } from './library-items.ts'

type ManyDialogProps = DialogBase & { readonly pageId: string; readonly items: readonly LibraryItem[] }

export function DeleteManyDialog({ view, actions, items }: ManyDialogProps) {
  const { all, outer, asset, folder, use } = totalsOf(view, items)
  const title = asset
    ? t('Delete {quoted}?', { quoted: quotedName(asset.name) })
    : folder
      ? t('Delete the {quoted} Folder?', { quoted: quotedName(shownFolderName(folder)) })
      : t('Delete {what}?', { what: countWords(outer) })
  return (
    <LibraryDialog
      actions={actions}
      title={title}
      danger
      confirm={t('Delete')}
      onConfirm={() => actions.removeMany(items)}
    >
      <p className="vl-muted">{t('Posts already made keep their own copy.')}</p>
      {outer.folders.length > 0 && (
        <p className="vl-muted">
          {t('Everything inside goes too. In all: {what}, {size}.', {
            what: countWords(all),
            size: describeFileSize(bytesOf(all)),
          })}
        </p>
      )}
      <UsedByNote {...(asset || folder ? usedByWarning(use) : usedByManyWarning(use))} />
      <p className="vl-muted">{t("This can't be undone.")}</p>
    </LibraryDialog>
  )
}

export function MoveManyDialog({ view, actions, pageId, items }: ManyDialogProps) {
  const [chosen, choose] = useState<string | null>()
  const { top, plans } = useMemo(() => {
    const clip = clipOf('cut', pageId, items, view)
    const places = [null, ...view.folders.map(({ id }) => id)]
    return {
      top: clip.top,
      plans: new Map(places.map(place => [place, planPaste(clip, pageId, view, place)])),
    }
  }, [pageId, items, view])
  const plan = chosen === undefined ? undefined : plans.get(chosen)

  function whyNot(place: string | null) {
    const { steps = [], left = [] } = plans.get(place) ?? {}
    if (steps.length > 0) return undefined
    return left[0]?.why ?? (place === null ? t('They are there now') : t('They are in this Folder now'))
  }

  return (
    <LibraryDialog
      actions={actions}
      title={t('Move {what}', { what: countWords(top) })}
      lead={t('Pick their Folder. Pipelines that link the new Folder can use them straight away.')}
      confirm={t('Move here')}
      onConfirm={
        plan &&
        (() =>
          actions.paste(
            plan,
            view.folders.find(({ id }) => id === chosen),
          ))
      }
    >
      <FolderOptions
        view={view}
        withTop={top.folders.length > 0}
        whyNot={whyNot}
        chosen={chosen}
        onChoose={choose}
      />
    </LibraryDialog>
  )
}

export function PropertiesDialog({ view, actions, items }: ManyDialogProps) {
  const { all, outer, asset, folder, use } = totalsOf(view, items)
  const name = asset?.name ?? (folder && shownFolderName(folder))
  return (
    <Dialog
      {...overMainArea()}
      title={name ? <bdi>{name}</bdi> : t('{what} selected', { what: countWords(outer) })}
      text={t('Properties')}
      onClose={actions.close}
      foot={
        <Button variant="primary" onClick={actions.close}>
          {t('Close')}
        </Button>
      }
    >
      {asset ? (
        <AssetProperties view={view} asset={asset} />
      ) : (
        <dl className="lib-facts">
          <Fact term={t('Where')}>
            {folder &&
              (folder.parentId ? folderPathWords(view.folders, folder.parentId) : t('Top of the Library'))}
          </Fact>
          <Fact term={t('Holds')}>
            {itemCountWords(all.assets.length, all.folders.length - (folder ? 1 : 0))}
          </Fact>
          <Fact term={t('Size')}>{describeFileSize(bytesOf(all))}</Fact>
        </dl>
      )}
      <UsedByList use={use} plain={!asset} />
    </Dialog>
  )
}

function AssetProperties({ view, asset }: { readonly view: LibraryView; readonly asset: LibraryViewAsset }) {
  const bytes = t('{bytes} bytes', { bytes: asset.size.toLocaleString(wordsLocale()) })
  return (
    <dl className="lib-facts">
      <Fact term={t('Type', { sense: 'file' })}>
        <AssetKind asset={asset} />
      </Fact>
      <Fact term={t('Size')}>{`${describeFileSize(asset.size)} (${bytes})`}</Fact>
      <Fact term={t('Folder')}>{folderPathWords(view.folders, asset.folderId)}</Fact>
      <Fact term={t('Added')}>{addedDay(asset)}</Fact>
      <Fact term={t('Filed by')}>{asset.filedByAgent ? t('The agent') : t('A Member')}</Fact>
    </dl>
  )
}

/** `asset` or `folder` is set when the items come to exactly that one. */
function totalsOf(view: LibraryView, items: readonly LibraryItem[]) {
  const all = gatherItems(view, items)
  const outer = outermostItems(all)
  const isOne = outer.assets.length + outer.folders.length === 1
  const [asset, folder] = isOne ? [outer.assets[0], outer.folders[0]] : []
  const use = asset
    ? usedByAsset(view, view.pipelines, asset.id)
    : folder
      ? usedByFolder(view, folder.id)
      : usedByItems(view, all)
  return { all, outer, asset, folder, use }
}

function countWords({ assets, folders }: ItemSet): string {
  return itemCountWords(assets.length, folders.length)
}
