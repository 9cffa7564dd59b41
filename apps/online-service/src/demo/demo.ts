import { existsSync } from 'node:fs'
import { openDataFolder, writeWhole } from '../base/data-folder.ts'
import { hashPassword, newToken } from '../base/secrets.ts'
import type { Service } from '../base/service-context.ts'
import type { Settings } from '../base/settings.ts'
import { people } from '../domain/people/people.ts'
import { pipelinesOf } from '../domain/pipelines.ts'
import { syncSlots } from '../domain/posts/post-slots.ts'
import { addDemoAutopilot } from './autopilot-pipelines.ts'
import { addDemoBell } from './bell.ts'
import { addDemoChannels } from './channels.ts'
import { addDemoGarden } from './garden.ts'
import { addDemoHistory } from './history.ts'
import { addDemoLearning } from './learning.ts'
import { addDemoLibrary } from './library.ts'
import { createDemoMaker } from './maker.ts'
import { addDemoPeople } from './people.ts'
import { addDemoPipelines } from './pipelines.ts'
import { addDemoPosts } from './posts.ts'
import { addDemoSheetPosts } from './sheet-posts.ts'
import { addDemoTrials } from './trials.ts'

/**
 * Fills an empty service with something to look at, and returns the password of its people. One that has people already
 * is left as it is. Each area adds its own part here, with times relative to now.
 */
export async function fillWithDemo(service: Service, dataFolder: string): Promise<string | undefined> {
  if (service.store.count(people, {}) > 0) return undefined
  const password = process.env.VELLORA_DEMO_PASSWORD || newToken().slice(0, 16)
  const passwordHash = await hashPassword(password)
  service.store.transaction(() => {
    const cast = addDemoPeople(service, passwordHash)
    makeOperator(dataFolder, cast.noa.email)
    const pipelines = addDemoPipelines(service, cast)
    addDemoChannels(service, cast)
    // Nobody wants mail from months that never were.
    const quiet: Service = { ...service, mail: () => undefined }
    const maker = createDemoMaker(quiet, cast)
    addDemoPosts(quiet, cast, pipelines, maker)
    addDemoGarden(quiet, cast, maker)
    addDemoTrials(quiet, pipelines, maker)
    addDemoHistory(quiet, pipelines, maker)
    addDemoLearning(service, cast, pipelines)
    addDemoLibrary(service, cast, pipelines)
    addDemoSheetPosts(quiet, cast, pipelines, maker)
    addDemoAutopilot(quiet, cast, pipelines, maker)
    for (const { id: pageId } of [cast.bakery, cast.garden]) {
      for (const { id } of pipelinesOf(service.store, pageId)) syncSlots(service, id)
    }
    addDemoBell(quiet, cast, pipelines)
  })
  return password
}

function makeOperator(dataFolder: string, operatorEmail: string): void {
  const { settings } = openDataFolder(dataFolder)
  const chosen: Settings = { signUpOpen: true, operatorEmail }
  if (!existsSync(settings)) writeWhole(settings, `${JSON.stringify(chosen, undefined, 2)}\n`)
}
