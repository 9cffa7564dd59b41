import { bundledClipRecipe } from '@vellora/examples/bundled-recipes.ts'
import { HOUR_MS } from '@vellora/records/core/calendar-days.ts'
import { CLIP_POST_WAIT_HOURS, type Clip } from '@vellora/records/footage/clip/clip.ts'
import type { ExampleId } from '@vellora/records/recipes/examples.ts'
import { type Store, table } from '../../base/database.ts'
import { currentRecipe, type Pipeline, pipelines, type RecipeVersion } from '../pipelines.ts'
import { latestVersion } from './posts.ts'

/** Kept apart from the Posts, since a Clip stays taken when its Post goes. */
export const takenClips = table('takenClips', {
  pipelineId: 'text',
  clipId: 'text',
  postId: 'text',
  /** The Computer that took it, which keeps its video. */
  computerId: 'text?',
})

export const CLIP_TABLES = `
  CREATE TABLE takenClips (
    pipelineId TEXT NOT NULL REFERENCES pipelines (id) ON DELETE CASCADE,
    clipId TEXT NOT NULL,
    postId TEXT NOT NULL,
    PRIMARY KEY (pipelineId, clipId)
  ) STRICT;
`

export const CLIP_COMPUTERS = 'ALTER TABLE takenClips ADD COLUMN computerId TEXT;'

const SHARING_PIPELINES = `
  SELECT pipelines.* FROM pipelines JOIN recipeVersions AS current ON current.pipelineId = pipelines.id
  WHERE pageId = ? AND deletedAt IS NULL AND madeFrom <> 'clips' AND example = ? AND version = (
    SELECT max(version) FROM recipeVersions WHERE pipelineId = pipelines.id)
  ORDER BY createdAt, pipelines.rowid`

/** The Recipe by which a Pipeline's Posts are made. A Clip Pipeline begins with one that is not stored. */
export function recipeInUse(store: Store, pipelineId: string): RecipeVersion | undefined {
  const pipeline = store.find(pipelines, { id: pipelineId })
  const stored = currentRecipe(store, pipelineId)
  if (stored || pipeline?.madeFrom !== 'clips') return stored
  return {
    pipelineId,
    version: 1,
    // A version has to name an Example, and none is made from Clips: this one asks nothing of the Library.
    example: 'kinetic',
    start: null,
    copiedFrom: null,
    savedBy: null,
    savedAt: pipeline.createdAt,
    steps: bundledClipRecipe(pipeline).steps,
    tools: [],
    blueprint: null,
  }
}

/** The Recipe that other Pipelines may start from or share edits with. A Clip Pipeline's fits no other. */
export function sharedRecipe(store: Store, { id, madeFrom }: Pipeline): RecipeVersion | undefined {
  return madeFrom === 'clips' ? undefined : currentRecipe(store, id)
}

/** A Page's Pipelines whose `sharedRecipe` is from this Example. */
export function pipelinesSharing(store: Store, pageId: string, example: ExampleId): readonly Pipeline[] {
  return store
    .select(pipelines, SHARING_PIPELINES, pageId, example)
    .filter(pipeline => sharedRecipe(store, pipeline))
}

/** Until it is approved, a Clip Post's Slot is the time at which it is let go. */
export function clipLetGoAt(now: number): string {
  return new Date(now + CLIP_POST_WAIT_HOURS * HOUR_MS).toISOString()
}

/** A Post's Clip as Home and the Post sheet show it. */
export function clipSummary(store: Store, postId: string, { credit, kind, score, reason, source }: Clip) {
  const framing = { kind: latestVersion(store, postId)?.extras.clipFraming }
  return { ...credit, kind, score, reason, sourceLink: momentLink(source), framing }
}

/** Twitch, YouTube and Kick start a video at the second that its address names. */
function momentLink({ url, startS }: Clip['source']): string {
  const link = URL.parse(url)
  if (!link || link.searchParams.has('t')) return url
  link.searchParams.set('t', `${Math.floor(startS)}s`)
  return link.href
}
