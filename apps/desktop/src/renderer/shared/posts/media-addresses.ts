import { LIBRARY_MEDIA_HOST, type LibraryMediaKind } from '@vellora/records/window/library-media.ts'
import { madeAddress, TRIAL_MADE_HOST } from '@vellora/records/window/made-media.ts'

export type VersionRef = { readonly pageId: string; readonly postId: string; readonly version: number }

export function postVideoAddress({ pageId, postId, version }: VersionRef): string {
  return `vellora-media://post/${pageId}/${postId}/${version}`
}

export function postPictureAddress({ pageId, postId, version }: VersionRef, number: number): string {
  return `vellora-media://post-picture/${pageId}/${postId}/${version}/${number}`
}

export function libraryFileAddress(pageId: string, assetId: string, kind: LibraryMediaKind): string {
  return `vellora-media://${LIBRARY_MEDIA_HOST}/${pageId}/${assetId}/${kind}`
}

/** `path` lies inside the test Post's folder and is written with "/". */
export function trialMadeAddress(postId: string, path: string): string {
  return madeAddress(TRIAL_MADE_HOST, postId, path)
}
