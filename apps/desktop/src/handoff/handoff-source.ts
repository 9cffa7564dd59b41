import { fieldsOf, isNotBlank, isRecord, isTextList } from '@vellora/records/core/parsed.ts'
import { isRecordId } from '@vellora/records/core/record-id.ts'
import type { Clip } from '@vellora/records/footage/clip/clip.ts'
import type { ClipPipeline, HandoffProblem } from '@vellora/records/footage/clip/handoff.ts'
import { accessAtLeast } from '@vellora/records/people/page.ts'
import { onlineAnswered } from '../session/failure-sentences.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import { onlineMyPages } from '../session/my-pages-source.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { type OnlineCall, onlineCalls, type Refusals } from '../session/online-calls.ts'
import type { OnlineAnswered } from '../session/online-service.ts'

const SESSION_REFUSED = 'This sign-in may not make Posts'

type Target = Pick<ClipPipeline, 'pageId' | 'pipelineId'>

export type HandoffSource = {
  readonly clipPipelines: () => Promise<readonly ClipPipeline[]>
  /** The ids of the Clips that a Pipeline has already. */
  readonly taken: (pipelineId: string) => Promise<readonly string[]>
  readonly takeClip: (target: Target, clip: Clip) => Promise<void>
  readonly refuseClip: (target: Target, clipId: string, why: string) => Promise<void>
  /** Null with `was` says that a problem has cleared. */
  readonly reportProblem: (
    problem: HandoffProblem | null,
    folder: string,
    was?: HandoffProblem,
  ) => Promise<void>
}

export class PipelineGoneError extends LibraryCacheError {
  override name = 'PipelineGoneError'

  constructor() {
    super('The Clip Pipeline is gone.', false)
  }
}

const PIPELINE_REFUSALS: Refusals = { '404 not_found': () => new PipelineGoneError() }

export function onlineHandoff(deps: SourceDependencies): HandoffSource {
  const online = onlineCalls(deps)

  async function clipPipelinesOf(pageId: string, pageName: string): Promise<readonly ClipPipeline[]> {
    const { status, body } = await online.send({
      method: 'GET',
      path: `/pages/${pageId}/pipelines-list`,
      what: "read the Page's Pipelines",
      forbidden: 'Only a Member of the Page can see its Pipelines',
      reads: [404],
    })
    if (status === 404) return []
    const { pipelines } = fieldsOf(body)
    if (!Array.isArray(pipelines)) {
      throw new LibraryCacheError('The online service sent something that is not a list of Pipelines.', true)
    }
    return pipelines.flatMap((entry: unknown) => {
      const { madeFrom, id, name, state } = fieldsOf(entry)
      if (madeFrom !== 'clips' || !isRecordId(id) || !isNotBlank(name)) return []
      const isOff = state !== 'live' && { isOff: true as const }
      return [{ pageId, pageName, pipelineId: id, pipelineName: name, ...isOff }]
    })
  }

  async function report(call: OnlineCall) {
    const answer = await online.send({ ...call, success: [200, 201, 204] })
    if (answer.status !== 204) checkRecord(answer, call)
  }

  return {
    async clipPipelines() {
      const found: ClipPipeline[] = []
      for (const { id, name, access } of await onlineMyPages(deps).pages()) {
        if (accessAtLeast(access, 'editor')) found.push(...(await clipPipelinesOf(id, name)))
      }
      return found
    },

    async taken(pipelineId) {
      const { body } = await online.send({
        method: 'GET',
        path: `/computer/clips/taken?pipeline=${checkedId(pipelineId)}`,
        what: 'read which Clips are taken',
        forbidden: SESSION_REFUSED,
        refusals: PIPELINE_REFUSALS,
      })
      const { clipIds } = fieldsOf(body)
      if (isTextList(clipIds)) return clipIds
      throw new LibraryCacheError(
        'The online service sent something that is not a list of taken Clips.',
        true,
      )
    },

    async takeClip(target, clip) {
      const call = {
        method: 'POST',
        path: clipsPath(target),
        json: clip,
        what: 'give the Clip to its Pipeline',
        forbidden: 'Only an Editor or a Manager of the Page can make Posts from Clips',
        success: [200, 201],
        refusals: PIPELINE_REFUSALS,
      }
      checkRecord(await online.send(call), call)
    },

    refuseClip: async (target, clipId, why) =>
      report({
        method: 'POST',
        path: `${clipsPath(target)}/refused`,
        json: { clipId, why },
        what: "tell the Page's Editors a Clip could not be read",
        forbidden: 'Only an Editor or a Manager of the Page can say so',
      }),

    reportProblem: (problem, folder, was) =>
      report({
        method: 'POST',
        path: '/computer/handoff-problem',
        json: { problem, folder, ...(was && { was }) },
        what: 'tell the online service about the Handoff folder',
        forbidden: 'This computer is not allowed to report',
      }),
  }
}

function clipsPath({ pageId, pipelineId }: Target): string {
  return `/pages/${checkedId(pageId)}/pipelines/${checkedId(pipelineId)}/clips`
}

function checkedId(id: string): string {
  if (!isRecordId(id)) throw new LibraryCacheError("That is not a Pipeline of Vellora's.", false)
  return id
}

function checkRecord({ status, body }: OnlineAnswered, { what }: OnlineCall): void {
  if (!isRecord(body)) throw onlineAnswered(status, what, true)
}
