import {
  type ComputerSettings,
  type ComputerSettingsChange,
  DEFAULT_COMPUTER_SETTINGS,
  readComputerSettings,
  withComputerSettingsChange,
} from '@vellora/records/accounts/computer-settings.ts'
import { createSerialQueue } from '../base/serial-queue.ts'
import { createWarnings, type WarningLog } from '../base/warnings.ts'
import type { JsonFile } from '../files/json-file.ts'
import { describeFailure } from '../session/describe-failure.ts'

export type ComputerSettingsKeeperDeps = {
  readonly store: JsonFile
  /** Puts settings into effect. At the start there is no `before`. */
  readonly apply: (next: ComputerSettings, before?: ComputerSettings) => void | Promise<void>
  readonly logger?: WarningLog
}

/** The settings that belong to this Computer, whoever is signed in. */
export type ComputerSettingsKeeper = {
  /** Reads the file and puts the settings into effect, once. It never fails. */
  readonly start: () => Promise<void>
  readonly read: () => Promise<ComputerSettings>
  /** The settings in force; the usual ones until the file has been read. */
  readonly current: () => ComputerSettings
  /** Takes checked fields. A change that cannot be put into effect or written is undone and refused. */
  readonly change: (asked: ComputerSettingsChange) => Promise<ComputerSettings>
  /** Where the file went if it was damaged at the start. Answered once, for whoever tells the person. */
  readonly takeDamaged: () => string | undefined
}

export function createComputerSettingsKeeper({
  store,
  apply,
  logger,
}: ComputerSettingsKeeperDeps): ComputerSettingsKeeper {
  const { warn } = createWarnings(logger)
  const inTurn = createSerialQueue()
  let settings = DEFAULT_COMPUTER_SETTINGS
  let starting: Promise<void> | undefined
  let damaged: string | undefined

  async function readAndApply() {
    try {
      const stored = await store.read((line, aside) => {
        warn(line)
        damaged = aside
      })
      settings = readComputerSettings(stored)
    } catch (error) {
      warn(
        `Could not read this computer's settings, so Vellora starts with the usual ones: ${describeFailure(error)}`,
      )
    }
    try {
      await apply(settings)
    } catch (error) {
      warn(`Could not put this computer's settings into effect: ${describeFailure(error)}`)
    }
  }

  function start(): Promise<void> {
    starting ??= readAndApply()
    return starting
  }

  async function changeNow(asked: ComputerSettingsChange): Promise<ComputerSettings> {
    await start()
    const before = settings
    const next = withComputerSettingsChange(before, asked)
    try {
      await apply(next, before)
      await store.write(next)
    } catch (error) {
      await putBack(before, next)
      throw error
    }
    settings = next
    return next
  }

  async function putBack(before: ComputerSettings, tried: ComputerSettings) {
    try {
      await apply(before, tried)
    } catch (error) {
      warn(`Could not put this computer's settings back as they were: ${describeFailure(error)}`)
    }
  }

  return {
    start,
    read: () => start().then(() => settings),
    current: () => settings,
    change: asked => inTurn(() => changeNow(asked)),
    takeDamaged() {
      const taken = damaged
      damaged = undefined
      return taken
    },
  }
}
