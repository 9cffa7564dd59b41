/*
 * Draws a Post's thumbnail in two layers. `PostThumbnail` works out the kind, reads the cover and
 * keeps track of the pointer and focus; `ThumbnailFrame` takes the result and decides what to
 * draw, falling back to the Page's mark when a cover or a picture fails. The video preview and the
 * full-screen button go in as ready elements, so the frame can be used without them.
 */
import { t } from '@vellora/records/core/words.ts'
import { picturesWords } from '@vellora/records/posts/pipeline-format.ts'
import { PICTURE_STACK_DEPTH, type PostPicturesRef } from '@vellora/records/posts/post-thumbnail.ts'
import {
  type ElementType,
  type HTMLAttributes,
  type PointerEvent,
  type ReactNode,
  type Ref,
  useState,
} from 'react'
import { classNames } from '../../kit/class-names.ts'
import { Chip } from '../../kit/controls/Chip.tsx'
import { type ThumbnailFacts, type ThumbnailKind, thumbnailKind } from '../../logic/posts/post-kinds.ts'
import { type LogoPage, PageLogo } from '../pictures/PageLogo.tsx'
import type { PictureRead } from '../pictures/use-picture.ts'
import { postPictureAddress } from './media-addresses.ts'
import { OpenFullScreenButton } from './OpenFullScreenButton.tsx'
import { PostVideoPreview, type ThumbnailSize } from './PostVideoPreview.tsx'
import { usePostCover } from './post-covers.ts'
import './PostThumbnail.css'

/** A cover this many times as wide as high is shown whole, not cut to the frame. */
const WIDE_RATIO = 1.2

type ElementProps = HTMLAttributes<HTMLElement> & {
  /** 'span' inside a button. */
  readonly as?: ElementType
  readonly ref?: Ref<HTMLElement>
  readonly size: ThumbnailSize
}

type PostThumbnailProps = ElementProps & {
  readonly post: ThumbnailFacts & { readonly id: string; readonly pageId: string }
  readonly page?: LogoPage & { readonly colour: string }
  /** The Post in words, for the name of the full-screen button. */
  readonly label: string
}

/** A Post's cover, its pictures, or its Page's mark. Its children lie over the picture. */
export function PostThumbnail({ post, page, label, ...rest }: PostThumbnailProps) {
  const { id, pageId, format } = post
  const thumbnail = thumbnailKind(post)
  const cover = thumbnail.kind === 'cover' ? thumbnail.cover : undefined
  // Called for each kind, since a hook may not be skipped; without a cover it is handed undefined.
  const picture = usePostCover({ id, pageId, cover })
  const [hovered, setHovered] = useState(false)
  // A full Calendar has hundreds of small ones. What shows and plays only under the pointer or the focus waits for it.
  const [isMet, setMet] = useState(rest.size === 'big')
  // A cover that failed to load takes the video preview away with it.
  const previews = cover !== undefined && picture.phase !== 'failed'

  const hover = (isOver: boolean, event: PointerEvent<HTMLElement>) => {
    // A touch counts as met but does not set `hovered`, so a tap on a small one starts no video.
    setMet(true)
    if (previews && rest.size === 'small' && event.pointerType === 'mouse') setHovered(isOver)
    // The frame's handlers override those in `rest`, so the caller's own must be called from here.
    rest[isOver ? 'onPointerEnter' : 'onPointerLeave']?.(event)
  }

  return (
    <ThumbnailFrame
      {...rest}
      thumbnail={thumbnail}
      picture={picture}
      mark={<PageLogo page={page ?? { id: pageId, name: '', logo: null }} />}
      colour={page?.colour ?? 'var(--ink-muted)'}
      wide={format === 'film'}
      pictureAt={
        thumbnail.kind === 'pictures'
          ? number => postPictureAddress({ pageId, postId: id, version: thumbnail.pictures.version }, number)
          : undefined
      }
      preview={
        previews &&
        isMet && (
          <PostVideoPreview
            ask={{ pageId, postId: id, version: cover.version }}
            size={rest.size}
            label={label}
            hovered={hovered}
          />
        )
      }
      corner={
        cover && <OpenFullScreenButton post={{ id, pageId, cover, format }} label={label} isSeen={isMet} />
      }
      onFocus={event => {
        // Keyboard focus counts as well, so the full-screen button has its icon when it is
        // reached.
        setMet(true)
        rest.onFocus?.(event)
      }}
      onPointerEnter={event => hover(true, event)}
      onPointerLeave={event => hover(false, event)}
    />
  )
}

type ThumbnailFrameProps = ElementProps & {
  readonly thumbnail: ThumbnailKind
  readonly picture: PictureRead
  readonly mark: ReactNode
  readonly colour: string
  readonly preview?: ReactNode
  /**
   * Drawn for a cover, even when its picture failed.
   */
  readonly corner?: ReactNode
  /**
   * Without it, pictures fall back to the mark.
   */
  readonly pictureAt?: (number: number) => string
  readonly wide?: boolean
}

export function ThumbnailFrame({
  as: Element = 'div',
  thumbnail,
  picture,
  mark,
  colour,
  size,
  preview,
  corner,
  pictureAt,
  wide,
  className,
  style,
  children,
  ...rest
}: ThumbnailFrameProps) {
  const [isCoverWide, setCoverWide] = useState(false)
  // They are tried again once the Post has been read again.
  const [failed, setFailed] = useState<PostPicturesRef>()
  // Compared by identity, so an equal but new object counts as not failed.
  const pictures =
    thumbnail.kind === 'pictures' && pictureAt && thumbnail.pictures !== failed
      ? { ...thumbnail, at: pictureAt }
      : undefined
  // A cover still loading counts as a cover, so the mark does not flash up before the picture.
  const cover = thumbnail.kind === 'cover' && picture.phase !== 'failed' ? thumbnail : undefined
  const isPlain = !pictures && !cover
  // A film is wide from the start; another cover just once its image has loaded: 1300 by 1000 is
  // wide, as 1300 > 1200, and 1200 by 1000 is not.
  const isWide = wide || (cover !== undefined && isCoverWide)
  // A failed cover or set of pictures takes the name 'plain', so the class matches the mark it
  // shows. A kind with words keeps its own name.
  const shown = isPlain && !('words' in thumbnail) ? 'plain' : thumbnail.kind
  // Read from what is drawn, so a Story loses its ring when its picture fails.
  const story = (pictures ?? cover)?.story
  const says = pictures?.pictures.says
  const words = isPlain && !('words' in thumbnail) ? undefined : wordsOf(thumbnail)

  // A wide cover is drawn twice from one source: the `pv-around` image first, then the picture
  // itself.
  const content = (
    <>
      {pictures && (
        <PostPictures
          pictures={pictures.pictures}
          stack={pictures.stack}
          at={pictures.at}
          onFailed={() => setFailed(pictures.pictures)}
        />
      )}
      {cover && isWide && picture.phase === 'ready' && (
        <img className="pv-picture pv-around" src={picture.picture} alt="" draggable={false} />
      )}
      {cover && picture.phase === 'ready' && (
        <img
          className="pv-picture"
          src={picture.picture}
          alt=""
          draggable={false}
          onLoad={({ currentTarget: image }) =>
            setCoverWide(image.naturalWidth > image.naturalHeight * WIDE_RATIO)
          }
        />
      )}
      {preview}
    </>
  )
  const classes = classNames(
    'pv',
    `pv-${size}`,
    `pv-${shown}`,
    pictures && (pictures.stack ? 'pv-stacked' : 'pv-single'),
    isWide && 'pv-wide',
    story && 'pv-ringed',
    thumbnail.kind === 'making' && thumbnail.pulse && 'pv-pulse',
    className,
  )
  return (
    <Element
      {...rest}
      className={classes}
      data-thumb={shown}
      data-story={story}
      style={{ ...style, '--pc': colour }}
    >
      {story ? <span className="pv-ring">{content}</span> : content}
      <span className="pv-vignette" />
      {isPlain && <span className="pv-plate">{mark}</span>}
      {words && <span className="vl-unseen">{words}</span>}
      {size === 'big' && says && <span className="vl-unseen">{says}</span>}
      {children}
      {thumbnail.kind === 'cover' && corner}
    </Element>
  )
}

type PostPicturesProps = {
  readonly pictures: PostPicturesRef
  readonly stack: boolean
  readonly at: (number: number) => string
  /**
   * Called for a single failed picture; `ThumbnailFrame` then drops the whole set.
   */
  readonly onFailed: () => void
}

/** The first picture alone, or a deck of the first three with the count. */
export function PostPictures({ pictures, stack, at, onFailed }: PostPicturesProps) {
  // Laid out in reverse, so that the first picture comes last in the document, where later
  // elements by default paint over earlier ones: 4, 5, 6 become 6, 5, 4, with depths 2, 1, 0.
  const shown = pictures.first.slice(0, stack ? PICTURE_STACK_DEPTH : 1)
  if (shown.length === 0) return null
  return (
    <>
      {shown
        .map((number, depth) => (
          <img
            key={number}
            className="pv-picture"
            style={{ '--depth': depth }}
            src={at(number)}
            alt=""
            loading="lazy"
            draggable={false}
            onError={onFailed}
          />
        ))
        .reverse()}
      {stack && (
        <Chip className="pv-count" icon="copy" onPicture aria-hidden="true">
          {pictures.count}
        </Chip>
      )}
    </>
  )
}

/**
 * The order decides: own words first, then the Story, then the count. A Story of several pictures
 * is thus called Story, and a cover without a Story gets no words.
 */
function wordsOf(thumbnail: ThumbnailKind): string | undefined {
  if ('words' in thumbnail) return t(thumbnail.words)
  if (thumbnail.kind === 'plain') return undefined
  if (thumbnail.story) return thumbnail.story === 'expired' ? t('Expired Story') : t('Story')
  return thumbnail.kind === 'pictures' ? picturesWords(thumbnail.pictures.count) : undefined
}
