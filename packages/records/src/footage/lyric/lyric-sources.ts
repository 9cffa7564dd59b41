import { extensionOf } from '../../core/file-extension.ts'
import { fieldsOf, isWholePositive, jsonText, type ReadResult, unreadable } from '../../core/parsed.ts'
import { postRandom, seedHash } from '../../core/post-random.ts'
import { readFields } from '../../core/read-fields.ts'
import { t } from '../../core/words.ts'
import { assetTypeOfFileName } from '../../library/asset-file-types.ts'
import { otherSettings, type WrittenStep } from '../../recipes/step-settings.ts'
import { OWN_WORDS } from './own-line.ts'

export const LYRIC_SOURCES_ACTION = 'bring_lyric_sources'
/** What the Sources step writes; a Post with a line of its own has no lyrics. */
export const SOURCES_FILES = {
  song: 'song.wav',
  lyrics: 'lyrics.txt',
  footage: 'footage.mp4',
  picked: 'sources.json',
} as const

type LyricSourcesStep = {
  readonly width: number
  readonly height: number
  readonly fps: number
  readonly maxFootageSeconds: number
  /** Whether the Post shows a line of the Pipeline's own in place of lyrics. */
  readonly ownWords: boolean
}

const SETTINGS = ['width', 'height', 'fps', 'maxFootageSeconds', 'words']

export function parseLyricSourcesStep({
  settings: written,
  reads = [],
}: WrittenStep): ReadResult<LyricSourcesStep> {
  const settings = fieldsOf(written)
  const { action, words } = settings
  return readFields(addProblem => {
    if (action !== LYRIC_SOURCES_ACTION) {
      addProblem(`needs settings.action "bring_lyric_sources" (it has ${jsonText(action)}).`)
    }
    const whole = (name: string) => {
      const value = settings[name]
      return isWholePositive(value)
        ? value
        : addProblem(`needs settings.${name}, a whole number above 0 (it has ${jsonText(value)}).`)
    }
    const sizes = {
      width: whole('width'),
      height: whole('height'),
      fps: whole('fps'),
      maxFootageSeconds: whole('maxFootageSeconds'),
    }
    if (words !== undefined && words !== OWN_WORDS) {
      addProblem(`has settings.words ${jsonText(words)}; the only one there is is "own".`)
    }
    for (const name of otherSettings(settings, ['action', ...SETTINGS])) {
      addProblem(
        `has the setting "${name}", which bringing the sources does not take (only ${SETTINGS.join(', ')}).`,
      )
    }
    if (reads.length > 0) {
      addProblem(
        "reads nothing: the song, the lyrics and the footage come from the Pipeline's Linked assets.",
      )
    }
    return { ...sizes, ownWords: words === OWN_WORDS }
  })
}

/** The names of the videos that a Post can be made of, in an order that never depends on the computer. */
export function footageClips(names: readonly string[]): readonly string[] {
  return names
    .filter(
      name => !/^[.~]/.test(name) && (extensionOf(name) === '' || assetTypeOfFileName(name) === 'video'),
    )
    .toSorted((one, other) => order(one.toLowerCase(), other.toLowerCase()) || order(one, other))
}

/** The one video that a Post is made of. */
export function pickFootageClip(names: readonly string[], seed: string): ReadResult<string> {
  const clips = footageClips(names)
  const clip = clips[seedHash(seed) % clips.length]
  return clip === undefined
    ? unreadable(
        t(
          'The performance footage has no video file to use (mp4, mov, m4v, webm, mkv, avi, 3gp, mts, m2ts files count).',
        ),
      )
    : { ok: true, value: clip }
}

/** The order in which a Post is cut from several videos: shuffled, and always the same for a seed. */
export function footageOrder(names: readonly string[], seed: string): readonly string[] {
  const draw = postRandom(`${seed}:order`)
  const clips = [...footageClips(names)]
  for (let place = clips.length - 1; place > 0; place -= 1) {
    const drawn = Math.floor(draw() * (place + 1))
    const [here = '', there = ''] = [clips[place], clips[drawn]]
    clips[place] = there
    clips[drawn] = here
  }
  return clips
}

function order(one: string, other: string): number {
  if (one === other) return 0
  return one < other ? -1 : 1
}
