import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { readSnapRequest } from '@vellora/records/footage/talking/talking-snap.ts'
import { readCaptionEdits, readCaptionSave } from '@vellora/records/post-sheet/changes/caption-save.ts'
import { readChannelEdits } from '@vellora/records/post-sheet/changes/channel-edits.ts'
import { readScheduleAt } from '@vellora/records/posts/schedule-time.ts'
import { readTiktokChoices } from '@vellora/records/posts/tiktok-choices.ts'
import type { PostSheetSource } from '../../post-sheet/post-sheet-source.ts'
import { POST_SHEET_CHANNELS } from '../../post-sheet/window-calls.ts'
import { checked, ofChannel, pipelineIdOf } from '../window-calls/arguments.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { answeringFrom } from '../window-calls/reading.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'
import {
  bytesOf,
  channelIdsOf,
  extraCostOf,
  musicEditOf,
  notePlaceOf,
  ofFrame,
  ofPost,
  ofVersion,
  picturesChangeOf,
  redoNoteOf,
  wayOf,
  withoutProblems,
} from './post-sheet-arguments.ts'

const NOT_APPROVED = 'The Post was not approved.'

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
  const cost = answeringFrom(source, 'answer the extra cost')
  const pulling = answeringFrom(source, 'pull the Post from the schedule or delete it')
  const tiktok = answeringFrom(source, "ask TikTok or save the Post's TikTok choices")
  const cover = answeringFrom(source, "read or change the Post's cover")
  const pictures = answeringFrom(source, "read or change the Post's pictures")
  const music = answeringFrom(source, "read or change the Post's music")
  const notes = answeringFrom(source, "keep the Post's notes for next time")

  return handlersOf(POST_SHEET_CHANNELS, {
    read: online('read the Post', (sheet, page, post) => sheet.read(...ofPost(page, post))),
    approve: online('approve the Post', (sheet, page, post, version, captions, publishAt, anyway) =>
      sheet.approve(
        ...ofVersion(page, post, version),
        captions === undefined ? undefined : withoutProblems(readCaptionEdits(captions), NOT_APPROVED),
        publishAt === undefined
          ? undefined
          : withoutProblems(readScheduleAt(publishAt, Date.now()), NOT_APPROVED),
        anyway === true,
      ),
    ),
    saveCaptions: online("save the Post's captions", (sheet, page, post, version, captions) =>
      sheet.saveCaptions(
        ...ofVersion(page, post, version),
        withoutProblems(readCaptionSave(captions), 'The caption was not saved.'),
      ),
    ),
    fix: online('send the Post back for its fix', (sheet, page, post, version) =>
      sheet.fix(...ofVersion(page, post, version)),
    ),
    redo: online('send the Post back with your note', (sheet, page, post, version, note) =>
      sheet.redo(...ofVersion(page, post, version), redoNoteOf(note)),
    ),
    redoOk: online('say OK to the Redo', (sheet, page, post, version) =>
      sheet.redoOk(...ofVersion(page, post, version)),
    ),
    remakeHere: online('make the Post again on this computer', (sheet, page, post) =>
      sheet.remakeHere(...ofPost(page, post)),
    ),
    stopRemake: online('stop the new version', async (sheet, page, post) => {
      const stopped = await sheet.stopRemake(...ofPost(page, post))
      await stopMaking?.(stopped.id)
      return stopped
    }),
    retryMaking: online('make the Post again', (sheet, page, post) =>
      sheet.retryMaking(...ofPost(page, post)),
    ),
    retryStep: online('make the step again', (sheet, page, post, options) =>
      sheet.retryStep(...ofPost(page, post), { orderAgain: fieldsOf(options).orderAgain === true }),
    ),
    retryPublish: online('publish the Post again', (sheet, page, post, channels, isChecked) =>
      sheet.retryPublish(
        ...ofPost(page, post),
        channels === undefined ? undefined : channelIdsOf(channels),
        isChecked === true,
      ),
    ),
    costOk: cost('say OK to the extra cost', (sheet, page, post, receipt) =>
      sheet.costOk(...ofPost(page, post), extraCostOf(receipt)),
    ),
    costStop: cost('stop making the Post', (sheet, page, post) => sheet.costStop(...ofPost(page, post))),
    letGo: online('let the Post go', (sheet, page, post) => sheet.letGo(...ofPost(page, post))),
    pullBack: (page, post, way) =>
      pulling(way === 'pull_back' ? 'pull the Post from the schedule' : 'delete the Post', sheet =>
        sheet.pullBack(...ofPost(page, post), wayOf(way)),
      )(),
    publishNow: online('publish the Post now', (sheet, page, post) =>
      sheet.publishNow(...ofPost(page, post)),
    ),
    postNow: online('post the Post now', (sheet, page, post, version) =>
      version === undefined
        ? sheet.postNow(...ofPost(page, post))
        : sheet.postNow(...ofVersion(page, post, version)),
    ),
    saveChannels: online("save the Post's Channels", (sheet, page, post, channels) =>
      sheet.saveChannels(
        ...ofPost(page, post),
        checked(readChannelEdits({ channels }), problem => `Vellora cannot save those changes: ${problem}`),
      ),
    ),
    readTiktokCreator: tiktok('ask TikTok what the account allows', (sheet, page, post, channel) =>
      sheet.readTiktokCreator(...ofPost(page, post), ofChannel(channel)),
    ),
    saveTiktokChoices: tiktok("save the Post's TikTok choices", (sheet, page, post, channel, choices) =>
      sheet.saveTiktokChoices(
        ...ofPost(page, post),
        ofChannel(channel),
        checked(
          readTiktokChoices(choices),
          problem => `Vellora cannot save those TikTok choices: ${problem}`,
        ),
      ),
    ),
    readCover: cover("read the Post's cover", (sheet, page, post, version, frame) =>
      sheet.readCover(...ofVersion(page, post, version), frame === undefined ? undefined : ofFrame(frame)),
    ),
    chooseCover: cover("change the Post's cover", (sheet, page, post, version, frame) =>
      sheet.chooseCover(...ofVersion(page, post, version), ofFrame(frame)),
    ),
    uploadCover: cover("change the Post's cover", (sheet, page, post, version, picture) =>
      sheet.uploadCover(
        ...ofVersion(page, post, version),
        bytesOf(picture, 'That is not a picture Vellora can use as a cover.'),
      ),
    ),
    readPictures: pictures("read the Post's pictures", (sheet, page, post, version) =>
      sheet.readPictures(...ofVersion(page, post, version)),
    ),
    editPictures: pictures("change the Post's pictures", (sheet, page, post, version, change) =>
      sheet.editPictures(...ofVersion(page, post, version), picturesChangeOf(change)),
    ),
    addPicture: pictures('add a picture to the Post', (sheet, page, post, version, picture) =>
      sheet.addPicture(
        ...ofVersion(page, post, version),
        bytesOf(picture, 'That is not a picture Vellora can add.'),
      ),
    ),
    readMusic: music("read the Post's music", (sheet, page, post) => sheet.readMusic(...ofPost(page, post))),
    editMusic: music("change the Post's music", (sheet, page, post, edit) =>
      sheet.editMusic(...ofPost(page, post), musicEditOf(edit)),
    ),
    snap: online("make Posts of the video's other parts", (sheet, page, pipeline, post, seen, parts) => {
      const pipelineId = pipelineIdOf(pipeline)
      const [pageId, postId, version] = ofVersion(page, post, seen)
      const request = checked(
        readSnapRequest({ postId, version, parts }),
        'Those are not parts of the video that Vellora can make Posts of.',
      )
      return sheet.snap(pageId, pipelineId, postId, version, request.parts)
    }),
    keptNotes: notes('see which notes are kept', (sheet, page, post, version) =>
      sheet.keptNotes(...ofVersion(page, post, version)),
    ),
    keepNote: notes('keep the note', (sheet, page, post, version, note) =>
      sheet.keepNote(...ofVersion(page, post, version), notePlaceOf(note)),
    ),
  })
}
