import {
  type PipelineTextStyle,
  readPipelineTextStyle,
  type TextStyle,
} from '@vellora/records/pipelines/text-style.ts'
import { LibraryCacheError } from '../library-cache/library-cache-error.ts'
import { onlineAsker, type SourceDependencies } from '../library-cache/online-asker.ts'
import {
  askDone,
  askPipeline,
  EDITORS_CHANGE,
  holdToStatus,
  MEMBERS_SEE,
  problemsOf,
  readValue,
} from './pipeline-calls.ts'

/** The fonts and animations of a Pipeline's Posts. */
export type TextStyleSource = {
  readonly read: (pageId: string, pipelineId: string) => Promise<PipelineTextStyle>
  readonly save: (pageId: string, pipelineId: string, style: TextStyle) => Promise<PipelineTextStyle>
}

const NAMES = { is: 'the fonts and animations', sent: 'fonts and animations' }

export function onlineTextStyle(dependencies: SourceDependencies): TextStyleSource {
  const ask = onlineAsker(dependencies)
  return {
    async read(pageId, pipelineId) {
      const path = pathOf(pageId, pipelineId)
      const call = { method: 'GET', path, what: 'read the fonts and animations', forbidden: MEMBERS_SEE }
      const answer = await askDone(ask, call)
      return readValue(answer, readPipelineTextStyle(answer.body, pageId, pipelineId), NAMES)
    },

    async save(pageId, pipelineId, { box, ...style }) {
      const call = {
        method: 'POST',
        path: pathOf(pageId, pipelineId),
        json: { ...style, ...(box && { box }) },
        what: 'save the fonts and animations',
        forbidden: EDITORS_CHANGE,
      }
      const answer = await askPipeline(ask, call)
      const problems = problemsOf(answer)
      if (problems) {
        const [why = 'it did not say why'] = problems
        throw new LibraryCacheError(
          `The online service would not take the fonts and animations: ${why}`,
          false,
        )
      }
      holdToStatus(answer, call)
      return readValue(answer, readPipelineTextStyle(answer.body, pageId, pipelineId), NAMES)
    },
  }
}

function pathOf(pageId: string, pipelineId: string): string {
  return `/pages/${pageId}/pipelines/${pipelineId}/text-style`
}
