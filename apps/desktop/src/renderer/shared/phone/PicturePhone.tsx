/*
 * Draws a Post of pictures inside a phone, in the layout of the app it goes to. `phoneAccount`
 * turns a Page, a version and an optional Channel into the account values, which `PicturePhone`
 * takes as props beside the pictures. `PicturePhone` owns the place in the row: the swiper reports
 * a new place, and the dots follow it. Instagram and TikTok show one picture at a time, while
 * Facebook and X show a grid, for which the place does not matter.
 */
import type { Platform } from '@vellora/records/channels/channel.ts'
import { t } from '@vellora/records/core/words.ts'
import type { PostSheet } from '@vellora/records/post-sheet/post-sheet.ts'
import type { VersionCaptions } from '@vellora/records/posts/captions/published-captions.ts'
import type { PostChannel } from '@vellora/records/posts/post-channels.ts'
import { useRef, useState } from 'react'
import { Icon } from '../../kit/display/Icon.tsx'
import { initialsOf } from '../../logic/page-settings.ts'
import { pictureStrip, picturesLayout } from '../../logic/posts/post-pictures.ts'
import { PhoneFrame, PhonePiece } from './PhoneFrame.tsx'
import {
  PHONE_PIECES,
  phoneAvatarHtml,
  phoneReelHeader,
  phoneTabBarHtml,
  tiktokRailHtml,
} from './phone-pieces.ts'
import './PicturePhone.css'

export type PhonePicture = {
  readonly address: string
  readonly label: string
  /** The words on it. */
  readonly says: string | undefined
}

export type PhoneAccount = {
  readonly platform: Platform
  readonly name: string
  readonly initials: string
  readonly colour: string
  readonly caption: string
}

type PicturePhoneProps = PhoneAccount & { readonly pictures: readonly PhonePicture[]; readonly unit?: string }

/** In pixels. */
const SWIPE_LENGTH = 32

/** Whose Post it is on a Channel. Without one it is the Page's, as on Instagram. */
export function phoneAccount(
  { pageName, pageColour }: Pick<PostSheet, 'pageName' | 'pageColour'>,
  version: VersionCaptions,
  channel: PostChannel | undefined,
): PhoneAccount {
  // Initials and colour are the Page's even when the Channel supplies the name. Without a Channel
  // the caption stays empty, since the caption text is made per Channel.
  return {
    platform: channel?.platform ?? 'instagram',
    name: channel?.name ?? pageName,
    initials: initialsOf(pageName),
    colour: pageColour,
    caption: channel ? phoneReelHeader(channel, version).text : '',
  }
}

/** A Post of pictures as a platform's own app shows it. */
export function PicturePhone({
  platform,
  name,
  initials,
  colour,
  caption,
  pictures,
  unit,
}: PicturePhoneProps) {
  // What was last asked for, which may lie beyond the end once `pictures` gets shorter.
  const [wanted, setPlace] = useState(0)
  // Held within the row on every render instead of being reset: with 4 wanted and 3 pictures left,
  // the place is 2. The swiper steps from this held value, so one step back then gives 1.
  const place = Math.min(wanted, pictures.length - 1)
  // YouTube has no screen below, so it borrows Instagram's. This also narrows the type to the
  // platforms that `screens` and `phoneTabBarHtml` know.
  const app = platform === 'youtube' ? 'instagram' : platform
  const swipe = <PictureSwipe pictures={pictures} place={place} onPlace={setPlace} />
  const dots = <Dots place={place} count={pictures.length} />
  const account = (
    <b>
      <bdi>{name}</bdi>
    </b>
  )
  const avatar = <PhonePiece html={phoneAvatarHtml(initials)} />
  const words = (
    <p className="ph-caption" dir="auto">
      {caption}
    </p>
  )

  // The elements for all four are made on each render, but only the chosen screen is mounted, so
  // the other swipers and grids never run. A new platform needs an entry here and in
  // `phoneTabBarHtml`.
  const screens = {
    instagram: (
      <>
        <div className="ph-head">
          {avatar}
          {account}
          <PhonePiece html={PHONE_PIECES.more} />
        </div>
        {swipe}
        <div className="ph-under">
          <PhonePiece html={PHONE_PIECES.feedButtons} />
          {dots}
        </div>
        <p className="ph-caption" dir="auto">
          {account} {caption}
        </p>
      </>
    ),
    facebook: (
      <>
        <div className="ph-head">
          {avatar}
          <span className="ph-by">
            {account}
            <PhonePiece html={PHONE_PIECES.facebookTime} />
          </span>
          <PhonePiece html={PHONE_PIECES.moreAndClose} />
        </div>
        {words}
        <Grid platform="facebook" pictures={pictures} />
        <PhonePiece html={PHONE_PIECES.facebookActions} />
      </>
    ),
    x: (
      <>
        <div className="ph-head">
          {avatar}
          {account}
          <PhonePiece html={PHONE_PIECES.more} />
        </div>
        {words}
        <Grid platform="x" pictures={pictures} />
        <PhonePiece html={PHONE_PIECES.xActions} />
      </>
    ),
    tiktok: (
      <>
        {swipe}
        <PhonePiece html={PHONE_PIECES.tiktokTop + tiktokRailHtml(initials)} />
        <div className="ph-over">
          {dots}
          {account}
          {words}
        </div>
      </>
    ),
  }
  // TikTok alone gets the black screen that its pictures fill. The others are light, so their
  // content starts under the status bar.
  return (
    <PhoneFrame className="pp" data-app={app} light={app !== 'tiktok'} unit={unit} style={{ '--pc': colour }}>
      {screens[app]}
      <PhonePiece html={phoneTabBarHtml(app, initials)} />
    </PhoneFrame>
  )
}

type SwipeProps = {
  readonly pictures: readonly PhonePicture[]
  readonly place: number
  readonly onPlace: (place: number) => void
}

/**
 * Keeps no place of its own: it asks for one through `onPlace` and moves when the new `place`
 * comes back. The track holds every picture, and the style sheet gets the place as `--place`;
 * pictures other than the current one are hidden from assistive technology.
 */
export function PictureSwipe({ pictures, place, onPlace }: SwipeProps) {
  // A ref and not state, as a press alone changes nothing on screen.
  const pressedAt = useRef<number>(undefined)
  // Makes the counter a status region only from the first step on, so that a preview which has
  // merely appeared does not announce itself.
  const [hasMoved, setMoved] = useState(false)
  const step = (by: number) => {
    // Stops at both ends: from place 0, a step of -1 finds nothing. The arrows need this check
    // too, because `aria-disabled` leaves a button clickable and focusable.
    if (!pictures[place + by]) return
    setMoved(true)
    onPlace(place + by)
  }
  const arrows = [
    { by: -1, icon: 'chevronLeft', label: t('Previous picture') },
    { by: 1, icon: 'chevronRight', label: t('Next picture') },
  ] as const
  return (
    <div
      className="ph-swipe"
      onPointerDown={({ clientX }) => {
        pressedAt.current = clientX
      }}
      onPointerUp={({ clientX }) => {
        // Positive when the pointer went left: pressed at 200 and released at 150 gives 50, which
        // steps to the next picture. A release without a recorded press counts as 0.
        const moved = (pressedAt.current ?? clientX) - clientX
        pressedAt.current = undefined
        // Only the sign is used, so a long swipe still moves by one picture. A movement of 31
        // pixels does nothing, one of 32 steps.
        if (Math.abs(moved) >= SWIPE_LENGTH) step(Math.sign(moved))
      }}
    >
      <div className="ph-track" style={{ '--place': place }}>
        {pictures.map(({ address, label, says }, index) => (
          <img
            key={address}
            src={address}
            alt={label}
            aria-description={says}
            aria-hidden={index !== place}
            draggable={false}
          />
        ))}
      </div>
      {pictures.length > 1 && (
        <>
          <span className="ph-count" role={hasMoved ? 'status' : undefined}>
            <span aria-hidden="true">{`${place + 1}/${pictures.length}`}</span>
            <span className="vl-unseen">
              {pictures[place]?.label} {pictures[place]?.says}
            </span>
          </span>
          {arrows.map(({ by, icon, label }) => (
            <button
              key={by}
              type="button"
              className="ph-arrow"
              data-by={by}
              aria-label={label}
              aria-disabled={!pictures[place + by]}
              onClick={() => step(by)}
            >
              <Icon name={icon} size={14} />
            </button>
          ))}
        </>
      )}
    </div>
  )
}

/**
 * `pictureStrip` decides which places get a dot and how large; each dot keeps its picture's index,
 * which marks the current one.
 */
function Dots({ place, count }: { readonly place: number; readonly count: number }) {
  return (
    <span className="ph-dots">
      {pictureStrip(place, count).map(({ index, size }) => (
        <i key={index} data-size={size} data-shown={index === place ? '' : undefined} />
      ))}
    </span>
  )
}

/**
 * Shows the first pictures up to the number the platform's layout allows, and the rest as a count
 * such as `+2`. The style sheet arranges them by `data-count`.
 */
function Grid({ platform, pictures }: Pick<PicturePhoneProps, 'platform' | 'pictures'>) {
  const { shown, more } = picturesLayout(platform, pictures.length)
  return (
    <div className="ph-grid" data-count={shown}>
      {pictures.slice(0, shown).map(({ address, label, says }) => (
        <img key={address} src={address} alt={label} aria-description={says} draggable={false} />
      ))}
      {more > 0 && <span className="ph-more">{`+${more}`}</span>}
    </div>
  )
}
