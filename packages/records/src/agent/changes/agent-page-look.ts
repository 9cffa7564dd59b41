/*
 * Turns a request to change a Page's name, colour or both into a card, and words that change for
 * the agent and the record. The request is read and checked first, then compared with the Page as
 * it stands, so that the step keeps the old and new values of just the fields that differ. Cards
 * and steps that come back as unknown values are read through the same shapes before use. Removing
 * the logo shares the Page check but makes another kind of card.
 */
import { quoted } from '../../core/agent-quoted.ts'
import { fieldsOf, isAbsent, isNotBlank, unreadable } from '../../core/parsed.ts'
import { sameJson } from '../../core/same-json.ts'
import { by, ifGiven, type Read, readerOf } from '../../core/shape.ts'
import { isPageColour, PAGE_NAME_MAX } from '../../people/page.ts'
import {
  checkPageEdit,
  PAGE_COLOURS,
  type PageEdit,
  type PageSettings,
  pageEditProblemText,
  type SavedPage,
  samePageColour,
} from '../../people/page-settings.ts'
import {
  type ChangeEnd,
  type ChangeInputs,
  failedAnswer,
  leftAnswer,
  notShown,
  OTHER_PAGE,
  type PreparedCard,
  pressedAnswer,
  type ReadAsked,
  type RecordedPhase,
  readCardFrame,
  type ShownChange,
  stoppedAnswer,
  undoableLine,
} from './agent-change-frame.ts'
import type { LogoRemovalShown } from './agent-files.ts'
import type { CardKind } from './card-kind.ts'
import { readPutBack } from './change-put-back.ts'

export const PAGE_CHANGED_SINCE = 'Someone has changed the Page since, so Undo left it as it is.'

const CHANGE_PAGE = ['change_page'] as const
const COLOUR_NAMES = PAGE_COLOURS.map(({ name }) => name).join(', ')

/**
 * Colours are read into lower case because colourWords looks them up by exact match: #0B6B5F
 * becomes #0b6b5f, which is told as Teal.
 */
const readLook = readerOf({
  name: ifGiven(isPageName),
  colour: ifGiven(by(colour => (isPageColour(colour) ? colour.toLowerCase() : undefined))),
})
const readLooks = readerOf({ from: by(readLook), to: by(readLook) })
/** What changes of a Page's name and colour: both sides hold the same fields. */
export type PageStep = Read<typeof readLooks>
export type PageShown = ShownChange<'change_page'> & PageStep & { readonly pageName: string }

export type PageChangeAsked = { readonly action: 'change_page' } & PageEdit

/**
 * The functions that handle this kind of card, gathered for code that works with any CardKind.
 * Put-back data is read with readPageStep, so a step with uneven sides is refused there too.
 */
export const PAGE_CARDS: CardKind<PageShown, PageChangeAsked> = {
  readAsked: readPageChangeAsked,
  readShown: readPageShown,
  answer: pageChangeAgentAnswer,
  line: (card, { phase }, undoneAt) => pageChangeLine(card, phase, undoneAt),
  readPutBack: (value, card, stepsDone) => readPutBack(value, card, stepsDone, readPageStep),
}

/**
 * Answers undefined for another change's name, which differs from a refusal: a refusal carries
 * problems for the agent to correct.
 */
export function readPageChangeAsked(name: string, given: ChangeInputs): ReadAsked<PageChangeAsked> {
  if (name !== 'change_page') return undefined
  // Absent fields are left out rather than set to undefined, so the key count below tells whether
  // anything was asked. The values are still unchecked here; checkPageEdit judges them.
  const typed = {
    ...(!isAbsent(given.name) && { name: given.name }),
    ...(!isAbsent(given.colour) && { colour: colourOf(given.colour) }),
  }
  if (Object.keys(typed).length === 0) {
    return unreadable(
      `The change change_page takes name (the Page's new name), colour (one of ${COLOUR_NAMES}, or a #rrggbb), or both.`,
    )
  }
  const checked = checkPageEdit(typed)
  if (checked.ok) return { ok: true, value: { action: name, ...checked.value } }
  // A colour problem is reworded to list the names the agent may use, since colourOf accepts these
  // as well as codes.
  const problems = checked.problems.map(problem =>
    problem.field === 'colour'
      ? `Give colour as one of ${COLOUR_NAMES}, or a #rrggbb.`
      : pageEditProblemText(problem),
  )
  return { ok: false, problems }
}

/**
 * Compares the request with the Page as it is now and keeps only real differences. Asking for Cats
 * in #0b6b5f on a Page Bakery in #0B6B5F gives from { name: Bakery } and to { name: Cats }; the
 * colour drops out.
 */
export function preparePageChange(
  { action, name, colour }: PageChangeAsked,
  now: Pick<PageSettings, 'id' | 'name' | 'colour'>,
  pageId: string,
): PreparedCard<PageShown, { readonly step: PageStep }> {
  if (now.id !== pageId) return notShown(OTHER_PAGE)
  const isRenamed = name !== undefined && name !== now.name
  const isRecoloured = colour !== undefined && !samePageColour(colour, now.colour)
  if (!isRenamed && !isRecoloured) {
    return notShown(
      `The Page is ${quoted(now.name)} with that colour already: there is nothing to change.`,
      'shown',
    )
  }
  // Each pair of spreads uses the same condition, which keeps the fields equal on both sides, as
  // readPageStep demands. Spreading false adds nothing. The old colour is put in lower case to
  // match the form of the new one.
  const step = {
    from: { ...(isRenamed && { name: now.name }), ...(isRecoloured && { colour: now.colour.toLowerCase() }) },
    to: { ...(isRenamed && { name }), ...(isRecoloured && { colour }) },
  }
  // pageName is the name before the change, so the record can still say which Page it was after a
  // rename.
  return { ok: true, card: { action, pageId, pageName: now.name, ...step }, step }
}

export function prepareRemoveLogo(
  { id, name, logo }: Pick<PageSettings, 'id' | 'name' | 'logo'>,
  pageId: string,
): PreparedCard<LogoRemovalShown> {
  // The Page is checked before its logo, so a request for another Page never gets an answer about
  // this one's logo.
  if (id !== pageId) return notShown(OTHER_PAGE, 'shown or removed')
  return logo === null
    ? notShown('The Page has no logo, so there is nothing to remove: its tile shows its initials.', 'shown')
    : { ok: true, card: { action: 'remove_page_logo', pageId, what: { id: logo, name } } }
}

/**
 * Refuses a step that changes nothing or whose sides name different fields: with a colour only in
 * to, Undo would have no old colour to restore.
 */
export function readPageStep(value: unknown): PageStep | undefined {
  const step = readLooks(value)
  if (!step) return undefined
  const changed = Object.keys(step.from)
  return changed.length > 0 && sameJson(changed, Object.keys(step.to)) ? step : undefined
}

/**
 * The frame, the step and the name must all read; one bad part makes the whole card undefined.
 */
export function readPageShown(value: unknown): PageShown | undefined {
  const frame = readCardFrame(value, CHANGE_PAGE)
  const step = readPageStep(value)
  const { pageName } = fieldsOf(value)
  return frame && step && isPageName(pageName) ? { ...frame, pageName, ...step } : undefined
}

/** Whether a Page still has what a change gave it. */
export function pageStillAsLeft({ to }: PageStep, now: SavedPage): boolean {
  // Fields the change did not touch are ignored, so a later recolouring does not block undoing a
  // rename.
  return (
    (to.name === undefined || to.name === now.name) &&
    (to.colour === undefined || samePageColour(to.colour, now.colour))
  )
}

export function pageChangeAgentAnswer(
  card: PageShown,
  { outcome, problem }: Omit<ChangeEnd, 'done'>,
): string {
  const nothing = 'the Page was not changed'
  if (outcome === 'done') {
    return pressedAnswer(
      `Vellora ${lookChange(card)}, for every Member. Vellora's card shows it in the chat with Undo: say it in one short line at most, without the names again.`,
    )
  }
  if (outcome === 'stopped') return stoppedAnswer(nothing)
  return outcome === 'failed'
    ? failedAnswer('Vellora could not change the Page', problem)
    : leftAnswer(nothing)
}

/** The card's line in the record of changes, without the time. `undoneAt` is a clock time. */
export function pageChangeLine(card: PageShown, phase: RecordedPhase, undoneAt?: string): string {
  return undoableLine(`${lookChange(card)} (it was ${quoted(card.pageName)})`, phase, undoneAt)
}

/** A colour given by name, or else as it is. */
function colourOf(given: unknown): unknown {
  // What is not text goes through unchanged, so that checkPageEdit refuses it instead of this
  // lookup failing on trim.
  if (typeof given !== 'string') return given
  const colour = given.trim()
  const named = PAGE_COLOURS.find(({ name }) => name.toLowerCase() === colour.toLowerCase())
  return named?.colour ?? colour
}

function colourWords(colour: string | undefined): string | undefined {
  // A colour without a name is told by its code.
  return PAGE_COLOURS.find(known => known.colour === colour)?.name ?? colour
}

function lookChange({ from, to }: PageStep): string {
  const renamed =
    to.name !== undefined && `renamed the Page from ${quoted(from.name ?? '')} to ${quoted(to.name)}`
  const recoloured =
    to.colour !== undefined &&
    `changed its colour from ${colourWords(from.colour)} to ${colourWords(to.colour)}`
  // A part that did not change is false and is filtered out; with both changed, the two are joined
  // by "and".
  return [renamed, recoloured].filter(Boolean).join(' and ')
}

function isPageName(value: unknown): value is string {
  // Spreading counts code points, so an emoji that takes two UTF-16 units counts as one character
  // towards the limit.
  return isNotBlank(value) && [...value].length <= PAGE_NAME_MAX
}
