import { firstCharacters } from '../../core/cut-text.ts'
import { joinedWithAnd } from '../../core/joined-words.ts'
import { isNotBlankUpTo, isRecord, type ReadResult, unreadable } from '../../core/parsed.ts'
import { orNull, type Read, readable, readerOf } from '../../core/shape.ts'
import { t } from '../../core/words.ts'
import { costAmountText } from '../../costs/cost-words.ts'
import { type PricedStep, paidStepsOf } from '../../costs/paid-steps.ts'

const WAITS_TEXT_MAX = 200
const WAITS_STEPS_MAX = 8

const readWaitingStep = readerOf({
  step: isWaitsText,
  /** Its price in words; null when it has none. */
  amount: orNull(isWaitsText),
})

/** What a Redo would pay ElevenLabs for again, and so waits for its Maker's OK. */
export type RedoWaits = {
  /** The step from which the Post would be made again. */
  readonly step: string
  readonly paid: readonly Read<typeof readWaitingStep>[]
}

/** Cut to the lengths that its reader accepts: an unreadable one would hide the Post's Version. */
export function redoWaitsOf(steps: readonly PricedStep[], from: string): RedoWaits {
  const start = steps.findIndex(({ id }) => id === from)
  const again = start === -1 ? [] : steps.slice(start)
  return {
    step: firstCharacters(steps[start]?.name ?? from, WAITS_TEXT_MAX),
    paid: again
      .filter(({ kind, tool }) => kind === 'tool' && tool === 'elevenlabs')
      .slice(0, WAITS_STEPS_MAX)
      .map(step => ({ step: firstCharacters(step.name, WAITS_TEXT_MAX), amount: priceOf(step) })),
  }
}

export function readRedoWaits(value: unknown): ReadResult<RedoWaits> {
  if (!isRecord(value)) return unreadable(t('The report is not an object.'))
  const { step, paid } = value
  if (!isWaitsText(step)) return unreadable(t('The report names no step.'))
  if (!Array.isArray(paid) || paid.length === 0 || paid.length > WAITS_STEPS_MAX) {
    return unreadable(t('The report lists no ElevenLabs step to OK.'))
  }
  const steps = readable(paid, readWaitingStep)
  return steps.length === paid.length
    ? { ok: true, value: { step, paid: steps } }
    : unreadable(t('The report lists something that is not an ElevenLabs step.'))
}

/** The paid steps as a sentence names them: "the Voice and the Music bed". */
export function redoWaitsPhrase({ paid }: RedoWaits): string {
  return paid.length === 0 ? 'ElevenLabs' : joinedWithAnd(paid.map(({ step }) => t('the {step}', { step })))
}

/** A step whose action has no price still has to be told. */
function priceOf(step: PricedStep): string | null {
  try {
    const [paid] = paidStepsOf([step])
    return paid ? costAmountText(paid.tool, paid.amount, paid.kind) : null
  } catch {
    return null
  }
}

function isWaitsText(value: unknown): value is string {
  return isNotBlankUpTo(value, 2 * WAITS_TEXT_MAX) && [...value].length <= WAITS_TEXT_MAX
}
