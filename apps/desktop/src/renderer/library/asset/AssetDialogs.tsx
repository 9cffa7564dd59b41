import { t } from '@vellora/records/core/words.ts'
import { ASSET_NAME_MAX } from '@vellora/records/library/library.ts'
import { usedByAsset } from '@vellora/records/library/library-use.ts'
import type { LibraryViewAsset } from '@vellora/records/library/library-view.ts'
import type { MemberAccess } from '@vellora/records/people/page.ts'
import { useId, useState } from 'react'
import { ChoiceRow } from '../../kit/controls/ChoiceRow.tsx'
import { Notice } from '../../kit/display/Notice.tsx'
import { LoadingLine } from '../../kit/display/StateBoxes.tsx'
import { useRead } from '../../kit/state/use-read.ts'
import { quotedName } from '../../logic/library.ts'
import { deleteAssetAsk } from '../../logic/library-used-by.ts'
import { PageTile } from '../../shared/pictures/PageTile.tsx'
import { FolderOptions } from '../FolderDialogs.tsx'
import { type DialogBase, LibraryDialog, NameDialog, UsedByNote } from '../LibraryDialog.tsx'

type AssetDialogProps = DialogBase & { readonly asset: LibraryViewAsset }

const ACCESS_LINES: Readonly<Record<MemberAccess, () => string>> = {
  viewer: () => t("You're a Viewer there, so you can't add files"),
  editor: () => t('Editor'),
  manager: () => t('Manager'),
}

export function MoveAssetDialog({ view, actions, asset }: AssetDialogProps) {
  const [chosen, choose] = useState<string | null>()
  // A move shows at once, and the list must not change under it.
  const [folderNow] = useState(asset.folderId)
  return (
    <LibraryDialog
      actions={actions}
      title={t('Move {quoted}', { quoted: quotedName(asset.name) })}
      lead={t('Pick its Folder. Pipelines that link the new Folder can use it straight away.')}
      confirm={t('Move here')}
      onConfirm={chosen ? () => actions.move(asset.id, chosen) : undefined}
    >
      <FolderOptions view={view} offers={({ id }) => id !== folderNow} chosen={chosen} onChoose={choose} />
    </LibraryDialog>
  )
}

export function RenameAssetDialog({ actions, asset }: AssetDialogProps) {
  return (
    <NameDialog
      actions={actions}
      title={t('Rename {quoted}', { quoted: quotedName(asset.name) })}
      lead={t('Pipelines that link it keep the link.')}
      label={t('Asset name')}
      name={asset.name}
      maxLength={ASSET_NAME_MAX}
      confirm={t('Rename')}
      onConfirm={name => actions.rename(asset.id, name)}
    />
  )
}

export function CopyAssetDialog({ actions, asset }: AssetDialogProps) {
  const [chosen, choose] = useState<string>()
  return (
    <LibraryDialog
      actions={actions}
      title={t('Copy {quoted} to another Page', { quoted: quotedName(asset.name) })}
      lead={t(
        "The copy is separate: changing one doesn't change the other. It goes in the Folder of the same name there, made if the Page has none.",
      )}
      confirm={t('Copy')}
      onConfirm={chosen ? () => actions.copy(asset.id, chosen) : undefined}
    >
      <OtherPages pageId={asset.pageId} chosen={chosen} onChoose={choose} />
    </LibraryDialog>
  )
}

export function DeleteAssetDialog({ view, actions, asset }: AssetDialogProps) {
  const { title, facts, warn, cancel, confirm } = deleteAssetAsk(
    asset.name,
    usedByAsset(view, view.pipelines, asset.id),
  )
  return (
    <LibraryDialog
      actions={actions}
      title={title}
      danger
      cancel={cancel}
      confirm={confirm}
      onConfirm={() => actions.remove(asset.id)}
    >
      <p className="vl-muted">{facts[0]}</p>
      <UsedByNote warn={warn} text={facts[1]} />
      <p className="vl-muted">{facts[2]}</p>
    </LibraryDialog>
  )
}

type OtherPagesProps = {
  readonly pageId: string
  readonly chosen: string | undefined
  readonly onChoose: (pageId: string) => void
}

function OtherPages({ pageId, chosen, onChoose }: OtherPagesProps) {
  const name = useId()
  const pages = useRead(window.vellora.library.pages, 'pages')
  if (pages.phase === 'loading') return <LoadingLine>{t('Looking for your Pages…')}</LoadingLine>
  if (pages.phase === 'failed') return <Notice tone="failed">{pages.message}</Notice>
  const others = pages.value.filter(({ id }) => id !== pageId)
  if (others.length === 0) return <p className="vl-muted">{t('You have no other Page to copy it to.')}</p>
  return (
    <div role="radiogroup" aria-label={t('Pages')} className="lib-options">
      {others.map(page => (
        <ChoiceRow
          key={page.id}
          name={name}
          mark={<PageTile name={page.name} colour={page.colour} page={page} />}
          title={<bdi>{page.name}</bdi>}
          note={ACCESS_LINES[page.access]()}
          disabled={page.access === 'viewer'}
          checked={chosen === page.id}
          onChange={() => onChoose(page.id)}
        />
      ))}
    </div>
  )
}
