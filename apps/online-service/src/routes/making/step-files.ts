/*
 * Lets the steps of a making leave files online in two calls, and lists them for whoever carries
 * the making on. The first call checks paths, sizes and room and gives links; the second makes
 * files of the parts and records them in stepFiles. Between the two, only the upload's name
 * remembers whether a file is the Version's video. Both calls get the Post, Version and step
 * through stepInMaking.
 */
import { HOUR_MS } from '@vellora/records/core/calendar-days.ts'
import { fieldsOf, isNumber, recordsIn, typedText } from '@vellora/records/core/parsed.ts'
import { isRecordId } from '@vellora/records/core/record-id.ts'
import {
  readAsVersionVideo,
  readStepFiles,
  STEP_FILE_MAX_BYTES,
  STEP_FILES_AT_ONCE,
  STEP_FILES_MAX_BYTES,
  type StepFile,
} from '@vellora/records/making/step-files.ts'
import type { Store } from '../../base/database.ts'
import { invalid, refuse, valid } from '../../base/refusal.ts'
import { dropStepFiles } from '../../domain/posts/post-files.ts'
import { stepFiles } from '../../domain/posts/posts.ts'
import { stepFilesOf } from '../../domain/posts/step-results.ts'
import { type Answer, ok } from '../../http/answer.ts'
import type { Area, ComputerCall, PersonCall } from '../../http/route.ts'
import { editorsPost, makersPost, versionMade } from './maker-calls.ts'

const VERSION = '/posts/{postId}/versions/{version}'

/** The files that the steps of a making leave online for whoever carries it on. */
export const stepFilesArea: Area = {
  routes: [
    {
      method: 'POST',
      path: `${VERSION}/steps/{stepId}/files/upload-links`,
      access: 'computer',
      answer: sendLinks,
    },
    { method: 'POST', path: `${VERSION}/steps/{stepId}/files/finish`, access: 'computer', answer: finish },
    { method: 'GET', path: `${VERSION}/files`, access: 'person', answer: listFiles },
  ],
}

function sendLinks(call: ComputerCall): Answer {
  const { service, person, body } = call
  const { files: asked, asVersionVideo } = fieldsOf(body)
  const step = stepInMaking(call)
  // Runs before readStepFiles so that a file that is too large gets 413 with the limit, not a
  // plain 400. isNumber has to come first, as comparing some objects with a number throws.
  if (recordsIn(asked).some(({ size }) => isNumber(size) && size > STEP_FILE_MAX_BYTES)) {
    refuse(413, 'too_large', { limit: STEP_FILE_MAX_BYTES })
  }
  const files = valid(readStepFiles(asked, step.stepId))
  if (files.length === 0 || files.length > STEP_FILES_AT_ONCE) invalid([{ field: 'files', rule: 'count' }])
  const isVideo = valid(readAsVersionVideo(asVersionVideo, files))
  requireRoom(service.store, step, files)
  const holder = { pageId: makersPost(call).pageId, personId: person.id }
  const links = files.map(({ path, size }) => {
    // The same path may have been asked for before with the other flag. finish tries the video
    // name first, so an upload left there would win over a plain one started later.
    service.uploads.drop(uploadName(step, path, !isVideo))
    return { path, ...service.uploads.links(uploadName(step, path, isVideo), size, holder) }
  })
  return ok({ files: links })
}

/** All the files of a step together, with those that it left already. */
function requireRoom(
  store: Store,
  { postId, version, stepId }: StepInMaking,
  files: readonly StepFile[],
): void {
  // A path that is sent again replaces its old file, so only the new size counts. With files of 30
  // and 20 left and the second sent again as 25, the sum is 55, not 75.
  const others = stepFilesOf(store, postId, version).filter(
    file => file.stepId === stepId && !files.some(({ path }) => path === file.path),
  )
  const bytes = [...others, ...files].reduce((sum, { size }) => sum + size, 0)
  if (bytes > STEP_FILES_MAX_BYTES) refuse(413, 'too_large', { limit: STEP_FILES_MAX_BYTES })
}

function finish(call: ComputerCall): Answer {
  const { service, body } = call
  const { store } = service
  const step = stepInMaking(call)
  // One transaction for the whole list: if one file is refused, none of the call's rows stay.
  store.transaction(() => {
    for (const { path: given, parts } of recordsIn(fieldsOf(body).files)) {
      const path = typedText(given)
      const video = service.uploads.finish(uploadName(step, path, true), parts, 'video/mp4')
      // Only no_upload means that the file wasn't announced as a video, and then the plain name is
      // tried. With any other error the video upload exists, so that error is the answer.
      const asVersionVideo = video.ok || video.error !== 'no_upload'
      const finished = asVersionVideo
        ? video
        : service.uploads.finish(uploadName(step, path, false), parts, 'application/octet-stream')
      if (!finished.ok) refuse(409, finished.error, { path })
      const place = { ...step, path }
      // A repeated call can yield the file that is recorded already. Going on would make
      // dropStepFiles drop the very file that should stay.
      if (store.find(stepFiles, place)?.fileId === finished.file.id) continue
      dropStepFiles(service, place)
      store.insert(stepFiles, { ...place, fileId: finished.file.id, asVersionVideo })
    }
  })
  return ok()
}

/**
 * Goes through editorsPost, where the sending calls use makersPost, and takes the version from the
 * path without versionMade.
 */
function listFiles(call: PersonCall): Answer {
  const { store, files } = call.service
  const { id, pageId } = editorsPost(call)
  const holder = { pageId, personId: call.person.id }
  const found = stepFilesOf(store, id, Number(call.path('version'))).map(
    ({ stepId, path, size, fileId }) => ({
      step: stepId,
      path,
      size,
      ...files.link(fileId, HOUR_MS, holder),
    }),
  )
  return ok({ files: found })
}

type StepInMaking = { readonly postId: string; readonly version: number; readonly stepId: string }

function stepInMaking(call: ComputerCall): StepInMaking {
  const post = makersPost(call)
  const stepId = call.path('stepId')
  // The id becomes a part of the upload's name and of the row's key, so it is checked before
  // either is built.
  if (!isRecordId(stepId)) invalid([{ field: 'stepId', rule: 'invalid' }])
  return { postId: post.id, version: versionMade(call, post), stepId }
}

/** The call that finishes an upload does not say again whether it is the Version's video, so its name does. */
function uploadName({ postId, version, stepId }: StepInMaking, path: string, isVideo: boolean): string {
  // The path brings the step's folder along, so words/words.json of step words in Version 1 of p1
  // becomes step-files/p1/1/words/words/words.json.
  return `${isVideo ? 'step-videos' : 'step-files'}/${postId}/${version}/${stepId}/${path}`
}
