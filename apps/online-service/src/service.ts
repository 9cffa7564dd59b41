import { HEBREW } from '@vellora/hebrew/he.ts'
import { isRecord } from '@vellora/records/core/parsed.ts'
import { addWords } from '@vellora/records/core/words.ts'
import { AREAS } from './areas.ts'
import { openDataFolder } from './base/data-folder.ts'
import { openStore, SQLITE_CORRUPT, type Store } from './base/database.ts'
import { forLog } from './base/disk-full.ts'
import { createFiles } from './base/files.ts'
import { createLimits } from './base/limits.ts'
import { createLive } from './base/live.ts'
import { createOutbox, type Letter } from './base/mail.ts'
import type { Service } from './base/service-context.ts'
import { settingsIn } from './base/settings.ts'
import { createSignedLinks, signingKeyOf } from './base/signed-links.ts'
import { createTurns } from './base/turns.ts'
import { createUploads, removeStrayFiles } from './base/uploads.ts'
import { listenAgain } from './http/kept-port.ts'
import { closeServer, listen, serve } from './http/server.ts'

/** Its mails and pages speak the language of their reader. */
addWords('he', HEBREW)

const TIME_PASSES_EVERY_MS = 5000
const SQLITE_BUSY = 5
const SQLITE_NOTADB = 26

export type OnlineServiceOptions = {
  readonly dataFolder: string
  /** 0 takes a free one, and "kept" the one that the data was served on before. */
  readonly port: number | 'kept'
  readonly now?: () => number
  /** Called with each mail, once it lies in the outbox. */
  readonly onMail?: (letter: Letter) => void
}

export type OnlineService = {
  readonly address: string
  /** Lets the answers under way end first. */
  readonly stop: () => Promise<void>
  /** For whoever fills the service with data from within. */
  readonly service: Service
}

/** Starts the service on a data folder. When it cannot start, it throws a sentence that says why. */
export async function startOnlineService(options: OnlineServiceOptions): Promise<OnlineService> {
  const { dataFolder, port, now = Date.now } = options
  const folder = openDataFolder(dataFolder)
  const store = openOwnStore(folder.database, dataFolder)
  const listening = port === 'kept' ? listenAgain(folder.port) : listen(port)
  const { server, address } = await listening.catch(error => {
    store.close()
    throw error
  })
  removeStrayFiles(folder.files, store)
  const links = createSignedLinks(address, signingKeyOf(store), now)
  const files = createFiles(folder.files, store, links)
  const live = createLive()
  const service: Service = {
    address,
    now,
    store,
    files,
    links,
    live,
    settings: settingsIn(folder.settings),
    plates: folder.plates,
    uploads: createUploads(store, files, links, now),
    limits: createLimits(now),
    turns: createTurns(now),
    mail: createOutbox(folder.outbox, store, now, options.onMail),
    areas: AREAS,
  }
  serve(
    server,
    service,
    AREAS.flatMap(({ routes }) => routes),
  )
  const timer = setInterval(() => passTime(service), TIME_PASSES_EVERY_MS)
  passTime(service)

  let stopped: Promise<void> | undefined
  return {
    address,
    service,
    stop() {
      clearInterval(timer)
      live.stop()
      stopped ??= closeServer(server).then(store.close)
      return stopped
    },
  }
}

function openOwnStore(path: string, dataFolder: string): Store {
  try {
    return openStore(
      path,
      AREAS.flatMap(({ migrations }) => migrations ?? []),
    )
  } catch (error) {
    const code = isRecord(error) ? error.errcode : undefined
    if (code === SQLITE_BUSY) {
      throw new Error(`Another online service uses the data in ${dataFolder}.`, { cause: error })
    }
    if (code === SQLITE_CORRUPT || code === SQLITE_NOTADB) {
      throw new Error(
        `The online service's data in ${dataFolder} is damaged. Move that folder away to begin anew.`,
        { cause: error },
      )
    }
    throw error
  }
}

/** An area that stumbles keeps no other from its turn. */
function passTime(service: Service): void {
  for (const { timePasses } of service.areas) {
    try {
      timePasses?.(service)
    } catch (error) {
      console.error(forLog(error))
    }
  }
}
