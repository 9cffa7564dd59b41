import { readFile } from 'node:fs/promises'
import { extname } from 'node:path'
import { ownValue } from '@vellora/records/core/own-value.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import { readMediaConfirm, readMediaUpload } from '@vellora/records/steps/tools/higgsfield-plate.ts'
import { WordedError } from '../../../base/worded-error.ts'
import { usable } from '../../../runner/step-io.ts'
import type { McpConnection } from '../../../tool-accounts/mcp-client.ts'
import { callError } from '../../../tool-accounts/mcp-errors.ts'
import { failureText } from '../../../tool-accounts/sign-in-errors.ts'

type LibraryPicture = { readonly name: string; readonly file: string }
export type LibraryPictures = (signal: AbortSignal) => Promise<readonly LibraryPicture[]>

type HeroDeps = {
  readonly mcp: McpConnection
  readonly account: { readonly name: string }
  readonly pictures: LibraryPictures | undefined
  readonly recordNote: (note: string) => Promise<void>
  readonly signal: AbortSignal
}

const PICTURE_TYPES = {
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.webp': 'image/webp',
}

/** Uploads the Library picture of that name and returns its media id; without a usable one it leaves a note. */
export async function sendHeroPicture(reference: string, deps: HeroDeps): Promise<string | undefined> {
  const { mcp, pictures, recordNote, signal } = deps
  const picture = pictureNamed((await pictures?.(signal)) ?? [], reference)
  const extension = extname(picture?.file ?? '').toLowerCase()
  const type = ownValue(PICTURE_TYPES, extension)
  if (!picture || !type) {
    const why = picture
      ? 'it is not a PNG, JPEG or WebP picture'
      : "the Pipeline's Library has no picture by that name"
    await recordNote(
      `The plates with the hero were painted from their words, without the hero's picture "${reference}": ${why}. Add the hero's picture to the Library as "${reference}" so they look like the hero.`,
    )
    return undefined
  }
  const bytes = await readFile(picture.file)
  const { mediaId, uploadUrl, contentType } = usable(
    readMediaUpload(await mcp.callTool('media_upload', { filename: `hero${extension}`, content_type: type })),
  )
  await put(uploadUrl, bytes, contentType, deps)
  const confirmed = await mcp.callTool('media_confirm', { type: 'image', media_id: mediaId })
  return usable(readMediaConfirm(confirmed, mediaId))
}

function pictureNamed(pictures: readonly LibraryPicture[], wanted: string): LibraryPicture | undefined {
  const stem = (name: string) => name.replace(/\.[^.]*$/, '').toLowerCase()
  return (
    pictures.find(({ name }) => name === wanted) ?? pictures.find(({ name }) => stem(name) === stem(wanted))
  )
}

async function put(
  address: string,
  body: Uint8Array<ArrayBuffer>,
  type: string,
  { account: { name }, signal }: HeroDeps,
): Promise<void> {
  const headers = { 'Content-Type': type }
  const response = await fetch(address, { method: 'PUT', headers, body, redirect: 'manual', signal }).catch(
    (cause: unknown) => {
      const why = sentence(
        "Vellora could not send the hero's picture to {name}, so nothing was ordered. Check this computer's internet connection, then try again.",
        { name },
      )
      throw callError(why, false, { retryable: true, detail: failureText(cause), cause })
    },
  )
  await response.body?.cancel()
  if (response.ok) return
  throw new WordedError(
    sentence("{name} did not take the hero's picture (it answered {status}), so nothing was ordered.", {
      name,
      status: response.status,
    }),
  )
}
