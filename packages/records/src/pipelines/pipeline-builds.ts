import { isText, isTime } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { oneOf, optional, type Read, readerOf, wholeListOf } from '../core/shape.ts'

/** More than any Page has Pipelines with a Build on one Computer. */
const BUILDS_MAX = 500

/** A Build runs, or what it made waits for a person on the Computer that made it. */
export const BUILD_STAGES = ['building', 'built'] as const

/** All that a Computer builds for a Page's Pipelines, as it tells the online service. */
export const readBuildsReport = readerOf({
  builds: wholeListOf(readerOf({ pipelineId: isRecordId, stage: oneOf(BUILD_STAGES) }), BUILDS_MAX),
})
export type ReportedBuild = Read<typeof readBuildsReport>['builds'][number]

/** How far somebody is with a Pipeline's test Post: `making` is the test Post itself, the others are a Build. */
export const readTestUnderWay = readerOf({
  stage: oneOf(['making', ...BUILD_STAGES]),
  /** The user name of whoever's Computer has it, unless it is the one that asks. */
  maker: optional(isText),
  /** When the online service last heard from that Computer, where it is off. */
  awaySince: optional(isTime),
})
export type TestUnderWay = Read<typeof readTestUnderWay>

/** Nobody is offered a second one meanwhile. */
export function isBuildingNow({ stage, awaySince }: TestUnderWay): boolean {
  return stage === 'building' && awaySince === undefined
}
