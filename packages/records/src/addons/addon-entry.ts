import {
  type Fields,
  isOneOf,
  isPositive,
  isRecord,
  isText,
  isTime,
  type ReadResult,
  unreadable,
} from '../core/parsed.ts'
import { readFields } from '../core/read-fields.ts'
import { wholeBetween } from '../core/shape.ts'
import { t } from '../core/words.ts'
import { type AddonDownload, readDownload } from './addon-download.ts'
import {
  type AddonLink,
  type AddonLogo,
  type AddonPart,
  readLinks,
  readLogo,
  readParts,
} from './addon-logo.ts'
import { type Fault, faultsOf, textWithin } from './entry-faults.ts'

const isScore = wholeBetween(1, 5)

/**
 * How a Member gets an Add-on: with Vellora, as a download, as a download for the graphics card, by signing in to
 * an outside tool, or by adding the tool's key.
 */
export const ADDON_KINDS = ['built_in', 'install', 'gpu', 'sign_in', 'key'] as const
export type AddonKind = (typeof ADDON_KINDS)[number]

/** The kinds of work that an Add-on can do in a Recipe. */
export const ADDON_STEPS = [
  'voice',
  'music_and_sound',
  'captions',
  'video_clips',
  'pictures',
  'editing',
  'motion',
  'three_d',
  'ideas',
] as const
export type AddonStep = (typeof ADDON_STEPS)[number]

/** The names are for `t`. */
export const ADDON_STEP_NAMES: Readonly<Record<AddonStep, string>> = {
  voice: 'Voice',
  music_and_sound: 'Music and sound',
  captions: 'Captions',
  video_clips: 'Video clips',
  pictures: 'Pictures',
  editing: 'Editing',
  motion: 'Motion',
  three_d: '3D',
  ideas: 'Ideas',
}

/** The speed of a score that names none. */
export const AVERAGE_SPEED = 3

const MAKES_MOST = 4
const MAKES_LONGEST = 90
const COST_KINDS = ['free', 'paid_per_use', 'sign_in'] as const
const GRAPHICS_NEEDS = ['none', 'vulkan', 'driver', 'card'] as const
const SCORERS = ['default', 'tavik'] as const

const ADDON_ID = /^[a-z0-9][a-z0-9-]{0,39}$/

/** How well an Add-on does a kind of work, each from 1 to 5. */
export type StepScore = {
  readonly step: AddonStep
  readonly quality: number
  readonly fit: number
  readonly speed?: number
  /** It only improves what another tool made, so it never makes a step by itself. */
  readonly improves?: true
}

/** One thing besides the built-in steps that can make a kind of step. */
export type AddonEntry = {
  readonly id: string
  readonly name: string
  readonly oneLine: string
  readonly about: string
  readonly makes: readonly string[]
  readonly kind: AddonKind
  /** The Tool Account that it works through. */
  readonly account: string | null
  readonly logo: AddonLogo
  readonly steps: readonly StepScore[]
  readonly scoresBy: (typeof SCORERS)[number]
  readonly cost: {
    readonly kind: (typeof COST_KINDS)[number]
    readonly price?: string
    readonly planNote?: string
  }
  readonly graphicsCard: { readonly need: (typeof GRAPHICS_NEEDS)[number]; readonly vramGb?: number }
  readonly download: AddonDownload | null
  readonly hebrew: boolean
  readonly version: string
  readonly status: { readonly state: 'listed' } | { readonly state: 'pulled'; readonly reason: string }
  readonly listedAt: string
  readonly links: readonly AddonLink[]
  readonly credit: string | null
  readonly parts: readonly AddonPart[]
  /** Of its download, in base64, made with the key that signs Vellora's updates. */
  readonly signature?: string
}

export type AddonCatalogue = {
  readonly entries: readonly AddonEntry[]
  /** How many of the given entries were not kept, and why. */
  readonly skipped: number
  readonly problems: readonly string[]
  readonly updatedAt: string | null
}

/** The catalogue as this Computer has it. */
export type CatalogueView = Pick<AddonCatalogue, 'entries' | 'updatedAt'> & {
  readonly fetchedAt: string
  /** Whether it is the copy kept on this Computer, and why the online service's was not used. */
  readonly fromCopy: boolean
  readonly why: string | null
}

/** Reads the whole catalogue; an entry that does not read is left out. */
export function readAddonCatalogue(value: unknown): ReadResult<AddonCatalogue> {
  if (!isRecord(value) || !Array.isArray(value.entries)) {
    return unreadable(t("The online service's answer does not list the Add-ons."))
  }
  const entries = new Map<string, AddonEntry>()
  const problems: string[] = []
  for (const item of value.entries) {
    const read = readAddonEntry(item)
    if (!read.ok) for (const problem of read.problems) problems.push(problem)
    else if (entries.has(read.value.id)) {
      problems.push(t('The entry {id} is listed twice.', { id: read.value.id }))
    } else entries.set(read.value.id, read.value)
  }
  const skipped = value.entries.length - entries.size
  const updatedAt = isTime(value.updatedAt) ? value.updatedAt : null
  return { ok: true, value: { entries: [...entries.values()], skipped, problems, updatedAt } }
}

/** Reads one entry, whole or not at all. */
export function readAddonEntry(value: unknown): ReadResult<AddonEntry> {
  if (!isRecord(value)) return unreadable(t('An entry of the Add-ons catalogue is not an object.'))
  const where = isAddonId(value.id) ? t('The entry {id}', { id: value.id }) : t('An entry')
  return readFields(addProblem => {
    const faultOfPart = (name: string) => faultsOf(t("{where}'s part {name}", { where, name }), addProblem)
    return readEntry(value, faultsOf(where, addProblem), faultOfPart)
  })
}

export function offeredAddons(entries: readonly AddonEntry[]): readonly AddonEntry[] {
  return entries.filter(({ status }) => status.state === 'listed')
}

/** Whether an Add-on is installed from a download. */
export function isDownload({ kind }: Pick<AddonEntry, 'kind'>): boolean {
  return kind === 'install' || kind === 'gpu'
}

/** Whether everything that an Add-on downloads can be checked. */
export function isPinned({ download }: Pick<AddonEntry, 'download'>): boolean {
  if (!download) return true
  const { files, pip } = download
  return (
    (files.length > 0 || pip !== undefined) &&
    files.every(({ url, sha256 }) => url !== null && sha256 !== null)
  )
}

export function isAddonId(value: unknown): value is string {
  return typeof value === 'string' && ADDON_ID.test(value)
}

export function addonSizeText(mb: number): string {
  const whole = Math.round(mb)
  return whole < 1000
    ? t('{megabytes} MB', { megabytes: Math.max(1, whole) })
    : t('{gigabytes} GB', { gigabytes: Math.round(mb / 10) / 100 })
}

function readEntry(value: Fields, fault: Fault, faultOfPart: (name: string) => Fault) {
  const { id, kind, account, hebrew, listedAt } = value
  const entry = {
    id: isAddonId(id) ? id : fault('An entry has no id (lower case letters, digits and hyphens).'),
    name: textWithin(60, value.name) ?? fault('{where} has no name of up to 60 characters.'),
    oneLine:
      textWithin(90, value.oneLine) ?? fault('{where} has no one-sentence line of up to 90 characters.'),
    about:
      textWithin(600, value.about) ??
      fault('{where} has no text of up to 600 characters about what it does.'),
    makes: readMakes(value.makes, fault),
    kind: isOneOf(ADDON_KINDS, kind)
      ? kind
      : fault('{where} is of a kind this version of Vellora does not know.'),
    account:
      account === null || isAddonId(account) ? account : fault('{where} names an account that is not an id.'),
    logo: readLogo(value.logo, fault),
    steps: readSteps(value.steps, fault),
    scoresBy: isOneOf(SCORERS, value.scoresBy)
      ? value.scoresBy
      : fault('{where} does not say whose scores it holds.'),
    cost: readCost(value.cost, fault),
    graphicsCard: readGraphicsNeed(value.graphicsCard, fault),
    download: value.download === null ? null : readDownload(value.download, fault),
    hebrew:
      typeof hebrew === 'boolean' ? hebrew : fault('{where} does not say whether it works with Hebrew.'),
    version: textWithin(60, value.version) ?? fault('{where} has no version.'),
    status: readStatus(value.status) ?? fault('{where} is not listed, and not pulled with a reason.'),
    listedAt: isTime(listedAt) ? listedAt : fault('{where} does not say when it was listed.'),
    links: readLinks(value.links, fault),
    credit:
      value.credit === null
        ? null
        : (textWithin(200, value.credit) ??
          fault('{where} has a credit line that is not text of up to 200 characters.')),
    parts: readParts(value.parts, fault, faultOfPart),
    ...(isText(value.signature) && { signature: value.signature }),
  }
  if ((kind === 'sign_in' || kind === 'key') && entry.account === null) {
    fault('{where} signs in or takes a key but names no account.')
  }
  if (kind === 'gpu' && entry.graphicsCard?.need !== 'card') {
    fault('{where} is for a graphics card but does not ask for one.')
  }
  if ((kind === 'install' || kind === 'gpu') && !entry.download) fault('{where} is a download but has none.')
  return entry
}

function readMakes(value: unknown, fault: Fault): readonly string[] {
  if (value === undefined) return []
  const items = Array.isArray(value) && value.length <= MAKES_MOST ? Array.from<unknown>(value) : undefined
  const makes = items?.flatMap(item => textWithin(MAKES_LONGEST, item) ?? [])
  if (items && makes?.length === items.length) return makes
  return (
    fault(
      "{where}'s examples of what it makes are not a list of up to {MAKES_MOST} phrases of up to {MAKES_LONGEST} characters.",
      { MAKES_MOST, MAKES_LONGEST },
    ) ?? []
  )
}

/** Reads the scores. One for a kind of step that this version does not know is passed over. */
function readSteps(value: unknown, fault: Fault): readonly StepScore[] {
  if (!Array.isArray(value)) return fault('{where} does not list its Recipe steps.') ?? []
  const scores = new Map<AddonStep, StepScore>()
  for (const item of Array.from<unknown>(value)) {
    if (!isRecord(item)) {
      fault('{where} has a step that is not an object.')
      continue
    }
    const { step, quality, fit, speed, improves } = item
    if (!isOneOf(ADDON_STEPS, step)) continue
    const values = { step: t(ADDON_STEP_NAMES[step]) }
    if (!isScore(quality) || !isScore(fit) || !(speed === undefined || isScore(speed))) {
      fault("{where}'s scores for {step} are not whole numbers from 1 to 5.", values)
    } else if (scores.has(step)) fault('{where} scores {step} twice.', values)
    else if (improves !== undefined && typeof improves !== 'boolean') {
      fault(
        "{where}'s scores for {step} do not say with yes or no whether they are for improving what exists.",
        values,
      )
    } else {
      scores.set(step, {
        step,
        quality,
        fit,
        ...(speed !== undefined && { speed }),
        ...(improves && { improves }),
      })
    }
  }
  return [...scores.values()]
}

function readCost(value: unknown, fault: Fault): AddonEntry['cost'] | undefined {
  if (!isRecord(value)) return fault('{where} has no cost.')
  const { kind } = value
  if (!isOneOf(COST_KINDS, kind)) {
    return fault("{where} has a cost that is not free, paid per use or on the Member's own plan.")
  }
  const price = textWithin(200, value.price)
  const planNote = textWithin(200, value.planNote)
  if (value.price !== undefined && price === undefined) {
    fault("{where}'s price is not text of up to 200 characters.")
  }
  if (value.planNote !== undefined && planNote === undefined) {
    fault("{where}'s paid-plan note is not text of up to 200 characters.")
  }
  if (kind === 'paid_per_use' && value.price === undefined) fault('{where} is paid but gives no price.')
  if (kind !== 'paid_per_use' && price !== undefined) {
    fault('{where} is {cost} but gives a price.', {
      cost: kind === 'free' ? t('free') : t("on the Member's own plan"),
    })
  }
  return { kind, ...(price !== undefined && { price }), ...(planNote !== undefined && { planNote }) }
}

function readGraphicsNeed(value: unknown, fault: Fault): AddonEntry['graphicsCard'] | undefined {
  if (!isRecord(value) || !isOneOf(GRAPHICS_NEEDS, value.need)) {
    return fault('{where} does not say what it needs of the graphics card.')
  }
  const { need, vramGb } = value
  if (isPositive(vramGb)) return { need, vramGb }
  return need === 'card' ? fault('{where} needs a graphics card but not how strong.') : { need }
}

function readStatus(value: unknown): AddonEntry['status'] | undefined {
  if (!isRecord(value)) return undefined
  const { state } = value
  if (state === 'listed') return { state }
  const reason = textWithin(300, value.reason)
  return state === 'pulled' && reason !== undefined ? { state, reason } : undefined
}
