/*
 * Reads the JSON record of who painted each plate into a checked value, and writes such a value
 * back as text. Reading stops at once when the text is not JSON, is not version 1 or lists no
 * plates. Otherwise it goes through the request name and every plate before it answers, so one
 * reading reports all their problems together. A value comes back only when no problem was found,
 * so a record with one bad plate gives none of its good ones.
 */
import { GAP_REASONS, type PaintedPlate, PLATE_PAINTERS } from '../../checks/fixes/plate-repaint.ts'
import {
  checkedValue,
  isOneOf,
  isRecord,
  isWholePositive,
  parsedJson,
  type ReadResult,
  unreadable,
} from '../../core/parsed.ts'
import { isGrokPlateKey, isGrokRequestName } from './grok-plates.ts'

export const PLATE_PAINTERS_FILE = 'painters.json'

const FILE = 'file of who painted each plate'
/**
 * Two digits or more: plate_01.png and plate_100.png match, plate_1.png does not. The anchors also
 * keep out a name with a folder before it.
 */
const PLATE_FILE = /^plate_\d{2,}\.png$/

/** Who painted each plate of a Grok request. */
export type PlatePainters = {
  readonly version: 1
  readonly request: string
  readonly plates: readonly PaintedPlate[]
}

export function readPlatePainters(text: string): ReadResult<PlatePainters> {
  const written = parsedJson(text)
  if (written === undefined) return unreadable(`The ${FILE} is not JSON.`)
  if (!isRecord(written) || written.version !== 1) return unreadable(`The ${FILE} is not version 1 of it.`)
  const { request, plates: listed } = written
  const problems: string[] = []
  if (!isGrokRequestName(request)) {
    problems.push(`The ${FILE} has no request named vellora-<day>-<code>-<code>.`)
  }
  if (!Array.isArray(listed) || listed.length === 0) {
    return { ok: false, problems: [...problems, `The ${FILE} lists no plates.`] }
  }
  const plates: PaintedPlate[] = []
  for (const [index, entry] of listed.entries()) {
    const read = readPlate(entry)
    // Plates are counted from 1 in the problems, so the entry at index 1 is reported as "Plate 2".
    if (read.ok) plates.push(read.value)
    else for (const why of read.problems) problems.push(`Plate ${index + 1} of the ${FILE} ${why}`)
  }
  // The request is tested again because the test above only notes a problem and does not narrow
  // the type. Without it, request would still be unknown in the value.
  return problems.length === 0 && isGrokRequestName(request)
    ? { ok: true, value: { version: 1, request, plates } }
    : { ok: false, problems }
}

export function platePaintersFile(painters: PlatePainters): string {
  return `${JSON.stringify(painters, null, 2)}\n`
}

/** What it finds wrong ends a sentence that names the plate. */
function readPlate(value: unknown): ReadResult<PaintedPlate> {
  if (!isRecord(value)) return unreadable('is not an object.')
  const { shot, file, key, painter, why } = value
  const isShot = isWholePositive(shot)
  const isFile = typeof file === 'string' && PLATE_FILE.test(file)
  const isKey = isGrokPlateKey(key)
  const isPainter = isOneOf(PLATE_PAINTERS, painter)
  const isGap = painter === 'missing'
  const isReason = isOneOf(GAP_REASONS, why)
  // The reason is copied only for a gap with a known reason; spreading false adds no field. A gap
  // without a known reason still makes a plate here, which is why the list below has a line of its
  // own for it.
  const plate =
    isShot && isFile && isKey && isPainter
      ? { shot, file, key, painter, ...(isGap && isReason && { why }) }
      : undefined
  return checkedValue(plate, [
    !isShot && 'has no shot number.',
    !isFile && 'has no plate file named plate_NN.png.',
    !isKey && 'has no key of 20 hex characters.',
    !isPainter && `has a painter that is not one of ${PLATE_PAINTERS.join(', ')}.`,
    isGap && !isReason && 'is a gap and does not say why.',
    isPainter && !isGap && why !== undefined && 'is painted and still says why it is a gap.',
  ])
}
