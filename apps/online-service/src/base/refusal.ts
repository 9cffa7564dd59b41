import type { FieldProblem } from '@vellora/records/core/parsed.ts'

type Checked<Value> =
  | { readonly ok: true; readonly value: Value }
  | { readonly ok: false; readonly problems: readonly (FieldProblem | string)[] }

/** A call that the service turns down; the frame answers with its status and body. */
export class Refusal extends Error {
  readonly status: number
  readonly body: Readonly<Record<string, unknown>>
  readonly headers: Readonly<Record<string, string>>

  constructor(status: number, body: Refusal['body'], headers: Refusal['headers'] = {}) {
    super(`refused with ${status}`)
    this.status = status
    this.body = body
    this.headers = headers
  }
}

export function refuse(status: number, error: string, facts: Readonly<Record<string, unknown>> = {}): never {
  throw new Refusal(status, { error, ...facts })
}

/** What the path or the body names is gone, or belongs to another Page. */
export function notFound(): never {
  refuse(404, 'not_found')
}

/** Turns a body down: by its fields, or in whole sentences. */
export function invalid(problems: readonly (FieldProblem | string)[]): never {
  refuse(400, 'invalid', { problems })
}

/** The clean value of a check or a reader of the records; a body that fails it is turned down. */
export function valid<Value>(checked: Checked<Value>): Value {
  return checked.ok ? checked.value : invalid(checked.problems)
}

export function tooMany(error: string, waitMs: number): never {
  const seconds = Math.max(1, Math.ceil(waitMs / 1000))
  throw new Refusal(429, { error }, { 'retry-after': String(seconds) })
}
