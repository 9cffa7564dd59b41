import type { ClipRules } from '@vellora/records/footage/lyric/lyric-parts.ts'
import { OWN_LINE_CLIP, OWN_LINE_KIND, OWN_WORDS } from '@vellora/records/footage/lyric/own-line.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import {
  LYRIC_FILES,
  lyricChecksStep,
  lyricRenderStep,
  lyricUploadStep,
  sourcesStep,
} from '../lyric-motion/lyric-steps.ts'
import { FOOTAGE_SHEET } from './own-line.ts'
import { OWN_LINE_SCHEMA, type OwnLineAbout, ownLinePrompt } from './own-line-prompt.ts'

/** The Member's footage, cut on the beat of a song, with a line of the Pipeline's own over it. */
export function footageLineRecipe(
  about: OwnLineAbout,
  { clip = OWN_LINE_CLIP }: { readonly clip?: ClipRules } = {},
): Recipe {
  const { picked, plan, video } = LYRIC_FILES
  const sources = sourcesStep(
    "Brings a song and your videos from the Pipeline's Linked assets into the Post, finds the song's loudest parts and lays frames of the videos out for the agent to look at",
    { words: OWN_WORDS },
  )
  return {
    steps: [
      sources,
      {
        id: 'plan',
        name: 'Your line',
        kind: 'ai',
        does: "Looks at the footage and writes an original line to set over it, with the Post's title and captions",
        prompt: ownLinePrompt(about),
        settings: { lyricMotion: OWN_LINE_KIND, clip: { ...clip }, schema: OWN_LINE_SCHEMA },
        reads: [picked, `${sources.writes}/${FOOTAGE_SHEET}`],
        writes: plan,
      },
      lyricRenderStep(
        "Cuts your videos on the song's beat, sets the line over them as moving type with Remotion, puts the song under it and takes the cover from it",
      ),
      lyricChecksStep({
        does: "Checks the finished video: its size, length and sound, and the line, title and captions against the Pipeline's rules",
        reads: [video, plan],
      }),
      lyricUploadStep(),
    ],
  }
}
