import { isPictureNumberText } from '../compositions/pictures/post-pictures.ts'
import { isRecordId } from '../core/record-id.ts'
import { mediaPathAt } from './manual-media.ts'

export const POST_VIDEO_HOST = 'post'
export const POST_PICTURE_HOST = 'post-picture'

export type PostVideoRequest = { readonly pageId: string; readonly postId: string; readonly version: number }
export type PostPictureRequest = PostVideoRequest & { readonly number: number }

const VERSION = /^[1-9]\d{0,5}$/
/** A player adds its attempt, so that the engine loads a video afresh. */
const ATTEMPT = /\?a=[1-9]\d{0,8}$/

export function postVideoAsked(address: string): PostVideoRequest | undefined {
  const parts = partsAt(address.replace(ATTEMPT, ''), POST_VIDEO_HOST)
  return parts.length === 3 ? versionNamed(parts) : undefined
}

export function postPictureAsked(address: string): PostPictureRequest | undefined {
  const parts = partsAt(address, POST_PICTURE_HOST)
  const version = parts.length === 4 ? versionNamed(parts) : undefined
  const [, , , number = ''] = parts
  return version && isPictureNumberText(number) ? { ...version, number: Number(number) } : undefined
}

function partsAt(address: string, host: string): readonly string[] {
  return mediaPathAt(address, host)?.split('/').slice(1) ?? []
}

function versionNamed([pageId, postId, version = '']: readonly string[]): PostVideoRequest | undefined {
  return isRecordId(pageId) && isRecordId(postId) && VERSION.test(version)
    ? { pageId, postId, version: Number(version) }
    : undefined
}
