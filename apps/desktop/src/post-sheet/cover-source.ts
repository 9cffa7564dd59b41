import { checkCoverPicture } from '@vellora/records/posts/cover/cover-change.ts'
import { dataAddress } from '../base/data-address.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { onlineCalls } from '../session/online-calls.ts'

export type CoverSource = {
  readonly readCover: (pageId: string, postId: string, version: number, frame?: number) => Promise<string>
}

export function onlineCovers(deps: SourceDependencies): CoverSource {
  const online = onlineCalls(deps)
  return {
    async readCover(pageId, postId, version, frame) {
      const picture = frame === undefined ? 'cover' : `frames/${frame}`
      const { file } = await online.send({
        method: 'GET',
        path: `/pages/${pageId}/posts/${postId}/versions/${version}/${picture}`,
        readsFile: true,
        what: "read the Post's cover",
        forbidden: 'Only a Member of the Page can see its Posts',
        refusals: { 404: 'That picture is not there any more. Look at the Post again.' },
      })
      const bytes = file?.bytes ?? new Uint8Array()
      const type = checkCoverPicture(bytes)
      if (!type.ok)
        throw new LibraryCacheError('The online service sent something that is not a picture.', true)
      return dataAddress(type.value, bytes)
    },
  }
}
