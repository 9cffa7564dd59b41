import { readBuildsReport } from '@vellora/records/pipelines/pipeline-builds.ts'
import { invalid, refuse } from '../../base/refusal.ts'
import { forgetBuildsOf, PIPELINE_BUILD_TABLES, saveBuilds } from '../../domain/pipeline-builds.ts'
import { type Answer, done } from '../../http/answer.ts'
import type { Area, PageCall } from '../../http/route.ts'

/** What the Members' Computers build for a Page's Pipelines. */
export const pipelineBuildsArea: Area = {
  routes: [{ method: 'PUT', path: '/pages/{pageId}/builds', access: 'editor', answer: report }],
  migrations: { area: 'pipelineBuilds', scripts: [PIPELINE_BUILD_TABLES] },
  makesNoLonger(service, pageId, personId) {
    forgetBuildsOf(service, pageId, personId)
    return 0
  },
}

function report({ service, page, person, session: { computerId }, body }: PageCall): Answer {
  const read = readBuildsReport(body) ?? invalid([{ field: 'builds', rule: 'invalid' }])
  if (computerId === null) refuse(409, 'no_computer')
  saveBuilds(service, page.id, { personId: person.id, computerId }, read.builds)
  return done()
}
