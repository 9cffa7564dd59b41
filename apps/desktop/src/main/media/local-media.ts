import { createReadStream } from 'node:fs'
import { realpath, stat } from 'node:fs/promises'
import { join, sep } from 'node:path'
import { type MadeMediaRequest, playableTypeOf, trialMadeAsk } from '@vellora/records/window/made-media.ts'
import {
  type ManualMediaKind,
  manualMediaKindOf,
  manualStepPictureOf,
  manualStepPlayableOf,
} from '@vellora/records/window/manual-media.ts'
import { bareStatus, type MediaHandler, NO_SNIFF } from './media-scheme.ts'
import { pageAnswer } from './trial-page.ts'

/** Both ends included. */
export type ByteRange = { readonly start: number; readonly end: number }

type FoundPath = string | undefined | Promise<string | undefined>

/** The files of the Post that is open on the Manual making screen. */
export function manualMediaHandler(
  fileOf: (kind: ManualMediaKind) => FoundPath,
  stepPictureOf?: (step: string, number: number) => FoundPath,
  stepPlayedOf?: (step: string) => FoundPath,
): MediaHandler {
  async function find(address: string, kind: ManualMediaKind | undefined) {
    if (kind) return fileOf(kind)
    const played = manualStepPlayableOf(address)
    if (played !== undefined) return stepPlayedOf?.(played)
    const picture = manualStepPictureOf(address)
    return picture && stepPictureOf?.(picture.step, picture.number)
  }

  return async request => {
    const kind = manualMediaKindOf(request.url)
    const file = await regularFile(find(request.url, kind))
    return file ? fileAnswer(request, file, playableTypeOf(file.path) ?? 'image/jpeg') : bareStatus(404)
  }
}

/** The files under `folder`, which holds one folder for each id. */
export function trialMadeHandler(folder: string, read = trialMadeAsk): MediaHandler {
  return async request => {
    const asked = read(request.url)
    const file = asked && (await regularFile(pathInside(folder, asked)))
    if (!asked || !file) return bareStatus(404)
    return asked.isPage ? pageAnswer(request, file.path, file.size) : fileAnswer(request, file, asked.type)
  }
}

/** The first range of a Range header; `undefined` means the whole file. */
export function readRange(header: string | null, size: number): ByteRange | 'unsatisfiable' | undefined {
  const [, first, last] = /^bytes=(\d*)-(\d*)(?:,.*)?$/.exec(header?.trim() ?? '') ?? []
  if (!first && !last) return undefined
  if (!first) {
    const length = Math.min(Number(last), size)
    return length === 0 ? 'unsatisfiable' : { start: size - length, end: size - 1 }
  }
  const start = Number(first)
  if (start >= size) return 'unsatisfiable'
  const end = last ? Math.min(Number(last), size - 1) : size - 1
  return end < start ? undefined : { start, end }
}

type LocalFile = { readonly path: string; readonly size: number }

/** Real paths are compared, since a making may have left a symbolic link that leads out. */
async function pathInside(folder: string, { id, path }: MadeMediaRequest): Promise<string | undefined> {
  const own = await realpath(join(folder, id))
  const file = await realpath(join(own, path))
  return file.startsWith(own + sep) ? file : undefined
}

async function regularFile(found: Promise<string | undefined>): Promise<LocalFile | undefined> {
  try {
    const path = await found
    if (path === undefined) return undefined
    const facts = await stat(path)
    return facts.isFile() ? { path, size: facts.size } : undefined
  } catch {
    return undefined
  }
}

function fileAnswer(request: Request, { path, size }: LocalFile, type: string): Response {
  const range = readRange(request.headers.get('range'), size)
  if (range === 'unsatisfiable') {
    return new Response(null, { status: 416, headers: { 'Content-Range': `bytes */${size}` } })
  }
  const length = range ? range.end - range.start + 1 : size
  const hasBody = request.method !== 'HEAD' && length > 0
  return new Response(hasBody ? streamOf(createReadStream(path, range)) : null, {
    status: range ? 206 : 200,
    headers: {
      'Content-Type': type,
      'Content-Length': String(length),
      'Accept-Ranges': 'bytes',
      ...NO_SNIFF,
      ...(range && { 'Content-Range': `bytes ${range.start}-${range.end}/${size}` }),
    },
  })
}

function streamOf(file: AsyncIterable<Uint8Array>): ReadableStream<Uint8Array> {
  const chunks = file[Symbol.asyncIterator]()
  return new ReadableStream({
    async pull(stream) {
      const { done, value } = await chunks.next()
      if (done) stream.close()
      else stream.enqueue(value)
    },
    cancel: async () => void (await chunks.return?.()),
  })
}
