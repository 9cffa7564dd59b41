import {
  type CheckResult,
  checkedFields,
  fieldsOf,
  isCount,
  isRecord,
  isString,
  isText,
  isTime,
  type ReadResult,
  readList,
  trimmedText,
  unreadable,
} from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import {
  by,
  needs,
  oneOf,
  optional,
  orElse,
  type Read,
  readerOf,
  resultReaderFor,
  resultReaderOf,
  within,
} from '../core/shape.ts'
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

export const readPerson = readerOf({
  id: isRecordId,
  username: isText,
  displayName: isString,
  photo: optional(isRecordId),
})
export type Person = Read<typeof readPerson>

const readCounts = resultReaderOf({
  members: countOf('members'),
  channels: countOf('channels'),
  pipelines: countOf('pipelines'),
  posts: countOf('posts'),
  invitations: countOf('invitations'),
  libraryBytes: countOf('libraryBytes'),
})
export type PageCounts = Read<typeof readCounts>

/** A Page's settings, held against the Page that was asked for. */
export const readPageSettings = resultReaderFor(
  (pageId: string) => ({
    id: needs(oneOf([pageId]), () =>
      t('The online service answered with another Page than the one asked for.'),
    ),
    name: needs(isText, () => t('The Page has no name.')),
    colour: needs(isPageColour, () => t('The Page has no colour.')),
    logo: orElse(by(readPageLogo), null),
    timeZone: needs(isText, () => t('The Page has no time zone.')),
    createdAt: needs(isTime, () => t('The Page has no time it was created.')),
    createdBy: needs(by(readPerson), () => t('The Page does not say who created it.')),
    managers: within(readManagers),
    counts: within(readCounts),
  }),
  () => t("The online service's answer is not a Page's settings."),
)
export type PageSettings = Read<typeof readPageSettings>

/** A change of a Page's name, colour or both. */
export type PageEdit = { readonly name?: string; readonly colour?: string }
const readSaved = readerOf({ name: isText, colour: isPageColour })
export type SavedPage = Read<typeof readSaved>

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
    return t("A Page's name can be at most {most} characters.", { most: PAGE_NAME_MAX })
  }
  if (rule === 'characters') {
    return t("A Page's name can't hold a line break or a character that does not show.")
  }
  return t('Give the Page a name.')
}

/** What the online service says a Page is called and coloured after an edit. */
export function readSavedPage(body: unknown, changedId: string): ReadResult<SavedPage> {
  const { page } = fieldsOf(body)
  if (!isRecord(page)) return unreadable(t("The online service's answer is not a Page."))
  if (page.id !== changedId) {
    return unreadable(t('The online service answered with another Page than the one changed.'))
  }
  const saved = readSaved(page)
  return saved
    ? { ok: true, value: saved }
    : unreadable(t("The online service's answer does not say what the Page's name and colour are now."))
}

function readManagers(listed: unknown): ReadResult<readonly Person[]> {
  if (!Array.isArray(listed)) return unreadable(t("The answer does not list the Page's Managers."))
  if (listed.length === 0) return unreadable(t('The Page lists no Manager.'))
  return readList(listed, readPerson, value =>
    t('Manager {number} of the Page is not a person this app can show.', { number: value }),
  )
}

function countOf(key: string) {
  return needs(isCount, () => t("The Page's count of {key} is not a number.", { key }))
}
