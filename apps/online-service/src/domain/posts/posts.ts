import type { PostTiming } from '@vellora/records/calendar/calendar-drag.ts'
import type { VersionWords } from '@vellora/records/checks/words/version-words.ts'
import type { ReelFacts } from '@vellora/records/compositions/pictures/picture-reel.ts'
import type { CreditCaps } from '@vellora/records/costs/cost-tools.ts'
import type { Clip } from '@vellora/records/footage/clip/clip.ts'
import type { TalkingSnap } from '@vellora/records/footage/talking/talking-snap.ts'
import type { MakingFailure } from '@vellora/records/making/making-failure.ts'
import type { MakingWork } from '@vellora/records/making/making-post.ts'
import type { ApprovedTotals } from '@vellora/records/making/paid/cost-approval.ts'
import type { CostWait } from '@vellora/records/making/paid/cost-wait.ts'
import type { ToolPause } from '@vellora/records/making/paid/tool-pause.ts'
import type { RedoWaits } from '@vellora/records/making/redo/redo-waits.ts'
import type { StepBoundary } from '@vellora/records/making/step-boundary.ts'
import type { StepResult } from '@vellora/records/making/step-results.ts'
import type { TakeOverWay } from '@vellora/records/making/take-over.ts'
import type { SpentSoFar } from '@vellora/records/post-sheet/spent-so-far.ts'
import type { TrialMadeFile } from '@vellora/records/post-sheet/trial-made-files.ts'
import type { VersionFacts } from '@vellora/records/post-sheet/upload-finish.ts'
import type { PostSheetFix } from '@vellora/records/post-sheet/version-next-steps.ts'
import type { PlatformTexts } from '@vellora/records/posts/captions/platform-texts.ts'
import type { SheetCover } from '@vellora/records/posts/cover/post-cover.ts'
import type { PlatformChoices } from '@vellora/records/posts/platform-choices.ts'
import { POST_CHANNEL_STATES, type PostChannel } from '@vellora/records/posts/post-channels.ts'
import { isAutonomy, POST_STATES } from '@vellora/records/posts/post-states.ts'
import { json, oneOf, type RowOf, type Store, table } from '../../base/database.ts'
import { notFound } from '../../base/refusal.ts'
import type { PlatformRules } from '../pipeline-looks.ts'

/** How the making of a Post goes, from its pick-up on. */
export type Making = {
  readonly work: MakingWork
  readonly costExtras: ApprovedTotals
  readonly costOks: number
  readonly stepRetries: number
  readonly orderAgain?: string
  readonly takeOver?: TakeOverWay
  /** The OK of its Pipeline under which it was picked up, when nobody pressed for this very Post. */
  readonly standing?: 'autopilotOn' | 'eveningPickUp'
  /** There once its Computer was given the start. From then on its Pipeline's settings change it no more. */
  readonly begun?: { readonly at: string; readonly creditCaps: CreditCaps }
  readonly progress?: StepBoundary
}

/** What a Post waits for, and the state that it goes back to. */
export type PostWait = {
  readonly back: 'creating' | 'changes_requested'
  readonly pause?: ToolPause
  readonly cost?: CostWait
  /** When it was last tried again without a press. */
  readonly lookedAt?: string
  /** There while its Computer does that. */
  readonly triedNow?: true
}

/** The request that was left for Grok. */
export type PlatesRequest = {
  readonly request: string
  readonly via: string
  readonly commit: string
  readonly sentAt: string
  /** When the Post stops waiting for Grok. */
  readonly until: string
}

/** Who did something and when; null once that person is gone. */
export type Attribution = { readonly by: string | null; readonly at: string }

/** `before` are the times that "Post now" took the place of. */
type Approval = Attribution & { readonly before?: PostTiming }

/** Only `movePost` of `post-moves.ts` changes a Post's state. */
export const posts = table('posts', {
  id: 'text',
  pageId: 'text',
  pipelineId: 'text',
  state: oneOf(POST_STATES),
  /** Since when it is in this state. */
  since: 'text',
  /** Its Pipeline's, held from the pick-up on: a Post made by hand stays one. */
  autonomy: isAutonomy,
  slotAt: 'text',
  /** The time that a person gave it in place of its Slot's. */
  publishAt: 'text?',
  trial: 'yes',
  makerId: 'text?',
  computerId: 'text?',
  pickedUpAt: 'text?',
  /** When its Slot got it; older Posts don't know. */
  plannedAt: 'text?',
  making: json<Making | null>(),
  wait: json<PostWait | null>(),
  /** Why its making stopped; a Post that failed without one failed to go out. */
  failure: json<(MakingFailure & { readonly at: string }) | null>(),
  plates: json<PlatesRequest | null>(),
  approved: json<Approval | null>(),
  deleted: json<Attribution | null>(),
  /** Autopilot left it to a person, with the reason when there is one. */
  heldBack: json<{ readonly note: string | null } | null>(),
  clip: json<Clip | null>(),
  snap: json<TalkingSnap | null>(),
  /** What was paid for its next Version that no step or order of the making under way tells. */
  paidBefore: json<SpentSoFar | null>(),
  /** What its Pipeline said when it was approved. Until then its Pipeline's present rules hold. */
  platformRules: json<PlatformRules | null>(),
})
export type Post = RowOf<typeof posts>

type ChannelFacts = Omit<
  PostChannel,
  | 'channelId'
  | 'platform'
  | 'name'
  | 'included'
  | 'state'
  | 'publishAt'
  | 'publishedAt'
  | 'lastError'
  | 'login'
  | 'choices'
>

/** How a platform is given a Post. */
export type SentPost = PlatformChoices & {
  /** When. Earlier Posts don't say it. */
  readonly at?: string
  readonly captions: PlatformTexts
  /** Of a Post of pictures: as a Reel of them, or with music that the platform adds. */
  readonly withMusic?: boolean
}

/** A Post's place on each of its Channels; one that also goes out as a Story has a second row for that. */
export const postChannels = table('postChannels', {
  postId: 'text',
  channelId: 'text',
  story: 'yes',
  included: 'yes',
  state: oneOf(POST_CHANNEL_STATES),
  /** The Channel's own time, where it is not the Post's. */
  publishAt: 'text?',
  publishedAt: 'text?',
  lastError: 'text?',
  /** The rest of its row on the Post sheet, as it stands there, and whether its people heard that it failed. */
  facts: json<ChannelFacts & { readonly told?: true }>(),
  sent: json<SentPost | null>(),
})
export type PostChannelRow = RowOf<typeof postChannels>

/** A Redo that a person asked for on a Version. */
export type AskedRedo = {
  readonly id: string
  readonly by: string | null
  readonly note: string
  readonly at: string
  readonly waits: RedoWaits | null
  readonly ok: boolean
}

export const postVersions = table('postVersions', {
  postId: 'text',
  number: 'number',
  makerId: 'text?',
  createdAt: 'text',
  lengthSeconds: 'number?',
  /** The Redo that it answers. */
  redoId: 'text?',
  redoNote: 'text?',
  /** Null for a test Post that left files in place of a video or pictures. */
  words: json<VersionWords | null>(),
  captions: json<PlatformTexts>(),
  editedCaptions: json<PlatformTexts>(),
  checks: json<VersionFacts['checks'] | null>(),
  fix: json<PostSheetFix | null>(),
  redo: json<AskedRedo | null>(),
  recipeChange: json<{ readonly note: string; readonly why: string; readonly at: string } | null>(),
  cover: json<SheetCover | null>(),
  madeFiles: json<readonly TrialMadeFile[] | null>(),
  /** The video that a Post of pictures has for its music. */
  reel: json<ReelFacts | null>(),
  extras: json<
    Pick<
      VersionFacts,
      | 'notDone'
      | 'spent'
      | 'perhapsSpent'
      | 'platesReport'
      | 'film'
      | 'clipFraming'
      | 'talkingKept'
      | 'repairs'
      | 'aiMadeLabel'
    > & {
      /** What was paid for next Versions that were given up. */
      readonly unfinished?: SpentSoFar
    }
  >(),
})
export type PostVersion = RowOf<typeof postVersions>

const VERSION_FILE_KINDS = ['video', 'cover', 'story', 'picture', 'reel', 'frame'] as const

/** The files of a Version, in `service.files`. Pictures and frames are numbered from 1, the others are 1. */
export const versionFiles = table('versionFiles', {
  postId: 'text',
  version: 'number',
  kind: oneOf(VERSION_FILE_KINDS),
  number: 'number',
  fileId: 'text',
  /** All words on a picture that was made with them. */
  says: 'text?',
})

/** How each step of a making ended, for whoever carries it on and for the times of later Posts. */
export const stepResults = table('stepResults', {
  postId: 'text',
  version: 'number',
  stepId: 'text',
  position: 'number',
  result: json<Omit<StepResult, 'orders'>>(),
  savedAt: 'text',
  /** The Computer that has it. */
  computerId: 'text?',
})

/** What each person has ordered for a step that is not done yet. Nobody else can collect it. */
export const stepOrders = table('stepOrders', {
  postId: 'text',
  version: 'number',
  stepId: 'text',
  personId: 'text',
  /** How the step stood for them, with their orders, and which of those was answered late, by the time of its mark. */
  result: json<StepResult & Required<Pick<StepResult, 'orders'>> & { readonly answered?: string }>(),
  /** When each step before it was begun. The order fits only what those made. */
  madeFrom: json<readonly (string | null)[]>(),
  savedAt: 'text',
})

export const stepFiles = table('stepFiles', {
  postId: 'text',
  version: 'number',
  stepId: 'text',
  path: 'text',
  fileId: 'text',
  asVersionVideo: 'yes',
})

/** The Post that a path names, on the Page that it names. */
export function postOn(store: Store, pageId: string, postId: string): Post {
  return store.find(posts, { id: postId, pageId }) ?? notFound()
}

/** The Post that a Pipeline makes to be looked at before it goes live. */
export function trialPostOf(store: Store, pipelineId: string): Post | undefined {
  return store.find(posts, { pipelineId, trial: true })
}

/** The newest Version that was made. */
export function latestVersion(store: Store, postId: string): PostVersion | undefined {
  return store.list(postVersions, { postId }, 'number DESC LIMIT 1')[0]
}

/** The number of the Version that a making makes. */
export function versionInMaking(store: Store, postId: string): number {
  return (latestVersion(store, postId)?.number ?? 0) + 1
}

/** Whether something of a Post is made already, so that it stays when its Slot goes. */
export function hasWork({ store }: { readonly store: Store }, postId: string): boolean {
  return store.count(stepResults, { postId }) + store.count(postVersions, { postId }) > 0
}
