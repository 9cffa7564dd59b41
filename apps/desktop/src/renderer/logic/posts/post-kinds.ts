import { formatLabel } from '@vellora/records/planning/chat-choices.ts'
import type { MakingOutlook } from '@vellora/records/posts/making-outlook.ts'
import { DEFAULT_PIPELINE_FORMAT, type PipelineFormat } from '@vellora/records/posts/pipeline-format.ts'
import { BEING_MADE_STATES, type PostState } from '@vellora/records/posts/post-states.ts'
import {
  MAKING_GOES_ON,
  type PostCoverRef,
  type PostPicturesRef,
} from '@vellora/records/posts/post-thumbnail.ts'
import type { Tone } from '../../kit/display/tone.ts'

export type ThumbnailCover = Pick<PostCoverRef, 'version'> & Partial<PostCoverRef>

export type ThumbnailFacts = {
  readonly state: PostState
  readonly format?: PipelineFormat
  readonly cover?: ThumbnailCover | null
  readonly pictures?: PostPicturesRef | null
  readonly outlook?: MakingOutlook
}

type StoryRing = { readonly story?: 'live' | 'expired' }

/** `words` are English texts for `t`. */
export type ThumbnailKind =
  | ({ readonly kind: 'pictures'; readonly pictures: PostPicturesRef; readonly stack: boolean } & StoryRing)
  | ({ readonly kind: 'cover'; readonly cover: ThumbnailCover } & StoryRing)
  | { readonly kind: 'not_made'; readonly words: string }
  | { readonly kind: 'making'; readonly words: string; readonly pulse: boolean }
  | { readonly kind: 'plain' }

const STATE_TONES: Readonly<Record<PostState, Tone>> = {
  unclaimed: 'unclaimed',
  creating: 'creating',
  waiting_for_ai_usage: 'waiting',
  waiting_for_tool_credits: 'waiting',
  waiting_for_tool_sign_in: 'waiting',
  waiting_for_cost_approval: 'cost',
  waiting_for_grok_plates: 'waiting',
  needs_approval: 'approval',
  changes_requested: 'changes',
  scheduled: 'scheduled',
  publishing: 'publishing',
  published: 'published',
  failed: 'failed',
  expired: 'expired',
}

export function postStateTone(state: PostState): Tone {
  return STATE_TONES[state]
}

export function thumbnailKind({ state, format, cover, pictures, outlook }: ThumbnailFacts): ThumbnailKind {
  const isStory = format === 'story'
  const ring: StoryRing = isStory ? { story: state === 'expired' ? 'expired' : 'live' } : {}
  if (pictures) return { kind: 'pictures', pictures, stack: !isStory && pictures.count > 1, ...ring }
  if (cover) return { kind: 'cover', cover, ...ring }
  if (state === 'unclaimed' || outlook === 'waits_for_resume')
    return { kind: 'not_made', words: 'Not made yet' }
  if (!BEING_MADE_STATES.includes(state)) return { kind: 'plain' }
  return { kind: 'making', words: 'Being made', pulse: MAKING_GOES_ON.includes(state) }
}

/** "Reel", or "Picture · 5" for a Post of several pictures. */
export function postKindName(format: PipelineFormat | undefined, pictures?: number): string {
  return formatLabel(format ?? DEFAULT_PIPELINE_FORMAT, pictures)
}
