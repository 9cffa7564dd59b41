import type { Blueprint, BlueprintPart } from '../blueprint/blueprint.ts'
import type { Step, StepKind } from '../recipes/recipe.ts'

/** For tests: a step that matters only by what it reads. */
export function step(
  id: string,
  kind: StepKind,
  reads: readonly string[] = [],
  more: Partial<Step> = {},
): Step {
  return { id, name: id, kind, settings: {}, reads, writes: `${id}/out.mp4`, ...more }
}

/** For tests: a draft that cuts the Member's files, paints a plate and draws itself. */
export const DRAFT_STEPS: readonly Step[] = [
  step('files', 'built_in', [], { settings: { action: 'member_files' } }),
  step('cut', 'ai', ['files/list.json']),
  step('lines', 'ai'),
  step('paint', 'tool', ['files/list.json'], { tool: 'higgsfield', settings: { action: 'plate' } }),
  step('song', 'built_in', ['files/song.mp3']),
  step('draw', 'built_in', ['cut/out', 'song/out'], { settings: { action: 'general_drawing' } }),
]

const PARTS: readonly BlueprintPart[] = [
  { id: 'shots', kind: 'footage', from: { step: 'cut' } },
  { id: 'logo', kind: 'pictures', from: { linked: 'logo' }, items: [] },
  { id: 'caption', kind: 'words', items: [] },
  { id: 'music', kind: 'sound', role: 'music', from: { step: 'song' } },
]
export const DRAFT_BLUEPRINT: Blueprint = { blueprint: 1, size: [1080, 1920], length: 10, parts: PARTS }

export const DRAFT = { steps: DRAFT_STEPS, blueprint: DRAFT_BLUEPRINT, endsAt: 'draw' }
