import { ownValue } from '@vellora/records/core/own-value.ts'

const PLACE = /\{([a-z_]+)\}/g

/**
 * Fills the places of a prompt, such as `{page}`. Other braces stay, those of the values too. Throws when a place has
 * no value.
 */
export function fillPlaces(prompt: string, values: Readonly<Record<string, string>>): string {
  return prompt.replace(PLACE, (place, name: string) => {
    const value = ownValue(values, name)
    if (value !== undefined) return value
    const known = Object.keys(values).map(each => `{${each}}`)
    throw new Error(
      `has a prompt with a field ${place} that this step does not fill (it fills ${known.join(', ')}).`,
    )
  })
}

/** A time in a song, such as 1:15.3. */
export function clockTime(seconds: number): string {
  const tenths = Math.round(seconds * 10)
  const rest = ((tenths % 600) / 10).toFixed(1)
  return `${Math.floor(tenths / 600)}:${rest.padStart(4, '0')}`
}
