import { PIPELINE_FORMATS } from '@vellora/records/posts/pipeline-format.ts'
import type { RingState } from '../logic/posts/making-ring.ts'
import { MakingRing, MakingRingLine } from '../making/MakingRing.tsx'
import { ChannelRowWords } from '../shared/ChannelRowWords.tsx'
import { PhoneFrame, PhonePiece } from '../shared/phone/PhoneFrame.tsx'
import { PHONE_PIECES, phoneTabBarHtml, storyTopHtml, tiktokRailHtml } from '../shared/phone/phone-pieces.ts'
import { Avatar } from '../shared/pictures/Avatar.tsx'
import { PageTile } from '../shared/pictures/PageTile.tsx'
import { ApprovedStamp } from '../shared/posts/ApprovedStamp.tsx'
import { FormatPill } from '../shared/posts/FormatPill.tsx'
import { PostStateBadge } from '../shared/posts/PostStateBadge.tsx'
import { PostThumbnail, ThumbnailFrame } from '../shared/posts/PostThumbnail.tsx'
import type { ThumbnailSize } from '../shared/posts/PostVideoPreview.tsx'

const PICTURE = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" width="90" height="160"><path d="M0 0h90v160H0z" fill="#7fa6cf"/><circle cx="45" cy="80" r="26" fill="#f1c679"/></svg>',
)}`

const readPicture = async (_owner: string, id: string) =>
  id === 'gone' ? { ok: false, message: id, retryable: false } : { ok: true, value: PICTURE }

/** The bridge families that pictures are read through. */
export const SAMPLE_PICTURES = {
  postSheet: { readCover: readPicture },
  pageLogo: { read: readPicture },
  userPhoto: { read: readPicture },
}

const PAGE = { id: 'page', name: 'Juniper Bakehouse', colour: '#0b6b5f', logo: null }
const POST = { id: 'post', pageId: 'page', state: 'needs_approval', cover: { version: 1 } } as const
const PICTURES = { version: 1, count: 5, ratio: '4:5', first: [1, 2, 3] } as const
const RING: RingState = {
  arcs: [
    { tone: 'done', share: 0.15, fill: 1, guess: false },
    { tone: 'done', share: 0.25, fill: 1, guess: false },
    { tone: 'live', share: 0.4, fill: 0.5, guess: false },
    { tone: 'todo', share: 0.2, fill: 0, guess: false },
  ],
  line: { tone: 'live', name: 'Render', detail: '50%', left: '4 min left' },
}

/** The pieces that show Posts, Pages and people. */
export function KitPosts() {
  return (
    <section>
      <h2>Posts</h2>
      <div className="kit-posts">
        <Thumbnails size="big" />
      </div>
      <div className="kit-row">
        <Thumbnails size="small" />
        <MakingRingLine line={RING.line} />
        <PostStateBadge state="waiting_for_ai_usage" />
        <PostStateBadge state="scheduled" small />
      </div>
      <div className="kit-row">
        {PIPELINE_FORMATS.map(format => (
          <FormatPill key={format} format={format} pictures={5} />
        ))}
        <PageTile {...PAGE} large />
        <PageTile {...PAGE} page={{ id: 'page', logo: 'logo' }} large />
        <Avatar user={{ id: 'noa', displayName: 'Noa Levi' }} />
        <Avatar user={{ id: 'noa', displayName: 'Noa Levi', photo: 'photo' }} />
        <ChannelRowWords row="Instagram · juniper.bakes" />
      </div>
      <div className="kit-row">
        <Phones />
      </div>
    </section>
  )
}

function Thumbnails({ size }: { readonly size: ThumbnailSize }) {
  const shared = { size, page: PAGE, label: 'Daily Bake' }
  return (
    <>
      <PostThumbnail {...shared} post={POST}>
        {size === 'big' && <ApprovedStamp />}
      </PostThumbnail>
      <PostThumbnail {...shared} post={{ ...POST, format: 'story' }} />
      <ThumbnailFrame
        size={size}
        thumbnail={{ kind: 'pictures', pictures: PICTURES, stack: true }}
        picture={{ phase: 'none' }}
        pictureAt={() => PICTURE}
        mark={null}
        colour={PAGE.colour}
      />
      <PostThumbnail {...shared} post={{ ...POST, id: 'gone', format: 'story' }} />
      <PostThumbnail {...shared} post={{ ...POST, cover: null, state: 'unclaimed' }} />
      <MakingRing ring={RING} size={size === 'big' ? 'big' : 'thumb'}>
        <PostThumbnail {...shared} post={{ ...POST, cover: null, state: 'creating' }} />
      </MakingRing>
    </>
  )
}

function Phones() {
  const fill = <img className="ph-fill" src={PICTURE} alt="" />
  return (
    <>
      <PhoneFrame>
        {fill}
        <PhonePiece html={PHONE_PIECES.tiktokTop + tiktokRailHtml('JB') + phoneTabBarHtml('tiktok', 'JB')} />
      </PhoneFrame>
      <PhoneFrame light>
        <PhonePiece
          html={
            PHONE_PIECES.feedButtons +
            PHONE_PIECES.facebookActions +
            PHONE_PIECES.xActions +
            phoneTabBarHtml('facebook', 'JB') +
            phoneTabBarHtml('instagram', 'JB')
          }
        />
      </PhoneFrame>
      <PhoneFrame scale="mid">
        {fill}
        <PhonePiece
          html={
            PHONE_PIECES.storyScrims +
            storyTopHtml('instagram', 'juniper.bakes', 'JB') +
            PHONE_PIECES.instagramReply
          }
        />
      </PhoneFrame>
    </>
  )
}
