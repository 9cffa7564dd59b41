import { fieldsOf, isOneOf, typedText } from '../core/parsed.ts'

export const HELP_SOURCES = ['help', 'getting_started', 'guide'] as const

const ENTRY_ID = /^[a-z0-9]+(?:-[a-z0-9]+)*$/

/** A screen and a part of it. */
const GUIDE_ID = /^[a-z0-9]+(?:-[a-z0-9]+)*\.[a-z0-9]+(?:-[a-z0-9]+)*$/

/** The Help entry that an answer came from. */
export type HelpSourceBlock = {
  readonly kind: 'help_source'
  readonly source: (typeof HELP_SOURCES)[number]
  readonly id: string
  /** The part of a screen that a Guide points at. */
  readonly target?: string
}

export function readHelpSource(value: unknown): HelpSourceBlock | undefined {
  const { kind, source, id, target } = fieldsOf(value)
  if (kind !== 'help_source' || !isOneOf(HELP_SOURCES, source)) return undefined
  const isId = (source === 'guide' ? GUIDE_ID : ENTRY_ID).test(typedText(id))
  const isTarget = typeof target === 'string' && GUIDE_ID.test(target)
  return typeof id === 'string' && isId ? { kind, source, id, ...(isTarget && { target }) } : undefined
}
