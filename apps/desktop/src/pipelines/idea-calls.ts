import { fieldsOf, isOneOf } from '@vellora/records/core/parsed.ts'
import { sentenceBy } from '@vellora/records/core/sentence.ts'
import {
  type Idea,
  type IdeaList,
  type IdeaProblem,
  ideaMoveText,
  ideaProblemText,
  ideaRemovalText,
  ideaRestoreText,
  readAddedIdea,
  readPipelineIdeas,
} from '@vellora/records/pipelines/pipeline-ideas.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import type { OnlineAsker } from '../session/online-asker.ts'
import { readValue } from '../session/unreadable-answer.ts'
import { askOrThrow, askPipeline, MEMBERS_SEE, problemsOf, requireStatus } from './pipeline-calls.ts'

/** The lines that wait for a Pipeline to make Posts about. */
export type IdeaCalls = {
  readonly ideas: (pageId: string, pipelineId: string) => Promise<IdeaList>
  readonly addIdea: (pageId: string, pipelineId: string, text: string) => Promise<Idea>
  readonly removeIdea: (pageId: string, pipelineId: string, ideaId: string) => Promise<void>
  /** Behind another idea, or to the top with null. */
  readonly moveIdea: (
    pageId: string,
    pipelineId: string,
    ideaId: string,
    after: string | null,
  ) => Promise<IdeaList>
  readonly restoreIdea: (pageId: string, pipelineId: string, ideaId: string) => Promise<Idea>
}

const IDEA_LIST = { is: 'the Idea list', sent: 'the Idea list' }
const ADDED = { is: 'the added idea', sent: 'the added idea' }
const PUT_BACK = { is: 'the idea put back', sent: 'the idea put back' }

const IDEA_RULES: readonly IdeaProblem['rule'][] = [
  'required',
  'invalid',
  'characters',
  'too_long',
  'too_many',
]

export function ideaCalls(ask: OnlineAsker): IdeaCalls {
  return {
    async ideas(pageId, pipelineId) {
      const answer = await askOrThrow(ask, {
        method: 'GET',
        path: pathOf(pageId, pipelineId),
        what: 'read the Idea list',
        forbidden: MEMBERS_SEE,
      })
      return readValue(answer, readPipelineIdeas(answer.body, pageId, pipelineId), IDEA_LIST)
    },

    async addIdea(pageId, pipelineId, text) {
      const call = {
        method: 'POST',
        path: pathOf(pageId, pipelineId),
        json: { text },
        what: 'add the idea',
        forbidden: "Only an Editor of the Page can add to a Pipeline's Idea list",
      }
      const answer = await askPipeline(ask, call)
      const problems = problemsOf(answer)
      if (problems) throw ideaRefused(problems[0])
      requireStatus(answer, call, 201)
      return readValue(answer, readAddedIdea(answer.body), ADDED)
    },

    async removeIdea(pageId, pipelineId, ideaId) {
      const call = {
        method: 'DELETE',
        path: pathOf(pageId, pipelineId, ideaId),
        what: 'remove the idea',
        forbidden: "Only an Editor of the Page can remove ideas from a Pipeline's Idea list",
        refusals: [
          { status: 404, error: 'not_found', message: ideaMoveText('gone') },
          { status: 409, error: 'used', message: ideaRemovalText('used') },
        ],
      }
      await askOrThrow(ask, call, 204)
    },

    async moveIdea(pageId, pipelineId, ideaId, after) {
      const answer = await askOrThrow(ask, {
        method: 'POST',
        path: `${pathOf(pageId, pipelineId, ideaId)}/move`,
        json: { after },
        what: 'move the idea',
        forbidden: "Only an Editor of the Page can change the order of a Pipeline's Idea list",
        refusals: [
          { status: 404, error: 'not_found', message: ideaMoveText('gone') },
          { status: 409, error: 'used', message: ideaMoveText('used') },
          { status: 409, error: 'changed', message: ideaMoveText('changed') },
        ],
      })
      return readValue(answer, readPipelineIdeas(answer.body, pageId, pipelineId), IDEA_LIST)
    },

    async restoreIdea(pageId, pipelineId, ideaId) {
      const answer = await askOrThrow(ask, {
        method: 'POST',
        path: `${pathOf(pageId, pipelineId, ideaId)}/restore`,
        what: 'put the idea back',
        forbidden: "Only an Editor of the Page can put an idea back on a Pipeline's Idea list",
        refusals: [
          { status: 404, error: 'not_found', message: ideaRestoreText('gone') },
          { status: 400, error: 'invalid', message: ideaRestoreText('too_many') },
        ],
      })
      return readValue(answer, readAddedIdea(answer.body), PUT_BACK)
    },
  }
}

function pathOf(pageId: string, pipelineId: string, ideaId?: string): string {
  const path = `/pages/${pageId}/pipelines/${pipelineId}/ideas`
  return ideaId === undefined ? path : `${path}/${ideaId}`
}

function ideaRefused(problem: unknown): LibraryCacheError {
  const { rule } = fieldsOf(problem)
  return isOneOf(IDEA_RULES, rule)
    ? new LibraryCacheError(
        sentenceBy(() => ideaProblemText({ rule })),
        false,
      )
    : new LibraryCacheError('The online service would not take that idea.', false)
}
