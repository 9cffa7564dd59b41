import { JPEG_HEAD_BYTES, readJpegSize } from '@vellora/records/compositions/pictures/jpeg-size.ts'
import {
  PICTURE_CONTENT_TYPE,
  PICTURE_LINK_SECONDS,
  PICTURE_SIZES,
  pictureRatioOf,
} from '@vellora/records/compositions/pictures/post-pictures.ts'
import { HOUR_MS } from '@vellora/records/core/calendar-days.ts'
import { notFound } from '../base/refusal.ts'
import { picturesOf } from '../domain/posts/post-choices.ts'
import { postOn, versionFiles } from '../domain/posts/posts.ts'
import { type Answer, ok } from '../http/answer.ts'
import type { Area, OpenCall, PageCall } from '../http/route.ts'

const VERSION = '/pages/{pageId}/posts/{postId}/versions/{version}'

type VersionKey = { readonly postId: string; readonly version: number }

/** A Version's cover and frames, and signed links to its video and pictures. */
export const postMediaArea: Area = {
  routes: [
    { method: 'GET', path: `${VERSION}/video-link`, access: 'viewer', answer: linkVideo },
    { method: 'GET', path: `${VERSION}/pictures`, access: 'viewer', answer: listPictures },
    { method: 'GET', path: `${VERSION}/cover`, access: 'viewer', answer: showCover },
    { method: 'GET', path: `${VERSION}/frames/{frame}`, access: 'viewer', answer: showFrame },
    { method: 'GET', path: '/p/{postId}/{version}/{number}.jpg', access: 'signed_link', answer: showPicture },
  ],
}

/** A Version's pictures in their order, each with its link. */
export function pictureLines({ service, page, person }: PageCall, { postId, version }: VersionKey) {
  const { store, files, links } = service
  const holder = { pageId: page.id, personId: person.id }
  const pictures = picturesOf(store, postId, version)
  return pictures.map(({ number, fileId, says }, index) => {
    const { width, height } = readJpegSize(files.start(fileId, JPEG_HEAD_BYTES)) ?? PICTURE_SIZES['4:5']
    return {
      position: index + 1,
      number,
      size: files.find(fileId)?.size ?? 0,
      width,
      height,
      ratio: pictureRatioOf(width, height) ?? '4:5',
      ...(says !== null && { says }),
      ...links.sign(`/p/${postId}/${version}/${number}.jpg`, PICTURE_LINK_SECONDS * 1000, holder),
    }
  })
}

/** A Post of pictures with music has the Reel made of them as its video. */
function linkVideo(call: PageCall): Answer {
  const { store, files } = call.service
  const asked = versionAsked(call)
  const { fileId } =
    store.find(versionFiles, { ...asked, kind: 'video' }) ??
    store.find(versionFiles, { ...asked, kind: 'reel' }) ??
    notFound()
  const holder = { pageId: call.page.id, personId: call.person.id }
  return ok({ download: files.link(fileId, HOUR_MS, holder) })
}

function listPictures(call: PageCall): Answer {
  const pictures = pictureLines(call, versionAsked(call))
  return pictures.length > 0 ? ok({ pictures }) : notFound()
}

function showPicture({ service, path }: OpenCall): Answer {
  const place = { postId: path('postId'), version: Number(path('version')), number: Number(path('number')) }
  const { fileId } = service.store.find(versionFiles, { ...place, kind: 'picture' }) ?? notFound()
  return { status: 200, file: service.files.pathOf(fileId), type: PICTURE_CONTENT_TYPE }
}

function showCover(call: PageCall): Answer {
  return versionPicture(call, 'cover', 1)
}

function showFrame(call: PageCall): Answer {
  return versionPicture(call, 'frame', Number(call.path('frame')))
}

function versionPicture(call: PageCall, kind: 'cover' | 'frame', number: number): Answer {
  const { store, files } = call.service
  const { fileId } = store.find(versionFiles, { ...versionAsked(call), kind, number }) ?? notFound()
  const { type } = files.find(fileId) ?? notFound()
  return { status: 200, file: files.pathOf(fileId), type }
}

function versionAsked({ service, page, path }: PageCall): VersionKey {
  return { postId: postOn(service.store, page.id, path('postId')).id, version: Number(path('version')) }
}
