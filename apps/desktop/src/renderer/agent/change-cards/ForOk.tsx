import type { ManualShown } from '@vellora/records/agent/changes/agent-manual-shown.ts'
import type { PostSheetShown } from '@vellora/records/agent/changes/agent-post-shown.ts'
import { t } from '@vellora/records/core/words.ts'
import type { VersionPicture } from '@vellora/records/making/picture-list.ts'
import type { PostSheet } from '@vellora/records/post-sheet/post-sheet.ts'
import type { WindowCallAnswer } from '@vellora/records/window/window-call.ts'
import { usePushed } from '../../kit/state/use-pushed.ts'
import { useRead } from '../../kit/state/use-read.ts'
import { madeByHand, postForOk, type ShownForOk } from '../../logic/agent/shown-for-ok.ts'
import { postPictureAddress } from '../../shared/posts/media-addresses.ts'
import { PostThumbnail } from '../../shared/posts/PostThumbnail.tsx'
import { keyed } from './ChangeBody.tsx'
import './ForOk.css'

type PostRead = { readonly sheet: PostSheet; readonly pictures: readonly VersionPicture[] }

/** What the Maker says OK to in a Post that is made by hand. */
export function MadeForOk({ card }: { readonly card: ManualShown }) {
  const { held, onChange } = window.vellora.manualMaking
  // The Maker may change a step in Manual making while its card waits here.
  const session = usePushed({
    read: held,
    onChange: show => onChange(() => void held().then(show, () => {})),
  })
  const shown = session && madeByHand(card, session)
  return shown && <Shown {...shown} />
}

/** The Post that an approval sends out. */
export function PostForOk({ card }: { readonly card: PostSheetShown }) {
  const { pageId, post, version: number } = card
  const read = useRead(() => readForOk(card), post.id)
  if (read.phase !== 'ready') return null
  const { sheet, pictures: made } = read.value
  const version = sheet.versions.find(each => each.number === number)
  const ref = { pageId, postId: post.id, version: number }
  const pictures = made.map(({ number, says }) => ({
    src: postPictureAddress(ref, number),
    ...(says && { says }),
  }))
  return (
    <>
      {version?.cover && pictures.length === 0 && (
        <PostThumbnail
          className="for-ok-post"
          size="big"
          label={post.name}
          post={{
            id: post.id,
            pageId,
            state: sheet.state,
            format: sheet.format,
            cover: { ...version.cover, version: number },
          }}
          page={{ id: pageId, name: sheet.pageName, colour: sheet.pageColour, logo: sheet.pageLogo }}
        />
      )}
      <Shown pictures={pictures} {...postForOk(card, sheet)} />
    </>
  )
}

async function readForOk({
  pageId,
  post,
  version: number,
}: PostSheetShown): Promise<WindowCallAnswer<PostRead>> {
  const { postSheet } = window.vellora
  const sheet = await postSheet.read(pageId, post.id)
  if (!sheet.ok) return sheet
  const hasPictures = sheet.value.versions.some(each => each.number === number && each.pictureCount)
  const pictures = hasPictures ? await postSheet.readPictures(pageId, post.id, number) : undefined
  if (pictures && !pictures.ok) return pictures
  return { ok: true, value: { sheet: sheet.value, pictures: pictures?.value ?? [] } }
}

function Shown({ pictures = [], video, sound, texts, checks, found }: ShownForOk) {
  return (
    <>
      {pictures.length > 0 && (
        // biome-ignore lint/a11y/noNoninteractiveTabindex: it scrolls by keyboard
        <ul className="for-ok-pictures" tabIndex={0} aria-label={t('Pictures')}>
          {pictures.map(({ src, says = '' }, place) => (
            <li key={src}>
              <img
                src={src}
                alt={says || t('Picture {number} of {count}', { number: place + 1, count: pictures.length })}
                draggable={false}
              />
            </li>
          ))}
        </ul>
      )}
      {video && (
        // biome-ignore lint/a11y/useMediaCaption: its words are in its picture
        <video
          className="for-ok-played"
          src={video}
          controls
          preload="metadata"
          aria-label={t('The video this step made')}
        />
      )}
      {sound && (
        // biome-ignore lint/a11y/useMediaCaption: what was just made has no captions
        <audio className="for-ok-played" src={sound} controls aria-label={t('The sound this step made')} />
      )}
      {texts.length > 0 && (
        <dl className="caption-pair">
          {keyed(texts, ({ label, text }) => (
            <>
              <dt>{label}</dt>
              <dd dir="auto">{text}</dd>
            </>
          ))}
        </dl>
      )}
      {checks && <p className="change-note">{checks}</p>}
      {found.length > 0 && (
        <ul className="for-ok-found" aria-label={t('What the Checks found')}>
          {found.map(line => (
            <li key={line} dir="auto">
              {line}
            </li>
          ))}
        </ul>
      )}
    </>
  )
}
