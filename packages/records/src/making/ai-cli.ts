const SESSION_ID = /^[A-Za-z0-9][A-Za-z0-9_-]{0,99}$/

/** Whether a value names a session of an AI Account; such a name can't be taken for an option. */
export function isSessionId(value: unknown): value is string {
  return typeof value === 'string' && SESSION_ID.test(value)
}
