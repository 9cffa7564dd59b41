import { callsTo } from '@vellora/records/window/window-call.ts'
import type { PostSheetSource } from './post-sheet-source.ts'

/** The calls of a Post's sheet. */
export const POST_SHEET_CHANNELS = callsTo<PostSheetSource>({
  read: 'post-sheet:read',
  approve: 'post-sheet:approve',
  saveCaptions: 'post-sheet:save-captions',
  fix: 'post-sheet:fix',
  redo: 'post-sheet:redo',
  redoOk: 'post-sheet:redo-ok',
  /** Has a Post that is made again made on this Computer, as the one that has it is off. */
  remakeHere: 'post-sheet:remake-here',
  stopRemake: 'post-sheet:stop-remake',
  retryMaking: 'post-sheet:retry-making',
  retryStep: 'post-sheet:retry-step',
  retryPublish: 'post-sheet:retry-publish',
  costOk: 'post-sheet:cost-ok',
  costStop: 'post-sheet:cost-stop',
  letGo: 'post-sheet:let-go',
  pullBack: 'post-sheet:pull-back',
  publishNow: 'post-sheet:publish-now',
  /** With a Version it approves the Post too. */
  postNow: 'post-sheet:post-now',
  saveChannels: 'post-sheet:channels',
  readTiktokCreator: 'post-sheet:tiktok-creator',
  saveTiktokChoices: 'post-sheet:tiktok-choices',
  /** Answers a Version's cover, or one of the frames it may be chosen from, as a `data:` address. */
  readCover: 'post-sheet:read-cover',
  chooseCover: 'post-sheet:choose-cover',
  uploadCover: 'post-sheet:upload-cover',
  readPictures: 'post-sheet:read-pictures',
  editPictures: 'post-sheet:edit-pictures',
  addPicture: 'post-sheet:add-picture',
  readMusic: 'post-sheet:read-music',
  editMusic: 'post-sheet:edit-music',
  snap: 'post-sheet:snap',
  /** For each Worth knowing note of the Version, whether it is a Lesson already. */
  keptNotes: 'post-sheet:kept-notes',
  keepNote: 'post-sheet:keep-note',
})
