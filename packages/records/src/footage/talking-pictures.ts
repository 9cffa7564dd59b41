import { isOneOf } from '../core/parsed.ts'

/** The pictures that Higgsfield makes for a Talking Post: their look, their usual number, the credits of one. */
export const TALKING_MADE = {
  look: { model: 'flux_2', variant: 'pro', resolution: '1k', aspectRatio: '1:1' },
  pictures: 6,
  credits: 1.5,
} as const

const PICTURE_SOURCES = ['icons', 'models', 'made', 'off'] as const

/** Where a Talking Post's pictures come from. */
export function talkingPicturesSource(
  settings?: Readonly<Record<string, unknown>>,
): (typeof PICTURE_SOURCES)[number] {
  return isOneOf(PICTURE_SOURCES, settings?.pictures) ? settings.pictures : 'icons'
}

/** Whether a Recipe's step has its pictures made, which costs credits. */
export function isMadePicturesStep(step: {
  readonly kind: string
  readonly settings: Readonly<Record<string, unknown>>
}): boolean {
  const { kind, settings } = step
  return (
    kind === 'built_in' && settings.action === 'talking_icons' && talkingPicturesSource(settings) === 'made'
  )
}
