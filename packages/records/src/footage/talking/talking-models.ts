/** The icons that have a free 3D model, and the id of the model that is drawn for each. */
export const TALKING_MODELS = {
  alarm_clock: 'alarm_clock_01',
  stopwatch: 'vintage_pocket_watch',
  camera: 'Camera_01',
  camera_with_flash: 'Camera_01',
  video_camera: 'vintage_video_camera',
  movie_camera: 'vintage_video_camera',
  megaphone: 'Megaphone_01',
  loudspeaker: 'Megaphone_01',
  television: 'Television_01',
  laptop: 'classic_laptop',
  books: 'book_encyclopedia_set_01',
  light_bulb: 'lightbulb_01',
  briefcase: 'vintage_suitcase',
  package: 'cardboard_box_01',
  compass: 'seadogs_compass',
  wrench: 'adjustable_wrench',
  hammer_and_wrench: 'cross_pein_hammer',
  toolbox: 'metal_toolbox',
  red_apple: 'food_apple_01',
  soccer_ball: 'football',
  money_bag: 'CashRegister_01',
  dollar_banknote: 'CashRegister_01',
  receipt: 'CashRegister_01',
  musical_note: 'boombox',
  headphone: 'boombox',
} as const

/** @kept The models that a talking Reel can show. */
export const TALKING_MODEL_IDS: readonly string[] = [...new Set(Object.values(TALKING_MODELS))]

const MODEL_OF_ICON: ReadonlyMap<string, string> = new Map(Object.entries(TALKING_MODELS))

export function talkingModelFor(icon: string): string | undefined {
  return MODEL_OF_ICON.get(icon)
}
