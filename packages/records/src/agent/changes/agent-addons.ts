/*
 * Prepares, reads back and words the agent's changes to Add-ons: install, update and remove. A
 * request is first read into an action and an id, then checked against the world, which gives
 * either a card for the Member to press or a sentence that tells the agent why none was shown.
 * Stored cards come back through readers that hold the same limits as the code that makes them, so
 * the two sides must change together. One rule on what can be undone is shared by the way back and
 * the record of changes.
 */
import type { GraphicsCard } from '../../accounts/graphics-card.ts'
import { type AddonEntry, isAddonId, isDownload, isPinned, offeredAddons } from '../../addons/addon-entry.ts'
import { standInParts } from '../../addons/addon-removal.ts'
import { updateOf } from '../../addons/addon-update.ts'
import { alwaysOn, type ComputerFacts, comesOnce } from '../../addons/addons-page.ts'
import { installBlock } from '../../addons/install-limits.ts'
import { type AddonInstalls, computerFromInstalls } from '../../addons/install-standings.ts'
import { canRunHere, UNKNOWN_COMPUTER } from '../../addons/routing/router-candidates.ts'
import { quoted } from '../../core/agent-quoted.ts'
import { ownValue } from '../../core/own-value.ts'
import { fieldsOf, firstRead, isBoolean, isPositive, trimmedText, unreadable } from '../../core/parsed.ts'
import { by, ifGiven, oneOf, onlyIf, type Read, readerOf, textUpTo, wholeListOf } from '../../core/shape.ts'
import { type AddonWorld, addonLine, isInstallable } from './addon-world.ts'
import {
  type ChangeEnd,
  type ChangeInputs,
  cardReaderOf,
  failedAnswer,
  isShownName,
  leftAnswer,
  notShown,
  type PreparedCard,
  pressedAnswer,
  type ReadAsked,
  type RecordedPhase,
  stoppedAnswer,
  undoableLine,
} from './agent-change-frame.ts'
import type { CardKind } from './card-kind.ts'
import { type ChangePutBack, readNoPutBack, readPutBack } from './change-put-back.ts'

export const ADDON_CHANGES = ['install_addon', 'update_addon', 'remove_addon'] as const
export type AddonChange = (typeof ADDON_CHANGES)[number]
export const isAddonChange = oneOf(ADDON_CHANGES)

/**
 * These limits bind the cards that are read back, so a card made with a longer name, more parts or
 * a larger size would not be readable later.
 */
const ONCE_NAME_MAX = 60
const ONCE_MAX = 3
const SIZE_MAX_MB = 10_000_000
const USED_BY_MAX = 50

const DONE_WORDS = { install_addon: 'installed', update_addon: 'updated', remove_addon: 'removed' } as const
const DO_WORDS = { install_addon: 'install', update_addon: 'update', remove_addon: 'remove' } as const

/**
 * One part that comes once with a download, such as Python or a shared base.
 */
const readSized = readerOf({ name: textUpTo(ONCE_NAME_MAX), mb: isSize })
/** What a press downloads; `mb` counts what comes once with it. */
const readDownload = readerOf({ mb: isSize, once: wholeListOf(readSized, ONCE_MAX) })

const readRemoval = readerOf({
  /** The Pipelines that use it. */
  usedBy: wholeListOf(onlyIf(isShownName), USED_BY_MAX),
  standIn: by(readerOf({ uses: isShownName, englishOnly: isBoolean })),
  pulled: isBoolean,
  /** Whether it can be installed again from here. */
  again: isBoolean,
})
export type AddonRemovalShown = Read<typeof readRemoval>

/**
 * Kept as plain fields, not as a reader, so that each kind of card can spread them among its own.
 */
const ADDON = { addon: by(readerOf({ id: isAddonId, name: isShownName })) }
const DOWNLOADS = { download: ifGiven(by(readDownload)) }
/**
 * Reads the download part alone, whatever the action; it gives the type for downloadOf and the
 * first check in readAddonShown.
 */
const readDownloads = readerOf(DOWNLOADS)
type Downloads = Read<typeof readDownloads>

const readInstallShown = cardReaderOf(['install_addon'], { ...ADDON, ...DOWNLOADS })
const readUpdateShown = cardReaderOf(['update_addon'], {
  ...ADDON,
  versions: by(readerOf({ from: isShownName, to: isShownName })),
  ...DOWNLOADS,
})
const readRemovalShown = cardReaderOf(['remove_addon'], { ...ADDON, remove: by(readRemoval) })

export type AddonShown = Read<typeof readInstallShown | typeof readUpdateShown | typeof readRemovalShown>

export type AddonChangeAsked = { readonly action: AddonChange; readonly addon: string }
/**
 * The single step to put back names only the Add-on; the card's action tells which way Undo goes.
 */
export type AddonStep = { readonly addonId: string }

/** Without a step, Undo has nothing to put back. */
type PreparedAddonChange = PreparedCard<AddonShown, { readonly step?: AddonStep }>

/**
 * Joins the functions for Add-on cards into the one form that a kind of card has: reading the
 * request, reading the card, answering the agent, writing the record line and reading the way
 * back.
 */
export const ADDON_CARDS: CardKind<AddonShown, AddonChangeAsked> = {
  readAsked: readAddonChangeAsked,
  readShown: readAddonShown,
  answer: addonChangeAgentAnswer,
  line: (card, { phase }, undoneAt) => addonChangeLine(card, phase, undoneAt),
  readPutBack: readAddonPutBack,
}

/**
 * Starts from the unknown Computer and fills in the graphics card, if one is given, and what is
 * already installed. Python and bases that are ready no longer count in a download's size.
 */
export function addonComputerOf(
  installs: Pick<AddonInstalls, 'pythonReady' | 'basesReady'>,
  graphicsCard: GraphicsCard | null = null,
): ComputerFacts {
  return computerFromInstalls(installs, { ...UNKNOWN_COMPUTER, graphicsCard })
}

/**
 * Gives undefined for a name that is not an Add-on change, and a problem in words for one that is
 * but has no usable id. Callers must keep these two apart.
 */
export function readAddonChangeAsked(name: string, given: ChangeInputs): ReadAsked<AddonChangeAsked> {
  if (!isAddonChange(name)) return undefined
  const addon = trimmedText(given.addon)
  // A missing id gets its own sentence, which also tells the agent to ask for one Add-on at a
  // time.
  if (addon === '') {
    return unreadable(
      `The change ${name} takes addon (the Add-on's id, from read_addons): one at a time, each with its own card.`,
    )
  }
  return isAddonId(addon)
    ? { ok: true, value: { action: name, addon } }
    : unreadable(
        'Give the Add-on by its id (lower case letters, digits and hyphens), as read_addons says it.',
      )
}

/** `usedBy` are the Pipelines that use an Add-on which is to be removed. */
export function prepareAddonChange(
  asked: AddonChangeAsked,
  world: AddonWorld,
  pageId: string,
  usedBy: readonly string[],
): PreparedAddonChange {
  const { action, addon: id } = asked
  const entry = world.entries.find(known => known.id === id)
  const installed = world.installs.installed.find(known => known.id === id)
  // The catalogue's name goes first; the installed one serves an Add-on that the catalogue no
  // longer has.
  const name = entry?.name ?? installed?.name ?? id
  const did = DONE_WORDS[action]
  // Being installed is enough to go on, so that an Add-on that has left the catalogue can still be
  // removed.
  if (!entry && !installed) {
    return notShown(
      `There is no Add-on with the id ${quoted(id)}: read_addons gives the Add-ons and their ids.`,
      `shown or ${did}`,
    )
  }
  // Checked before the action is looked at, as a waiting or running job may change whether the
  // Add-on is installed, and the card would then show a state that no longer holds.
  if (ownValue(world.installs.working, id)) {
    const agent = `${name} is being installed, updated or removed right now, or waits for its turn. Nothing was shown or ${did}: ask again once it is done.`
    return { ok: false, agent }
  }
  const common = { pageId, addon: { id, name } }
  if (action !== 'remove_addon') {
    return prepareDownload(action, common, entry, installed?.version, world.computer)
  }
  if (!installed) {
    return notShown(`${name} is not installed on this Computer, so there is nothing to remove.`, 'shown')
  }
  const remove = removalOf(entry, world, usedBy)
  // The step is there only when the Add-on can be installed again. Removing one that was pulled
  // gives again as false, and so a card without Undo.
  return { ok: true, card: { action, ...common, remove }, ...(remove.again && { step: { addonId: id } }) }
}

export function readAddonShown(value: unknown): AddonShown | undefined {
  // A wrong download spoils even a removal's card, which has no use for one.
  return (
    readDownloads(value) &&
    firstRead<AddonShown>([readInstallShown, readUpdateShown, readRemovalShown], value)
  )
}

/**
 * A card that cannot be undone accepts null and nothing else. For the others the step must name
 * the card's own Add-on; undefined means that the value does not fit the card.
 */
export function readAddonPutBack(
  value: unknown,
  card: AddonShown,
  stepsDone: number,
): ChangePutBack<AddonStep> | null | undefined {
  if (!isUndoable(card)) return readNoPutBack(value)
  return readPutBack(value, card, stepsDone, step => {
    const { addonId } = fieldsOf(step)
    // The step is built anew from the card, so other fields of the stored step do not come along.
    return addonId === card.addon.id ? { addonId: card.addon.id } : undefined
  })
}

/**
 * Words how a card ended for the agent. Every outcome but done says that nothing changed, so that
 * the agent does not report a change which was not made.
 */
export function addonChangeAgentAnswer(
  card: AddonShown,
  { outcome, problem }: Omit<ChangeEnd, 'done'>,
): string {
  const { action, addon } = card
  const nothing = `nothing was ${DONE_WORDS[action]}`
  switch (outcome) {
    case 'done':
      return pressedAnswer(`${doneForAgent(card)} Say it in one short line at most.`)
    case 'left':
      // The second text differs by action, as the removal card is declined with Keep it and the
      // downloads with Not now.
      return leftAnswer(nothing, action === 'remove_addon' ? 'Keep it' : 'Not now')
    case 'cancelled':
      return `The Member pressed Cancel while ${addon.name} was downloading: Vellora stopped, so ${nothing}. What was already downloaded is kept for next time. Do not ask again unless they do.`
    case 'stopped':
      return stoppedAnswer(nothing)
    case 'failed': {
      // A failed update leaves a working version behind, which the plain sentence for the other
      // actions would not tell.
      const standing =
        action === 'update_addon' ? 'The old version is still installed and works.' : 'Nothing was changed.'
      return failedAnswer(
        `Vellora could not ${DO_WORDS[action]} ${addon.name}`,
        problem,
        `${standing} The card says so.`,
      )
    }
  }
}

/** The card's line in the record of changes, without the time. `undoneAt` is a clock time. */
export function addonChangeLine(card: AddonShown, phase: RecordedPhase, undoneAt?: string): string {
  // An update to 1.10 gives: updated the Add-on TOOL to ⟦1.10⟧. It cannot be undone. Other cards
  // get their ending from the phase.
  const what = `${DONE_WORDS[card.action]} the Add-on ${card.addon.name} ${whereDone(card)}`
  return isUndoable(card) ? undoableLine(what, phase, undoneAt) : `${what}. It cannot be undone.`
}

/** All Add-ons as the agent reads them, with the ids that the changes take. */
export function addonsReadAnswer(world: AddonWorld): string {
  const { installed } = world.installs
  // Offered Add-ons leave out the pulled ones, which is why installed ones missing from this list
  // need a group of their own below.
  const offered = offeredAddons(world.entries)
  const downloads = offered.filter(isDownload)
  const here = downloads.filter(({ id }) => installed.some(addon => addon.id === id))
  const lines = (entries: readonly AddonEntry[]) => entries.map(entry => addonLine(entry, world))
  // These are given by name without their ids, since the changes refuse an Add-on that is not a
  // download.
  const others = offered.filter(entry => !isDownload(entry)).map(({ name }) => name)
  const groups: readonly (readonly [heading: string, lines: readonly string[]])[] = [
    ['Installed:', lines(here)],
    [
      'Installed, but Vellora no longer offers them (it stopped using them; remove_addon frees their space):',
      installed
        .filter(({ id }) => !offered.some(entry => entry.id === id))
        .map(({ id, name, version }) => {
          // The filter above leaves only what is not offered, so an entry that still exists here
          // was pulled; one without an entry is gone from the catalogue and gets no such remark.
          const isPulled = world.entries.some(entry => entry.id === id)
          return `- ${id}: ${name}, version ${quoted(version)}${isPulled ? ' (pulled from Add-ons)' : ''}`
        }),
    ],
    [
      'Downloads that can be installed (the size counts what comes once with it: Python, a shared base):',
      lines(downloads.filter(entry => !here.includes(entry))),
    ],
  ]
  const count = here.length === 0 ? 'Nothing is installed yet.' : `${here.length} installed.`
  // Each group opens with an empty line and its heading, and a group with no lines is dropped
  // whole, so the agent never reads an empty heading.
  return [
    `Vellora's Add-ons on this Computer (the Add-ons screen has the same). ${count} The ids are what install_addon, update_addon and remove_addon take.`,
    ...groups.flatMap(([heading, entries]) => (entries.length === 0 ? [] : ['', heading, ...entries])),
    ...(others.length === 0
      ? []
      : [
          '',
          `Not downloads (each is the Member's own to set up on the Add-ons or Connections screen; you never sign in or add a key): ${others.join(', ')}.`,
        ]),
  ].join('\n')
}

/**
 * Serves installs and updates, whose first checks are the same. The order matters: the entry must
 * exist before its status is read, and a pulled Add-on is refused with its reason before its kind
 * or version is looked at.
 */
function prepareDownload(
  action: 'install_addon' | 'update_addon',
  common: { readonly pageId: string; readonly addon: AddonShown['addon'] },
  entry: AddonEntry | undefined,
  installed: string | undefined,
  computer: ComputerFacts,
): PreparedAddonChange {
  const { id, name } = common.addon
  // Reached only for an Add-on that is installed but has left the catalogue, as an id unknown to
  // both was refused earlier.
  if (!entry) {
    const what = action === 'install_addon' ? 'install' : 'update to'
    return notShown(`Vellora's catalogue no longer lists ${name}, so there is nothing to ${what}.`, 'shown')
  }
  const { status } = entry
  if (status.state === 'pulled') {
    return notShown(
      `${name} was pulled from Add-ons (${quoted(status.reason)}), so it is not offered any more.`,
      'shown',
    )
  }
  if (!isDownload(entry)) {
    // What comes with Vellora must be told apart first, or the agent would send the Member to a
    // sign-in that does not exist.
    if (alwaysOn(entry)) return notShown(`${name} comes with Vellora: there is nothing to install.`, 'shown')
    const agent = `${name} is not a download: it needs the Member's own sign-in or key.`
    return { ok: false, agent, refuse: 'sign_in_tool_account' }
  }
  // Either an object with a download or an empty one, so spreading it into a card leaves the field
  // out when there is nothing to download.
  const download = downloadOf(entry, computer)
  if (action === 'install_addon') {
    // No reason means that the install may be shown; its step is what lets Undo remove the Add-on
    // again.
    const why = installRefusal(entry, installed, computer)
    return why === undefined
      ? { ok: true, card: { action, ...common, ...download }, step: { addonId: id } }
      : notShown(why, 'shown')
  }
  if (installed === undefined) {
    return notShown(
      `${name} is not installed on this Computer, so there is nothing to update: ask for install_addon to install it.`,
      'shown',
    )
  }
  // Without a newer version there is nothing to show. With one, as from 1.9 to 1.10, the card
  // carries both versions but no step, because an update has no way back.
  const versions = updateOf(entry, installed)
  return versions
    ? { ok: true, card: { action, ...common, versions, ...download } }
    : notShown(
        `${name} is up to date: this Computer has version ${quoted(installed)}, the one Vellora offers.`,
        'shown',
      )
}

function removalOf(
  entry: AddonEntry | undefined,
  { entries, computer }: AddonWorld,
  usedBy: readonly string[],
): AddonRemovalShown {
  return {
    usedBy: usedBy.slice(0, USED_BY_MAX),
    standIn: entry ? standInParts(entry, entries) : { uses: 'the free Built-in way', englishOnly: false },
    pulled: entry?.status.state === 'pulled',
    again: entry !== undefined && isInstallable(entry, computer),
  }
}

/**
 * Gives the first reason against an install, or undefined when there is none. An installed Add-on
 * comes first, so that the agent is pointed to an update and not told about the download or the
 * graphics card.
 */
function installRefusal(
  entry: AddonEntry,
  version: string | undefined,
  computer: ComputerFacts,
): string | undefined {
  const { name, download } = entry
  if (version !== undefined) {
    const newer = updateOf(entry, version) ? ' A newer version is ready: ask for update_addon.' : ''
    return `${name} is already installed on this Computer (version ${quoted(version)}).${newer}`
  }
  const block = installBlock(entry, computer.limits)
  if (block === 'other_system')
    return `${name} cannot be installed here: it only comes for 64-bit Windows so far.`
  // The other system was answered just above, so any block that is left here counts as a download
  // that is not ready.
  if (!download || block || !isPinned(entry))
    return `${name} cannot be installed yet: its download is not ready.`
  return canRunHere(entry, computer)
    ? undefined
    : `This Computer's graphics card cannot run ${name}, so the Add-ons screen does not offer it, and Vellora does that step the free way.`
}

function downloadOf({ download }: AddonEntry, computer: ComputerFacts): Downloads {
  if (!download) return {}
  // Only the name and size are kept, which is all that a card's reader asks of a part.
  const once = comesOnce(download, computer).map(({ name, mb }) => ({ name, mb }))
  // The sum starts from the Add-on's own size: 5 MB and 13.3 MB that come once make 18.3.
  const mb = once.reduce((sum, part) => sum + part.mb, download.mb)
  // A size of 0 must leave the field out, since the reader takes only positive sizes and would
  // refuse the whole card.
  return mb > 0 ? { download: { mb, once } } : {}
}

/** Whether Undo can put a card back. An update never is, nor the removal of what is no longer offered. */
function isUndoable(card: AddonShown): boolean {
  return card.action === 'install_addon' || (card.action === 'remove_addon' && card.remove.again)
}

/**
 * Zero, negative numbers and what is not a number fail, and so does a size above the limit.
 */
function isSize(value: unknown): value is number {
  return isPositive(value) && value <= SIZE_MAX_MB
}

/**
 * The end of the sentence in the record; only an update names a version, quoted because the agent
 * may read it.
 */
function whereDone(card: AddonShown): string {
  if (card.action === 'update_addon') return `to ${quoted(card.versions.to)}`
  return card.action === 'install_addon' ? 'on this Computer' : 'from this Computer'
}

/**
 * Tells the agent what was done and whether the card offers Undo. These words must agree with
 * isUndoable, or the agent would promise a way back that the card does not have.
 */
function doneForAgent(card: AddonShown): string {
  const { name } = card.addon
  switch (card.action) {
    case 'install_addon':
      return `Vellora installed ${name} on this Computer. Vellora can use it in new Recipes now. Vellora's card shows it in the chat with Undo, which removes it again.`
    case 'update_addon':
      return `Vellora updated ${name} to version ${quoted(card.versions.to)}. Vellora's card shows it in the chat; an update cannot be undone.`
    case 'remove_addon': {
      const { usedBy, again } = card.remove
      const used =
        usedBy.length === 0
          ? ''
          : ` The Pipelines that used it use their free Stand-in now (${usedBy.map(quoted).join(', ')}).`
      const undo = again
        ? ' with Undo, which installs it again'
        : ', and it cannot be installed again from here'
      return `Vellora removed ${name} from this Computer.${used} Vellora's card shows it in the chat${undo}.`
    }
  }
}
