/**
 * Builds the `vellora-media:` addresses of one version of a Post: its video, or one of its
 * pictures, told apart by number.
 */
export type VersionAsk = { readonly pageId: string; readonly postId: string; readonly version: number }

export function postVideoAddress({ pageId, postId, version }: VersionAsk): string {
  return `vellora-media://post/${pageId}/${postId}/${version}`
}

export function postPictureAddress({ pageId, postId, version }: VersionAsk, number: number): string {
  return `vellora-media://post-picture/${pageId}/${postId}/${version}/${number}`
}
