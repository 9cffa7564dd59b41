import { readSnapRequest } from '@vellora/records/footage/talking/talking-snap.ts'
import type { PostSheetSource } from '../../post-sheet/post-sheet-source.ts'
import { POST_SHEET_CHANNELS } from '../../post-sheet/window-calls.ts'
import { checked, isTrue, ofChannel, optional, pipelineIdOf } from '../window-calls/arguments.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { passingOnTo } from '../window-calls/passing-on.ts'
import { answeringFrom } from '../window-calls/reading.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'
import {
  approvalChangesOf,
  captionSaveOf,
  channelEditsOf,
  channelIdsOf,
  coverOf,
  extraCostOf,
  musicEditOf,
  notePlaceOf,
  OF_POST,
  OF_VERSION,
  ofFrame,
  ofPost,
  ofVersion,
  orderAgainOf,
  pictureOf,
  picturesChangeOf,
  redoNoteOf,
  seenOf,
  tiktokChoicesOf,
  wayOf,
} from './post-sheet-arguments.ts'

/** Ends what this Computer makes of a Post. */
type StopMaking = (postId: string) => Promise<void>

export function servePostSheet(
  link: WindowLink,
  source: PostSheetSource | undefined,
  stopMaking?: StopMaking,
): void {
  link.handleWindowCalls(postSheetHandlers(source, stopMaking))
}

export function postSheetHandlers(
  source: PostSheetSource | undefined,
  stopMaking?: StopMaking,
): WindowHandlers {
  const online = answeringFrom(source)
  const sheet = passingOnTo(source)
  const cost = passingOnTo(source, 'answer the extra cost')
  const tiktok = passingOnTo(source, "ask TikTok or save the Post's TikTok choices")
  const cover = passingOnTo(source, "read or change the Post's cover")
  const pictures = passingOnTo(source, "read or change the Post's pictures")
  const music = passingOnTo(source, "read or change the Post's music")
  const notes = passingOnTo(source, "keep the Post's notes for next time")
  const pullingBack = passingOnTo(source, 'pull the Post from the schedule or delete it')

  return handlersOf(POST_SHEET_CHANNELS, {
    ...sheet({
      read: ['read the Post', ...OF_POST],
      approve: ['approve the Post', ...OF_POST, seenOf, approvalChangesOf],
      saveCaptions: ["save the Post's captions", ...OF_POST, seenOf, captionSaveOf],
      fix: ['send the Post back for its fix', ...OF_VERSION],
      redo: ['send the Post back with your note', ...OF_VERSION, redoNoteOf],
      redoOk: ['say OK to the Redo', ...OF_VERSION],
      remakeHere: ['make the Post again on this computer', ...OF_POST],
      retryMaking: ['make the Post again', ...OF_POST],
      retryStep: ['make the step again', ...OF_POST, orderAgainOf],
      retryPublish: ['publish the Post again', ...OF_POST, optional(channelIdsOf), isTrue],
      letGo: ['let the Post go', ...OF_POST],
      publishNow: ['publish the Post now', ...OF_POST],
      postNow: ['post the Post now', ...OF_POST, seenOf, isTrue],
      saveChannels: ["save the Post's Channels", ...OF_POST, channelEditsOf],
    }),
    ...cost({
      costOk: ['say OK to the extra cost', ...OF_POST, extraCostOf],
      costStop: ['stop making the Post', ...OF_POST],
    }),
    ...tiktok({
      readTiktokCreator: ['ask TikTok what the account allows', ...OF_POST, ofChannel],
      saveTiktokChoices: ["save the Post's TikTok choices", ...OF_POST, ofChannel, tiktokChoicesOf],
    }),
    ...cover({
      readCover: ["read the Post's cover", ...OF_VERSION, optional(ofFrame)],
      chooseCover: ["change the Post's cover", ...OF_VERSION, ofFrame],
      uploadCover: ["change the Post's cover", ...OF_VERSION, coverOf],
    }),
    ...pictures({
      readPictures: ["read the Post's pictures", ...OF_VERSION],
      editPictures: ["change the Post's pictures", ...OF_VERSION, picturesChangeOf],
      addPicture: ['add a picture to the Post', ...OF_VERSION, pictureOf],
    }),
    ...music({
      readMusic: ["read the Post's music", ...OF_POST],
      editMusic: ["change the Post's music", ...OF_POST, musicEditOf],
    }),
    ...notes({
      keptNotes: ['see which notes are kept', ...OF_VERSION],
      keepNote: ['keep the note', ...OF_VERSION, notePlaceOf],
    }),
    ...pullingBack({
      pullBack: [
        (_page, _post, way) => (way === 'pull_back' ? 'pull the Post from the schedule' : 'delete the Post'),
        ...OF_POST,
        wayOf,
        isTrue,
      ],
    }),
    stopRemake: online('stop the new version', async (sheet, page, post) => {
      const stopped = await sheet.stopRemake(...ofPost(page, post))
      await stopMaking?.(stopped.id)
      return stopped
    }),
    snap: online("make Posts of the video's other parts", (sheet, page, pipeline, post, seen, parts) => {
      const pipelineId = pipelineIdOf(pipeline)
      const [pageId, postId, version] = ofVersion(page, post, seen)
      const request = checked(
        readSnapRequest({ postId, version, parts }),
        'Those are not parts of the video that Vellora can make Posts of.',
      )
      return sheet.snap(pageId, pipelineId, postId, version, request.parts)
    }),
  })
}
