import { readFile } from 'node:fs/promises'
import { extname, join, normalize, sep } from 'node:path'
import { tryDecodeUriPart } from '@vellora/records/core/decode-uri-part.ts'

/**
 * Stops new windows and links to other programs in the engine itself. The page's own policy adds to it.
 */
const POLICY = 'sandbox allow-scripts allow-same-origin allow-forms allow-modals allow-downloads'

const TYPES: Readonly<Record<string, string>> = {
  '.css': 'text/css; charset=utf-8',
  '.gif': 'image/gif',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json',
  '.mp3': 'audio/mpeg',
  '.mp4': 'video/mp4',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.wasm': 'application/wasm',
  '.webm': 'video/webm',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
}

/** Answers with the file of a folder that an address names; the folder itself is its "index.html". */
export async function answerWithFile(folder: string, address: string): Promise<Response> {
  const path = filePath(folder, new URL(address).pathname)
  const bytes = path && (await readFile(path).catch(() => undefined))
  if (!path || !bytes) return new Response(null, { status: 404 })
  const headers = new Headers({ 'cache-control': 'no-cache', 'x-content-type-options': 'nosniff' })
  headers.set('content-type', TYPES[extname(path)] ?? 'application/octet-stream')
  if (extname(path) === '.html') headers.set('content-security-policy', POLICY)
  return new Response(bytes, { headers })
}

function filePath(folder: string, pathname: string): string | undefined {
  const wanted = tryDecodeUriPart(pathname)
  if (wanted === undefined || wanted.includes('\0')) return undefined
  const path = normalize(join(folder, wanted.endsWith('/') ? `${wanted}index.html` : wanted))
  return path.startsWith(normalize(folder + sep)) ? path : undefined
}
