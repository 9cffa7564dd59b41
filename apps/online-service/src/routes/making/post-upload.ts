/*
 * Brings the files of a made Post online and turns them into a Version over several calls. The
 * link calls check sizes and hand out upload links, a frame arrives whole as the body of its own
 * call, and finish makes stored files of the parts and then adds the Version. What joins a link
 * call to finish is the name from uploadName, so both sides must count and name files alike.
 * Frames are recorded before finish, which counts them for the cover. Once the Version has its row
 * in postVersions, links and frames are refused, while finish repeats its answer.
 */
import { REEL_UPLOAD_MAX_BYTES, type ReelFacts } from '@vellora/records/compositions/pictures/picture-reel.ts'
import { PICTURE_UPLOAD_MAX_BYTES } from '@vellora/records/compositions/pictures/post-pictures.ts'
import { textStart } from '@vellora/records/core/cut-text.ts'
import {
  fieldsOf,
  isNotBlank,
  isNumber,
  isText,
  isWholeBetween,
  isWholePositive,
} from '@vellora/records/core/parsed.ts'
import { pictureType } from '@vellora/records/core/picture-type.ts'
import { UPLOAD_MAX_BYTES } from '@vellora/records/library/upload.ts'
import {
  finishedStateOf,
  planChangedSince,
  VERSION_TEXT_LIMITS,
  type VersionFacts,
} from '@vellora/records/post-sheet/upload-finish.ts'
import { COVER_MOST_FRAMES } from '@vellora/records/posts/cover/cover-pick.ts'
import type { SheetCover } from '@vellora/records/posts/cover/post-cover.ts'
import { isPictureCount, PICTURES } from '@vellora/records/posts/pipeline-format.ts'
import { type StoredFile, storedFiles } from '../../base/files.ts'
import { invalid, notFound, refuse, valid } from '../../base/refusal.ts'
import { pipelines } from '../../domain/pipelines.ts'
import { readFinishedVersion } from '../../domain/posts/finished-version.ts'
import { setVersionFile } from '../../domain/posts/post-files.ts'
import { tickedPlaces } from '../../domain/posts/post-places.ts'
import { channelGoesOutAt, timeCame } from '../../domain/posts/post-times.ts'
import { addVersion } from '../../domain/posts/post-versions.ts'
import {
  latestVersion,
  type Post,
  postChannels,
  postVersions,
  stepFiles,
  versionFiles,
} from '../../domain/posts/posts.ts'
import { type Answer, ok } from '../../http/answer.ts'
import type { Area, ComputerCall } from '../../http/route.ts'
import { makersPost, postInMaking, versionMade } from './maker-calls.ts'

const VERSION = '/posts/{postId}/versions/{version}'
const FRAME_MAX_BYTES = 2 * 1024 * 1024

/** The files that arrive in parts, with the most that each may have and what it is kept as. */
const KINDS = {
  video: { most: UPLOAD_MAX_BYTES.video, type: 'video/mp4' },
  cover: { most: UPLOAD_MAX_BYTES.cover, type: 'image/jpeg' },
  story: { most: UPLOAD_MAX_BYTES.story, type: 'video/mp4' },
  picture: { most: PICTURE_UPLOAD_MAX_BYTES, type: 'image/jpeg' },
  reel: { most: REEL_UPLOAD_MAX_BYTES, type: 'video/mp4' },
}
type FileKind = keyof typeof KINDS

/** The Version that a call sends files for. */
type Sent = Pick<ComputerCall, 'service' | 'person'> & { readonly post: Post; readonly version: number }

/** How a made Post arrives. Its files become the Version's all at once, when the upload is finished. */
export const postUploadArea: Area = {
  routes: [
    { method: 'POST', path: `${VERSION}/upload-links`, access: 'computer', answer: videoLinks },
    { method: 'POST', path: `${VERSION}/picture-links`, access: 'computer', answer: pictureLinks },
    { method: 'POST', path: `${VERSION}/reel-links`, access: 'computer', answer: reelLinks },
    {
      method: 'PUT',
      path: `${VERSION}/frames/{frame}`,
      access: 'computer',
      body: FRAME_MAX_BYTES,
      answer: takeFrame,
    },
    { method: 'POST', path: `${VERSION}/finish`, access: 'computer', answer: finish },
  ],
}

function videoLinks(call: ComputerCall): Answer {
  const sent = unconfirmed(call)
  const { videoSize, coverSize, storySize } = fieldsOf(call.body)
  // A story link needs both a channel of the Post that is ticked as a story and a storySize in the
  // body; otherwise the answer has no story key at all.
  const isStoryToo = call.service.store.count(postChannels, { postId: sent.post.id, story: true }) > 0
  return ok({
    // A step may have left it online already, or one that was made again since.
    video: linksFor(sent, 'video', videoSize, { like: stepVideo(sent) }),
    cover: linksFor(sent, 'cover', coverSize),
    ...(isStoryToo && storySize !== undefined && { story: linksFor(sent, 'story', storySize) }),
  })
}

function pictureLinks(call: ComputerCall): Answer {
  const sent = unconfirmed(call)
  requirePictures(sent)
  const { sizes } = fieldsOf(call.body)
  // Anything but a list counts as 0, so the refusal can still say how many pictures there were.
  const count = Array.isArray(sizes) ? sizes.length : 0
  if (!Array.isArray(sizes) || !isPictureCount(count))
    refuse(400, 'invalid', { text: pictureCountText(count) })
  // Places count from 0 but pictures from 1: three sizes give the names picture/1 to picture/3.
  // takePictures adds the same 1, or it would look for parts under other names.
  return ok({
    pictures: Array.from(sizes, (size, place) => linksFor(sent, 'picture', size, { number: place + 1 })),
  })
}

function reelLinks(call: ComputerCall): Answer {
  const sent = unconfirmed(call)
  requirePictures(sent)
  return ok({ reel: linksFor(sent, 'reel', fieldsOf(call.body).size) })
}

function takeFrame(call: ComputerCall): Answer {
  const { service, post, version } = unconfirmed(call)
  // The frame's number comes from the path, so one that is out of range or not whole is answered
  // as a missing page, not as a bad body.
  const number = Number(call.path('frame'))
  if (!isWholeBetween(number, 1, COVER_MOST_FRAMES)) notFound()
  if (pictureType(call.bytes) !== 'image/jpeg') refuse(400, 'not_a_jpeg')
  // The type is judged by the bytes themselves before anything is stored. The row is written while
  // the Version is still unconfirmed, and takeVideo later counts these rows.
  const { id } = service.files.add(call.bytes, 'image/jpeg')
  service.store.transaction(() =>
    setVersionFile(service, { postId: post.id, version, kind: 'frame', number }, id),
  )
  return ok()
}

/** An upload whose first answer was lost is finished once more, and changes nothing then. */
function finish(call: ComputerCall): Answer {
  // Doesn't go through unconfirmed, which would refuse a Version that exists already. The look for
  // a confirmed one comes before postInMaking and before the body is read, so a repeated call is
  // answered whatever has become of the Post since.
  const { service, person, body } = call
  const asked = makersPost(call)
  const confirmed = service.store.find(postVersions, {
    postId: asked.id,
    number: Number(call.path('version')),
  })
  if (confirmed) return ok({ state: asked.state, confirmedAt: confirmed.createdAt })
  const post = postInMaking(service, asked)
  const sent = { service, person, post, version: versionMade(call, post) }
  // Only a Post still in creating is held to its time; in another state the upload goes on even
  // when the time has come.
  if (post.state === 'creating' && timeCame(service, post)) refuse(409, 'slot_came', { state: post.state })
  if (finishedStateOf(post.autonomy) === 'scheduled') requireSeenPlan(call, post)
  // Read before the transaction opens, so a body with invalid facts is refused before any upload
  // is finished.
  const facts = valid(readFinishedVersion(body))
  // The files are taken while the arguments of addVersion are worked out, so they are in place
  // before the Version is added. Both share one transaction: when the third picture is refused,
  // the rows of the first two don't stay. Whether picturesParts is in the body decides between
  // pictures and video.
  const done = service.store.transaction(() =>
    addVersion(
      service,
      post,
      facts,
      fieldsOf(body).picturesParts !== undefined ? takePictures(sent, body) : takeVideo(sent, body, facts),
    ),
  )
  const confirmedAt = latestVersion(service.store, post.id)?.createdAt
  return ok({ state: done.state, confirmedAt })
}

/** Nobody looks at the Post again before it goes out, so it does as its Maker saw it. */
function requireSeenPlan({ service: { store }, body }: ComputerCall, post: Post): void {
  // The times are keyed by channel alone, so a story on the same channel would overwrite the time
  // of the post itself if it weren't left out here.
  const places = tickedPlaces(store, post.id).filter(({ story }) => !story)
  const now = Object.fromEntries(places.map(place => [place.channelId, channelGoesOutAt(post, place)]))
  // The plan in the body is what the Maker saw, and now is what holds at this moment. One channel
  // that differs is enough to refuse, and the answer names those that changed.
  const changed = planChangedSince(fieldsOf(body).plan, now)
  if (changed.length > 0) refuse(409, 'edited', { changed })
}

/**
 * Video and cover are always asked for, so a body without their parts is left to uploads.finish to
 * judge. A story is taken only when its parts were sent.
 */
function takeVideo(sent: Sent, body: unknown, { cover }: VersionFacts) {
  const { videoParts, coverParts, storyParts } = fieldsOf(body)
  takeFile(sent, 'video', videoParts)
  const { size } = takeFile(sent, 'cover', coverParts)
  if (storyParts !== undefined) takeFile(sent, 'story', storyParts)
  // Counts the frames that really arrived, as the body may name more. With four in cover.frames
  // and three stored, the slice keeps the first three. Without a cover in the facts, the count
  // changes nothing and the list is empty.
  const frames = sent.service.store.count(versionFiles, placeOf(sent, 'frame'))
  const shown: SheetCover = {
    ms: cover?.ms ?? null,
    source: cover?.source ?? 'render',
    frames: cover?.frames.slice(0, frames) ?? [],
    bytes: size,
  }
  return { cover: shown, reel: null }
}

function takePictures(sent: Sent, body: unknown) {
  const { picturesParts, picturesSay, reel } = fieldsOf(body)
  // The words are optional: without a list, said[place] is undefined for each picture and takeFile
  // stores null. With one, the words at place 1 belong to picture 2.
  const said: readonly unknown[] = Array.isArray(picturesSay) ? picturesSay : []
  const count = Array.isArray(picturesParts) ? picturesParts.length : 0
  if (!Array.isArray(picturesParts) || !isPictureCount(count)) {
    refuse(409, 'picture_count', { text: pictureCountText(count) })
  }
  for (const [place, parts] of picturesParts.entries()) {
    takeFile(sent, 'picture', parts, { number: place + 1, says: said[place] })
  }
  // A reel is optional too. If its facts can't be read, its parts are not finished and the Version
  // is added with reel null.
  const facts = readReelFacts(fieldsOf(reel).facts)
  if (facts) takeFile(sent, 'reel', fieldsOf(reel).parts)
  return { cover: null, reel: facts }
}

/** Makes a file of the parts that arrived; it is the Version's only if all else is in order. */
function takeFile(
  sent: Sent,
  kind: FileKind,
  receipts: unknown,
  { number = 1, says }: { readonly number?: number; readonly says?: unknown } = {},
): StoredFile {
  // The name has to be the one linksFor used, with the same kind and number. A refusal carries the
  // kind, and for a picture its number, so the Computer knows which file to send again.
  const { files, uploads } = sent.service
  const about = { file: kind, ...(kind === 'picture' && { picture: number }) }
  const finished = uploads.finish(uploadName(sent, kind, number), receipts, KINDS[kind].type)
  if (!finished.ok) refuse(409, finished.error, about)
  const { file } = finished
  // The stored type comes from KINDS, not from what was sent, so the first 8 bytes are checked for
  // covers and pictures. Videos are not looked into here.
  if (file.type === 'image/jpeg' && pictureType(files.start(file.id, 8)) !== 'image/jpeg') {
    refuse(409, 'not_a_jpeg', about)
  }
  const words = isNotBlank(says) ? textStart(says, VERSION_TEXT_LIMITS.picture) : null
  setVersionFile(sent.service, { ...placeOf(sent, kind), number }, file.id, words)
  return file
}

/** The video that a step left online already as the Version's. */
function stepVideo({ service: { store }, post, version }: Sent): StoredFile | undefined {
  const file = store.find(stepFiles, { postId: post.id, version, asVersionVideo: true })
  return file && store.find(storedFiles, { id: file.fileId })
}

/** Parts that arrived in an earlier try need not be sent again. */
function linksFor(
  sent: Sent,
  kind: FileKind,
  size: unknown,
  { number = 1, like }: { readonly number?: number; readonly like?: StoredFile | undefined } = {},
) {
  // The limit is checked first, so a number above it gets 413 with the limit. What is left and
  // isn't a whole positive number, such as 0, 1.5 or a missing size, is invalid under a field like
  // coverSize. Past both checks, size is whole and at most the limit.
  const { most } = KINDS[kind]
  if (isNumber(size) && size > most) refuse(413, 'too_large', { file: kind, limit: most })
  if (!isWholePositive(size)) invalid([{ field: `${kind}Size`, rule: 'invalid' }])
  const holder = { pageId: sent.post.pageId, personId: sent.person.id }
  return sent.service.uploads.links(uploadName(sent, kind, number), size, holder, { like })
}

/**
 * Picture 3 of Version 2 of the Post p1 becomes posts/p1/2/picture/3. Parts already sent are found
 * by this name only, so changing its form cuts off uploads that are under way.
 */
function uploadName({ post, version }: Sent, kind: FileKind, number: number): string {
  return `posts/${post.id}/${version}/${kind}/${number}`
}

/**
 * Leaves out the number on purpose: a count with it covers all files of the kind, and takeFile
 * adds the number for a single row.
 */
function placeOf<Kind extends FileKind | 'frame'>({ post, version }: Sent, kind: Kind) {
  return { postId: post.id, version, kind }
}

/** The Version in the path, which nobody has confirmed yet. */
function unconfirmed(call: ComputerCall): Sent {
  const { service, person } = call
  const asked = makersPost(call)
  const number = Number(call.path('version'))
  // Comes before postInMaking, so a Version that is already there is answered with
  // already_uploaded and the Post's state, not with a refusal from the checks below.
  if (service.store.count(postVersions, { postId: asked.id, number }) > 0) {
    refuse(409, 'already_uploaded', { state: asked.state })
  }
  const post = postInMaking(service, asked)
  return { service, person, post, version: versionMade(call, post) }
}

/**
 * The format is the Pipeline's, not the Post's, and a story Pipeline takes pictures as well.
 */
function requirePictures({ service, post }: Sent): void {
  const { format } = service.store.find(pipelines, { id: post.pipelineId }) ?? notFound()
  if (format !== 'picture' && format !== 'story') refuse(409, 'not_pictures', { state: post.state })
}

function pictureCountText(count: number): string {
  return `A Post has ${PICTURES.min} to ${PICTURES.max} pictures, and this one has ${count}.`
}

/**
 * Without numbers for seconds and pictures and a text for the track's name there is no reel. A
 * missing assetId alone does no harm and becomes null.
 */
function readReelFacts(value: unknown): ReelFacts | null {
  const { seconds, pictures, track } = fieldsOf(value)
  const { assetId, name } = fieldsOf(track)
  if (!isNumber(seconds) || !isNumber(pictures) || !isText(name)) return null
  return { seconds, pictures, track: { assetId: isText(assetId) ? assetId : null, name } }
}
