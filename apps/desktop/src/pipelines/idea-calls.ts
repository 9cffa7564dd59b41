import { fieldsOf, isOneOf } from '@vellora/records/core/parsed.ts'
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
import type { OnlineCalls } from '../session/online-calls.ts'
import { byFirstProblem, MEMBERS_SEE } from './pipeline-calls.ts'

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

const IDEA_RULES: readonly IdeaProblem['rule'][] = [
  'required',
  'invalid',
  'characters',
  'too_long',
  'too_many',
]

export function ideaCalls({ read, send }: OnlineCalls): IdeaCalls {
  return {
    ideas: (pageId, pipelineId) =>
      read(
        {
          method: 'GET',
          path: pathOf(pageId, pipelineId),
          what: 'read the Idea list',
          forbidden: MEMBERS_SEE,
        },
        body => readPipelineIdeas(body, pageId, pipelineId),
        'the Idea list',
      ),

    addIdea: (pageId, pipelineId, text) =>
      read(
        {
          method: 'POST',
          path: pathOf(pageId, pipelineId),
          json: { text },
          what: 'add the idea',
          forbidden: "Only an Editor of the Page can add to a Pipeline's Idea list",
          success: [201],
          refusals: { '400 invalid': byFirstProblem(ideaRefused) },
        },
        readAddedIdea,
        'the added idea',
      ),

    async removeIdea(pageId, pipelineId, ideaId) {
      await send({
        method: 'DELETE',
        path: pathOf(pageId, pipelineId, ideaId),
        what: 'remove the idea',
        forbidden: "Only an Editor of the Page can remove ideas from a Pipeline's Idea list",
        success: [204],
        refusals: {
          '404 not_found': () => ideaMoveText('gone'),
          '409 used': () => ideaRemovalText('used'),
        },
      })
    },

    moveIdea: (pageId, pipelineId, ideaId, after) =>
      read(
        {
          method: 'POST',
          path: `${pathOf(pageId, pipelineId, ideaId)}/move`,
          json: { after },
          what: 'move the idea',
          forbidden: "Only an Editor of the Page can change the order of a Pipeline's Idea list",
          refusals: {
            '404 not_found': () => ideaMoveText('gone'),
            '409 used': () => ideaMoveText('used'),
            '409 changed': () => ideaMoveText('changed'),
          },
        },
        body => readPipelineIdeas(body, pageId, pipelineId),
        'the Idea list',
      ),

    restoreIdea: (pageId, pipelineId, ideaId) =>
      read(
        {
          method: 'POST',
          path: `${pathOf(pageId, pipelineId, ideaId)}/restore`,
          what: 'put the idea back',
          forbidden: "Only an Editor of the Page can put an idea back on a Pipeline's Idea list",
          refusals: {
            '404 not_found': () => ideaRestoreText('gone'),
            '400 invalid': () => ideaRestoreText('too_many'),
          },
        },
        readAddedIdea,
        'the idea put back',
      ),
  }
}

function pathOf(pageId: string, pipelineId: string, ideaId?: string): string {
  const path = `/pages/${pageId}/pipelines/${pipelineId}/ideas`
  return ideaId === undefined ? path : `${path}/${ideaId}`
}

function ideaRefused(problem: unknown): string {
  const { rule } = fieldsOf(problem)
  return isOneOf(IDEA_RULES, rule)
    ? ideaProblemText({ rule })
    : 'The online service would not take that idea.'
}
