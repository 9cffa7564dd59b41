import { BLUEPRINT_FORMAT, type Blueprint, blueprintSeconds } from '../blueprint/blueprint.ts'
import type { LyricProps } from '../compositions/lyric/lyric-props.ts'
import { LYRIC_ACCENTS } from '../footage/lyric/lyric-plan.ts'
import { OWN_LINE_KIND } from '../footage/lyric/own-line.ts'
import type { Step } from '../recipes/recipe.ts'

export type LyricPartIds = { readonly footage: string; readonly words: string; readonly song: string }

export const LYRIC_PARTS: LyricPartIds = { footage: 'footage', words: 'lyrics', song: 'song' }
export const OWN_LINE_PARTS: LyricPartIds = { ...LYRIC_PARTS, words: 'line' }

export function lyricPartsOf(steps: readonly Step[]): LyricPartIds {
  const hasOwnLine = steps.some(
    ({ kind, settings }) => kind === 'ai' && settings.lyricMotion === OWN_LINE_KIND,
  )
  return hasOwnLine ? OWN_LINE_PARTS : LYRIC_PARTS
}

/** The props of a lyric video as a Blueprint, so that it can be checked like any drawn Post. */
export function lyricToBlueprint(
  props: Pick<LyricProps, 'width' | 'height' | 'fps' | 'frames' | 'shots' | 'lines' | 'accent'>,
  ids = LYRIC_PARTS,
): Blueprint {
  const { width, height, fps, frames } = props
  const seconds = (frame: number) => blueprintSeconds(frame, fps)
  const shots = props.shots?.map(({ from, ...rest }, index, all) => ({
    from: seconds(from),
    to: seconds(all[index + 1]?.from ?? frames),
    ...rest,
  }))
  const lines = props.lines.map(({ from, to, words }) => {
    const emphasis = words.filter(word => word.emphasis).map(({ text }) => text)
    const text = words.map(word => word.text).join(' ')
    return { text, from: seconds(from), to: seconds(to), ...(emphasis.length > 0 && { emphasis }) }
  })
  const accent = Object.entries(LYRIC_ACCENTS).find(([, colour]) => colour === props.accent)?.[0]
  return {
    blueprint: BLUEPRINT_FORMAT,
    size: [width, height],
    fps,
    length: seconds(frames),
    parts: [
      {
        id: ids.footage,
        kind: 'footage',
        from: { linked: 'videos' },
        sound: 'off',
        ...(shots && { items: shots }),
      },
      { id: ids.words, kind: 'words', accent: accent ?? props.accent, items: lines },
      { id: ids.song, kind: 'sound', role: 'music', from: { linked: 'song' } },
    ],
  }
}
