import { accessAtLeast, type MemberAccess } from '@vellora/records/people/page.ts'
import type { PipelineState } from '@vellora/records/pipelines/pipeline.ts'

export type PipelineMenuId =
  'open' | 'recipe' | 'rename' | 'copy' | 'pause' | 'resume' | 'properties' | 'delete'

const STATE_ENTRIES: Readonly<Partial<Record<PipelineState, PipelineMenuId>>> = {
  live: 'pause',
  paused: 'resume',
}

export function pipelineMenuEntries(
  state: PipelineState,
  access: MemberAccess,
): readonly (PipelineMenuId | 'line')[] {
  if (!accessAtLeast(access, 'editor')) return ['open', 'line', 'properties']
  const move = STATE_ENTRIES[state]
  return [
    'open',
    'recipe',
    'line',
    'rename',
    'copy',
    ...(move ? [move] : []),
    'line',
    'properties',
    'line',
    'delete',
  ]
}
