/*
 * Sorts the Add-on catalogue into the groups of its page and words the buttons, notes and
 * questions around them. Grouping first splits the offered entries into what the Member has and
 * what is still open, then applies the card check, the filter and the search to the open ones.
 * Remarks such as updates, limits and failed starts are drawn from the first half. The wording
 * functions take an entry with its standing or the names of the Pipelines that use it, and share
 * one phrase for the tool that steps in. All of it is computed from the arguments, with no state
 * kept between calls.
 */
import type { GraphicsCard } from '@vellora/records/accounts/graphics-card.ts'
import { entryWords } from '@vellora/records/actions/action-list.ts'
import {
  ADDON_STEP_NAMES,
  type AddonEntry,
  isDownload,
  offeredAddons,
} from '@vellora/records/addons/addon-entry.ts'
import { type RemovalStandIn, standInParts } from '@vellora/records/addons/addon-removal.ts'
import { type AddonUpdate, updateOf } from '@vellora/records/addons/addon-update.ts'
import {
  type AddonStanding,
  type AddonStandings,
  alwaysOn,
  type CardAction,
  type ComputerFacts,
  cardAction,
  standingOf,
} from '@vellora/records/addons/addons-page.ts'
import type { InstallBlock } from '@vellora/records/addons/install-limits.ts'
import { canRunHere, installBlockHere } from '@vellora/records/addons/routing/router-candidates.ts'
import { noToolWords } from '@vellora/records/addons/routing/stand-in.ts'
import { dayInZone } from '@vellora/records/core/calendar-days.ts'
import { nameInSentence } from '@vellora/records/core/joined-words.ts'
import { t, tn } from '@vellora/records/core/words.ts'

/** The catalogue, and how its entries stand on this Computer. */
export type AddonsHere = {
  readonly entries: readonly AddonEntry[]
  readonly standings: AddonStandings
  readonly computer: ComputerFacts
}

export type AddonFilter = 'all' | 'here' | 'account'
export type AddonAction = CardAction['action'] | 'update' | 'remove' | 'manage'
export type AddonRemark = { readonly entry: AddonEntry; readonly words: string }

export type AddonsPageGroups = {
  readonly ready: readonly AddonEntry[]
  readonly cards: readonly AddonEntry[]
  readonly newToday: readonly AddonEntry[]
  /**
   * Follows the filter but not the search, and is empty under `account`.
   */
  readonly needStrongerCard: readonly AddonEntry[]
  readonly pulledHere: readonly AddonEntry[]
  readonly limited: readonly AddonRemark[]
  readonly updates: readonly (AddonUpdate & { readonly entry: AddonEntry })[]
  readonly cannotStart: readonly AddonRemark[]
}

export type AddonCardButton = {
  readonly action: AddonAction
  readonly label: string
  readonly variant: 'primary' | 'secondary' | 'ghost'
}

export type RemoveAsk = Readonly<Record<'question' | 'detail' | 'confirm' | 'leave', string>>

type PageView = {
  readonly filter: AddonFilter
  readonly search: string
  /**
   * In epoch milliseconds; together with `zone` it settles which calendar day is today.
   */
  readonly now: number
  readonly zone: string
}

const FILTERS: Readonly<Record<AddonFilter, (entry: AddonEntry, here: AddonsHere) => boolean>> = {
  all: () => true,
  // Excludes just the downloads blocked for the system. One blocked for another reason still
  // passes and is shown with its explanation.
  here: (entry, here) => isDownload(entry) && !isForOtherSystem(entry, here),
  account: ({ account }) => account !== null,
}

const BLOCK_WORDS: Readonly<Record<InstallBlock, string>> = {
  other_system: 'Not for this Computer: it only comes for 64-bit Windows so far.',
  not_pinned: 'Not in this version of Vellora yet: it could not check that the right files arrive.',
  lacks_part: 'It needs a part that Vellora cannot get for this Computer yet.',
}

/**
 * An entry can be in several of the groups at once, for example in `ready`, `updates` and
 * `cannotStart`.
 */
export function addonsPageGroups(
  here: AddonsHere,
  { filter, search, now, zone }: PageView,
): AddonsPageGroups {
  const { entries, standings, computer } = here
  // Being ready is not enough: an entry that is blocked on this Computer counts as not had, and so
  // moves from `ready` to the open ones.
  const isHad = (entry: AddonEntry) =>
    standingOf(entry, standings).state === 'ready' && !installBlockHere(entry, here)
  const isKept = (entry: AddonEntry) => FILTERS[filter](entry, here)
  // On another system no graphics card would help, so the card says what would.
  const lacksCard = (entry: AddonEntry) => !canRunHere(entry, computer) && !isForOtherSystem(entry, here)
  const offered = offeredAddons(entries)
  const ready = offered.filter(isHad)
  // An Add-on that is always on has nothing to install and stays out, unless a block keeps it from
  // working here, which the page then has to tell.
  const open = offered.filter(entry => !isHad(entry) && (!alwaysOn(entry) || installBlockHere(entry, here)))
  const cards = open.filter(entry => !lacksCard(entry) && isKept(entry) && matches(entry, search))
  // Runs `find` over what the Member has. A falsy answer drops the entry, and any other is spread
  // beside it, so each remark brings its own fields.
  const ofReady = <Found>(find: (entry: AddonEntry, standing: ReadyStanding) => Found | false | undefined) =>
    ready.flatMap(entry => {
      const standing = standingOf(entry, standings)
      // `ready` holds nothing in another state; the check is there to narrow the type for `find`.
      const found = standing.state === 'ready' && find(entry, standing)
      return found ? [{ entry, ...found }] : []
    })

  return {
    ready,
    // What cannot be had here stands last.
    cards: [
      ...cards.filter(entry => !installBlockHere(entry, here)),
      ...cards.filter(entry => installBlockHere(entry, here)),
    ],
    newToday: listedToday(entries, now, zone).filter(entry => !lacksCard(entry)),
    needStrongerCard: filter === 'account' ? [] : open.filter(entry => lacksCard(entry) && isKept(entry)),
    pulledHere: entries.filter(entry => entry.status.state === 'pulled' && isHad(entry)),
    limited: ofReady(
      (entry, { blocked = [] }) => blocked.length > 0 && { words: limitWords(entry, blocked) },
    ),
    updates: ofReady((entry, { version }) => version !== undefined && updateOf(entry, version)),
    cannotStart: ofReady(
      (entry, { cannotStart }) => cannotStart && { words: cannotStartWords(entry, entries) },
    ),
  }
}

export function strongerCardNote(
  entries: readonly AddonEntry[],
  card: GraphicsCard | null,
): string | undefined {
  if (entries.length === 0) return undefined
  // Joined by semicolons because each part has a comma of its own, as in "Wan 2.2, 8 GB".
  const named = entries
    .map(({ name, graphicsCard }) => t('{name}, {vramGb} GB', { name, vramGb: graphicsCard.vramGb ?? 0 }))
    .join('; ')
  // Of a card that could not be read, nobody knows how strong it is.
  const isTooWeak = card?.vendor === 'nvidia' || card?.vendor === 'none'
  // A Computer known to have no card is grouped with a weak NVIDIA one. Another maker's card, or
  // one that was not read, gets the plain requirement.
  const need = isTooWeak ? t('a stronger graphics card than this Computer has') : t('an NVIDIA graphics card')
  return tn(
    entries.length,
    "1 more Add-on needs {need} ({named}), so it isn't offered here. It shows up on a Computer that can run it.",
    "{count} more Add-ons need {need} ({named}), so they aren't offered here. They show up on a Computer that can run them.",
    { need, named },
  )
}

/**
 * `undefined` means no button: while it is being installed or updated, when it is always on, or
 * when the entry has no first action to offer.
 */
export function addonCardButton(entry: AddonEntry, standing: AddonStanding): AddonCardButton | undefined {
  if (standing.state === 'working' || alwaysOn(entry)) return undefined
  if (standing.state === 'none') {
    const first = cardAction(entry)
    // The label is spread after `first` to replace its wording, while the action stays the same.
    return first && { ...first, ...(standing.closed && { label: t('Try again') }), variant: 'primary' }
  }
  if (standing.updating) return undefined
  return isDownload(entry)
    ? { action: 'remove', label: entryWords('remove_addon').button, variant: 'secondary' }
    : { action: 'manage', label: t('Manage account'), variant: 'ghost' }
}

/** Why an Add-on has no Install button here. */
export function installBlockWords(block: InstallBlock): string {
  return t(BLOCK_WORDS[block])
}

/** `has` is missing where it cannot be told. */
export function graphicsCardNeedWords(
  entry: AddonEntry,
  computer: ComputerFacts,
): { readonly headline: string; readonly has?: boolean; readonly note?: string } {
  const { name, graphicsCard } = entry
  // There is no default case, so under strict type checks a new kind of need does not compile
  // until it has words here.
  switch (graphicsCard.need) {
    case 'none':
      return { headline: t('Not needed') }
    case 'driver':
      return { headline: t('A graphics driver on Windows') }
    case 'card':
      // Without a reading of the card `has` is left out entirely, so that a caller can tell
      // "unknown" from "no".
      return {
        headline: t('NVIDIA, {gigabytes} GB or more', { gigabytes: graphicsCard.vramGb ?? 0 }),
        ...(computer.graphicsCard && { has: canRunHere(entry, computer) }),
      }
    case 'vulkan':
      // `vulkan` has three values: `null` leaves out both extras, `true` sets `has` alone, and
      // `false` adds the note on what is done instead.
      return {
        headline: t('Uses Vulkan when there is one'),
        ...(computer.vulkan !== null && { has: computer.vulkan }),
        ...(computer.vulkan === false && {
          note: t(
            "This Computer can't run {name}, so Vellora does this step the free FFmpeg way. It looks a little softer. No paid tool is used.",
            { name },
          ),
        }),
      }
  }
}

export function pulledAddonWords(
  entry: AddonEntry,
  pipelineNames: readonly string[],
  entries: readonly AddonEntry[],
): string {
  const stopped = t('Vellora stopped using it at once.')
  const stays = t('Its files stay on this Computer until you remove it.')
  if (pipelineNames.length === 0) return `${stopped} ${stays}`
  return tn(
    pipelineNames.length,
    '{stopped} 1 Pipeline used it ({names}) and now uses {standInWords}. {stays}',
    '{stopped} {count} Pipelines used it ({names}) and now use {standInWords}. {stays}',
    {
      stopped,
      stays,
      names: pipelineNames.map(nameInSentence).join(', '),
      standInWords: standInWords(standInParts(entry, entries)),
    },
  )
}

export function removeAddonAsk(
  entry: AddonEntry,
  pipelineNames: readonly string[],
  entries: readonly AddonEntry[],
): RemoveAsk {
  const pulled = entry.status.state === 'pulled'
  return removeAddonQuestion(entry.name, {
    usedBy: pipelineNames,
    pulled,
    standIn: standInParts(entry, entries),
  })
}

/**
 * Takes a name and finished parts in place of an entry and the catalogue, so it can also be asked
 * where those are not at hand.
 */
export function removeAddonQuestion(name: string, removal: Removal): RemoveAsk {
  const { button, leave } = entryWords('remove_addon')
  const question = t('Remove {name} from this Computer?', { name })
  return { question, detail: removalDetail(removal), confirm: button, leave }
}

type Removal = {
  readonly usedBy: readonly string[]
  readonly pulled: boolean
  readonly standIn: RemovalStandIn
}

type ReadyStanding = Extract<AddonStanding, { state: 'ready' }>

function removalDetail({ usedBy: pipelineNames, pulled, standIn }: Removal) {
  const names = pipelineNames.map(nameInSentence).join(', ')
  if (pipelineNames.length === 0) return t('No Pipeline uses it.')
  if (pulled) {
    return tn(
      pipelineNames.length,
      '1 Pipeline used it ({names}). Vellora already stopped using it, so removing it only frees the space.',
      '{count} Pipelines used it ({names}). Vellora already stopped using it, so removing it only frees the space.',
      { names },
    )
  }
  return tn(
    pipelineNames.length,
    '1 Pipeline uses it ({names}). Until you install it again, it uses {standIn}.',
    '{count} Pipelines use it ({names}). Until you install it again, they use {standIn}.',
    { names, standIn: standInWords(standIn) },
  )
}

/**
 * Gives for example "Kokoro voice (English only)", made to sit in the middle of a sentence.
 */
function standInWords({ uses, englishOnly }: RemovalStandIn): string {
  return englishOnly ? t('{uses} (English only)', { uses: t(uses) }) : t(uses)
}

function cannotStartWords(entry: AddonEntry, entries: readonly AddonEntry[]): string {
  const instead = t('Until it does, Vellora uses {standIn}.', {
    standIn: standInWords(standInParts(entry, entries)),
  })
  return `${noToolWords(entry.name, { kind: 'cannot_start' })} ${instead}`
}

function limitWords({ name }: AddonEntry, blocked: NonNullable<ReadyStanding['blocked']>): string {
  const steps = blocked.map(step => t(ADDON_STEP_NAMES[step])).join(', ')
  return t('Your {name} plan does not do these steps, so Vellora picks another tool for them: {steps}.', {
    name,
    steps,
  })
}

/**
 * Other blocks do not count here, so an entry with one of them can still be listed as needing a
 * stronger card.
 */
function isForOtherSystem(entry: AddonEntry, here: AddonsHere): boolean {
  return installBlockHere(entry, here) === 'other_system'
}

/** Every word must occur, in English or in the window's language. */
function matches({ name, oneLine, about, makes, steps }: AddonEntry, search: string): boolean {
  const texts = [name, oneLine, about, ...makes, ...steps.map(({ step }) => ADDON_STEP_NAMES[step])]
  // A search word holds no white space, so the line breaks keep it from matching across the end of
  // one text and the start of the next.
  const all = texts
    .flatMap(text => [text, t(text)])
    .join('\n')
    .toLowerCase()
  // Words may occur in any order and in different texts: "hebrew voice" can find one in the
  // description and the other in a step's name. A blank search or a trailing space gives an empty
  // word, which every text includes, so it hides nothing.
  return search
    .toLowerCase()
    .split(/\s+/)
    .every(word => all.includes(word))
}

/** On a catalogue's first day everything was listed today, and nothing is news. */
function listedToday(entries: readonly AddonEntry[], now: number, zone: string): readonly AddonEntry[] {
  // Days are compared in the given zone, so something listed late in the evening in UTC may
  // already belong to the next day.
  const today = dayInZone(now, zone)
  const listed = entries.filter(({ listedAt }) => dayInZone(listedAt, zone) === today)
  // The comparison comes before `offeredAddons`, against the whole catalogue. Filtered earlier, a
  // single entry that is not offered would make the lengths differ, and the first day would count
  // as news after all.
  return listed.length === entries.length ? [] : offeredAddons(listed)
}
