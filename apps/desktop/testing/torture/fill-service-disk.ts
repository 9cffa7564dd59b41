import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { smallDisk } from './small-disk.ts'
import { startTorturedService } from './start-tortured-service.ts'
import { randomFrom } from './torments.ts'
import { NO_FIGURES, type TortureFigures } from './torture-figures.ts'
import { bundlePrograms } from './torture-programs.ts'
import { lostDeeds, type WorkingPerson, workingPerson } from './working-people.ts'

export type FullDiskDeps = {
  readonly times: number
  readonly seed: number
  readonly log?: (line: string) => void
}

const PEOPLE = 6
/** After an orderly end the database's log begins anew, and needs room for each write until it is long again. */
const ENDS = ['SIGKILL', 'SIGTERM', undefined, undefined] as const
/** Some room is left now and then, so that writes fail half-way. */
const ROOM_LEFT = 256 * 1024
/** Where some room is left, it may be enough for a while. */
const FULL_MS = 2000
/** Only a failing round waits this long. */
const RECOVERY_MS = 30_000

/** Fills the online service's disk and empties it again while people work, and now and then kills the service, too. */
export async function fillServiceDisk({ times, seed, log }: FullDiskDeps): Promise<TortureFigures> {
  const figures = { ...NO_FIGURES }
  const random = randomFrom(seed)
  const dataFolder = mkdtempSync(join(tmpdir(), 'vellora-torture-full-'))
  const disk = smallDisk(dataFolder)
  const programs = await bundlePrograms()
  const online = await startTorturedService(programs.service, dataFolder)
  let isOver = false

  async function keepWorking({ work }: WorkingPerson) {
    while (!isOver) {
      const status = (await work()) ?? 0
      if (status >= 200 && status < 300) figures.worksDone += 1
      if (status >= 500) figures.worksRefused += 1
      if (status >= 400 && status < 500) log?.(`The online service answered ${status}.`)
      if (status === 0 || status >= 500) await wait(random(200))
    }
  }

  /** Whether so many more were counted before the time was over. */
  async function more(count: 'worksDone' | 'worksRefused', many: number, withinMs: number): Promise<boolean> {
    const enough = figures[count] + many
    for (const until = Date.now() + withinMs; Date.now() < until; await wait(20)) {
      if (figures[count] >= enough) return true
    }
    return false
  }

  try {
    const workers = await Promise.all(
      Array.from({ length: PEOPLE }, () => workingPerson(online.address, online.token, random)),
    )
    const atWork = workers.map(keepWorking)
    for (let time = 1; time <= times; time += 1) {
      disk.fill(online.pid(), random(2) * random(ROOM_LEFT))
      figures.fullServiceDisks += 1
      await more('worksRefused', 1 + random(12), FULL_MS)
      const outage = ENDS[random(ENDS.length)]
      const back = outage && online.goAway(outage, 200)
      if (outage) figures.outages += 1
      disk.free(online.pid())
      await back
      if (await more('worksDone', 1 + random(12), RECOVERY_MS)) continue
      figures.staysFull += 1
      log?.(`The online service took nothing any more after its disk was full for the ${time}. time.`)
    }
    isOver = true
    await Promise.all(atWork)
    await online.goAway('SIGKILL', 0)
    await online.stop()
    const lost = lostDeeds(dataFolder, workers)
    figures.worksLost += lost.length
    if (lost.length > 0) log?.(`Answered as done and lost: ${lost.join(', ')}`)
    for (const fault of online.faults()) log?.(fault)
  } finally {
    isOver = true
    await online.stop()
    disk.remove()
    programs.remove()
    rmSync(dataFolder, { recursive: true, force: true })
  }
  return figures
}
