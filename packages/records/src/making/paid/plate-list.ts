import {
  type Fields,
  isNotBlank,
  isRecord,
  jsonText,
  parsedJson,
  type ReadResult,
  type RuleResult,
  unreadable,
} from '../../core/parsed.ts'
import { WINDOWS_DEVICE } from '../../recipes/post-folder-paths.ts'

/** A plate's name, which also names its picture's file. */
export const PLATE_NAME = /^[A-Za-z0-9][A-Za-z0-9_-]{0,63}$/

/** One still picture to paint. */
export type PlateListEntry = {
  readonly name: string
  readonly prompt: string
  readonly place?: string
  readonly seed?: number
  /** The plate shows the hero, whose picture it is painted from. */
  readonly character?: boolean
}

export function readPlateList(text: string): ReadResult<readonly PlateListEntry[]> {
  const list = parsedJson(text)
  if (list === undefined) {
    return unreadable('The plate list is not JSON, so Vellora cannot find the plates in it.')
  }
  if (!isRecord(list) || !Array.isArray(list.plates)) {
    return unreadable('The plate list has no "plates" list to paint.')
  }
  if (list.plates.length === 0) return unreadable('The plate list has no plates to paint.')
  const problems: string[] = []
  const plates: PlateListEntry[] = []
  const places = new Map<string, number>()
  for (const [index, entry] of list.plates.entries()) {
    const place = index + 1
    const plate = readPlate(entry, place, places)
    if (plate.ok) {
      plates.push(plate.value)
      places.set(plate.value.name.toLowerCase(), place)
    } else problems.push(plate.rule)
  }
  return problems.length > 0 ? { ok: false, problems } : { ok: true, value: plates }
}

/** Tells only the first problem of a plate. `places` holds where the names of the good plates before it are. */
function readPlate(
  value: unknown,
  place: number,
  places: ReadonlyMap<string, number>,
): RuleResult<PlateListEntry, string> {
  const refused = (problem: string) => ({ ok: false, rule: problem }) as const
  if (!isRecord(value)) return refused(`Plate ${place} is not an object with a name and a prompt.`)
  const { name, prompt } = value
  if (!isPlateName(name)) {
    return refused(
      `Plate ${place} has a name (${jsonText(name)}) that is not a plain file name (letters, digits, - and _, and not a name a computer keeps for a device).`,
    )
  }
  const plate = `Plate ${place} ("${name}")`
  if (!isNotBlank(prompt)) return refused(`${plate} has no prompt, as text.`)
  const more = readMore(value)
  if (!more.ok) return refused(`${plate} has ${more.rule}.`)
  const taken = places.get(name.toLowerCase())
  if (taken !== undefined) {
    return refused(
      `Plate ${place} has the name "${name}", which Plate ${taken} has too, so one would be painted over the other.`,
    )
  }
  return { ok: true, value: { name, prompt, ...more.value } }
}

function readMore({ place, seed, character }: Fields): RuleResult<Partial<PlateListEntry>, string> {
  const isPlace = place === undefined || typeof place === 'string'
  const isSeed = seed === undefined || isSafeWhole(seed)
  const isCharacter = character === undefined || typeof character === 'boolean'
  if (!isPlace) return { ok: false, rule: 'a place that is not text' }
  if (!isSeed) return { ok: false, rule: 'a seed that is not a whole number' }
  if (!isCharacter) return { ok: false, rule: 'a character that is not true or false' }
  return {
    ok: true,
    value: {
      ...(place !== undefined && { place }),
      ...(seed !== undefined && { seed }),
      ...(character !== undefined && { character }),
    },
  }
}

function isPlateName(value: unknown): value is string {
  return typeof value === 'string' && PLATE_NAME.test(value) && !WINDOWS_DEVICE.test(value)
}

function isSafeWhole(value: unknown): value is number {
  return Number.isSafeInteger(value)
}
