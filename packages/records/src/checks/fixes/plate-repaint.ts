import { t } from '../../core/words.ts'
/** Who painted a plate; nobody did when it is missing. */
export const PLATE_PAINTERS = ['grok', 'klein', 'missing'] as const
/** Why nobody painted a plate. */
export const GAP_REASONS = ['not_painted', 'unreadable'] as const

type PlatePainter = (typeof PLATE_PAINTERS)[number]

export type PaintedPlate = {
  /** From 1. */
  readonly shot: number
  readonly file: string
  readonly key: string
  readonly painter: PlatePainter
  /** There only for a gap. */
  readonly why?: (typeof GAP_REASONS)[number]
}

/** Who painted the plate of each shot; shots count from 1. */
export type PaintersByShot = ReadonlyMap<number, PlatePainter>

/** Whether the shots that a finding names may be painted again; if not, which of them Grok painted. */
export type RepaintVerdict =
  | { readonly allowed: true; readonly shots: readonly number[] }
  | { readonly allowed: false; readonly shots: readonly number[]; readonly byGrok: readonly number[] }

/** "shot 2", "Shots 1, 3 and 4". Neither 2.5 nor "3 s" is a shot. */
const SHOT = String.raw`\d+(?!\d|\.\d|\s*s\b)`
const SHOT_LIST = new RegExp(String.raw`shots?\s+(${SHOT}(?:\s*(?:,\s*and|,|and|&)\s*${SHOT})*)`, 'gi')

/** The shots that a text names, rising. */
export function shotsNamedIn(where: string | undefined): readonly number[] {
  const lists = Array.from((where ?? '').matchAll(SHOT_LIST), ([, list = '']) => list)
  const shots = lists.flatMap(list => list.match(/\d+/g) ?? []).map(Number)
  return [...new Set(shots)].sort((one, other) => one - other)
}

export function paintersByShot(painters: { readonly plates: readonly PaintedPlate[] }): PaintersByShot {
  return new Map(painters.plates.map(({ shot, painter }) => [shot, painter]))
}

/** klein's plates may be painted again; Grok's only when the painting is cut off in a straight line. */
export function repaintVerdict(
  where: string | undefined,
  painters: PaintersByShot,
  { cutOff = false }: { readonly cutOff?: boolean } = {},
): RepaintVerdict {
  const shots = shotsNamedIn(where)
  const byGrok = shots.filter(shot => painters.get(shot) === 'grok')
  const mayBePainted = (shot: number) =>
    painters.get(shot) === 'klein' || (cutOff && painters.get(shot) === 'grok')
  return shots.length > 0 && shots.every(mayBePainted)
    ? { allowed: true, shots }
    : { allowed: false, shots, byGrok }
}

/** Why nothing is painted again: the advice that leads the fix, for the AI, so always in English. */
export function repaintRefusal(verdict: RepaintVerdict): string {
  const left = verdict.allowed ? verdict.shots : verdict.byGrok
  if (left.length === 0) {
    return 'This needs a new painting, and no plate klein painted is named, so nothing is painted again. Look at it and decide.'
  }
  const [was, itIs, itStays, it] =
    left.length === 1 ? ['was', 'it is', 'it stays', 'it'] : ['were', 'they are', 'they stay', 'them']
  const why = verdict.allowed
    ? `klein, and the plan does not say which plate ${itIs} on`
    : "Grok, and Grok's plates are never painted again"
  return `${shotsPhrase(left)} ${was} painted by ${why}, so ${itStays} as ${itIs}. Look at ${it} and decide.`
}

/** "Shot 3", "Shots 1, 2 and 4". */
export function shotsPhrase(shots: readonly number[]): string {
  if (shots.length < 2) return t('Shot {shot}', { shot: shots.join('') })
  return t('Shots {shots} and {last}', { shots: shots.slice(0, -1).join(', '), last: shots.at(-1) ?? '' })
}
