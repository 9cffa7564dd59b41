import type { PromoPalette } from '@vellora/records/compositions/motion-promo/motion-promo-render.ts'
import type { WordsByName } from '@vellora/records/steps/tools/elevenlabs-steps.ts'

/** The moods that a brief may choose, and how the music is asked to feel. */
export const MOTION_PROMO_MOODS: WordsByName = {
  bold: 'confident and driving, a punchy beat with bright synths',
  calm: 'warm and unhurried, soft keys over a light pulse',
  playful: 'light and bouncy, plucky rhythms and a smiling groove',
  premium: 'sleek and understated, deep bass, airy pads and a slow build',
}

/** The kinds of product that a brief may choose, and how the music is asked to sound. */
export const MOTION_PROMO_LANES: WordsByName = {
  software: 'a clean, optimistic tech sound',
  gadget: 'a crisp electronic sound with small mechanical textures',
  food: 'an easy, warm acoustic feel that makes you hungry',
  wellness: 'open and breathing, gentle and uplifting',
  fashion: 'stylish and sure of itself, a cool beat with a little swagger',
}

export const MOTION_PROMO_PALETTES: Readonly<Record<string, PromoPalette>> = {
  ink_coral: { background: '#16131d', ink: '#faf8f5', accent: '#ff5a3c', onAccent: '#16131d' },
  paper_ink: { background: '#faf8f5', ink: '#16131d', accent: '#cf3519', onAccent: '#faf8f5' },
  deep_blue: { background: '#0b1f3a', ink: '#f4f7fb', accent: '#4cc9f0', onAccent: '#0b1f3a' },
  forest_lime: { background: '#10261c', ink: '#f2f7ee', accent: '#b8f35a', onAccent: '#10261c' },
}

/** The names that a brief chooses from. */
export const PROMO_CHOICES = {
  moods: Object.keys(MOTION_PROMO_MOODS),
  lanes: Object.keys(MOTION_PROMO_LANES),
  palettes: Object.keys(MOTION_PROMO_PALETTES),
}
