import type { TiktokChannelChoices, TiktokChoices } from '@vellora/records/posts/tiktok-choices.ts'
import { json, type RowOf, type Store, table } from '../../base/database.ts'
import { channels } from '../channels.ts'
import { type PlatformRules, platformRulesOf } from '../pipeline-looks.ts'
import { pipelines } from '../pipelines.ts'
import { latestVersion, type Post, type PostChannelRow, versionFiles } from './posts.ts'

const TIKTOK_PRESET: Omit<TiktokChoices, 'privacy'> = {
  allowComment: true,
  allowDuet: true,
  allowStitch: true,
  yourBrand: false,
  brandedContent: false,
}

/** What people chose for one Post; one where nobody chose anything has no row. */
const postChoices = table('postChoices', {
  postId: 'text',
  musicOff: 'yes',
  tiktok: json<readonly { readonly channelId: string; readonly choices: TiktokChoices }[]>(),
})
type PostChoices = Omit<RowOf<typeof postChoices>, 'postId'>

/** The order that a person gave a Version's pictures. A picture keeps its number, and no number is given twice. */
export const pictureOrders = table('pictureOrders', {
  postId: 'text',
  version: 'number',
  numbers: json<readonly number[]>(),
  lastNumber: 'number',
})

export const POST_CHOICE_TABLES = `
  CREATE TABLE postChoices (
    postId TEXT PRIMARY KEY REFERENCES posts (id) ON DELETE CASCADE,
    musicOff INTEGER NOT NULL,
    tiktok TEXT NOT NULL
  ) STRICT;
  CREATE TABLE pictureOrders (
    postId TEXT NOT NULL REFERENCES posts (id) ON DELETE CASCADE,
    version INTEGER NOT NULL,
    numbers TEXT NOT NULL,
    lastNumber INTEGER NOT NULL,
    PRIMARY KEY (postId, version)
  ) STRICT;
`

export function choicesOf(store: Store, postId: string): PostChoices {
  const { musicOff = false, tiktok = [] } = store.find(postChoices, { postId }) ?? {}
  return { musicOff, tiktok }
}

export function saveChoices(store: Store, postId: string, change: Partial<PostChoices>): void {
  const choices = { ...choicesOf(store, postId), ...change }
  store.transaction(() => {
    store.remove(postChoices, { postId })
    store.insert(postChoices, { postId, ...choices })
  })
}

/** What holds for a Post where nobody chose for it. */
export function rulesOf(
  store: Store,
  { pipelineId, platformRules }: Pick<Post, 'pipelineId' | 'platformRules'>,
): PlatformRules {
  return platformRules ?? platformRulesOf(store, pipelineId)
}

/** Whether the platforms are told that a Post was made with AI: a person may say otherwise of their own video. */
export function isLabelledAiMade(
  store: Store,
  post: Pick<Post, 'id' | 'pipelineId' | 'platformRules'>,
): boolean {
  return latestVersion(store, post.id)?.extras.aiMadeLabel ?? rulesOf(store, post).aiMadeLabel
}

/** Whom a Post that still has to go out is shown to there: as its Pipeline says, unless a person chose. */
export function audienceOf(
  store: Store,
  post: Post,
  { channelId, story, state, facts }: PostChannelRow,
): Pick<PostChannelRow['facts'], 'trialReel' | 'youtubePrivacy'> {
  if (story || state === 'published' || post.state === 'expired') return {}
  const { instagramTrialReels, youtubePrivacy } = rulesOf(store, post)
  const platform = store.find(channels, { id: channelId })?.platform
  if (platform === 'youtube') return { youtubePrivacy }
  const isReel = store.find(pipelines, { id: post.pipelineId })?.format === 'reel'
  if (platform !== 'instagram' || !isReel || facts.trialReel !== undefined) return {}
  return { trialReel: instagramTrialReels }
}

/** How a Post goes out on a TikTok Channel: as a person picked, or as its Pipeline says. */
export function tiktokChoicesOf(
  store: Store,
  post: Pick<Post, 'id' | 'pipelineId' | 'platformRules'>,
  channelId: string,
): Omit<TiktokChannelChoices, 'channelId'> {
  const picked = choicesOf(store, post.id).tiktok.find(saved => saved.channelId === channelId)
  if (picked) return { choices: picked.choices, picked: true }
  const { tiktokPrivacy: privacy } = rulesOf(store, post)
  return { choices: { ...TIKTOK_PRESET, privacy }, picked: false }
}

/** A Version's pictures in their order. */
export function picturesOf(store: Store, postId: string, version: number) {
  const pictures = store.list(versionFiles, { postId, version, kind: 'picture' }, 'number')
  const order = pictures.length > 1 ? store.find(pictureOrders, { postId, version })?.numbers : undefined
  return order
    ? pictures.toSorted((one, other) => order.indexOf(one.number) - order.indexOf(other.number))
    : pictures
}
