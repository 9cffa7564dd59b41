import {
  BUILD_STAGES,
  type ReportedBuild,
  type TestUnderWay,
} from '@vellora/records/pipelines/pipeline-builds.ts'
import { BEING_MADE_STATES } from '@vellora/records/posts/post-states.ts'
import { oneOf, type RowOf, table } from '../base/database.ts'
import type { Service } from '../base/service-context.ts'
import { whoOf } from './people/people.ts'
import { computers } from './people/sessions.ts'
import { type Pipeline, pipelinesOf } from './pipelines.ts'
import { isAwayFor, isOffline } from './posts/makers.ts'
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

/** Who is at a Pipeline's test Post, as a Computer or a phone sees it. */
export function testUnderWay(
  service: Service,
  { id: pipelineId, state }: Pipeline,
  askingComputer: string | null,
): TestUnderWay | undefined {
  if (state !== 'draft' && state !== 'trial') return undefined
  const { store } = service
  const post = trialPostOf(store, pipelineId)
  if (
    post &&
    BEING_MADE_STATES.includes(post.state) &&
    !isAwayFor(service, post.computerId, askingComputer)
  ) {
    return { stage: 'making', ...elsewhere(service, post.makerId, post.computerId === askingComputer) }
  }
  const builds = store
    .list(pipelineBuilds, { pipelineId }, "stage = 'building' DESC, rowid")
    .filter(({ computerId }) => computerId !== askingComputer)
    .flatMap(build => buildElsewhere(service, build))
  return builds.find(({ awaySince }) => awaySince === undefined) ?? builds[0]
}

function buildElsewhere(
  service: Service,
  { stage, personId, computerId }: RowOf<typeof pipelineBuilds>,
): readonly TestUnderWay[] {
  const build = { stage, ...elsewhere(service, personId, false) }
  if (!isOffline(service, computerId)) return [build]
  const awaySince = service.store.find(computers, { id: computerId })?.lastSeenAt
  return awaySince ? [{ ...build, awaySince }] : []
}

function elsewhere({ store }: Service, personId: string | null, isHere: boolean) {
  const maker = isHere ? undefined : whoOf(store, personId)?.username
  return maker === undefined ? {} : { maker }
}
