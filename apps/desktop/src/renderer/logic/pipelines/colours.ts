import { contrastRatio, TEXT_CONTRAST } from '@vellora/records/text-style/contrast.ts'
import { isTextColour } from '@vellora/records/text-style/text-look.ts'

/** The names are English texts for `t`. */
export const TEXT_SWATCHES = [
  { name: 'White', colour: '#ffffff' },
  { name: 'Cream', colour: '#faf3e3' },
  { name: 'Black', colour: '#111111' },
  { name: 'Yellow', colour: '#ffe14d' },
  { name: 'Gold', colour: '#ffc83d' },
  { name: 'Coral', colour: '#ff6b57' },
  { name: 'Pink', colour: '#ffb8cc' },
  { name: 'Mint', colour: '#5cf2c0' },
  { name: 'Sky', colour: '#6cc4ff' },
] as const

/** The hue in degrees, the others from 0 to 1. */
export type Hsv = { readonly hue: number; readonly saturation: number; readonly value: number }

const DARKENING = { steps: 50, share: 0.02 }

/** Darkens a colour until white letters can be read on it. */
export function darkenUntilReadable(colour: string): string {
  if (!isTextColour(colour)) return colour
  let current = colour
  for (let step = 1; step <= DARKENING.steps && contrastRatio('#ffffff', current) < TEXT_CONTRAST; step++) {
    current = colourOf(channelsOf(colour).map(channel => channel * (1 - step * DARKENING.share)))
  }
  return current
}

/** A typed colour code as it is stored; the "#" may be left out. */
export function readColourCode(typed: string): string | undefined {
  const code = `#${typed.trim().toLowerCase().replace(/^#/, '')}`
  return isTextColour(code) ? code : undefined
}

export function hsvOf(colour: string): Hsv {
  const [red = 0, green = 0, blue = 0] = channelsOf(colour)
  const most = Math.max(red, green, blue)
  const range = most - Math.min(red, green, blue)
  if (range === 0) return { hue: 0, saturation: 0, value: most / 255 }
  const sixths =
    most === red
      ? (green - blue) / range
      : most === green
        ? 2 + (blue - red) / range
        : 4 + (red - green) / range
  return { hue: (sixths * 60 + 360) % 360, saturation: range / most, value: most / 255 }
}

export function colourOfHsv({ hue, saturation, value }: Hsv): string {
  const channel = (offset: number) => {
    const sixths = (offset + hue / 60) % 6
    return 255 * value * (1 - saturation * Math.max(0, Math.min(sixths, 4 - sixths, 1)))
  }
  return colourOf([5, 3, 1].map(channel))
}

function channelsOf(colour: string): number[] {
  return [1, 3, 5].map(start => Number.parseInt(colour.slice(start, start + 2), 16))
}

function colourOf(channels: readonly number[]): string {
  return `#${channels.map(channel => Math.round(channel).toString(16).padStart(2, '0')).join('')}`
}
