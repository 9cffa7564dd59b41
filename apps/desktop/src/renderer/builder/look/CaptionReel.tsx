/*
 * Draws a preview of a talking Post's captions, either over a picture or as a small sample of a
 * few words. A shared clock drives the words: each new time re-renders `Caption`, which asks
 * `sampleWordsAt` how every word stands at that moment. The look is worked out from the style and
 * turned into inline styles and CSS variables, while data attributes and classes leave the rest to
 * the stylesheet. A still preview uses a clock that stands.
 */
import { t } from '@vellora/records/core/words.ts'
import {
  type TalkingLook,
  talkingCaptionLook,
  talkingLookOf,
} from '@vellora/records/footage/talking/talking-looks.ts'
import { type TalkingStyle, talkingEntranceOf } from '@vellora/records/footage/talking/talking-style.ts'
import { postFont } from '@vellora/records/text-style/post-fonts.ts'
import { type CSSProperties, useSyncExternalStore } from 'react'
import { classNames } from '../../kit/class-names.ts'
import { captionClock, STILL_TIME } from './caption-clock.ts'
import { sampleWordsAt } from './caption-timing.ts'
import { postFontStyle } from './post-font-faces.ts'
import './CaptionReel.css'

type CaptionProps = { readonly style: TalkingStyle; readonly still?: boolean }

/**
 * Sizes in a look are pixels on a frame this wide. Dividing by it turns them into shares of the
 * container's width: a size of 108 becomes 10cqw.
 */
const FRAME_WIDTH = 1080
/**
 * Has the same two functions as `captionClock`, so the hook in `Caption` can be called either way.
 * It never notifies, and being a constant it doesn't cause a new subscription on each render.
 */
const NO_CLOCK = { subscribe: () => () => {}, now: () => STILL_TIME }

/** A talking Post as it would look. It fills its parent. */
export function CaptionReel({
  style,
  picture,
  still,
  wordsAt,
}: CaptionProps & {
  readonly picture: string | undefined
  /** How far down the words stand, as a share of the height. */
  readonly wordsAt?: number | undefined
}) {
  // Without a picture the drawn room stands in. The moving picture on top is left out when still
  // or when the style has its pictures off.
  return (
    <div className="caption-reel" aria-hidden="true" style={{ '--words-at': wordsAt }}>
      {picture ? <img src={picture} alt="" /> : <Room />}
      {!still && style.pictures !== 'off' && <span className="caption-picture" data-move={style.move} />}
      <Caption style={style} still={still} />
    </div>
  )
}

export function CaptionSample(props: CaptionProps) {
  return (
    <span className="caption-sample" aria-hidden="true">
      <Caption {...props} wordCount={3} />
    </span>
  )
}

function Caption({ style, still = false, wordCount }: CaptionProps & { readonly wordCount?: number }) {
  const clock = still ? NO_CLOCK : captionClock
  const time = useSyncExternalStore(clock.subscribe, clock.now)
  const look = talkingCaptionLook(talkingLookOf(style.look), style)
  // The sentence is translated before it is split, so `wordCount` counts words of the shown
  // language. Left undefined, it keeps them all.
  const words = t('Save your first thousand').split(' ').slice(0, wordCount)
  // A typewriter caption brings its words in by typed and untyped letters, so it gets no entrance
  // besides.
  const hasEntrance = !still && style.show !== 'typewriter'
  return (
    <span
      className="caption"
      dir={window.vellora.language === 'he' ? 'rtl' : 'ltr'}
      data-entrance={hasEntrance ? talkingEntranceOf(style.show, style.entrance).id : undefined}
      data-box={look.box.kind}
      data-mark={look.mark}
      style={captionStyle(look)}
    >
      {sampleWordsAt(words, style.show, time).map(({ start, typed, untyped, isOn, isKey, isLit }) => (
        <span
          key={start}
          className={classNames(
            'caption-word',
            isOn && 'is-on',
            isKey && 'is-key',
            isLit && !still && 'is-lit',
          )}
        >
          {typed}
          <span className="caption-untyped">{untyped}</span>
        </span>
      ))}
    </span>
  )
}

function captionStyle(look: TalkingLook): CSSProperties {
  const { edge, box } = look
  // 'brand' stands for the look's own brand colour. The opacity becomes a share mixed with
  // transparent: 0.5 gives 50% of the colour.
  const shown = (colour: string, opacity = 1) =>
    `color-mix(in srgb, ${colour === 'brand' ? look.brand : colour} ${opacity * 100}%, transparent)`
  // Edges are set relative to the text, so they scale with it: 3 pixels at a size of 60 give
  // 0.05em.
  const em = (pixels: number) => `${pixels / look.size}em`
  // A false condition spreads nothing, so each kind of box or edge sets just its own properties.
  // The outline is doubled because a text stroke is centred on the letter's edge and half of it
  // falls inside.
  return {
    ...postFontStyle(postFont(look.font)),
    color: shown(look.ink),
    textTransform: look.capitals ? 'uppercase' : undefined,
    '--size': `${(look.size / FRAME_WIDTH) * 100}cqw`,
    '--key': shown(box.kind === 'word' ? box.keyInk : look.key),
    ...(box.kind !== 'none' && { '--fill': shown(box.fill, box.opacity) }),
    ...(box.kind === 'word' && { '--key-fill': shown(box.keyFill), '--round': box.round ? '0.3em' : '0' }),
    ...(edge.kind === 'outline' && { WebkitTextStroke: `${em(2 * edge.width)} ${shown(edge.colour)}` }),
    ...(edge.kind === 'glow' && { textShadow: `0 0 ${em(3 * edge.width)} ${shown(edge.colour)}` }),
    ...(edge.kind === 'shadow' && {
      textShadow: `${em(edge.x)} ${em(edge.y)} ${em(edge.blur)} ${shown(edge.colour, edge.opacity)}`,
    }),
  }
}

/** A shelf, a plant and a person. */
function Room() {
  // `slice` scales the drawing until it covers its whole box and crops what sticks out, so no bare
  // strips are left.
  return (
    <svg viewBox="0 0 90 160" preserveAspectRatio="xMidYMid slice" aria-hidden="true">
      <path d="M0 0h90v160H0z" fill="#5d5566" />
      <path d="M0 44h34v2H0zM10 32h4v12h-4zM15 29h3v15h-3zM19 34h5v10h-5z" fill="#3f3847" />
      <path d="M72 92c-9-8-8-20-4-28 5 8 6 18 4 28zm1 0c0-10 4-18 11-22 1 10-3 18-11 22z" fill="#4f7a5c" />
      <path d="M66 92h13l-2 14h-9z" fill="#a5674a" />
      <path d="M40 84h10v16H40z" fill="#c4926f" />
      <path d="M8 160c0-42 10-64 37-64s37 22 37 64z" fill="#27222f" />
      <ellipse cx="45" cy="72" rx="14" ry="17" fill="#d6a583" />
      <path d="M30 72c-2-26 32-26 30 0-4-12-22-14-30 0z" fill="#2b2019" />
    </svg>
  )
}
