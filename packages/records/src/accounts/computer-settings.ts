/*
 * Defines a Computer's settings and reads them in two ways through one shape. Stored settings are
 * laid over the defaults, so a wrong one falls back by itself. A typed change is compared with its
 * valid part, and a setting that was given but did not survive is reported as invalid.
 */
import { type CheckResult, checkedFields, fieldsOf, isBoolean } from '../core/parsed.ts'
import { oneOf, optional, type Read, readerOf } from '../core/shape.ts'
import type { Language } from '../core/words.ts'

export const LOOKS = ['light', 'dark', 'system'] as const
export const LANGUAGES = ['en', 'he'] as const satisfies readonly Language[]
export const LANGUAGE_NAMES: Readonly<Record<Language, string>> = { en: 'English', he: 'עברית' }
export const LIBRARY_LAYOUTS = ['grid', 'list', 'details'] as const

const readValid = readerOf({
  look: optional(oneOf(LOOKS)),
  startWithWindows: optional(isBoolean),
  keepRunningInTray: optional(isBoolean),
  language: optional(oneOf(LANGUAGES)),
  libraryLayout: optional(oneOf(LIBRARY_LAYOUTS)),
})
export type ComputerSettingsChange = Read<typeof readValid>
/** This Computer's own settings. */
export type ComputerSettings = Required<ComputerSettingsChange>

export const DEFAULT_COMPUTER_SETTINGS: ComputerSettings = {
  look: 'system',
  startWithWindows: true,
  keepRunningInTray: true,
  language: 'en',
  libraryLayout: 'grid',
}

/**
 * Has to list the same settings as the reader above: one left out would not count as given, so its
 * wrong value would go unreported.
 */
const NAMES = ['look', 'startWithWindows', 'keepRunningInTray', 'language', 'libraryLayout'] as const

export function readComputerSettings(stored: unknown): ComputerSettings {
  // The order matters: valid stored settings come last and win over the defaults.
  return { ...DEFAULT_COMPUTER_SETTINGS, ...validSettings(stored) }
}

/** A change has one setting or more, and each has to be right. */
export function checkComputerSettingsChange(typed: unknown): CheckResult<ComputerSettingsChange> {
  const fields = fieldsOf(typed)
  const change = validSettings(typed)
  // Null counts as given, so `{ look: null }` is invalid rather than empty.
  const given = NAMES.filter(name => fields[name] !== undefined)
  return checkedFields(
    change,
    ['change', given.length === 0 ? 'required' : undefined],
    ...given.map(name => [name, change[name] === undefined ? 'invalid' : undefined] as const),
  )
}

export function withComputerSettingsChange(
  settings: ComputerSettings,
  change: ComputerSettingsChange,
): ComputerSettings {
  return { ...settings, ...change }
}

function validSettings(value: unknown): ComputerSettingsChange {
  // A value the reader refuses outright counts as having no valid settings.
  return readValid(value) ?? {}
}
