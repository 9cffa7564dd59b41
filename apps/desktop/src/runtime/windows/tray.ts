import { join } from 'node:path'
import { Worker } from 'node:worker_threads'
import koffi from 'koffi'
import { createSerialQueue } from '../../base/serial-queue.ts'
import { popUpText } from '../pop-up-text.ts'
import type { NotificationCalls, ShellCalls } from '../runtime.ts'
import { numberedMenu } from '../tray-menu.ts'
import {
  type FromTray,
  READ_MESSAGES,
  STOPPED,
  type ToTray,
  type TrayStart,
  WINDOW,
} from './tray-messages.ts'

/** An icon shows one pop-up at a time. Windows may not tell when one has gone, in "Do not disturb" for example. */
const POP_UP_SHOWS_MS = 10_000

const STOPS_WITHIN_MS = 1_000
const CANCEL_MENU = 0x001f

// Not PostMessageW: called from here, it never returns under Wine.
const notifyWindow = koffi
  .load('user32.dll')
  .func('int __stdcall SendNotifyMessageW(void *window, uint32_t message, uintptr_t word, intptr_t long)')

export type WindowsTray = Pick<ShellCalls, 'makeTray' | 'hasTray'> & {
  readonly notifications: NotificationCalls
}

/** The icon in the notification area. Its pop-ups are Windows' own notifications. */
export function createWindowsTray(): WindowsTray {
  const inTurn = createSerialQueue()
  let isShown = false
  let send = (_message: ToTray) => {}
  let popUp = { press: () => {}, gone: () => {} }

  return {
    hasTray: () => isShown,
    makeTray({ icon, tooltip, press }) {
      let pressItem = (_id: number) => {}
      const thread = startThread({ iconPath: icon.path, tooltip }, report => {
        if (report.kind === 'icon') isShown = report.isShown
        else if (report.kind === 'icon pressed') press?.()
        else if (report.kind === 'item pressed') pressItem(report.id)
        else if (report.kind === 'pop-up pressed') popUp.press()
        else popUp.gone()
      })
      send = thread.send
      return {
        setMenu(items) {
          const menu = numberedMenu(items)
          pressItem = menu.press
          thread.send({ kind: 'menu', entries: menu.entries })
        },
        remove() {
          isShown = false
          thread.stop()
        },
      }
    },
    notifications: {
      areSupported: () => isShown,
      show(what, on) {
        void inTurn(async () => {
          const gone = Promise.withResolvers<void>()
          const tooLong = setTimeout(gone.resolve, POP_UP_SHOWS_MS)
          popUp = {
            press() {
              on.press()
              gone.resolve()
            },
            gone() {
              on.gone()
              gone.resolve()
            },
          }
          send({ kind: 'pop-up', ...popUpText(what) })
          await gone.promise
          clearTimeout(tooLong)
        })
      },
    },
  }
}

function startThread(start: Omit<TrayStart, 'shared'>, onReport: (report: FromTray) => void) {
  const shared = new BigInt64Array(new SharedArrayBuffer(2 * BigInt64Array.BYTES_PER_ELEMENT))
  const workerData: TrayStart = { ...start, shared }
  const thread = new Worker(join(import.meta.dirname, 'tray-thread.ts'), { workerData })
  thread.unref()
  thread.on('message', onReport)
  thread.on('error', error => {
    console.error('The tray icon has stopped.', error)
    onReport({ kind: 'icon', isShown: false })
  })

  /** What is sent before the thread has a window it reads by itself. */
  function wake() {
    const window = Atomics.load(shared, WINDOW)
    if (window !== 0n) notifyWindow(window, READ_MESSAGES, 0, 0)
    return window
  }

  /** Node would wait for ever for a thread that waits in Windows, and the icon would stay behind. */
  function stop() {
    Atomics.store(shared, STOPPED, 1n)
    const window = wake()
    if (window === 0n) return
    notifyWindow(window, CANCEL_MENU, 0, 0)
    Atomics.wait(shared, WINDOW, window, STOPS_WITHIN_MS)
  }

  process.on('exit', stop)
  return {
    stop,
    send(message: ToTray) {
      thread.postMessage(message)
      wake()
    },
  }
}
