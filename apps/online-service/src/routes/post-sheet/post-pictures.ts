import { readJpegSize } from '@vellora/records/compositions/pictures/jpeg-size.ts'
import {
  PICTURE_CONTENT_TYPE,
  PICTURE_UPLOAD_MAX_BYTES,
  pictureRatioOf,
} from '@vellora/records/compositions/pictures/post-pictures.ts'
import { fieldsOf, isWholePositive } from '@vellora/records/core/parsed.ts'
import { COVER_PICTURE_MAX_BYTES, checkCoverPicture } from '@vellora/records/posts/cover/cover-change.ts'
import type { SheetCover } from '@vellora/records/posts/cover/post-cover.ts'
import { picturesRangeWords } from '@vellora/records/posts/pipeline-format.ts'
import type { StoredFile } from '../../base/files.ts'
import { invalid, refuse } from '../../base/refusal.ts'
import { pictureOrders, picturesOf } from '../../domain/posts/post-choices.ts'
import { dropVersionFile, setVersionFile } from '../../domain/posts/post-files.ts'
import { tickedPlaces } from '../../domain/posts/post-places.ts'
import { picturesRange, pipelineOfPost } from '../../domain/posts/post-sheet.ts'
import {
  latestVersion,
  type Post,
  type PostVersion,
  postVersions,
  versionFiles,
} from '../../domain/posts/posts.ts'
import { type Answer, ok } from '../../http/answer.ts'
import type { PageCall, Route } from '../../http/route.ts'
import { pictureLines } from '../post-media.ts'
import { postPress, refusePost } from './post-routes.ts'

/** Changes to the cover and the pictures of a Post's latest Version. */
export const PICTURE_ROUTES: readonly Route[] = [
  postPress('versions/{version}/cover', chooseCover),
  postPress('versions/{version}/cover', uploadCover, { method: 'PUT', body: COVER_PICTURE_MAX_BYTES }),
  postPress('versions/{version}/pictures', editPictures),
  postPress('versions/{version}/pictures', addPicture, { method: 'PUT', body: PICTURE_UPLOAD_MAX_BYTES }),
]

function chooseCover(call: PageCall, post: Post): Answer {
  const { store, files } = call.service
  const version = coverVersion(call, post)
  const { frame } = fieldsOf(call.body)
  if (!isWholePositive(frame)) invalid([{ field: 'frame', rule: 'invalid' }])
  const ms = version.cover?.frames[frame - 1] ?? invalid([{ field: 'frame', rule: 'invalid' }])
  const place = { postId: post.id, version: version.number, kind: 'frame', number: frame } as const
  const { fileId } = store.find(versionFiles, place) ?? refusePost(call, post, 'frame_gone')
  return setCover(call, version, files.copy(fileId), { ms, source: 'frame' })
}

function uploadCover(call: PageCall, post: Post): Answer {
  const { store, files } = call.service
  const version = coverVersion(call, post)
  const type = checkCoverPicture(call.bytes)
  if (!type.ok) refuse(400, 'invalid_picture', { problem: type.rule })
  const isOnInstagram = tickedPlaces(store, post.id).some(({ channel }) => channel.platform === 'instagram')
  if (isOnInstagram && type.value !== 'image/jpeg')
    refuse(400, 'invalid_picture', { problem: 'instagram_needs_jpeg' })
  return setCover(call, version, files.add(call.bytes, type.value), { ms: null, source: 'upload' })
}

function editPictures(call: PageCall, post: Post): Answer {
  const { version, range, pictures, numbers } = picturesAsked(call, post)
  const { was, now } = fieldsOf(call.body)
  if (!isNumberList(was) || !isNumberList(now)) invalid([{ field: 'now', rule: 'invalid' }])
  if (was.join() !== numbers.join())
    refusePost(call, post, 'cannot_change', {
      text: 'The pictures were changed while you were looking. Look at the Post again.',
    })
  if (new Set(now).size < now.length || !now.every(number => numbers.includes(number)))
    invalid([{ field: 'now', rule: 'invalid' }])
  if (now.length < Math.min(range.min, numbers.length)) refuseCount(range)
  for (const picture of pictures.filter(({ number }) => !now.includes(number))) {
    dropVersionFile(call.service, picture)
  }
  return saveOrder(call, post, version, now, lastNumber(call, post, version, numbers))
}

function addPicture(call: PageCall, post: Post): Answer {
  const { service, bytes } = call
  const { version, range, numbers } = picturesAsked(call, post)
  if (numbers.length >= range.max) refuseCount(range)
  const size = readJpegSize(bytes)
  if (!size || pictureRatioOf(size.width, size.height) !== range.ratio)
    refuse(400, 'invalid', { text: `A picture of this Post is a JPEG in the shape ${range.ratio}.` })
  const number = lastNumber(call, post, version, numbers) + 1
  setVersionFile(
    service,
    { postId: post.id, version, kind: 'picture', number },
    service.files.add(bytes, PICTURE_CONTENT_TYPE).id,
  )
  return saveOrder(call, post, version, [...numbers, number], number)
}

function coverVersion(call: PageCall, post: Post): PostVersion {
  if (post.state !== 'needs_approval' && post.state !== 'scheduled') refusePost(call, post, 'cannot_change')
  const version = latestAsked(call, post)
  return version.cover ? version : refusePost(call, post, 'cannot_change')
}

function setCover(
  { service, page }: PageCall,
  { postId, number, cover: before }: PostVersion,
  file: StoredFile,
  from: Pick<SheetCover, 'ms' | 'source'>,
): Answer {
  const cover = { ...from, frames: before?.frames ?? [], bytes: file.size }
  setVersionFile(service, { postId, version: number, kind: 'cover', number: 1 }, file.id)
  service.store.change(postVersions, { postId, number }, { cover })
  service.live.changed(page.id, 'posts')
  return ok({ cover })
}

function picturesAsked(call: PageCall, post: Post) {
  const { store } = call.service
  if (post.state !== 'needs_approval') refusePost(call, post, 'cannot_change')
  const version = latestAsked(call, post).number
  const range = picturesRange(store, pipelineOfPost(store, post))
  const pictures = picturesOf(store, post.id, version)
  if (!range || pictures.length === 0) refusePost(call, post, 'not_pictures')
  return { version, range, pictures, numbers: pictures.map(({ number }) => number) }
}

function lastNumber({ service }: PageCall, post: Post, version: number, numbers: readonly number[]): number {
  return service.store.find(pictureOrders, { postId: post.id, version })?.lastNumber ?? Math.max(...numbers)
}

function saveOrder(
  call: PageCall,
  post: Post,
  version: number,
  numbers: readonly number[],
  lastNumber: number,
): Answer {
  const { service } = call
  const key = { postId: post.id, version }
  service.store.remove(pictureOrders, key)
  service.store.insert(pictureOrders, { ...key, numbers, lastNumber })
  service.live.changed(post.pageId, 'posts')
  return ok({ pictures: pictureLines(call, key) })
}

function latestAsked(call: PageCall, post: Post): PostVersion {
  const latest = latestVersion(call.service.store, post.id)
  return latest?.number === Number(call.path('version')) ? latest : refusePost(call, post, 'wrong_version')
}

function refuseCount({ min, max }: { readonly min: number; readonly max: number }): never {
  refuse(400, 'invalid', { text: `A Post of this Pipeline has ${picturesRangeWords(min, max)}.` })
}

function isNumberList(value: unknown): value is readonly number[] {
  return Array.isArray(value) && value.every(isWholePositive)
}
