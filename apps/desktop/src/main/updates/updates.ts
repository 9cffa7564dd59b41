import type { LookAnswer, UpdateAnswer, UpdateOffer } from '@vellora/records/core/update-offer.ts'
import { createListeners, type Remove } from '../../base/listeners.ts'
import type { Updater } from '../../runtime/runtime.ts'
import type { Shell } from '../shell/shell.ts'
import {
  mayRestartForUpdate,
  nextCheckDelayMs,
  nextUpdateStatus,
  type UpdateChoice,
  type UpdateStatus,
  updateMenuItem,
  updateOffer,
} from './update-policy.ts'

export type UpdatesDeps = {
  readonly updater: Updater
  readonly shell: Pick<Shell, 'confirmLeave' | 'isWindowShown' | 'onWindowHidden' | 'setStatusItem'>
  /** The version that runs. */
  readonly version: string
  readonly postsBeingMade: () => number
  readonly longWorkGoing: () => boolean
  readonly logger: Parameters<Updater['setUp']>[0]['logger']
  /** Called just before a restart that the person asked for. */
  readonly onAskedRestart: () => void
}

export type UpdateControl = {
  readonly offer: () => UpdateOffer
  readonly onChange: (listener: (offer: UpdateOffer) => void) => Remove
  /** Looks now, or brings back the card of a version that was put off. */
  readonly check: () => Promise<LookAnswer>
  readonly accept: () => Promise<UpdateAnswer>
  readonly decline: () => void
  /** A restart for another reason: into the update when one is ready, else by `restart`. */
  readonly restartApp: (restart: () => void) => void
  readonly stop: () => void
}

export const POSTS_WAIT_MS = 15_000

/** Keeps Vellora up to date, and restarts into a new version only when that cuts no work short. */
export function startUpdates(deps: UpdatesDeps): UpdateControl {
  const { updater, shell, version, postsBeingMade, logger } = deps
  const listeners = createListeners<[UpdateOffer]>()
  let status: UpdateStatus = { phase: 'idle' }
  let choice: UpdateChoice = { accepted: false }
  let isRestarting = false
  let isAskingAgain = false
  let isStopped = false
  let lookTimer: NodeJS.Timeout | undefined
  let postsTimer: NodeJS.Timeout | undefined

  updater.setUp({ logger, installOnQuit: true })
  const removes = [
    updater.on(event => {
      status = nextUpdateStatus(status, event)
      show()
      if (event.kind === 'downloaded') void tryQuietRestart()
    }),
    shell.onWindowHidden(() => void tryQuietRestart()),
  ]
  scheduleLook('start')
  show()

  function offer() {
    return updateOffer(version, status, choice, postsBeingMade())
  }

  function show() {
    const { label, enabled } = updateMenuItem(version, status)
    shell.setStatusItem({
      label,
      ...(enabled && { restart: () => void restartAfterAsking() }),
      ...(status.phase === 'idle' && { look }),
    })
    listeners.emit(offer())
  }

  function choose(next: UpdateChoice) {
    choice = next
    clearInterval(postsTimer)
    if (choice.accepted && !isStopped) postsTimer = setInterval(tryQuietRestart, POSTS_WAIT_MS)
    show()
  }

  function look(): Promise<LookAnswer> {
    return updater.check().then(
      isFound => (isFound ? 'found' : 'none'),
      () => 'failed',
    )
  }

  function scheduleLook(after: LookAnswer | 'start') {
    if (!isStopped) lookTimer = setTimeout(() => look().then(scheduleLook), nextCheckDelayMs(after))
  }

  function mayRestart(accepted: boolean) {
    return mayRestartForUpdate({
      status,
      accepted,
      isWindowShown: shell.isWindowShown(),
      longWorkGoing: deps.longWorkGoing(),
      postsBeingMade: postsBeingMade(),
    })
  }

  async function tryQuietRestart() {
    if (isRestarting || isAskingAgain || !mayRestart(choice.accepted)) return
    if (!choice.accepted) return restart('unasked')
    // The yes may be hours old: something may have been typed, or long work begun, since.
    isAskingAgain = true
    const mayLeave = await shell.confirmLeave()
    isAskingAgain = false
    if (!mayLeave) choose({ accepted: false })
    else if (mayRestart(choice.accepted)) restart('asked')
  }

  async function restartAfterAsking() {
    if (!isRestarting && (await shell.confirmLeave()) && status.phase === 'ready') restart('asked')
  }

  function restart(how: 'asked' | 'unasked') {
    if (isRestarting || isStopped) return
    isRestarting = true
    if (how === 'asked') deps.onAskedRestart()
    updater.quitAndInstall()
  }

  return {
    offer,
    onChange: listeners.add,
    async check() {
      if (status.phase === 'idle') return look()
      choose({ accepted: choice.accepted })
      return 'found'
    },
    async accept() {
      if (status.phase !== 'ready') return 'not-ready'
      if (isRestarting) return 'restarting'
      if (!(await shell.confirmLeave())) return 'kept-editing'
      if (mayRestart(true)) restart('asked')
      else choose({ accepted: true })
      return isRestarting ? 'restarting' : 'after-posts'
    },
    decline() {
      if (status.phase === 'ready' && !choice.accepted) choose({ accepted: false, declined: status.version })
    },
    restartApp(ownRestart) {
      if (isRestarting) return
      if (status.phase === 'ready') return void restartAfterAsking()
      updater.setUp({ logger, installOnQuit: false })
      ownRestart()
    },
    stop() {
      isStopped = true
      clearTimeout(lookTimer)
      clearInterval(postsTimer)
      for (const remove of removes) remove()
    },
  }
}
