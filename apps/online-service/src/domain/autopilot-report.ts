import { addDays, clockInZone, DAY_MS, weekdayOf } from '@vellora/records/core/calendar-days.ts'
import { t, tn } from '@vellora/records/core/words.ts'
import { instantOnClock } from '@vellora/records/pipelines/cadence/slots.ts'
import { weekLineWords } from '@vellora/records/stats/weekly-summary.ts'
import { eachAlone } from '../base/each-alone.ts'
import type { Service } from '../base/service-context.ts'
import { mailTo } from './notifications.ts'
import { membersWith, type Page, pages } from './pages.ts'
import { type Pipeline, pipelines, type StandingOk } from './pipelines.ts'
import { posts } from './posts/posts.ts'
import { spanLine } from './stats/weekly-summary.ts'

const DAILY_FOR_MS = 7 * DAY_MS
const SUNDAY = 6
const REPORTED_AT = '09:00'

type OnAutopilot = Pipeline & { readonly autopilotOn: StandingOk }
type Reported = { readonly pipeline: OnAutopilot; readonly line: string; readonly held: number }

/** Each morning on the Page's clock its Makers and Managers read what Autopilot did; after a week, on Sundays. */
export function passAutopilotReports(service: Service): void {
  const { store, now } = service
  const on = store.list(pipelines, { state: 'live', deletedAt: null }).filter(isOnAutopilot)
  const byPage = Map.groupBy(on, ({ pageId }) => pageId)
  const theirPages = [...byPage.keys()].flatMap(id => store.find(pages, { id }) ?? [])
  eachAlone(theirPages, page => {
    const ofPage = byPage.get(page.id) ?? []
    const due = ofPage.filter(({ autopilotOn }) => isReportDue(autopilotOn, now(), page.timeZone))
    if (due.length > 0) store.transaction(() => report(service, page, due))
  })
}

/** An outage delays a report, and does not swallow it. */
export function isReportDue(
  { since, reportedAt = since }: Pick<StandingOk, 'since' | 'reportedAt'>,
  now: number,
  timeZone: string,
): boolean {
  const { day, time } = clockInZone(now, timeZone)
  const morning = time < REPORTED_AT ? addDays(day, -1) : day
  const lastDaily = Date.parse(since) + DAILY_FOR_MS
  const isDaily = Date.parse(instantOnClock(timeZone, morning, REPORTED_AT)) <= lastDaily
  const dueOn = isDaily ? morning : addDays(morning, -((weekdayOf(morning) - SUNDAY + 7) % 7))
  return reportedAt < instantOnClock(timeZone, dueOn, REPORTED_AT)
}

function isOnAutopilot(pipeline: Pipeline): pipeline is OnAutopilot {
  return pipeline.autopilotOn !== null
}

function report(service: Service, page: Page, due: readonly OnAutopilot[]): void {
  const { store, now } = service
  const until = new Date(now()).toISOString()
  const reported = due.map((pipeline): Reported => {
    const { id, autopilotOn } = pipeline
    const from = autopilotOn.reportedAt ?? autopilotOn.since
    store.change(pipelines, { id }, { autopilotOn: { ...autopilotOn, reportedAt: until } })
    const waiting = store.list(posts, { pipelineId: id, state: 'needs_approval', trial: false })
    const line = spanLine(service, page.id, id, { from, until })
    return { pipeline, line, held: waiting.filter(({ heldBack }) => heldBack).length }
  })
  const managers = membersWith(store, page.id, 'manager')
  for (const personId of new Set([...managers, ...due.map(({ autopilotOn }) => autopilotOn.personId)])) {
    const theirs = managers.includes(personId)
      ? reported
      : reported.filter(({ pipeline }) => pipeline.autopilotOn.personId === personId)
    mailTo(service, personId, 'autopilot_report', () => ({
      subject: t('Autopilot report'),
      text: [
        t('What Autopilot did on {page} since its last report:', { page: page.name }),
        ...theirs.map(wordsOf),
      ].join('\n\n'),
    }))
  }
}

function wordsOf({ pipeline, line, held }: Reported): string {
  const waits = tn(held, '{count} Post was held back and waits', '{count} Posts were held back and wait')
  return `${pipeline.name}: ${[weekLineWords(line), ...(held > 0 ? [waits] : [])].join(' · ')}`
}
