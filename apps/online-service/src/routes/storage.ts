import type { IncomingMessage } from 'node:http'
import { finished } from 'node:stream/promises'
import { FILE_TABLES } from '../base/files.ts'
import { notFound, refuse } from '../base/refusal.ts'
import { SIGNING_TABLES } from '../base/signed-links.ts'
import { UPLOAD_TABLES } from '../base/uploads.ts'
import type { Answer } from '../http/answer.ts'
import type { Area, OpenCall } from '../http/route.ts'

/** What the signed links of uploads and downloads lead to. */
export const storageArea: Area = {
  routes: [
    { method: 'GET', path: '/storage/parts/{uploadId}', access: 'signed_link', answer: listParts },
    {
      method: 'PUT',
      path: '/storage/parts/{uploadId}/{partNumber}',
      access: 'signed_link',
      body: 'stream',
      answer: takePart,
    },
    { method: 'GET', path: '/storage/files/{fileId}', access: 'signed_link', answer: showFile },
  ],
  migrations: { area: 'storage', scripts: [FILE_TABLES + UPLOAD_TABLES + SIGNING_TABLES] },
  timePasses: ({ uploads }) => uploads.dropOld(),
}

function listParts({ service, path }: OpenCall): Answer {
  const received = service.uploads.receivedParts(path('uploadId')) ?? notFound()
  const parts = received.map(
    ({ partNumber, size, etag }) =>
      `<Part><PartNumber>${partNumber}</PartNumber><Size>${size}</Size><ETag>&quot;${etag}&quot;</ETag></Part>`,
  )
  const list = `<?xml version="1.0" encoding="UTF-8"?><ListPartsResult>${parts.join('')}</ListPartsResult>`
  return { status: 200, bytes: list, type: 'application/xml' }
}

async function takePart({ service, path, request }: OpenCall): Promise<Answer> {
  const { takePart } = service.uploads
  const part = await takePart(path('uploadId'), Number(path('partNumber')), request).catch(async error => {
    await readToEnd(request)
    throw error
  })
  if (!part) refuse(400, 'wrong_part')
  return { status: 200, headers: { etag: `"${part.etag}"` } }
}

/** An answer in the middle of a body may never reach the one who sends it. */
async function readToEnd(request: IncomingMessage): Promise<void> {
  request.resume()
  await finished(request).catch(() => {})
}

function showFile({ service, path }: OpenCall): Answer {
  const { id, type } = service.files.find(path('fileId')) ?? notFound()
  return { status: 200, file: service.files.pathOf(id), type }
}
