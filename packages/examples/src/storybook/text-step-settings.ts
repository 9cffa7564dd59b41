import { isRecord } from '@vellora/records/core/parsed.ts'
import { type StepSchema, withFilledText } from '@vellora/records/recipes/answer-schema.ts'

/**
 * An AI step whose prompt is ready to be sent. Preparing and finishing throw what is wrong as the end of a sentence
 * that begins with the step.
 */
export type PreparedTextStep = {
  readonly prompt: string
  readonly schema?: StepSchema
  /** Makes the file that the step writes out of the AI's answer. */
  readonly finish: (answer: unknown) => Readonly<Record<string, unknown>>
}

export type Settings = Readonly<Record<string, unknown>>

/** Reads the settings of one record, each with its guard. A value that fails its guard stops the step. */
export function usableSetting(settings: Settings, name = 'settings') {
  return <Value>(key: string, fits: (value: unknown) => value is Value, what: string): Value => {
    const value = settings[key]
    if (fits(value)) return value
    throw new Error(`has no usable ${name}.${key}: ${what}.`)
  }
}

/** The stored answer schema, whose texts may not be empty; a step without one keeps none. */
export function filledSchema({ schema }: Settings): Pick<PreparedTextStep, 'schema'> {
  return isRecord(schema) ? { schema: withFilledText(schema) } : {}
}

/** Lines as the prompts list them. */
export function listed(lines: readonly string[], none: string): string {
  return lines.length === 0 ? `  (${none})` : lines.map(line => `  - ${line}`).join('\n')
}
