/*
 * Turns unknown values from an Add-on entry into typed logos, links and outside projects. The
 * readers report what is wrong through the `fault` callback they are given and hand back its
 * result in place of a value. Lists lose just their faulty items, while a logo stands or falls
 * with its tile. `readParts` goes through `readLogo`, which goes through `readTile`, so a part is
 * kept only when its tile can be drawn.
 */
import { type Fields, isOneOf, isRecord } from '../core/parsed.ts'
import { isTextColour } from '../text-style/text-look.ts'
import { type Fault, textWithin } from './entry-faults.ts'

/**
 * After the host and an optional port, more text must begin with a slash, so a query straight
 * after the host is refused. Spaces, quotes and angle brackets are refused too.
 */
const HTTPS_ADDRESS = /^https:\/\/[a-z0-9][a-z0-9.-]*(?::\d{1,5})?(?:\/[^\s"'<>]*)?$/i
/**
 * A bare name of 1 to 80 lower-case characters. It cannot hold a slash, so it cannot point into
 * another folder.
 */
const PICTURE_FILE = /^[a-z0-9][a-z0-9._-]{0,79}$/

/**
 * One list serves both the type of `fit` and the check in `readTile`, so the two cannot drift
 * apart.
 */
const FITS = ['fill', 'contain'] as const

/** The tile of an Add-on: a picture that ships with the window, or letters on a colour. */
export type AddonLogo = Tile & {
  readonly href?: string
  /** On which terms the mark may be shown. */
  readonly terms?: string
}

type Tile =
  | {
      readonly kind: 'file'
      readonly file: string
      readonly fit: (typeof FITS)[number]
      readonly background: string
    }
  | { readonly kind: 'letters'; readonly letters: string; readonly colour: string }

export type AddonLink = { readonly label: string; readonly url: string }

/** An outside project that an Add-on brings with it. */
export type AddonPart = { readonly name: string; readonly logo: AddonLogo; readonly url: string }

export function isHttps(value: unknown): value is string {
  return typeof value === 'string' && value.length <= 300 && HTTPS_ADDRESS.test(value)
}

/**
 * A bad link or bad terms are reported, but do not cost the Add-on its logo; without a tile there
 * is no logo at all.
 */
export function readLogo(value: unknown, fault: Fault): AddonLogo | undefined {
  if (!isRecord(value)) return fault('{where} has no logo.')
  const href =
    value.href === undefined || isHttps(value.href)
      ? value.href
      : fault("{where}'s logo link is not an https address.")
  const terms =
    value.terms === undefined
      ? undefined
      : (textWithin(300, value.terms) ?? fault("{where}'s logo terms are not text of up to 300 characters."))
  const tile = readTile(value, fault)
  // Absent extras are left out as keys instead of being set to undefined.
  return tile && { ...tile, ...(href !== undefined && { href }), ...(terms !== undefined && { terms }) }
}

export function readLinks(value: unknown, fault: Fault): readonly AddonLink[] {
  if (!Array.isArray(value)) return fault('{where} does not list its links.') ?? []
  // `Array.from` turns holes in a sparse array into undefined, so they are reported as well;
  // `flatMap` alone would skip them.
  return Array.from<unknown>(value).flatMap(item => {
    const label = isRecord(item) ? textWithin(80, item.label) : undefined
    if (isRecord(item) && label !== undefined && isHttps(item.url)) return { label, url: item.url }
    return fault('{where} has a link without a name or an https address.') ?? []
  })
}

/** Reads the outside projects; a part's logo faults are told with the part's name. */
export function readParts(
  value: unknown,
  fault: Fault,
  faultOfPart: (name: string) => Fault,
): readonly AddonPart[] {
  if (!Array.isArray(value)) return fault('{where} does not list its parts.') ?? []
  return Array.from<unknown>(value).flatMap(item => {
    const name = isRecord(item) ? textWithin(80, item.name) : undefined
    // `isRecord` is asked again because a defined `name` does not tell the compiler that `item` is
    // a record.
    if (!isRecord(item) || name === undefined || !isHttps(item.url)) {
      return fault('{where} has a part without a name or an https address.') ?? []
    }
    // The name has to be read first, since the logo's faults are told with it.
    const logo = readLogo(item.logo, faultOfPart(name))
    return logo ? { name, logo, url: item.url } : []
  })
}

/**
 * Builds a new object from the checked fields alone, so unknown fields of the input do not travel
 * on.
 */
function readTile(value: Fields, fault: Fault): Tile | undefined {
  const { kind, file, fit, background, colour } = value
  if (kind === 'file') {
    if (typeof file !== 'string' || !PICTURE_FILE.test(file)) {
      return fault("{where}'s logo file is not a file name.")
    }
    if (!isOneOf(FITS, fit)) {
      return fault("{where}'s logo does not say whether it fills its tile or sits inside it.")
    }
    return isTextColour(background)
      ? { kind, file, fit, background }
      : fault("{where}'s logo has no background colour.")
  }
  if (kind !== 'letters') {
    return fault("{where}'s logo is of a kind this version of Vellora does not know.")
  }
  const letters = textWithin(5, value.letters)
  if (letters === undefined) return fault("{where}'s lettered tile has no letters (1 to 5).")
  return isTextColour(colour) ? { kind, letters, colour } : fault("{where}'s lettered tile has no colour.")
}
