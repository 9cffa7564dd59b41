/*
 * Puts together the Recipe that turns a song into a short lyric video, as an ordered list of
 * steps. The sources come in first, then the words are timed, the AI plans the lines, the video is
 * rendered and checked, and the upload comes last. Steps hand their results on through named
 * files, so a step has to stand after the one that writes what it reads.
 */
import { type ClipRules, LYRIC_CLIP } from '@vellora/records/footage/lyric/lyric-parts.ts'
import { LINE_PLAN_KIND } from '@vellora/records/footage/lyric/lyric-render.ts'
import { ALIGN_LYRICS_ACTION } from '@vellora/records/footage/lyric/lyric-timings.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import { FRAMES_CHECK_PROMPT, LINE_PLAN_PROMPT, LINE_PLAN_SCHEMA } from './line-plan-prompt.ts'
import { LYRIC_FILES, lyricChecksStep, lyricRenderStep, lyricUploadStep, sourcesStep } from './lyric-steps.ts'

/** A part of a song, its lyrics set as moving type over footage of the artist. */
export function lyricMotionRecipe({ clip = LYRIC_CLIP }: { readonly clip?: ClipRules } = {}): Recipe {
  // Taking the names from `LYRIC_FILES` keeps one step's `writes` equal to a later step's `reads`.
  // The plan step stores its prompt with the places still open, next to the clip rules and the
  // schema that `prepareLinePlan` reads from its settings. `clip` is copied there, so the Recipe
  // does not share the default object.
  const { song, lyrics, timings, plan, video } = LYRIC_FILES
  return {
    steps: [
      sourcesStep(
        "Brings the song, its lyrics and a clip of performance footage from the Pipeline's Linked assets into the Post",
      ),
      {
        id: 'timings',
        name: 'Lyric timings',
        kind: 'built_in',
        does: 'Listens to the song and puts each supplied lyric word on the second it is sung',
        settings: { action: ALIGN_LYRICS_ACTION, model: 'small' },
        reads: [song, lyrics],
        writes: timings,
      },
      {
        id: 'plan',
        name: 'Line plan',
        kind: 'ai',
        does: 'Chooses the part of the song this Post is made of and how each of its lines moves',
        prompt: LINE_PLAN_PROMPT,
        settings: { lyricMotion: LINE_PLAN_KIND, clip: { ...clip }, schema: LINE_PLAN_SCHEMA },
        reads: [timings],
        writes: plan,
      },
      lyricRenderStep(
        'Sets the lines as moving type over the footage with Remotion, puts the song under it and takes the cover from it',
      ),
      lyricChecksStep({
        does: 'Checks the finished video: its size, length and sound, that every lyric is on screen while it is sung, and its frames against the plan',
        prompt: FRAMES_CHECK_PROMPT,
        reads: [video, plan, timings],
      }),
      lyricUploadStep(),
    ],
  }
}
