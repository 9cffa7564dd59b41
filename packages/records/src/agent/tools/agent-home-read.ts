import { QUOTED_NOTE, quoted } from '../../core/agent-quoted.ts'
import { clockInZone } from '../../core/calendar-days.ts'
import { counted } from '../../core/counted.ts'
import { HOME_ASKING_JOBS, type HomeJob, homeGoesOutAt, homeJob } from '../../home/home-cards.ts'
import type { HomePageRow, HomePostRow, HomeState } from '../../home/home-rows.ts'

/** What a card on Home asks for. */
const JOB_WORDS: Readonly<Record<HomeJob, string>> = {
  approve: 'to approve',
  needs_fix: 'to fix: it did not pass its Checks',
  pick_up: 'to pick up',
  fix: 'to fix: it failed, on all its Channels or on some',
  continue: 'to continue',
  making: 'being made, asks nothing',
  on_hold: 'on hold, asks nothing',
}

/** What the agent reads of a Page's Home: the cards and the counts that the Member sees there. */
export function homePageAnswer(
  page: { readonly id: string; readonly name: string },
  home: HomeState,
  now: number,
  timeZone: string,
): string {
  const row = home.phase === 'ready' ? home.pages.find(({ id }) => id === page.id) : undefined
  if (home.phase !== 'ready' || !row) return `Home shows nothing of the Page ${quoted(page.name)} just now.`
  const cards = home.posts
    .flatMap(post => {
      const job = jobOf(post, row, now)
      return job ? [{ post, job, at: homeGoesOutAt(post) }] : []
    })
    .toSorted((first, second) => Date.parse(first.at) - Date.parse(second.at))
  const count = (...jobs: readonly HomeJob[]) => cards.filter(({ job }) => jobs.includes(job)).length
  const continued = count('continue')
  return [
    QUOTED_NOTE,
    `Home of the Page ${quoted(page.name)}: ${counted(count(...HOME_ASKING_JOBS), 'thing')} for the Member: ${count('approve')} to approve, ${count('pick_up')} to pick up, ${count('fix', 'needs_fix')} to fix${continued > 0 ? `, ${continued} to continue` : ''}. Say these numbers, not others that you count in the Calendar. Times are on the Member's Computer (${timeZone}).`,
    ...cards.map(({ post, job, at }) => {
      const { day, time } = clockInZone(at, timeZone)
      const passed = Date.parse(at) <= now && !post.clip ? ' Its time has passed.' : ''
      return `- ${day} ${time}: a Post (id ${post.id}) of the Pipeline ${quoted(post.pipelineName)}, ${JOB_WORDS[job]}.${passed}`
    }),
    ...(home.isOld ? ['Vellora cannot be reached just now, so this may be out of date.'] : []),
  ].join('\n')
}

function jobOf(post: HomePostRow, page: HomePageRow, now: number): HomeJob | null {
  if (post.pageId !== page.id) return null
  const job = homeJob(post, page.access, now)
  return job === 'pick_up' && !page.making ? null : job
}
