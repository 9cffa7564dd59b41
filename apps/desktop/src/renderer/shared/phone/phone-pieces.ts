// Markup for the phone previews. Its words imitate the platforms' own apps and are not translated.
import type { Platform } from '@vellora/records/channels/channel.ts'
import { escapeHtml } from '@vellora/records/core/escape-html.ts'
import { fitCaptionHashtags } from '@vellora/records/posts/captions/hashtags.ts'
import { publishedCaption, type VersionCaptions } from '@vellora/records/posts/captions/published-captions.ts'
import { xCaptionToPost } from '@vellora/records/posts/captions/x-caption.ts'
import { phoneIconHtml as icon, type PhoneIconName } from './phone-icons.ts'

/**
 * The words and buttons around a Reel, as plain text that still needs escaping before it enters
 * markup. `top` is `null` where nothing stands above the Reel.
 */
export type PhoneReelLook = {
  readonly platform: Platform
  readonly top: string | null
  readonly name: string
  readonly text: string
  readonly buttons: readonly string[]
}

const REEL_BUTTONS = ['Like', 'Comment', 'Share']

const REEL_TOPS: Readonly<Record<Platform, string | null>> = {
  youtube: null,
  facebook: 'Reels',
  instagram: 'Reels',
  tiktok: 'Following · For You',
  x: null,
}

/**
 * Built once, when the module loads. That works because `piece`, `icons` and `withWords` are
 * function declarations, which are hoisted; as `const` arrows further down they would not exist
 * yet.
 */
export const PHONE_PIECES = {
  feedButtons: piece('ph-actions', icons('heart', 'bubble', 'plane'), piece('ph-end', icon('bookmark'))),
  tiktokTop: piece('ph-tiktok-top', '<span>Following</span><b>For You</b>', icon('search')),
  facebookActions: piece(
    'ph-actions ph-spread',
    withWords('thumb', 'Like'),
    withWords('bubble', 'Comment'),
    withWords('shareLine', 'Share'),
  ),
  facebookTime: piece('ph-time', 'Just now · ', icon('globe')),
  moreAndClose: piece('ph-end', icons('more', 'close')),
  more: piece('ph-end', icon('more')),
  xActions: piece('ph-actions ph-spread', icons('bubble', 'repost', 'heart', 'views', 'upload')),
  note: icon('note'),
  storyScrims: piece('ph-story-scrims'),
  instagramReply: piece('ph-reply', piece('ph-field', 'Send message'), icons('heart', 'plane')),
  facebookReply: piece('ph-reply', piece('ph-field', 'Reply'), icon('thumb')),
} as const

/** What a phone shows above and beside a Reel on a Channel. */
export function phoneReelHeader(
  { platform, name }: { readonly platform: Platform; readonly name: string },
  version: VersionCaptions,
): PhoneReelLook {
  // Trimmed before the platform's own fitting, so surrounding blanks do not reach it.
  const caption = publishedCaption(version, platform).trim()
  const look = { platform, top: REEL_TOPS[platform], buttons: REEL_BUTTONS }
  // On YouTube the caption takes the place of the name as the title, and the account's name moves
  // into the line of text: `bakery` gives `bakery · Subscribe`.
  if (platform === 'youtube') return { ...look, name: caption, text: `${name} · Subscribe` }
  return {
    ...look,
    name,
    text: platform === 'x' ? xCaptionToPost(caption) : fitCaptionHashtags(platform, caption),
  }
}

/**
 * The name is escaped here because `piece` takes its content as markup. `<bdi>` keeps a
 * right-to-left name from reordering what stands around it.
 */
export function storyTopHtml(platform: Platform, name: string, initials: string): string {
  const age = platform === 'facebook' ? 'Just now' : 'Now'
  const account = `${phoneAvatarHtml(initials)}<b><bdi>${escapeHtml(name)}</bdi></b>${piece('ph-time', age)}`
  return piece('ph-story-top', piece('ph-story-bar'), piece('ph-head', account, PHONE_PIECES.moreAndClose))
}

/**
 * Only Instagram shows the account's avatar as a tab, so `initials` changes nothing for the
 * others.
 */
export function phoneTabBarHtml(platform: Exclude<Platform, 'youtube'>, initials: string): string {
  const tabs = {
    instagram: icons('home', 'search', 'addSquare', 'reels') + phoneAvatarHtml(initials),
    tiktok:
      withWords('home', 'Home') +
      withWords('friends', 'Friends') +
      piece('ph-plus', icon('plus')) +
      withWords('inbox', 'Inbox') +
      withWords('person', 'Profile'),
    facebook: icons('home', 'play', 'friends', 'store', 'bell', 'menu'),
    x: icons('home', 'search', 'bell', 'mail'),
  }
  return piece('ph-tabs', tabs[platform])
}

/**
 * The avatar appears twice, at the top with a plus and at the bottom as the disc. The buttons
 * between count 0, as on a Post just published.
 */
export function tiktokRailHtml(initials: string): string {
  const avatar = phoneAvatarHtml(initials)
  const counted = (['heartFilled', 'bubbleFilled', 'bookmarkFilled', 'share'] as const).map(name =>
    withWords(name, '0'),
  )
  return piece('ph-rail', piece('ph-follow', avatar, icon('plus')), ...counted, piece('ph-disc', avatar))
}

/**
 * Escapes the initials itself, so callers pass them as plain text.
 */
export function phoneAvatarHtml(initials: string): string {
  return piece('ph-avatar', escapeHtml(initials))
}

/**
 * Joins its content as it is, so text from outside must be escaped first. The whole piece is
 * hidden from assistive technology, including its words.
 */
function piece(className: string, ...content: readonly string[]): string {
  return `<span class="${className}" aria-hidden="true">${content.join('')}</span>`
}

/**
 * `map` also hands over the index and the array. `phoneIconHtml` takes one parameter and ignores
 * them; an optional second one would receive the index.
 */
function icons(...names: readonly PhoneIconName[]): string {
  return names.map(icon).join('')
}

function withWords(name: PhoneIconName, words: string): string {
  return piece('ph-worded', icon(name), words)
}
