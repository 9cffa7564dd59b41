import { askClaude } from '../../agent-chat/claude-turn.ts'
import { systemClock } from '../../base/clock.ts'
import { onlineAssetActions } from '../../library/asset-actions-source.ts'
import { FILING_ASK_TIMEOUT_MS, type LibraryFiling, libraryFiling } from '../../library/library-filing.ts'
import { isWholeVideo, opensPicture } from '../../library/opens-media.ts'
import { onlineTakeBack } from '../../library/take-back-source.ts'
import { keptUploads } from '../../library-cache/kept-uploads.ts'
import { onlineAssetLink, onlineLibraryView } from '../../library-cache/library-source.ts'
import { DROP_WAITS_MS, onlineLibraryUpload } from '../../library-cache/library-upload.ts'
import { onlinePipelines } from '../../pipelines/pipelines-source.ts'
import { onlineMyPages } from '../../session/my-pages-source.ts'
import { libraryLoopback } from '../../session/online-address.ts'
import { serveAssetActions } from '../handlers/asset-actions.ts'
import { serveLibrary, serveLibraryText } from '../handlers/library.ts'
import { serveLibraryFiling } from '../handlers/library-filing.ts'
import type { WiringContext } from './context.ts'
import type { WiredAccounts } from './wire-accounts.ts'

/** Returns the filer of dropped files; `undefined` in a build without an online service. */
export function wireLibrary(context: WiringContext, { programs }: WiredAccounts): LibraryFiling | undefined {
  const { runtime, link, fetch, language, fromOnline, dataPath, dataFile } = context
  const storage = {
    fetch,
    allowLoopback: libraryLoopback(runtime.application.isPackaged, context.onlineOrigin),
  }

  const sources = fromOnline(online => ({ ...onlineMyPages(online), ...onlineLibraryView(online) }))
  const text = fromOnline(online => ({
    fetch,
    links: onlineAssetLink(online),
    library: onlineLibraryView(online),
    upload: onlineLibraryUpload({ ...online, ...storage }),
    saveLinked: onlinePipelines(online).saveLinked,
    remove: onlineAssetActions(online).remove,
  }))
  const filing = fromOnline(online =>
    libraryFiling({
      library: onlineLibraryView(online),
      upload: onlineLibraryUpload({
        ...online,
        ...storage,
        kept: keptUploads(dataFile('library-uploads.json')),
        waitsMs: DROP_WAITS_MS,
      }),
      ask: askClaude({
        workFolder: dataPath('agent-work'),
        programs,
        timeoutMs: FILING_ASK_TIMEOUT_MS,
        language,
      }),
      takeBack: onlineTakeBack(online),
      opensPicture,
      isWholeVideo,
      wait: systemClock.wait,
    }),
  )

  serveLibrary(link, sources, dataPath('Library pictures'))
  serveLibraryText(link, text)
  serveLibraryFiling(link, runtime, context.session, filing, context.applicationFolders)
  serveAssetActions(link, fromOnline(onlineAssetActions))
  return filing
}
