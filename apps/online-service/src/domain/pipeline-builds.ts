import {
  BUILD_STAGES,
  type ReportedBuild,
  type TestUnderWay,
} from '@vellora/records/pipelines/pipeline-builds.ts'
import { BEING_MADE_STATES } from '@vellora/records/posts/post-states.ts'
import { oneOf, table } from '../base/database.ts'
import type { Service } from '../base/service-context.ts'
import { whoOf } from './people/people.ts'
import { type Pipeline, pipelinesOf } from './pipelines.ts'
import { isOffline } from './posts/makers.ts'
import { trialPostOf } from './posts/posts.ts'

/** What each Computer last said that it builds. The Builds themselves stay there. */
export const pipelineBuilds = table('pipelineBuilds', {
  pipelineId: 'text',
  computerId: 'text',
  personId: 'text',
  stage: oneOf(BUILD_STAGES),
})

export const PIPELINE_BUILD_TABLES = `
  CREATE TABLE pipelineBuilds (
    pipelineId TEXT NOT NULL REFERENCES pipelines (id) ON DELETE CASCADE,
    computerId TEXT NOT NULL REFERENCES computers (id) ON DELETE CASCADE,
    personId TEXT NOT NULL REFERENCES people (id) ON DELETE CASCADE,
    stage TEXT NOT NULL,
    PRIMARY KEY (pipelineId, computerId)
  ) STRICT;
`

/** Takes the place of all that the Computer said of the Page before. */
export function saveBuilds(
  { store, live }: Service,
  pageId: string,
  by: { readonly personId: string; readonly computerId: string },
  builds: readonly ReportedBuild[],
): void {
  const stages = new Map(builds.map(({ pipelineId, stage }) => [pipelineId, stage]))
  store.transaction(() => {
    for (const { id: pipelineId } of pipelinesOf(store, pageId)) {
      store.remove(pipelineBuilds, { pipelineId, computerId: by.computerId })
      const stage = stages.get(pipelineId)
      if (stage) store.insert(pipelineBuilds, { pipelineId, ...by, stage })
    }
    live.changed(pageId, 'pipelines')
  })
}

export function forgetBuildsOf({ store }: Service, pageId: string, personId: string): void {
  for (const { id: pipelineId } of pipelinesOf(store, pageId)) {
    store.remove(pipelineBuilds, { pipelineId, personId })
  }
}

/** Who is at a Pipeline's test Post, as a Computer or a phone sees it. Computers that are off hold nothing. */
export function testUnderWay(
  service: Service,
  { id: pipelineId, state }: Pipeline,
  askingComputer: string | null,
): TestUnderWay | undefined {
  if (state !== 'draft' && state !== 'trial') return undefined
  const { store } = service
  const post = trialPostOf(store, pipelineId)
  if (post && BEING_MADE_STATES.includes(post.state) && !isOffline(service, post.computerId)) {
    return { stage: 'making', ...elsewhere(service, post.makerId, post.computerId === askingComputer) }
  }
  const [build] = store
    .list(pipelineBuilds, { pipelineId }, "stage = 'building' DESC, rowid")
    .filter(({ computerId }) => computerId !== askingComputer && !isOffline(service, computerId))
  return build && { stage: build.stage, ...elsewhere(service, build.personId, false) }
}

function elsewhere({ store }: Service, personId: string | null, isHere: boolean) {
  const maker = isHere ? undefined : whoOf(store, personId)?.username
  return maker === undefined ? {} : { maker }
}
