/** Tag keys that no real record has, so that outside data can't be mistaken for encoded bytes. */
const BYTES = '\0bytes'
const NOTHING = '\0nothing'
const LINES = '\0lines'
/** How JSON writes the start of a tag key. */
const TAG_START = '"\\u0000'
const CHUNK = 0x8000
/** So that the page can scroll meanwhile. */
const MOST_UNZIPPED_IN_TASK = 500_000
const MOST_ITEMS_IN_LINE = 1000

/** Serialises a message between the main process and the window. Unlike JSON, keeps byte arrays and `undefined`. */
export function dataText(value: unknown): string {
  return JSON.stringify(needsPacking(value) ? packed(value) : value)
}

export function readDataText(text: string, linesBefore: readonly unknown[] = []): unknown {
  const value: unknown = JSON.parse(text)
  return text.includes(TAG_START) ? unpacked(value, linesBefore) : value
}

/**
 * As `dataText`, but the entries of a long list get lines of their own before the last, so that none takes long to
 * read.
 */
export function dataLines(value: unknown): readonly string[] {
  const lines: string[] = []
  const last = dataText(withoutLongLists(value, lines))
  return [...lines, last]
}

/** Reads each line in a task of its own, between which the page can scroll. */
export async function readDataLines(lines: readonly string[]): Promise<unknown> {
  const read: unknown[] = []
  for (const line of lines) {
    await scheduler.postTask(() => {})
    read.push(readDataText(line, read))
  }
  return read.at(-1)
}

function withoutLongLists(value: unknown, lines: string[]): unknown {
  if (Array.isArray(value) && value.length > MOST_ITEMS_IN_LINE) {
    const from = lines.length
    for (let at = 0; at < value.length; at += MOST_ITEMS_IN_LINE) {
      lines.push(dataText(value.slice(at, at + MOST_ITEMS_IN_LINE)))
    }
    return { [LINES]: [from, lines.length] }
  }
  const isPlain =
    typeof value === 'object' && value !== null && Object.getPrototypeOf(value) === Object.prototype
  if (!isPlain) return value
  return Object.fromEntries(
    Object.entries(value).map(([name, field]) => [name, withoutLongLists(field, lines)]),
  )
}

/** The text that was gzipped and written in base64. `Response.text()` would take three times as long. */
export async function unzippedText(zipped: string): Promise<string> {
  const { readable, writable } = new DecompressionStream('gzip')
  const text = joined(readable.pipeThrough(new TextDecoderStream()))
  await Promise.all([text, writeInPieces(zipped, writable.getWriter())])
  return text
}

/** What is written at once is also unzipped at once, however long that takes. */
async function writeInPieces(zipped: string, writer: WritableStreamDefaultWriter<BufferSource>) {
  // Four letters of base64 are three whole bytes, and CHUNK is a multiple of four.
  for (let at = 0; at < zipped.length; at += CHUNK) await writer.write(bytes(zipped.slice(at, at + CHUNK)))
  await writer.close()
}

async function joined(parts: ReadableStream<string>): Promise<string> {
  let text = ''
  let inThisTask = 0
  for await (const part of parts) {
    text += part
    inThisTask += part.length
    if (inThisTask < MOST_UNZIPPED_IN_TASK) continue
    inThisTask = 0
    await scheduler.postTask(() => {})
  }
  return text
}

/** Most messages are plain JSON, and copying a large one costs more than parsing it. */
function needsPacking(value: unknown): boolean {
  if (typeof value !== 'object' || value === null) return value === undefined
  return (
    value instanceof Uint8Array || value instanceof ArrayBuffer || Object.values(value).some(needsPacking)
  )
}

function packed(value: unknown): unknown {
  if (value === undefined) return { [NOTHING]: true }
  if (typeof value !== 'object' || value === null) return value
  if (value instanceof Uint8Array) return { [BYTES]: base64(value) }
  if (value instanceof ArrayBuffer) return { [BYTES]: base64(new Uint8Array(value)) }
  if (Array.isArray(value)) return value.map(packed)
  if (value instanceof Date) return value
  return Object.fromEntries(Object.entries(value).map(([name, field]) => [name, packed(field)]))
}

function unpacked(value: unknown, linesBefore: readonly unknown[]): unknown {
  if (typeof value !== 'object' || value === null) return value
  if (Array.isArray(value)) return value.map(item => unpacked(item, linesBefore))
  const entries = Object.entries(value)
  const [name, field] = entries.length === 1 ? (entries[0] ?? []) : []
  if (name === NOTHING) return undefined
  if (name === BYTES && typeof field === 'string') return bytes(field)
  if (name === LINES && Array.isArray(field)) return linesBefore.slice(...field).flat()
  return Object.fromEntries(entries.map(([key, each]) => [key, unpacked(each, linesBefore)]))
}

function base64(data: Uint8Array): string {
  let text = ''
  for (let at = 0; at < data.length; at += CHUNK) {
    text += String.fromCharCode(...data.subarray(at, at + CHUNK))
  }
  return btoa(text)
}

function bytes(text: string): Uint8Array<ArrayBuffer> {
  const letters = atob(text)
  const data = new Uint8Array(letters.length)
  // Many times faster than `Uint8Array.from`, which iterates.
  for (let at = 0; at < letters.length; at++) data[at] = letters.charCodeAt(at)
  return data
}
