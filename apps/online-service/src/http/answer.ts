/** What a route answers with: a JSON body, bytes, a stored file (in ranges, when asked so) or nothing. */
export type Answer = {
  readonly status: number
  readonly json?: unknown
  readonly bytes?: Uint8Array | string
  readonly file?: string
  readonly type?: string
  readonly headers?: Readonly<Record<string, string>>
}

export function ok(json: unknown = {}): Answer {
  return { status: 200, json }
}

export function created(json: unknown): Answer {
  return { status: 201, json }
}

export function done(): Answer {
  return { status: 204 }
}

export function picture(bytes: Uint8Array, type: 'image/png' | 'image/jpeg'): Answer {
  return { status: 200, bytes, type }
}
