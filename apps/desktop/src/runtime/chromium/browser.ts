import { existsSync, renameSync, rm } from 'node:fs'
import { escapeHtml } from '@vellora/records/core/escape-html.ts'
import { createListeners, type Remove } from '../../base/listeners.ts'
import { askRunningBrowser, type BrowserProcess, type BrowserRun, startBrowser } from './browser-process.ts'
import type { DevTools, DevToolsSession } from './devtools.ts'
import type { TargetInfo } from './protocol.ts'

/** How a window looks until its page is there. */
export type Opening = {
  readonly title: string
  /** Any CSS colour. */
  readonly background: string
  readonly width: number
  readonly height: number
}

/** A window of its own that shows nothing yet. */
export type OpenPage = {
  readonly targetId: string
  readonly session: DevToolsSession
  readonly browser: DevTools
  /** Identifies the window to the window system: its process id, and a part of its class name. */
  readonly systemName: SystemName
}
export type SystemName = { readonly pid: number | undefined; readonly mark: string }

/** A browser that starts when it is first needed, and again after it has ended. */
export type Browser = {
  readonly openPage: (opening: Opening) => Promise<OpenPage>
  /** Called at each start of the browser, before it has a page. */
  readonly onStart: (listener: (devTools: DevTools) => void) => Remove
  readonly close: () => Promise<void>
}

const OPENS_WITHIN_MS = 120_000
const MARK = /vellora-window-\d+/

/** `readRun` is asked at each start: the folders and switches of a run are not known before. */
export function createBrowser(readRun: () => BrowserRun): Browser {
  const start = createListeners<[DevTools]>()
  const opening = new Map<string, (targetId: string) => void>()
  let running: BrowserProcess | undefined
  let lastWindow = 0
  let hasShownWindow = true

  function startWith(run: BrowserRun, args: readonly string[]): BrowserProcess {
    if (!hasShownWindow) dropProfile(run.profile)
    hasShownWindow = false
    const started = startBrowser(run, args)
    const { devTools } = started
    devTools.onEnd(() => {
      if (running === started) running = undefined
    })
    devTools.on('Target.targetCreated', ({ targetInfo }) => noticeWindow(targetInfo))
    devTools.on('Target.targetInfoChanged', ({ targetInfo }) => noticeWindow(targetInfo))
    start.emit(devTools)
    devTools.send('Target.setDiscoverTargets', { discover: true })
    return started
  }

  function noticeWindow({ targetId, type, url }: TargetInfo) {
    const mark = type === 'page' ? MARK.exec(url)?.[0] : undefined
    if (!mark) return
    hasShownWindow = true
    opening.get(mark)?.(targetId)
  }

  /** An application window comes only from a command; the first one starts the browser with it. */
  async function openWindow(run: BrowserRun, look: Opening, mark: string): Promise<string> {
    const args = [`--app=${openingAddress(look, mark)}`, `--window-size=${look.width},${look.height}`]
    if (running) askRunningBrowser(run, args)
    else running = startWith(run, args)
    const seen = Promise.withResolvers<string>()
    opening.set(mark, seen.resolve)
    const tooLong = setTimeout(() => seen.reject(new Error('The window did not open.')), OPENS_WITHIN_MS)
    const { devTools, lastWords } = running
    const remove = devTools.onEnd(() => {
      void lastWords().then(words => seen.reject(new Error(`The browser has ended. ${words}`.trim())))
    })
    return seen.promise.finally(() => {
      clearTimeout(tooLong)
      opening.delete(mark)
      remove()
    })
  }

  async function openUnseen({ devTools }: BrowserProcess, { width, height }: Opening): Promise<string> {
    const wanted = { url: 'about:blank', newWindow: true, width, height }
    return (await devTools.ask('Target.createTarget', wanted)).targetId
  }

  return {
    async openPage(look) {
      const run = readRun()
      lastWindow += 1
      const mark = `vellora-window-${lastWindow}`
      const targetId = await (running && run.use !== 'windows'
        ? openUnseen(running, look)
        : openWindow(run, look, mark))
      if (!running) throw new Error('The browser has ended.')
      const { pid, devTools } = running
      const { sessionId } = await devTools.ask('Target.attachToTarget', { targetId, flatten: true })
      const session = devTools.session(sessionId)
      return { targetId, session, browser: devTools, systemName: { pid, mark } }
    },
    onStart: start.add,
    close: async () => running?.close(),
  }
}

/**
 * To be awaited between a new page's settings and its first address: the document comes in another process, which
 * learns only the settings that the page has by then.
 */
export async function whenReadyToLoad({ session }: OpenPage): Promise<void> {
  await session.ask('Page.enable', {})
}

export async function whenGone({ targetId, browser }: OpenPage): Promise<void> {
  const gone = Promise.withResolvers<void>()
  const removes = [
    browser.onEnd(gone.resolve),
    browser.on('Target.targetDestroyed', destroyed => {
      if (destroyed.targetId === targetId) gone.resolve()
    }),
  ]
  await gone.promise
  for (const remove of removes) remove()
}

/**
 * A profile that is damaged, belongs to somebody else, or was locked when this computer had another name would stop
 * every start. It holds nothing of a person's. Moved first: that works for what cannot be deleted too.
 */
function dropProfile(profile: string): void {
  if (!existsSync(profile)) return
  const aside = `${profile}.${Date.now()}.damaged`
  renameSync(profile, aside)
  rm(aside, { recursive: true, force: true, maxRetries: 3 }, () => {})
}

/** An empty page in the window's colours: the window is whole from its first moment. */
function openingAddress({ title, background }: Opening, mark: string): string {
  const page = `<!--${mark}--><title>${escapeHtml(title)}</title><body style="color-scheme:light dark;background:${background}">`
  return `data:text/html,${encodeURIComponent(page)}`
}
