/*
 * Checks an untyped record from a page and turns it into a typed report, or into `undefined` if
 * its fields don't fit its kind. Other fields of the record are dropped.
 */
import { isNumber, isOneOf, isRecord } from '@vellora/records/core/parsed.ts'
import type { KeyPress } from '../runtime.ts'

/**
 * Both the type and the check at run time derive from this list, so a flag added here is accepted
 * by both.
 */
const FLAGS = ['focus', 'dark', 'full screen'] as const

/** Window events that a page reports to the main process unasked. */
export type PageReport =
  | { readonly kind: (typeof FLAGS)[number]; readonly isOn: boolean }
  | { readonly kind: 'size'; readonly width: number; readonly height: number }
  | { readonly kind: 'key'; readonly press: KeyPress }

export function readPageReport(value: Readonly<Record<string, unknown>>): PageReport | undefined {
  const { kind, isOn, width, height, press } = value
  if (isOneOf(FLAGS, kind) && typeof isOn === 'boolean') return { kind, isOn }
  if (kind === 'size' && isNumber(width) && isNumber(height)) return { kind, width, height }
  if (kind === 'key' && isKeyPress(press)) return { kind, press }
  return undefined
}

/**
 * A missing flag is `undefined`, not false, and rejects the whole key press.
 */
function isKeyPress(value: unknown): value is KeyPress {
  if (!isRecord(value) || typeof value.key !== 'string') return false
  const { isDown, isRepeat, control, shift, alt, meta } = value
  return [isDown, isRepeat, control, shift, alt, meta].every(flag => typeof flag === 'boolean')
}
