/** The kinds of work that an Add-on can do in a Recipe. */
export const ADDON_STEPS = [
  'voice',
  'music_and_sound',
  'captions',
  'video_clips',
  'pictures',
  'editing',
  'motion',
  'three_d',
  'ideas',
] as const
export type AddonStep = (typeof ADDON_STEPS)[number]
