import { type CheckResult, checkedFields, type FieldProblem, fieldsOf, trimmedText } from '../core/parsed.ts'
import { oneOf } from '../core/shape.ts'

/** What a Member may do on a Page, lowest first. */
export const ACCESS_ORDER = ['viewer', 'editor', 'manager'] as const
export type MemberAccess = (typeof ACCESS_ORDER)[number]
export const isMemberAccess = oneOf(ACCESS_ORDER)

export const CONNECT_CHANNELS_ACCESS = 'manager' satisfies MemberAccess

export const PAGE_NAME_MAX = 60

/** A character that does not show. The joiners and direction marks that names need are none. */
export const HIDDEN_CHARACTER = /[[\p{Cc}\p{Cf}]--[\u200C-\u200F\u061C]]/v
export const EVERY_HIDDEN_CHARACTER = new RegExp(HIDDEN_CHARACTER, 'gv')

const COLOUR_SHAPE = /^#[0-9a-f]{6}$/
const TIME_ZONE_MAX = 64
const TIME_ZONE_SHAPE = /^(?:UTC|[A-Z][A-Z0-9_+-]*(?:\/[A-Z0-9_+-]+){1,2})$/i
const FIXED_OFFSET_ZONE = /^(?:Etc\/(?!UTC$)|SystemV\/)/i

export type NewPage = { readonly name: string; readonly colour: string; readonly timeZone: string }
export type PageProblem = FieldProblem<keyof NewPage, 'required' | 'characters' | 'too_long' | 'invalid'>

export function accessAtLeast(access: unknown, needed: MemberAccess): boolean {
  return isMemberAccess(access) && ACCESS_ORDER.indexOf(access) >= ACCESS_ORDER.indexOf(needed)
}

export function hasHiddenCharacter(text: string): boolean {
  return HIDDEN_CHARACTER.test(text)
}

/** The time-zone database's own spelling of a typed zone. Zones of a fixed offset are refused. */
export function normalizeTimeZone(typed: unknown): string | undefined {
  const name = trimmedText(typed)
  if (name.length > TIME_ZONE_MAX || !TIME_ZONE_SHAPE.test(name) || FIXED_OFFSET_ZONE.test(name)) {
    return undefined
  }
  try {
    return new Intl.DateTimeFormat('en', { timeZone: name }).resolvedOptions().timeZone
  } catch {
    return undefined
  }
}

/** What is wrong with a trimmed name. */
export function pageNameProblem(name: string) {
  if (name === '') return 'required'
  if (hasHiddenCharacter(name)) return 'characters'
  return name.length > PAGE_NAME_MAX ? 'too_long' : undefined
}

/** What is wrong with a trimmed colour in lower case. */
export function pageColourProblem(colour: string) {
  if (colour === '') return 'required'
  return COLOUR_SHAPE.test(colour) ? undefined : 'invalid'
}

export function isPageColour(value: unknown): value is string {
  return typeof value === 'string' && pageColourProblem(value.toLowerCase()) === undefined
}

export function checkNewPage(typed: unknown): CheckResult<NewPage, PageProblem> {
  const fields = fieldsOf(typed)
  const name = trimmedText(fields.name)
  const colour = trimmedText(fields.colour).toLowerCase()
  const timeZone = normalizeTimeZone(fields.timeZone)
  const zoneTyped = trimmedText(fields.timeZone) !== ''
  return checkedFields(
    timeZone === undefined ? undefined : { name, colour, timeZone },
    ['name', pageNameProblem(name)],
    ['colour', pageColourProblem(colour)],
    ['timeZone', timeZone === undefined ? (zoneTyped ? 'invalid' : 'required') : undefined],
  )
}
