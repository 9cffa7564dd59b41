import { capitalised } from '@vellora/records/core/capitalised.ts'
import { TALKING_ICONS } from '@vellora/records/footage/talking/talking-icons.ts'
import { type KitFilePin, pin, UNKNOWN } from './kit-records.ts'

export const FLUENT_EMOJI_REVISION = 'dfb5c3b7b10e20878a3fee6e3b05660e4d3bd9d5'

/** Icons that are newer than the revision, with the emoji of it that says the same. */
const OLDER_EMOJI: ReadonlyMap<string, string> = new Map([
  ['man_technologist', 'man_office_worker'],
  ['paperclip', 'linked_paperclips'],
  ['video_game', 'joystick'],
  ['woman_technologist', 'woman_office_worker'],
])

/** Emoji that come in several skin tones have their pictures in a folder for each. */
const WITH_SKIN_TONES: readonly string[] = [
  'baby',
  'clapping_hands',
  'flexed_biceps',
  'folded_hands',
  'man_office_worker',
  'nail_polish',
  'person_in_lotus_position',
  'person_lifting_weights',
  'person_running',
  'raising_hands',
  'student',
  'teacher',
  'thumbs_up',
  'waving_hand',
  'woman_office_worker',
]

/** The 3D icons, with the place of each in the emoji repository. */
export const FLUENT_ICON_FILES = TALKING_ICONS.map(icon => ({
  icon,
  path: emojiPath(OLDER_EMOJI.get(icon) ?? icon),
  sha256: UNKNOWN,
}))

export const POLY_HAVEN_MODELS_BASE = 'https://dl.polyhaven.org/file/ph-assets/Models/'

/** The files of the free 3D models, with small textures, by the model's id. */
export const POLY_HAVEN_MODEL_FILES: ReadonlyMap<string, readonly KitFilePin[]> = new Map([
  model('alarm_clock_01', '8k'),
  model('vintage_pocket_watch', '4k'),
  modelInParts('Camera_01', '8k'),
  model('vintage_video_camera', '8k'),
  model('Megaphone_01', '4k'),
  model('Television_01', '4k'),
  model('classic_laptop', '8k'),
  modelInParts('book_encyclopedia_set_01', '8k'),
  model('lightbulb_01', '4k', ['diff', 'nor_gl', 'arm', 'emissive']),
  modelInParts('vintage_suitcase', '8k'),
  model('cardboard_box_01', '4k'),
  model('seadogs_compass', '8k'),
  model('adjustable_wrench', '8k'),
  model('cross_pein_hammer', '8k'),
  model('metal_toolbox', '4k'),
  model('food_apple_01', '8k', ['diff', 'nor_gl', 'rough']),
  model('football', '4k'),
  modelInParts('CashRegister_01', '8k'),
  modelInParts('boombox', '4k'),
])

function emojiPath(icon: string): string {
  const emoji = capitalised(icon.replaceAll('_', ' '))
  return WITH_SKIN_TONES.includes(icon)
    ? `assets/${emoji}/Default/3D/${icon}_3d_default.png`
    : `assets/${emoji}/3D/${icon}_3d.png`
}

/** A model with its textures. Its geometry is the same at every size, and is kept with one of the larger ones. */
function model(
  id: string,
  geometryWith: '4k' | '8k',
  textures: readonly string[] = ['diff', 'nor_gl', 'arm'],
): readonly [string, readonly KitFilePin[]] {
  const file = (name: string, path: string) => pin(name, `${POLY_HAVEN_MODELS_BASE}${path}`, UNKNOWN)
  return [
    id,
    [
      file(`${id}_1k.gltf`, `gltf/1k/${id}/${id}_1k.gltf`),
      file(`${id}.bin`, `gltf/${geometryWith}/${id}/${id}.bin`),
      ...textures.map(texture => {
        const name = `${id}_${texture}_1k.jpg`
        return file(`textures/${name}`, `jpg/1k/${id}/${name}`)
      }),
    ],
  ]
}

/** Its parts have textures of their own, whose names are to be looked up with the fingerprints. */
function modelInParts(id: string, geometryWith: '4k' | '8k') {
  return model(id, geometryWith, [])
}
