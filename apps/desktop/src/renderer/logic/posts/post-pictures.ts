import { PLATFORMS, type Platform, platformName } from '@vellora/records/channels/channel.ts'
import { readJpegSize } from '@vellora/records/compositions/pictures/jpeg-size.ts'
import { PICTURE_MAX_BYTES, PICTURE_SIZES } from '@vellora/records/compositions/pictures/post-pictures.ts'
import { clamp } from '@vellora/records/core/clamp.ts'
import { isOneOf } from '@vellora/records/core/parsed.ts'
import { t } from '@vellora/records/core/words.ts'
import type { SheetCover } from '@vellora/records/posts/cover/post-cover.ts'
import type { PicturesRange } from '@vellora/records/posts/picture-post.ts'
import { PICTURES, picturesRangeWords, picturesWords } from '@vellora/records/posts/pipeline-format.ts'
import type { PostChannel } from '@vellora/records/posts/post-channels.ts'

export type PicturesLayout = {
  readonly kind: 'single' | 'grid' | 'swipe'
  readonly shown: number
  /** Hidden behind the last one shown. */
  readonly more: number
  readonly note: string | null
}

export type PictureEditRules = {
  readonly canAdd: boolean
  readonly canTakeOut: boolean
  readonly canMove: boolean
  readonly note: string
}

type StripEntry = { readonly index: number; readonly size: 'small' | 'mid' | 'full' }
type PictureProblem = 'empty' | 'not_a_jpeg' | 'wrong_shape' | 'too_large'
type Ratio = PicturesRange['ratio']
type Size = { readonly width: number; readonly height: number }
type PlatformNote = { readonly platform: Platform; readonly text: string }
type MusicWay = 'tiktok_auto' | 'picture_reel' | 'silent'

const FACEBOOK_GRID = 4
const STRIP_WINDOW = 7
/** By the distance from an edge that has more pictures beyond it. */
const STRIP_EDGE_SIZES = ['small', 'mid'] as const
const MEBIBYTE = 1024 * 1024

const MUSIC_WAYS: Readonly<Partial<Record<Platform, MusicWay>>> = {
  tiktok: 'tiktok_auto',
  instagram: 'picture_reel',
  facebook: 'picture_reel',
  x: 'silent',
}

const MUSIC_NOTES: Readonly<Record<MusicWay, (name: string) => string>> = {
  tiktok_auto: name => t('{name} adds its own recommended music.', { name }),
  picture_reel: name =>
    t("{name} gets the Post as a Reel of the pictures, with a track of the Pipeline's Music Folder.", {
      name,
    }),
  silent: name => t("{name} can't add music to pictures.", { name }),
}

export function picturesLayout(platform: Platform, count: number): PicturesLayout {
  if (count <= 1) return { kind: 'single', shown: Math.max(0, count), more: 0, note: null }
  if (platform === 'facebook') {
    const shown = Math.min(count, FACEBOOK_GRID)
    return { kind: 'grid', shown, more: count - shown, note: t('Facebook shows them as a multi-photo post.') }
  }
  if (platform !== 'x') return { kind: 'swipe', shown: count, more: 0, note: null }
  const { onX } = PICTURES
  const note = count > onX ? t('X shows the first {onX} pictures.', { onX }) : null
  return { kind: 'grid', shown: Math.min(count, onX), more: 0, note }
}

/** The dots under a picture that can be swiped. */
export function pictureStrip(selected: number, count: number): readonly StripEntry[] {
  if (count <= 1) return []
  const length = Math.min(count, STRIP_WINDOW)
  const first = clamp(clamp(selected, 0, count - 1) - Math.floor(length / 2), 0, count - length)
  return Array.from({ length }, (_, place) => {
    const distance = Math.min(
      first > 0 ? place : length,
      first + length < count ? length - 1 - place : length,
    )
    return { index: first + place, size: STRIP_EDGE_SIZES[distance] ?? 'full' }
  })
}

export function pictureEditRules(
  { min, max }: Pick<PicturesRange, 'min' | 'max'>,
  count: number,
): PictureEditRules {
  const rules = { canAdd: count < max, canTakeOut: count > min, canMove: count > 1 }
  const range = { picturesRangeWords: picturesRangeWords(min, max) }
  const counted = `${picturesWords(count)}${rules.canMove ? t(', in this order') : ''}.`
  if (min === max) {
    const fixed = t('This Pipeline makes {picturesRangeWords}, so none can be added or taken out.', range)
    return { ...rules, note: `${counted} ${fixed}` }
  }
  const fewest = rules.canTakeOut ? '' : t(' That is the fewest.')
  const limit = rules.canAdd ? fewest : t(' That is the most.')
  return { ...rules, note: `${counted} ${t('This Pipeline makes {picturesRangeWords}.', range)}${limit}` }
}

/** The order with one picture moved; undefined when the move leads nowhere. */
export function movedPictures(
  numbers: readonly number[],
  from: number,
  to: number,
): readonly number[] | undefined {
  const moved = numbers[from]
  if (moved === undefined || from === to || to < 0 || to >= numbers.length) return undefined
  return numbers.toSpliced(from, 1).toSpliced(to, 0, moved)
}

/** The largest middle part of a picture that has the shape of `target`. */
export function centreCrop(source: Size, target: Size): Size & { readonly x: number; readonly y: number } {
  const scale = Math.min(source.width / target.width, source.height / target.height)
  const [width, height] = [target.width * scale, target.height * scale]
  return { x: (source.width - width) / 2, y: (source.height - height) / 2, width, height }
}

export function postPictureProblem(bytes: Uint8Array, ratio: Ratio): PictureProblem | undefined {
  if (bytes.length === 0) return 'empty'
  const size = readJpegSize(bytes)
  if (!size) return 'not_a_jpeg'
  const { width, height } = PICTURE_SIZES[ratio]
  if (size.width !== width || size.height !== height) return 'wrong_shape'
  return bytes.length > PICTURE_MAX_BYTES ? 'too_large' : undefined
}

export function pictureAddProblemText(problem: PictureProblem, ratio: Ratio): string {
  switch (problem) {
    case 'empty':
      return t('That picture is empty.')
    case 'not_a_jpeg':
      return t('Vellora adds pictures as JPEGs. Save that one as a JPEG and add it again.')
    case 'wrong_shape':
      return t('Pictures of this Pipeline are {ratio} ({width} by {height}).', {
        ratio,
        ...PICTURE_SIZES[ratio],
      })
    case 'too_large':
      return t('That picture is more than {megabytes} MB, which is the most Instagram takes.', {
        megabytes: PICTURE_MAX_BYTES / MEBIBYTE,
      })
  }
}

export function coverNotes(
  channels: readonly PostChannel[],
  cover: SheetCover,
  wide: boolean,
): readonly PlatformNote[] {
  return channels
    .filter(({ included }) => included)
    .filter(
      (channel, place, ticked) => ticked.findIndex(({ platform }) => platform === channel.platform) === place,
    )
    .map(channel => ({ platform: channel.platform, text: coverNote(channel, cover, wide) }))
}

export function coverSourceLine({ source }: SheetCover): string {
  return {
    agent: t('The agent picked this frame.'),
    render: t('Made with the video.'),
    frame: t('A frame that a Member chose.'),
    upload: t('A picture that a Member added.'),
  }[source]
}

export function musicNotes(
  platforms: readonly string[],
): readonly (PlatformNote & { readonly way: MusicWay })[] {
  return [...new Set(platforms)].flatMap(platform => {
    if (!isOneOf(PLATFORMS, platform)) return []
    const way = MUSIC_WAYS[platform]
    return way ? { platform, way, text: MUSIC_NOTES[way](platformName(platform)) } : []
  })
}

function coverNote(
  { platform, coverResult, inboxDraft, state }: PostChannel,
  cover: SheetCover,
  wide: boolean,
): string {
  const name = { name: platformName(platform) }
  if (inboxDraft) return t('Choose the cover in TikTok, when you post the draft.')
  if (coverResult === 'needs_verification')
    return t('{name} takes a cover only from a verified account.', name)
  if (coverResult === 'not_accepted') return t('{name} did not take the cover.', name)
  if (platform === 'x' || (platform === 'tiktok' && cover.ms === null))
    return t('{name} picks its own cover.', name)
  if (platform === 'youtube' && !wide && !coverResult) return t('YouTube may pick its own cover for a Short.')
  return state === 'published' ? t('{name} was given this cover.', name) : t('{name} shows this cover.', name)
}
