import { join } from 'node:path'
import { type Language, t } from '@vellora/records/core/words.ts'
import { createListeners, type Remove } from '../../base/listeners.ts'
import type { AppWindow, DesktopRuntime, Picture } from '../../runtime/runtime.ts'
import { relaunchArgs } from '../updates/update-restart.ts'
import { tellWindow } from '../window-calls/window-calls.ts'
import { inWindowsWords } from '../window-calls/window-words.ts'
import { MENU_CHANNELS, type MenuAsk, UNSAVED_CHANNELS } from '../window-calls.ts'
import { makeAppWindow } from './app-window.ts'
import { createDockKeeper } from './dock-keeper.ts'
import { createLeaveGuard, type LeaveGuard } from './leave-guard.ts'
import { createPageReturn } from './page-return.ts'
import { quitRules, releaseWhenThePageEnds } from './quit-rules.ts'
import { type StatusItem, showShellMenus } from './shell-menus.ts'
import { iconFiles, windowChrome } from './window-chrome.ts'

/** The application as a person sees it: its one window, its tray icon and its menus. */
export type Shell = {
  /** Brings the window forward, and makes it when there is none. While Vellora quits, it starts again afterwards. */
  readonly openWindow: () => void
  /** For a start that shows no window. */
  readonly stayInTray: () => void
  /** A minimised window counts as shown. */
  readonly isWindowShown: () => boolean
  /** Resolves once the window has its first screen, or none is to come: what can wait until then lets it start sooner. */
  readonly whenSettled: Promise<void>
  /** Called each time the close button hides the window. */
  readonly onWindowHidden: (listener: () => void) => Remove
  /** What the menus say of updates. */
  readonly setStatusItem: (item: StatusItem) => void
  /** Asks about unsaved changes and long work before a restart. */
  readonly confirmLeave: () => Promise<boolean>
  /** Asks about unsaved changes and long work, runs the last work, and quits. */
  readonly askAndQuit: (lastWork: () => void) => Promise<void>
  readonly leaving: LeaveGuard
}

/** From the window's first paint until its first screen is filled. */
const SETTLES_WITHIN_MS = 1_000
/** A window that draws nothing for so long holds nothing up. */
const DRAWS_WITHIN_MS = 5_000

export type ShellDeps = {
  readonly runtime: DesktopRuntime
  readonly pageUrl: string
  readonly bridge: string
  readonly language: Language
  readonly keepsRunningInTray: () => boolean
  readonly unseen: boolean
}

export function createShell(deps: ShellDeps): Shell {
  const { runtime, pageUrl, keepsRunningInTray, unseen } = deps
  const { application, dialogs, theme, windows } = runtime
  const { platform } = application
  const icons = readIcons(runtime)
  const dock = createDockKeeper(runtime.shell.dock)
  const mayReturn = createPageReturn()
  const hidden = createListeners()
  const settled = Promise.withResolvers<void>()
  setTimeout(settled.resolve, DRAWS_WITHIN_MS).unref()
  let window: AppWindow | undefined
  let isOpen = false

  windows.refusePermissions()
  const guard = createLeaveGuard({
    send: question => {
      const asked = livingWindow()
      if (asked) tellWindow(asked, UNSAVED_CHANNELS.ask, question)
      return asked !== undefined
    },
    showWindow: () => openWindow(),
  })
  const rules = quitRules({
    application,
    dialogs,
    guard,
    openWindow: () => (isOpen ? livingWindow() : undefined),
    unseen,
  })
  theme.onChange(() => {
    const { background, titleBar } = chrome()
    window?.setBackground(background)
    window?.setTitleBar(titleBar)
  })
  const setStatusItem = showShellMenus({
    runtime,
    icon: icons.tray,
    language: deps.language,
    open: () => openWindow(),
    openSettings: () => openWindow('settings'),
  })
  application.onActivate(() => {
    if (!isOpen) openWindow()
  })

  function chrome() {
    return windowChrome(platform, theme.isDark())
  }

  function livingWindow(): AppWindow | undefined {
    return window?.isDestroyed() ? undefined : window
  }

  function openWindow(ask?: MenuAsk) {
    if (rules.isQuitting()) {
      // A window made now would vanish with the last of the work that is still being ended.
      application.relaunch(relaunchArgs(application.arguments))
      return
    }
    isOpen = true
    const dockIsBack = dock.windowShown()
    if (dockIsBack) void dockIsBack.catch(() => {}).then(() => showWindow(ask))
    else showWindow(ask)
  }

  function showWindow(ask: MenuAsk | undefined) {
    const how = unseen ? 'inactive' : 'focused'
    const shown = livingWindow()
    if (shown) {
      shown.show(how)
      if (ask) tellWindow(shown, MENU_CHANNELS.ask, ask)
      return
    }
    const made = makeAppWindow({ ...deps, icon: icons.window, chrome: chrome() })
    window = made
    made.onReadyToShow(() => {
      made.show(how)
      setTimeout(settled.resolve, SETTLES_WITHIN_MS).unref()
      if (ask) tellWindow(made, MENU_CHANNELS.ask, ask)
    })
    made.onClose(close => {
      if (rules.isQuitting()) return
      close.cancel()
      void closeWindow(made)
    })
    releaseWhenThePageEnds(made, guard)
    made.onPageGone(reason => {
      if (reason !== 'clean-exit') void reloadCrashedPage(made)
    })
    made.load(pageUrl)
  }

  /** The close button hides the window, or quits when there is no tray or a person does not want Vellora in it. */
  async function closeWindow(closing: AppWindow) {
    if (!(await guard.ask())) return
    if (!keepsRunningInTray() || !runtime.shell.hasTray()) {
      if (!(await rules.mayEndWork('quit'))) return
      console.error("Vellora's window was closed, so Vellora quits.")
      rules.quitNow()
      return
    }
    if (platform === 'darwin' && closing.isFullScreen()) await closing.leaveFullScreen()
    // Where hiding only minimises, a person may have brought a hidden window back, and closes it again.
    closing.hide()
    if (!isOpen) return
    isOpen = false
    dock.windowHidden()
    hidden.emit()
  }

  async function reloadCrashedPage(gone: AppWindow) {
    if (rules.isQuitting() || gone.isDestroyed()) return
    if (!isOpen) {
      // The window is hidden, and restarting the browser to reload it would show it.
      gone.destroy()
      return
    }
    if (mayReturn()) {
      gone.load(pageUrl)
      return
    }
    // Whoever opens Vellora next gets a new window.
    isOpen = false
    gone.destroy()
    const [title, text] = inWindowsWords(() => [
      t("Vellora's window keeps stopping"),
      t('Vellora opened it again, and it stopped each time. Quit Vellora, then start it again.'),
    ])
    // If not even a dialog can be shown, the application would run on invisibly with no way to quit it.
    if (!(await dialogs.showError(title, text))) rules.quitNow()
  }

  return {
    openWindow: () => openWindow(),
    stayInTray() {
      isOpen = false
      dock.windowHidden()
      settled.resolve()
    },
    isWindowShown: () => isOpen,
    whenSettled: settled.promise,
    onWindowHidden: hidden.add,
    setStatusItem,
    confirmLeave: () => rules.mayLeave('restart'),
    askAndQuit: rules.askAndQuit,
    leaving: guard,
  }
}

function readIcons({ application, paths, shell }: DesktopRuntime) {
  const { tray, trayIsTemplate, windowAndPopUp } = iconFiles(application.platform)
  return { tray: iconAt(tray, trayIsTemplate), window: windowAndPopUp ? iconAt(windowAndPopUp) : undefined }

  function iconAt(file: string, isTemplate = false): Picture {
    const path = join(paths.folder('resources'), file)
    const picture = shell.readPicture(path, isTemplate)
    if (!picture) throw new Error(`Vellora's icon is missing or unreadable: ${path}`)
    return picture
  }
}
