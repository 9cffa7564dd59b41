import { PLATFORMS, type Platform, platformName } from '../channels/channel.ts'
import { joinedWithAnd } from '../core/joined-words.ts'
import { storyRowLabel } from './also-story.ts'
import { loginEnded, type PostChannel } from './post-channels.ts'

type Followed = Pick<PostChannel, 'channelId' | 'included' | 'publishAt'>
type Place = Followed & Pick<PostChannel, 'platform' | 'name' | 'placement' | 'login'>
type Places<Channel> = { readonly channels: readonly Channel[]; readonly stories?: readonly Channel[] }

type PlaceRow = { readonly platform: Platform; readonly isStory: boolean; readonly name: string }

const BETWEEN = ' · '
const STORY = ' Story'

/** Every place a Post goes out to, in rows like "Instagram · rosa" and "Instagram Story · rosa". */
export function goesOutTo(post: Places<Place>): readonly string[] {
  return reachedPlaces(post).map(
    ({ platform, name, placement }) =>
      `${platformName(platform)}${placement === 'story' ? STORY : ''}${BETWEEN}${name}`,
  )
}

/** The places of `goesOutTo` as a sentence lists them: "Instagram, TikTok and Instagram Story". */
export function placesNamed(rows: readonly string[]): string {
  const names = rows.flatMap(row => {
    const place = readPlaceRow(row)
    return place ? placeName(place) : []
  })
  return joinedWithAnd([...new Set(names)])
}

export function placeName({ platform, isStory }: PlaceRow): string {
  const name = platformName(platform)
  return isStory ? storyRowLabel(name) : name
}

/** What a row of `goesOutTo` says; `undefined` for any other text. */
export function readPlaceRow(row: string): PlaceRow | undefined {
  const [first = '', ...rest] = row.split(BETWEEN)
  const isStory = first.endsWith(STORY)
  const platform = PLATFORMS.find(
    each => platformName(each) === (isStory ? first.slice(0, -STORY.length) : first),
  )
  return platform && rest.length > 0 ? { platform, isStory, name: rest.join(BETWEEN) } : undefined
}

/** Where a Post goes out: it passes over each Channel whose login has ended. */
export function reachedPlaces<Channel extends Followed & Pick<PostChannel, 'login'>>(
  post: Places<Channel>,
): readonly Channel[] {
  return postPlaces(post).filter(place => place.included && !loginEnded(place))
}

/** A Post's Channels and its Stories. A Story follows its Channel, also while that is being changed. */
export function postPlaces<Channel extends Followed>({
  channels,
  stories = [],
}: Places<Channel>): readonly Channel[] {
  const followed = stories.map(story => {
    const channel = channels.find(({ channelId }) => channelId === story.channelId)
    return channel ? { ...story, included: channel.included, publishAt: channel.publishAt } : story
  })
  return [...channels, ...followed]
}
