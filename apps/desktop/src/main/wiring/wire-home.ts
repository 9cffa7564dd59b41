import { localTimeZone } from '../../base/time-zone.ts'
import { onlineCalendar } from '../../calendar/calendar-source.ts'
import { onlineFirstRun } from '../../home/first-run-source.ts'
import {
  createFirstRunKeeper,
  createGuidesKeeper,
  createPageChoiceKeeper,
} from '../../home/person-records.ts'
import { createTypedWordsKeeper } from '../../home/typed-words-keeper.ts'
import { createTipsKeeper } from '../../keepers/not-now-keeper.ts'
import { libraryLoopback } from '../../session/online-address.ts'
import { serveCalendar } from '../handlers/calendar.ts'
import { serveFirstRun } from '../handlers/first-run.ts'
import { serveHome } from '../handlers/home.ts'
import { serveGuides, servePageChoice, serveTips, serveTypedWords } from '../handlers/person-records.ts'
import type { WiringContext } from './context.ts'

/** Home, the first run, and what this Computer remembers for the signed-in person. */
export function wireHome(context: WiringContext): void {
  const { runtime, link, session, home, fromOnline, onlineOrigin, dataFile, log } = context
  const personRecord = (file: string) => ({ session, store: dataFile(file), logger: log('session') })
  servePageChoice(link, createPageChoiceKeeper(personRecord('page-choices.json')))
  serveGuides(link, createGuidesKeeper(personRecord('guides.json')))
  serveTypedWords(link, createTypedWordsKeeper(personRecord('typed-words.json')))
  serveTips(link, createTipsKeeper(personRecord('tips-answered.json')))
  serveHome(link, home)
  serveCalendar(link, fromOnline(onlineCalendar), home)
  serveFirstRun(link, {
    keeper: createFirstRunKeeper(personRecord('first-runs.json')),
    source: fromOnline(onlineFirstRun),
    openExternal: runtime.addresses.open,
    timeZone: localTimeZone,
    onPageMade: () => void home.refresh(),
    loopback: libraryLoopback(runtime.application.isPackaged, onlineOrigin),
  })
}
