import { checkedValue, fieldsOf, isOneOf, isWholeBetween, jsonText, type ReadResult } from '../core/parsed.ts'
import { seedHash } from '../core/post-random.ts'
import { t } from '../core/words.ts'
import { otherSettings, type WrittenStep } from '../recipes/step-settings.ts'

export const LIBRARY_PICTURES_ACTION = 'library_pictures'
export const LIBRARY_SCENES_ACTION = 'library_scenes'
export const LIBRARY_MUSIC_ACTION = 'library_music'

const PICTURES_ACTIONS = [LIBRARY_PICTURES_ACTION, LIBRARY_SCENES_ACTION] as const

const PICTURE_SIZE = { width: 1080, height: 1920 } as const
const SIZE_RANGE = { min: 64, max: 4096 } as const
const SCENE_SECONDS = 4
const SCENE_SECONDS_RANGE = { min: 1, max: 15 } as const
const FPS = 30
const FPS_RANGE = { min: 12, max: 60 } as const
const MUSIC_TAIL_SECONDS = 12
const MUSIC_TAIL_RANGE = { min: 0, max: 60 } as const

const PICTURE_SETTINGS = ['width', 'height', 'seconds', 'fps']
const MUSIC_SETTINGS = ['tailSeconds']

type Range = { readonly min: number; readonly max: number }

/** The shots of a list, made from the Library's pictures: still, or as moving scenes. */
export type LibraryPicturesStep = {
  readonly action: (typeof PICTURES_ACTIONS)[number]
  readonly width: number
  readonly height: number
  /** How long a moving scene is. */
  readonly seconds: number
  readonly fps: number
}

/** A music bed as long as the voice and a tail, from the Library's music. */
export type LibraryMusicStep = { readonly tailSeconds: number }

export function parseLibraryPicturesStep({
  settings: written,
  reads = [],
}: WrittenStep): ReadResult<LibraryPicturesStep> {
  const settings = fieldsOf(written)
  const {
    action,
    width = PICTURE_SIZE.width,
    height = PICTURE_SIZE.height,
    seconds = SCENE_SECONDS,
    fps = FPS,
  } = settings
  const isSound =
    isOneOf(PICTURES_ACTIONS, action) &&
    isSide(width) &&
    isSide(height) &&
    isWithin(SCENE_SECONDS_RANGE, seconds) &&
    isWithin(FPS_RANGE, fps)
  return checkedValue(isSound ? { action, width, height, seconds, fps } : undefined, [
    !isOneOf(PICTURES_ACTIONS, action) &&
      t(
        'needs settings.action "{picturesAction}" or "{scenesAction}", the actions that make pictures from the Library (it has {given}).',
        {
          picturesAction: LIBRARY_PICTURES_ACTION,
          scenesAction: LIBRARY_SCENES_ACTION,
          given: jsonText(action),
        },
      ),
    !isSide(width) && sideProblem('width', width),
    !isSide(height) && sideProblem('height', height),
    !isWithin(SCENE_SECONDS_RANGE, seconds) &&
      t('has settings.seconds {given}, which is not a whole number of seconds from {min} to {max}.', {
        given: jsonText(seconds),
        ...SCENE_SECONDS_RANGE,
      }),
    !isWithin(FPS_RANGE, fps) &&
      t('has settings.fps {given}, which is not a whole number from 12 to 60.', { given: jsonText(fps) }),
    ...otherSettings(settings, ['action', ...PICTURE_SETTINGS]).map(key =>
      t(
        'has the setting "{key}", which a step that makes pictures from the Library does not take (only {known}).',
        { key, known: PICTURE_SETTINGS.join(', ') },
      ),
    ),
    reads.length !== 1 &&
      t('reads exactly one file, the list of shots, and it reads {length}.', { length: reads.length }),
  ])
}

export function parseLibraryMusicStep({
  settings: written,
  reads = [],
}: WrittenStep): ReadResult<LibraryMusicStep> {
  const settings = fieldsOf(written)
  const { action, tailSeconds = MUSIC_TAIL_SECONDS } = settings
  return checkedValue(isWithin(MUSIC_TAIL_RANGE, tailSeconds) ? { tailSeconds } : undefined, [
    action !== LIBRARY_MUSIC_ACTION &&
      t(
        'needs settings.action "{action}", the action that makes the bed from the Library\'s music (it has {given}).',
        { action: LIBRARY_MUSIC_ACTION, given: jsonText(action) },
      ),
    !isWithin(MUSIC_TAIL_RANGE, tailSeconds) &&
      t('has settings.tailSeconds {given}, which is not a whole number of seconds from 0 to 60.', {
        given: jsonText(tailSeconds),
      }),
    ...otherSettings(settings, ['action', ...MUSIC_SETTINGS]).map(key =>
      t('has the setting "{key}", which the Library music step does not take (only {known}).', {
        key,
        known: MUSIC_SETTINGS.join(', '),
      }),
    ),
    reads.length !== 2 &&
      t('reads exactly two files, the brief and the voice, and it reads {length}.', { length: reads.length }),
  ])
}

/** Which picture each shot takes: one after the other, from a start that the seed gives. */
export function libraryPictureOrder(pictures: number, shots: number, seed: string): readonly number[] {
  if (pictures < 1 || shots < 1) return []
  const start = seedHash(seed) % pictures
  return Array.from({ length: shots }, (_, shot) => (start + shot) % pictures)
}

function isWithin({ min, max }: Range, value: unknown): value is number {
  return isWholeBetween(value, min, max)
}

/** Videos have even sides. */
function isSide(value: unknown): value is number {
  return isWithin(SIZE_RANGE, value) && value % 2 === 0
}

function sideProblem(name: 'width' | 'height', value: unknown): string {
  return t('has settings.{name} {given}, which is not an even whole number of pixels from {min} to {max}.', {
    name,
    given: jsonText(value),
    ...SIZE_RANGE,
  })
}
