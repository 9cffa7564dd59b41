import { basename, dirname } from 'node:path'
import { assetTypeOfFileName } from '@vellora/records/library/asset-file-types.ts'
import type { PostVideoRequest } from '@vellora/records/window/post-media.ts'
import { remove } from '../../files/move-and-remove.ts'
import type { DownloadLink } from '../../library-cache/download-link.ts'
import type { AssetLinkSource } from '../../library-cache/library-source.ts'
import type { PostPicturesSource } from '../../post-media/post-pictures-source.ts'
import type { PostVideoSource } from '../../post-media/post-video-source.ts'
import type { DownloadProgress, SavedFiles } from '../../post-media/window-calls.ts'
import { asLongWork } from '../shell/long-work.ts'
import { refuse } from '../window-calls/arguments.ts'
import { fetchTo, fileNotRead } from './fetch-to-file.ts'
import { fileNameOf, freePath, splitExtension } from './saved-files.ts'

export type DownloadSources = {
  readonly postVideo: PostVideoSource
  readonly postPictures: PostPicturesSource
  readonly assetLinks: AssetLinkSource
}

export type SaveKind = 'video' | 'pictures' | 'asset'

/** The dialogs give `undefined` when they are closed. */
export type DownloadDeps = {
  readonly downloadsFolder: string
  readonly fetch: typeof fetch
  readonly chooseFile: (suggested: string, kind: SaveKind) => Promise<string | undefined>
  readonly chooseFolder: (suggested: string) => Promise<string | undefined>
  readonly showInFolder: (path: string) => void
  readonly onProgress: (progress: DownloadProgress) => void
}

export type PostDownloads = ReturnType<typeof postDownloads>

type Item = Pick<DownloadProgress, 'pageId' | 'id'>

/** Saves Posts and Library videos where the person chooses. */
export function postDownloads({ postVideo, postPictures, assetLinks }: DownloadSources, deps: DownloadDeps) {
  const underWay = new Map<string, AbortController>()
  const keyOf = ({ pageId, id }: Item) => `${pageId}/${id}`
  let lastSaved: string | undefined

  const choose = async (base: string, ending: string, kind: SaveKind) =>
    deps.chooseFile(await freePath(deps.downloadsFolder, base, ending), kind)

  /** `work` adds each file to `saved` once it is whole; a cancel removes them again. */
  async function cancellable(
    item: Item,
    work: (saved: string[], signal: AbortSignal) => Promise<void>,
  ): Promise<SavedFiles | null> {
    const download = new AbortController()
    const saved: string[] = []
    underWay.set(keyOf(item), download)
    try {
      await asLongWork('download', () => work(saved, download.signal))
    } catch (error) {
      if (!download.signal.aborted) throw error
      await Promise.all(saved.map(path => remove(path)))
      return null
    } finally {
      if (underWay.get(keyOf(item)) === download) underWay.delete(keyOf(item))
    }
    const [first = ''] = saved
    lastSaved = first
    return { count: saved.length, file: basename(first), folder: basename(dirname(first)) }
  }

  function saveItem(item: Item, { url }: DownloadLink, path: string | undefined) {
    if (!path) return null
    return cancellable(item, async (saved, signal) => {
      await fetchTo(deps.fetch, url, path, {
        signal,
        onBytes: (received, total) => deps.onProgress({ ...item, received, total }),
      })
      saved.push(path)
    })
  }

  return {
    async saveVideo(asked: PostVideoRequest, name: unknown) {
      const link = (await postVideo.link(asked)) ?? refuse('This Post has no video to save yet.')
      return saveItem(
        { pageId: asked.pageId, id: asked.postId },
        link,
        await choose(fileNameOf(name), '.mp4', 'video'),
      )
    },

    async saveAsset(pageId: string, id: string, name: string) {
      const isVideo = assetTypeOfFileName(name) === 'video'
      const { base, extension } = isVideo ? splitExtension(name) : { base: name, extension: '.mp4' }
      const link = (await assetLinks.link(pageId, id)) ?? refuse('This file is not in the Library any more.')
      return saveItem({ pageId, id }, link, await choose(fileNameOf(base), extension, 'asset'))
    },

    async savePictures(asked: PostVideoRequest, name: unknown) {
      const numbers = await postPictures.numbers(asked)
      const total = numbers.length
      if (total === 0) refuse('This Post has no pictures to save yet.')
      const base = fileNameOf(name)
      const place = await (total === 1
        ? choose(base, '.jpg', 'pictures')
        : deps.chooseFolder(deps.downloadsFolder))
      if (!place) return null
      const item = { pageId: asked.pageId, id: asked.postId }
      return cancellable(item, async (saved, signal) => {
        deps.onProgress({ ...item, received: 0, total })
        for (const number of numbers) {
          signal.throwIfAborted()
          const link = await postPictures.link({ ...asked, number })
          if (!link) throw fileNotRead()
          const path = total === 1 ? place : await freePath(place, `${base} ${saved.length + 1}`, '.jpg')
          await fetchTo(deps.fetch, link.url, path, { signal })
          saved.push(path)
          deps.onProgress({ ...item, received: saved.length, total })
        }
      })
    },

    cancel: (item: Item) => underWay.get(keyOf(item))?.abort(),

    showLast() {
      if (lastSaved) deps.showInFolder(lastSaved)
    },
  }
}
