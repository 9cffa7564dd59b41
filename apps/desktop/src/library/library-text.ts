import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { leavesOut, linksAsset, type PipelineLink } from '@vellora/records/library/library-use.ts'
import type { LibraryView, LibraryViewAsset } from '@vellora/records/library/library-view.ts'
import { failedAnswer, wordingOf } from '../base/worded-error.ts'
import { decodedText } from '../files/decoded-text.ts'
import { inScratchFolder } from '../files/work-folders.ts'
import type { AssetLinkSource, LibraryViewSource } from '../library-cache/library-source.ts'
import type { LibraryUpload } from '../library-cache/library-upload.ts'
import type { AssetActionsSource } from './asset-actions-source.ts'
import type { TextPreview, TextSaved, WordsPlace } from './window-calls.ts'

export const TEXT_PREVIEW_BYTES = 256 * 1024
const READ_TIMEOUT_MS = 30_000
const TOO_LONG = 'These words are longer than a text file Vellora can edit.'

export type TextReaderDeps = { readonly links: AssetLinkSource; readonly fetch: typeof fetch }

export type TextSaverDeps = {
  readonly library: LibraryViewSource
  readonly upload: Pick<LibraryUpload, 'uploadAsset'>
  readonly saveLinked: (pageId: string, pipelineId: string, linked: readonly PipelineLink[]) => Promise<void>
  readonly remove: AssetActionsSource['remove']
}

type TextFile = Pick<LibraryViewAsset, 'pageId' | 'folderId' | 'name' | 'type' | 'description'>

/** The start of a text Asset; null when it cannot be fetched. Only a failed link request throws. */
export async function readLibraryText(
  deps: TextReaderDeps,
  pageId: string,
  assetId: string,
): Promise<TextPreview | null> {
  const link = await deps.links.link(pageId, assetId)
  if (!link) return null
  const finished = new AbortController()
  try {
    const response = await deps.fetch(link.url, {
      headers: { range: `bytes=0-${TEXT_PREVIEW_BYTES - 1}` },
      signal: AbortSignal.any([finished.signal, AbortSignal.timeout(READ_TIMEOUT_MS)]),
    })
    return await previewOf(response)
  } catch {
    return null
  } finally {
    finished.abort()
  }
}

/**
 * An Asset's bytes never change, so edited words become a new Asset in the old one's place. When somebody else has
 * replaced or deleted that one meanwhile, nobody's words are lost: these become a file of their own.
 */
export async function saveLibraryText(
  deps: TextSaverDeps,
  pageId: string,
  assetId: string,
  text: string,
  otherwise: WordsPlace,
): Promise<TextSaved> {
  if (Buffer.byteLength(text) > TEXT_PREVIEW_BYTES) return failedAnswer(TOO_LONG)
  if (text === '') return failedAnswer('The Library holds no empty file. Type something, or delete the file.')
  try {
    const { assets, pipelines } = await deps.library.view(pageId)
    const old = assets.find(({ id }) => id === assetId)
    if (!old) {
      const file = { ...otherwise, pageId, type: 'document', description: '' } as const
      return { ok: true, assetId: await uploadText(deps.upload, file, text), oldKept: false, isApart: true }
    }
    // Only its start was shown: saving would drop the rest.
    if (old.size > TEXT_PREVIEW_BYTES) return failedAnswer(TOO_LONG)
    const newId = await uploadText(deps.upload, old, text)
    const linking = pipelines.filter(
      ({ linked }) => linksAsset(linked, assetId) || leavesOut(linked, assetId),
    )
    await relinkAll(deps, pageId, linking, { from: assetId, to: newId })
    const oldKept = await deps.remove(pageId, assetId).then(
      () => false,
      () => true,
    )
    return { ok: true, assetId: newId, oldKept }
  } catch (error) {
    return failedAnswer(wordingOf(error))
  }
}

async function previewOf({ status, headers, body }: Response): Promise<TextPreview | null> {
  if (status === 416) return { text: '', cut: false }
  if ((status !== 200 && status !== 206) || !body) return null
  const size = Number(
    /\/(\d+)$/.exec(headers.get('content-range') ?? '')?.[1] ?? headers.get('content-length'),
  )
  const chunks: Uint8Array[] = []
  let received = 0
  for await (const chunk of body) {
    chunks.push(chunk)
    received += chunk.length
    if (received >= TEXT_PREVIEW_BYTES) break
  }
  const bytes = Buffer.concat(chunks).subarray(0, TEXT_PREVIEW_BYTES)
  const cut = Math.max(size, received) > bytes.length
  return { text: decodedText(bytes, { isCut: cut }), cut }
}

async function uploadText(
  upload: TextSaverDeps['upload'],
  { pageId, folderId, name, type, description }: TextFile,
  text: string,
): Promise<string> {
  return inScratchFolder('vellora-text-', async scratch => {
    const file = join(scratch, 'words.txt')
    await writeFile(file, text)
    const asset = { pageId, folderId, name, type, file, ...(description !== '' && { description }) }
    return (await upload.uploadAsset(asset)).assetId
  })
}

/** All of the Pipelines link the new Asset, or none does and it is gone again: the next save starts from the old one. */
async function relinkAll(
  { saveLinked, remove }: TextSaverDeps,
  pageId: string,
  pipelines: LibraryView['pipelines'],
  { from, to }: { readonly from: string; readonly to: string },
): Promise<void> {
  const tried: (() => Promise<void>)[] = []
  try {
    for (const { id, linked } of pipelines) {
      tried.push(() => saveLinked(pageId, id, linked))
      await saveLinked(
        pageId,
        id,
        linked.map(link => relinked(link, from, to)),
      )
    }
  } catch (error) {
    const putBack = await Promise.allSettled(tried.map(undo => undo()))
    if (putBack.every(({ status }) => status === 'fulfilled')) await remove(pageId, to).catch(() => {})
    throw error
  }
}

function relinked(link: PipelineLink, from: string, to: string): PipelineLink {
  if (linksAsset([link], from)) return { assetId: to }
  return leavesOut([link], from) ? { leftOutAssetId: to } : link
}
