import { isText } from '@vellora/records/core/parsed.ts'

const MOST_ERRORS = 4

/** An error with its causes as one line for a log. */
export function describeFailure(error: unknown): string {
  if (!(error instanceof Error)) return 'something that was not an Error was thrown'
  return withCauses(error).map(describeOne).join(', caused by ').replace(/\s+/g, ' ')
}

function withCauses(error: Error): readonly Error[] {
  const errors = [error]
  let cause = error.cause
  while (cause instanceof Error && errors.length < MOST_ERRORS) {
    errors.push(cause)
    cause = cause.cause
  }
  return errors
}

function describeOne(error: Error): string {
  const code = 'code' in error ? error.code : undefined
  const detail = 'detail' in error ? error.detail : undefined
  const hasCode = typeof code === 'string' || typeof code === 'number'
  return `${error.name}${hasCode ? ` ${code}` : ''}: ${error.message}${isText(detail) ? ` (${detail})` : ''}`
}
