import type { PublishedNow } from '@vellora/records/channels/channel-login.ts'
import type { SnapAnswer, SnapRequest } from '@vellora/records/footage/talking/talking-snap.ts'
import type { VersionPicture } from '@vellora/records/making/picture-list.ts'
import type { ApprovedPost } from '@vellora/records/post-sheet/changes/approval-rules.ts'
import type { SavedCaptions } from '@vellora/records/post-sheet/changes/caption-save.ts'
import type { ChannelEdit, SavedChannel } from '@vellora/records/post-sheet/changes/channel-edits.ts'
import type { StartedFix } from '@vellora/records/post-sheet/changes/fix-answers.ts'
import type {
  ExtraCost,
  KeptNote,
  MusicEdit,
  PicturesChange,
} from '@vellora/records/post-sheet/changes/post-changes.ts'
import type { PostedNow } from '@vellora/records/post-sheet/changes/post-now.ts'
import type { PullBackWay } from '@vellora/records/post-sheet/changes/post-pull-back.ts'
import type { RetriedPublish } from '@vellora/records/post-sheet/changes/publish-retry.ts'
import type { OkedRedo, StartedRedo } from '@vellora/records/post-sheet/changes/redo-answers.ts'
import type {
  TiktokChoicesSave,
  TiktokCreatorAnswer,
} from '@vellora/records/post-sheet/changes/tiktok-choices-answers.ts'
import type { PostSheet } from '@vellora/records/post-sheet/post-sheet.ts'
import type { PlatformTexts } from '@vellora/records/posts/captions/platform-texts.ts'
import type { CaptionSave } from '@vellora/records/posts/captions/published-captions.ts'
import type { SheetCover } from '@vellora/records/posts/cover/post-cover.ts'
import type { MusicAnswer } from '@vellora/records/posts/picture-post.ts'
import type { PostState } from '@vellora/records/posts/post-states.ts'
import type { TiktokChoices } from '@vellora/records/posts/tiktok-choices.ts'
import { tryCall } from '@vellora/records/window/window-call.ts'

export type OfPost = [pageId: string, postId: string]
/** `version` is the one that the person looked at. */
export type OfVersion = [pageId: string, postId: string, version: number]

type MovedPost = { readonly id: string; readonly state: PostState }
type Bytes = Uint8Array | ArrayBuffer
type Pictures = readonly VersionPicture[]

/** The calls of a Post's sheet. */
export const POST_SHEET_CHANNELS = {
  read: tryCall<OfPost, PostSheet>('post-sheet:read'),
  approve: tryCall<
    [...OfVersion, captions?: PlatformTexts, publishAt?: string, anyway?: boolean],
    ApprovedPost
  >('post-sheet:approve'),
  saveCaptions: tryCall<[...OfVersion, captions: CaptionSave], SavedCaptions>('post-sheet:save-captions'),
  fix: tryCall<OfVersion, StartedFix>('post-sheet:fix'),
  redo: tryCall<[...OfVersion, note: string], StartedRedo>('post-sheet:redo'),
  redoOk: tryCall<OfVersion, OkedRedo>('post-sheet:redo-ok'),
  /** Has a Post that is made again made on this Computer, as the one that has it is off. */
  remakeHere: tryCall<OfPost, MovedPost>('post-sheet:remake-here'),
  stopRemake: tryCall<OfPost, MovedPost>('post-sheet:stop-remake'),
  retryMaking: tryCall<OfPost, MovedPost>('post-sheet:retry-making'),
  retryStep: tryCall<[...OfPost, options?: { readonly orderAgain?: boolean }], MovedPost>(
    'post-sheet:retry-step',
  ),
  retryPublish: tryCall<[...OfPost, channels?: readonly string[], checked?: boolean], RetriedPublish>(
    'post-sheet:retry-publish',
  ),
  costOk: tryCall<[...OfPost, receipt: ExtraCost], MovedPost>('post-sheet:cost-ok'),
  costStop: tryCall<OfPost, MovedPost>('post-sheet:cost-stop'),
  letGo: tryCall<OfPost, MovedPost>('post-sheet:let-go'),
  pullBack: tryCall<[...OfPost, way: PullBackWay], MovedPost>('post-sheet:pull-back'),
  publishNow: tryCall<OfPost, PublishedNow>('post-sheet:publish-now'),
  /** With a Version it approves the Post too. */
  postNow: tryCall<[...OfPost, version?: number], PostedNow>('post-sheet:post-now'),
  saveChannels: tryCall<[...OfPost, edits: readonly ChannelEdit[]], readonly SavedChannel[]>(
    'post-sheet:channels',
  ),
  readTiktokCreator: tryCall<[...OfPost, channelId: string], TiktokCreatorAnswer>(
    'post-sheet:tiktok-creator',
  ),
  saveTiktokChoices: tryCall<[...OfPost, channelId: string, choices: TiktokChoices], TiktokChoicesSave>(
    'post-sheet:tiktok-choices',
  ),
  /** Answers a Version's cover, or one of the frames it may be chosen from, as a `data:` address. */
  readCover: tryCall<[...OfVersion, frame?: number], string>('post-sheet:read-cover'),
  chooseCover: tryCall<[...OfVersion, frame: number], SheetCover>('post-sheet:choose-cover'),
  uploadCover: tryCall<[...OfVersion, picture: Bytes], SheetCover>('post-sheet:upload-cover'),
  readPictures: tryCall<OfVersion, Pictures>('post-sheet:read-pictures'),
  editPictures: tryCall<[...OfVersion, change: PicturesChange], Pictures>('post-sheet:edit-pictures'),
  addPicture: tryCall<[...OfVersion, picture: Bytes], Pictures>('post-sheet:add-picture'),
  readMusic: tryCall<OfPost, MusicAnswer>('post-sheet:read-music'),
  editMusic: tryCall<[...OfPost, edit: MusicEdit], MusicAnswer>('post-sheet:edit-music'),
  snap: tryCall<
    [pageId: string, pipelineId: string, postId: string, version: number, parts: SnapRequest['parts']],
    SnapAnswer
  >('post-sheet:snap'),
  /** For each Worth knowing note of the Version, whether it is a Lesson already. */
  keptNotes: tryCall<OfVersion, readonly boolean[]>('post-sheet:kept-notes'),
  keepNote: tryCall<[...OfVersion, note: number], KeptNote>('post-sheet:keep-note'),
}
