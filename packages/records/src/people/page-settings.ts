import {
  type CheckResult,
  checkedFields,
  fieldsOf,
  isCount,
  isRecord,
  isText,
  isTime,
  type ReadResult,
  readEach,
  trimmedText,
  unreadable,
} from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { t } from '../core/words.ts'
import { isPageColour, PAGE_NAME_MAX, type PageProblem, pageColourProblem, pageNameProblem } from './page.ts'
import { readPageLogo } from './page-logo.ts'

/** The colours that a Page is offered; it may have any other. */
export const PAGE_COLOURS = [
  { name: 'Violet', colour: '#5b3fd9' },
  { name: 'Teal', colour: '#0b6b5f' },
  { name: 'Berry', colour: '#a8326b' },
  { name: 'Blue', colour: '#2449b8' },
  { name: 'Amber', colour: '#8a5300' },
  { name: 'Ink', colour: '#16131d' },
] as const

const COUNT_NAMES = ['members', 'channels', 'pipelines', 'posts', 'invitations', 'libraryBytes'] as const

export type Person = {
  readonly id: string
  readonly username: string
  readonly displayName: string
  readonly photo?: string
}

export type PageCounts = Readonly<Record<(typeof COUNT_NAMES)[number], number>>

export type PageSettings = {
  readonly id: string
  readonly name: string
  readonly colour: string
  readonly logo: string | null
  readonly timeZone: string
  readonly createdAt: string
  readonly createdBy: Person
  readonly managers: readonly Person[]
  readonly counts: PageCounts
}

/** A change of a Page's name, colour or both. */
export type PageEdit = { readonly name?: string; readonly colour?: string }
export type SavedPage = { readonly name: string; readonly colour: string }

export function samePageColour(first: string, second: string): boolean {
  return first.toLowerCase() === second.toLowerCase()
}

export function checkPageEdit(typed: unknown): CheckResult<PageEdit, PageProblem> {
  const fields = fieldsOf(typed)
  if (fields.name === undefined && fields.colour === undefined) {
    return checkedFields({}, ['name', 'required'], ['colour', 'required'])
  }
  const name = fields.name === undefined ? undefined : trimmedText(fields.name)
  const colour = fields.colour === undefined ? undefined : trimmedText(fields.colour).toLowerCase()
  return checkedFields(
    { ...(name !== undefined && { name }), ...(colour !== undefined && { colour }) },
    ['name', name === undefined ? undefined : pageNameProblem(name)],
    ['colour', colour === undefined ? undefined : pageColourProblem(colour)],
  )
}

export function pageEditProblemText({ field, rule }: PageProblem): string {
  if (field !== 'name') return t('Pick one of the colours.')
  if (rule === 'too_long') {
    return t("A Page's name can be at most {PAGE_NAME_MAX} characters.", { PAGE_NAME_MAX })
  }
  if (rule === 'characters') {
    return t("A Page's name can't hold a line break or a character that does not show.")
  }
  return t('Give the Page a name.')
}

export function readPerson(value: unknown): Person | undefined {
  if (!isRecord(value)) return undefined
  const { id, username, displayName, photo } = value
  if (!isRecordId(id) || !isText(username) || typeof displayName !== 'string') return undefined
  return { id, username, displayName, ...(isRecordId(photo) && { photo }) }
}

/** A Page's settings, held against the Page that was asked for. */
export function readPageSettings(body: unknown, askedId: string): ReadResult<PageSettings> {
  if (!isRecord(body)) {
    return unreadable(t("The online service's answer is not a Page's settings."))
  }
  const { name, colour, timeZone, createdAt } = body
  const own: string[] = []
  if (body.id !== askedId) {
    own.push(t('The online service answered with another Page than the one asked for.'))
  }
  if (!isText(name)) own.push(t('The Page has no name.'))
  if (!isPageColour(colour)) own.push(t('The Page has no colour.'))
  if (!isText(timeZone)) own.push(t('The Page has no time zone.'))
  if (!isTime(createdAt)) own.push(t('The Page has no time it was created.'))
  const createdBy = readPerson(body.createdBy)
  if (!createdBy) own.push(t('The Page does not say who created it.'))
  const managers = readManagers(body.managers)
  const counts = readCounts(body.counts)
  const problems = [...own, ...managers.problems, ...counts.problems]
  if (problems.length > 0 || !isText(name) || !isPageColour(colour)) return { ok: false, problems }
  if (!isText(timeZone) || !isTime(createdAt) || !createdBy) return { ok: false, problems }
  return {
    ok: true,
    value: {
      id: askedId,
      name,
      colour,
      logo: readPageLogo(body.logo),
      timeZone,
      createdAt,
      createdBy,
      managers: managers.values,
      counts: counts.value,
    },
  }
}

/** What the online service says a Page is called and coloured after an edit. */
export function readSavedPage(body: unknown, changedId: string): ReadResult<SavedPage> {
  if (!isRecord(body) || !isRecord(body.page)) {
    return unreadable(t("The online service's answer is not a Page."))
  }
  const { id, name, colour } = body.page
  if (id !== changedId) {
    return unreadable(t('The online service answered with another Page than the one changed.'))
  }
  if (!isText(name) || !isPageColour(colour)) {
    return unreadable(t("The online service's answer does not say what the Page's name and colour are now."))
  }
  return { ok: true, value: { name, colour } }
}

function readManagers(listed: unknown) {
  if (!Array.isArray(listed)) {
    return { values: [], problems: [t("The answer does not list the Page's Managers.")] }
  }
  if (listed.length === 0) return { values: [], problems: [t('The Page lists no Manager.')] }
  return readEach(listed, readPerson, value =>
    t('Manager {value} of the Page is not a person this app can show.', { value }),
  )
}

function readCounts(given: unknown) {
  const fields = fieldsOf(given)
  const value = { members: 0, channels: 0, pipelines: 0, posts: 0, invitations: 0, libraryBytes: 0 }
  const problems: string[] = []
  for (const key of COUNT_NAMES) {
    const count = fields[key]
    if (isCount(count)) value[key] = count
    else problems.push(t("The Page's count of {key} is not a number.", { key }))
  }
  return { value, problems }
}
