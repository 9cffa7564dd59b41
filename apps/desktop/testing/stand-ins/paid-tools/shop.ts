import type { Fields } from '@vellora/records/core/parsed.ts'
import type { Books } from './books.ts'
import type { MadeFile } from './goods.ts'

/**
 * What a call meets. `lost`, `late`, `twice` and `broken` come after its work, so that an order is charged; the others
 * come before it. `closed` is a 404, `signed_out` a 401.
 */
export type Fault =
  | 'lost'
  | 'late'
  | 'twice'
  | 'broken'
  | 'refused'
  | 'unpaid'
  | 'unoffered'
  | 'busy'
  | 'rate_limited'
  | 'closed'
  | 'signed_out'

/** What the played tools share. */
export type Shop = {
  readonly address: string
  readonly books: Books
  /** Puts a file up for download under an id, and returns its address. It is made when first asked for. */
  readonly offer: (id: string, file: MadeFile) => string
  readonly addressOf: (id: string) => string
  /** What was PUT to an upload address, by its id. */
  readonly uploads: ReadonlyMap<string, Buffer>
  /** Notes a call, and takes the fault that waits for it. */
  readonly arrives: (call: string) => Fault | undefined
}

/** A tool's MCP tools by name. Each returns its structured answer, or throws a `Refusal`. */
export type McpTools = Readonly<Record<string, (args: Fields) => unknown>>

export const LATE_MS = 1500
