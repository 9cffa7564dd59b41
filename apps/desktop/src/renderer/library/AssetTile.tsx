/*
 * Draws the small picture of an Asset, or a mark for its type while there is none. A hook looks
 * first for the cover of the Post a video was saved from, and only when there is no cover, or it
 * failed, asks the shared thumbnail keeper. The tile then turns the phase it gets back into a
 * picture, letters or an icon.
 */
import type { AssetType, LibraryAsset } from '@vellora/records/library/library.ts'
import type { LibraryViewAsset } from '@vellora/records/library/library-view.ts'
import { useEffect, useState } from 'react'
import { classNames } from '../kit/class-names.ts'
import { Icon } from '../kit/display/Icon.tsx'
import type { IconName } from '../kit/display/icons.ts'
import { PlayPauseGlyph } from '../shared/posts/PostVideoPreview.tsx'
import { usePostCover } from '../shared/posts/post-covers.ts'
import { thumbnailKindOf } from './asset-kinds.ts'
import { thumbnailKeeper } from './thumbnail-keeper.ts'
import './AssetTile.css'

export type ShownAsset = Pick<LibraryAsset, 'id' | 'pageId' | 'type' | 'name'> &
  Partial<Pick<LibraryViewAsset, 'savedFromPost' | 'postCover'>>

export type AssetThumbnail =
  { readonly phase: 'none' | 'loading' } | { readonly phase: 'ready'; readonly picture: string }

/**
 * A font has no entry because its tile shows letters; the type makes a newly added kind fail to
 * compile until it gets a mark here.
 */
const TYPE_MARKS: Readonly<Record<Exclude<AssetType, 'font'>, IconName>> = {
  image: 'image',
  video: 'play',
  audio: 'wave',
  document: 'document',
}

type AssetTileProps = {
  readonly asset: ShownAsset
  readonly big?: boolean
  /** Whether the Asset's file may be read. Without it, only a picture that is kept already shows. */
  readonly mayDraw?: boolean
}

export function AssetTile({ asset, big = false, mayDraw = true }: AssetTileProps) {
  const thumbnail = useAssetThumbnail(asset, mayDraw)
  const { type } = asset
  return (
    <span
      className={classNames('lib-tile', `lib-tile-${type}`, big && 'lib-tile-big')}
      data-picture={{ ready: 'shown', loading: 'loading', none: undefined }[thumbnail.phase]}
      aria-hidden="true"
    >
      {thumbnail.phase === 'ready' ? (
        <>
          <img src={thumbnail.picture} alt="" draggable={false} decoding="async" />
          {type === 'video' && (
            <span className="lib-tile-play">
              <PlayPauseGlyph playing={false} />
            </span>
          )}
        </>
      ) : type === 'font' ? (
        <span className="lib-tile-letters" data-letters="Aa" />
      ) : (
        <Icon name={TYPE_MARKS[type]} size={big ? 36 : 26} />
      )}
    </span>
  )
}

/** Asks as soon as it is mounted: a long list mounts only the tiles near the view. */
export function useAssetThumbnail(asset: ShownAsset, mayDraw: boolean): AssetThumbnail {
  const { id, pageId, type, savedFromPost, postCover } = asset
  const cover = usePostCover({
    id: savedFromPost ?? '',
    pageId,
    cover: type === 'video' && savedFromPost ? postCover : null,
  })
  // Stays undefined while a cover is loading or ready, which keeps the effect below from asking
  // for a thumbnail that would not show.
  const kind = cover.phase === 'none' || cover.phase === 'failed' ? thumbnailKindOf(asset) : undefined
  // The id tells whose answer it is, so a tile given another Asset does not show the picture of
  // the one before.
  const [answer, setAnswer] = useState<{ readonly id: string; readonly picture: string | null }>()

  useEffect(() => {
    const wanted = { id, pageId, type }
    // A recent failure is not tried again: the null answer makes the phase 'none', and the icon
    // shows.
    if (!kind || thumbnailKeeper.failedLately(wanted)) return kind && setAnswer({ id, picture: null })
    const gone = new AbortController()
    void thumbnailKeeper.ask(wanted, kind, mayDraw, gone.signal).then(picture => {
      if (!gone.signal.aborted) setAnswer({ id, picture })
    })
    return () => gone.abort()
  }, [id, pageId, type, kind, mayDraw])

  if (cover.phase === 'ready') return cover
  if (cover.phase === 'loading') return { phase: 'loading' }
  if (!kind) return { phase: 'none' }
  const picture = thumbnailKeeper.held(asset) ?? (answer?.id === id ? answer.picture : undefined)
  // An undefined picture means no answer yet, so 'loading'; null means there is none to come, so
  // 'none'.
  return picture ? { phase: 'ready', picture } : { phase: picture === null ? 'none' : 'loading' }
}
