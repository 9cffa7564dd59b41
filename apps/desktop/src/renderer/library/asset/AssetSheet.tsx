import { SERVED_MAX_BYTES } from '@vellora/records/core/served-address.ts'
import { t } from '@vellora/records/core/words.ts'
import type { LibraryFolder } from '@vellora/records/library/library.ts'
import type { AssetUse } from '@vellora/records/library/library-use.ts'
import type { LibraryViewAsset } from '@vellora/records/library/library-view.ts'
import type { MyPage } from '@vellora/records/people/my-pages.ts'
import { useRef } from 'react'
import { classNames } from '../../kit/class-names.ts'
import { Button } from '../../kit/controls/Button.tsx'
import { Chip } from '../../kit/controls/Chip.tsx'
import { Icon } from '../../kit/display/Icon.tsx'
import { useOutsidePress } from '../../kit/focus/presses.ts'
import { Sheet } from '../../kit/layers/Sheet.tsx'
import { shownFolderName } from '../../logic/library.ts'
import { PostThumbnail } from '../../shared/posts/PostThumbnail.tsx'
import { AssetTile, useAssetThumbnail } from '../AssetTile.tsx'
import type { AssetDialogKind } from '../action-runner.ts'
import { folderIcon, isTextFile, playableKindOf, thumbnailKindOf } from '../asset-kinds.ts'
import { AssetKind, addedDay, Fact } from './AssetFacts.tsx'
import { AssetWords, type WordsPlace, type WordsSaved } from './AssetWords.tsx'
import { LibraryPlayer } from './LibraryPlayer.tsx'
import { UsedByList } from './UsedBy.tsx'
import './AssetSheet.css'

type AssetSheetProps = {
  readonly asset: LibraryViewAsset
  readonly page: MyPage
  readonly folder: LibraryFolder
  readonly use: AssetUse
  readonly canChange: boolean
  /** Whether the Asset's file may be read. */
  readonly mayDraw: boolean
  /** Whether a download of it runs. */
  readonly saving: boolean
  readonly onDownload: () => void
  readonly onAction: (kind: AssetDialogKind) => void
  readonly wordsPlace: WordsPlace
  readonly onWordsSaved: (saved: WordsSaved) => void
  readonly onClose: () => void
}

export function AssetSheet(props: AssetSheetProps) {
  const { asset, folder, use, canChange, onAction, onClose } = props
  const panel = useRef<HTMLDivElement>(null)
  useOutsidePress(panel, onClose, '.lib-card')

  return (
    <Sheet
      ref={panel}
      beside
      className="lib-sheet"
      aria-label={t('Asset {name}', { name: asset.name })}
      title={<bdi>{asset.name}</bdi>}
      headEnd={
        canChange && (
          <Button
            variant="ghost"
            size="sm"
            icon="edit"
            aria-label={t('Rename')}
            title={t('Rename')}
            onClick={() => onAction('rename')}
          />
        )
      }
      foot={<SheetFoot {...props} />}
      onClose={onClose}
    >
      <LargeView key={asset.id} {...props} />
      {asset.filedByAgent && (
        <p className="lib-filed">
          <Icon name="sparkles" />
          <span>
            <b>{t('Filed by the agent')}</b> {t('into {name}', { name: shownFolderName(folder) })}.
          </span>
        </p>
      )}
      {asset.description && (
        <div className="lib-group">
          <h3 className="vl-label">{t('Agent’s description')}</h3>
          <p>
            <bdi>{asset.description}</bdi>
          </p>
        </div>
      )}
      <SheetFacts {...props} />
      <UsedByList use={use} />
    </Sheet>
  )
}

function LargeView({ asset, canChange, mayDraw, wordsPlace, onWordsSaved }: AssetSheetProps) {
  const kind = mayDraw ? playableKindOf(asset) : undefined
  if (kind) return <LibraryPlayer asset={asset} kind={kind} />
  if (mayDraw && isTextFile(asset)) {
    return (
      <AssetWords
        pageId={asset.pageId}
        assetId={asset.id}
        canEdit={canChange}
        otherwise={wordsPlace}
        onSaved={onWordsSaved}
      />
    )
  }
  return (
    <>
      <AssetTile asset={asset} big mayDraw={mayDraw} />
      {mayDraw && (asset.type === 'audio' || asset.type === 'video') && (
        <p className="lib-player-note">{t("This kind of file can't be played in Vellora.")}</p>
      )}
      {mayDraw && asset.type === 'image' && <UnseenPictureNote asset={asset} />}
    </>
  )
}

function UnseenPictureNote({ asset }: Pick<AssetSheetProps, 'asset'>) {
  if (useAssetThumbnail(asset, true).phase !== 'none') return null
  return <p className="lib-player-note">{whyUnseen(asset)}</p>
}

function whyUnseen(asset: LibraryViewAsset): string {
  if (!thumbnailKindOf(asset)) {
    return t("This kind of picture can't be shown in Vellora. Posts can always use a JPEG or a PNG.")
  }
  if (asset.size > SERVED_MAX_BYTES) return t('This picture is too large to be shown here.')
  return t(
    "This picture can't be opened right now. If that doesn't change, its file is damaged and no Post will show it.",
  )
}

function SheetFacts({ asset, page, folder, canChange, onAction }: AssetSheetProps) {
  const { savedFromPost, postCover: cover } = asset
  return (
    <dl className="lib-facts">
      <Fact term={t('Folder')}>
        <Chip
          className={classNames('lib-pill', folder.isBrand && 'lib-pill-brand')}
          icon={folderIcon(folder)}
        >
          <bdi className="vl-truncate">{shownFolderName(folder)}</bdi>
        </Chip>
        {canChange && (
          <Button variant="ghost" size="sm" onClick={() => onAction('move')}>
            {t('Move')}
          </Button>
        )}
      </Fact>
      <Fact term={t('Type', { sense: 'file' })}>
        <AssetKind asset={asset} />
      </Fact>
      <Fact term={t('Added')}>{addedDay(asset)}</Fact>
      {savedFromPost && (
        <Fact term={t('From')}>
          {cover && (
            <PostThumbnail
              size="small"
              post={{ id: savedFromPost, pageId: page.id, state: 'published', cover }}
              page={page}
              label={asset.name}
            />
          )}
          {t('Saved to the Library from a Post')}
        </Fact>
      )}
    </dl>
  )
}

function SheetFoot({ asset, canChange, mayDraw, saving, onDownload, onAction }: AssetSheetProps) {
  if (!canChange) {
    return (
      <p className="lib-filed vl-small vl-muted">
        <Icon name="lock" size={14} />
        {t("Viewers can browse the Library but can't download.")}
      </p>
    )
  }
  return (
    <>
      {mayDraw && asset.type === 'video' && (
        <Button size="sm" icon="download" disabled={saving} aria-busy={saving} onClick={onDownload}>
          {saving ? t('Saving') : t('Download')}
        </Button>
      )}
      <Button size="sm" icon="copy" onClick={() => onAction('copy')}>
        {t('Copy to another Page')}
      </Button>
      <Button
        className="lib-sheet-delete"
        variant="ghost"
        size="sm"
        destructive
        icon="trash"
        aria-label={t('Delete')}
        title={t('Delete')}
        onClick={() => onAction('delete')}
      />
    </>
  )
}
