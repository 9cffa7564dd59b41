import { onlineLibraryView } from '../../library-cache/library-source.ts'
import type { LibraryUploadDeps } from '../../library-cache/library-upload.ts'
import type { PlatesLibrary } from '../../steps/media-steps/upload/save-plates.ts'

/** Where a handed-in Post's plates are saved. Few Posts have any, so the upload is loaded when one does. */
export function platesLibrary(online: LibraryUploadDeps): PlatesLibrary {
  const upload = async () =>
    (await import('../../library-cache/library-upload.ts')).onlineLibraryUpload(online)
  return {
    library: onlineLibraryView(online),
    upload: {
      makeFolder: async (pageId, name) => (await (await upload()).makeFolder(pageId, name))?.id,
      uploadAsset: async asset => (await upload()).uploadAsset(asset),
    },
  }
}
