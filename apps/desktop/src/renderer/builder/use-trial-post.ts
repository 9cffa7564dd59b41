/*
 * Reads a Pipeline's test Post again and again, more often while it is being made. The stage found
 * in each answer sets the pace: every 4 seconds while making, otherwise every 60. A Pipeline that
 * is not followed gets a fixed empty answer, without a call to the window's API.
 */
import type { TrialPost } from '@vellora/records/pipelines/trial-post.ts'
import type { PipelineFormat } from '@vellora/records/posts/pipeline-format.ts'
import { useState } from 'react'
import { useRead } from '../kit/state/use-read.ts'
import { trialStage } from '../logic/pipelines/go-live.ts'
import { POSTS_CHANGED } from '../shared/change-notices.ts'
import type { NotReady } from './use-pipeline-settings.ts'

const WHILE_MAKING_MS = 4000
const OTHERWISE_MS = 60_000

export type TrialReader =
  NotReady | { readonly phase: 'ready'; readonly trialPost: TrialPost | null; readonly reload: () => void }

/**
 * One shared object, so its identity stays the same from render to render.
 */
const NO_TRIAL: TrialReader = { phase: 'ready', trialPost: null, reload: () => {} }

/** Follows a Pipeline's test Post, while it has one to follow. */
export function useTrialPost(
  pageId: string,
  pipelineId: string,
  follows: boolean,
  format: PipelineFormat,
): TrialReader {
  // Held in state because the interval is an argument of the very read whose answer decides it. It
  // is corrected during render, and only when it differs, which keeps the renders from looping.
  const [isMaking, setMaking] = useState(false)
  const read = useRead(
    async () =>
      follows
        ? window.vellora.pipelines.trialPost(pageId, pipelineId, format)
        : { ok: true, value: { pageId, pipelineId, trialPost: null } },
    [pageId, pipelineId, follows, format].join('/'),
    follows
      ? {
          refreshOnFocus: true,
          refreshOn: POSTS_CHANGED,
          refreshEvery: isMaking ? WHILE_MAKING_MS : OTHERWISE_MS,
        }
      : {},
  )
  const makesNow = read.phase === 'ready' && trialStage(read.value.trialPost) === 'making'
  if (makesNow !== isMaking) setMaking(makesNow)

  if (!follows) return NO_TRIAL
  return read.phase === 'ready'
    ? { phase: 'ready', trialPost: read.value.trialPost, reload: read.reload }
    : read
}
