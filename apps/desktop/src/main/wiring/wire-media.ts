import { LIBRARY_MEDIA_HOST } from '@vellora/records/window/library-media.ts'
import { BUILD_MADE_HOST, buildMadeAsk, TRIAL_MADE_HOST } from '@vellora/records/window/made-media.ts'
import { POST_PICTURE_HOST, POST_VIDEO_HOST } from '@vellora/records/window/post-media.ts'
import { onlineAssetLink } from '../../library-cache/library-source.ts'
import { onlinePostPictures } from '../../post-media/post-pictures-source.ts'
import { onlinePostVideo } from '../../post-media/post-video-source.ts'
import { servePostDownload } from '../handlers/post-download.ts'
import { libraryMediaHandler, postPictureHandler, postVideoHandler } from '../media/linked-media.ts'
import { trialMadeHandler } from '../media/local-media.ts'
import { type MediaScheme, serveMediaScheme } from '../media/media-scheme.ts'
import type { WiringContext } from './context.ts'

export function wireMedia({ runtime, link, fetch, fromOnline, dataPath }: WiringContext): MediaScheme {
  const { serveMediaHost } = serveMediaScheme(runtime.scheme)
  const assetLinks = fromOnline(onlineAssetLink)
  const postVideo = fromOnline(onlinePostVideo)
  const postPictures = fromOnline(onlinePostPictures)

  serveMediaHost(TRIAL_MADE_HOST, trialMadeHandler(dataPath('Posts')))
  serveMediaHost(BUILD_MADE_HOST, trialMadeHandler(dataPath('Builds'), buildMadeAsk))
  if (assetLinks) serveMediaHost(LIBRARY_MEDIA_HOST, libraryMediaHandler(assetLinks, { fetch }))
  if (postVideo) serveMediaHost(POST_VIDEO_HOST, postVideoHandler(postVideo, { fetch }))
  if (postPictures) serveMediaHost(POST_PICTURE_HOST, postPictureHandler(postPictures, { fetch }))
  servePostDownload(
    link,
    runtime,
    assetLinks && postVideo && postPictures && { assetLinks, postVideo, postPictures },
  )
  return { serveMediaHost }
}
