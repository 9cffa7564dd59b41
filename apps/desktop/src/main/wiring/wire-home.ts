import {
  createFirstRunKeeper,
  createGuidesKeeper,
  createPageChoiceKeeper,
} from '../../home/person-records.ts'
import { serveHome } from '../handlers/home.ts'
import { serveFirstRun, serveGuides, servePageChoice } from '../handlers/person-records.ts'
import type { WiringContext } from './context.ts'

/** Home, the first run, and what this Computer remembers for the signed-in person. */
export function wireHome({ link, session, home, dataFile, log }: WiringContext): void {
  const personRecord = (file: string) => ({ session, store: dataFile(file), logger: log('session') })
  servePageChoice(link, createPageChoiceKeeper(personRecord('page-choices.json')))
  serveGuides(link, createGuidesKeeper(personRecord('guides.json')))
  serveHome(link, home)
  serveFirstRun(link, createFirstRunKeeper(personRecord('first-runs.json')))
}
