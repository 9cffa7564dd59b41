// The tray icon's own thread: Windows reports presses to a window, and its menu holds up the thread that opened it.
import { parentPort, receiveMessageOnPort, workerData } from 'node:worker_threads'
import koffi from 'koffi'
import type { MenuEntry } from '../tray-menu.ts'
import {
  type FromTray,
  READ_MESSAGES,
  STOPPED,
  type ToTray,
  type TrayStart,
  WINDOW,
} from './tray-messages.ts'

const CLASS_NAME = 'VelloraTray'
/**
 * Must differ from `READ_MESSAGES`, 0x8001, since `handle` tells the two apart by number alone.
 */
const ICON_REPORT = 0x8002
const MESSAGE = { null: 0x0000, contextMenu: 0x007b }
/** What the icon reports, in its version 4. */
const REPORT = {
  select: 0x400,
  keySelect: 0x401,
  popUpHidden: 0x403,
  popUpTimeout: 0x404,
  popUpPressed: 0x405,
}
const ICON = { add: 0, modify: 1, remove: 2, setVersion: 4 }
const HAS = { message: 0x01, icon: 0x02, tip: 0x04, info: 0x10, showTip: 0x80 }
const ICON_VERSION = 4
const OWN_LARGE_ICON = 0x24
const ITEM = { text: 0x000, greyed: 0x001, subMenu: 0x010, separator: 0x800 }
/** Returns the pressed item's number, and tells the window nothing of it. */
const MENU_ANSWERS = 0x182
const IMAGE_ICON = 1
const FROM_FILE = 0x10
const SMALL_ICON_SIZE = 49
const LARGE_ICON_SIZE = 11
const ANY_PROCESS = 0xffffffff
const FOR_EVER = 0xffffffff
const ANY_INPUT = 0x04ff
const ALSO_EARLIER_INPUT = 4

// This and the structures below are registered by name, and the function signatures further down
// refer to those names, so they have to come first.
koffi.proto(
  'intptr_t __stdcall WindowProcedure(void *window, uint32_t message, uintptr_t word, intptr_t long)',
)
koffi.struct('WNDCLASSW', {
  style: 'uint32_t',
  procedure: 'WindowProcedure *',
  classExtra: 'int',
  windowExtra: 'int',
  instance: 'void *',
  icon: 'void *',
  cursor: 'void *',
  background: 'void *',
  menuName: 'str16',
  className: 'str16',
})
koffi.struct('MSG', {
  window: 'void *',
  message: 'uint32_t',
  word: 'uintptr_t',
  long: 'intptr_t',
  time: 'uint32_t',
  x: 'int32_t',
  y: 'int32_t',
})
/**
 * Kept in a constant because Windows wants the structure's size in its first field. The lengths of
 * the texts include the closing zero.
 */
const ICON_DATA = koffi.struct('NOTIFYICONDATAW', {
  size: 'uint32_t',
  window: 'void *',
  id: 'uint32_t',
  flags: 'uint32_t',
  callbackMessage: 'uint32_t',
  icon: 'void *',
  tip: koffi.array('char16_t', 128, 'String'),
  state: 'uint32_t',
  stateMask: 'uint32_t',
  info: koffi.array('char16_t', 256, 'String'),
  version: 'uint32_t',
  infoTitle: koffi.array('char16_t', 64, 'String'),
  infoFlags: 'uint32_t',
  guid: koffi.array('uint32_t', 4),
  popUpIcon: 'void *',
})

const user = koffi.load('user32.dll')
const registerClass = user.func('uint16_t __stdcall RegisterClassW(WNDCLASSW *wanted)')
const createWindow = user.func(
  'void * __stdcall CreateWindowExW(uint32_t exStyle, str16 className, str16 title, uint32_t style, int x, int y, int width, int height, void *parent, void *menu, void *instance, void *extra)',
)
const usualProcedure = user.func(
  'intptr_t __stdcall DefWindowProcW(void *window, uint32_t message, uintptr_t word, intptr_t long)',
)
const registerMessage = user.func('uint32_t __stdcall RegisterWindowMessageW(str16 name)')
// Not GetMessageW: called from here, it never returns under Wine.
const waitForInput = user.func(
  'uint32_t __stdcall MsgWaitForMultipleObjectsEx(uint32_t count, void *handles, uint32_t time, uint32_t input, uint32_t flags)',
)
const takeMessage = user.func(
  'int __stdcall PeekMessageW(_Out_ MSG *message, void *window, uint32_t first, uint32_t last, uint32_t remove)',
)
const dispatchMessage = user.func('intptr_t __stdcall DispatchMessageW(MSG *message)')
const postMessage = user.func(
  'int __stdcall PostMessageW(void *window, uint32_t message, uintptr_t word, intptr_t long)',
)
const createMenu = user.func('void * __stdcall CreatePopupMenu()')
const appendItem = user.func(
  'int __stdcall AppendMenuW(void *menu, uint32_t flags, uintptr_t id, str16 label)',
)
const trackMenu = user.func(
  'int __stdcall TrackPopupMenuEx(void *menu, uint32_t flags, int x, int y, void *window, void *rules)',
)
const destroyMenu = user.func('int __stdcall DestroyMenu(void *menu)')
const setForeground = user.func('int __stdcall SetForegroundWindow(void *window)')
const allowForeground = user.func('int __stdcall AllowSetForegroundWindow(uint32_t process)')
const loadImage = user.func(
  'void * __stdcall LoadImageW(void *instance, str16 path, uint32_t kind, int width, int height, uint32_t flags)',
)
const systemNumber = user.func('int __stdcall GetSystemMetrics(int which)')
const notifyIcon = koffi
  .load('shell32.dll')
  .func('int __stdcall Shell_NotifyIconW(uint32_t what, NOTIFYICONDATAW *data)')

const { iconPath, tooltip, shared }: TrayStart = workerData
/**
 * Loaded once, at the sizes this system uses for small and large icons: the small one for the
 * tray, the large one for pop-ups.
 */
const [smallIcon, largeIcon] = [SMALL_ICON_SIZE, LARGE_ICON_SIZE].map(which => {
  const size = systemNumber(which)
  return loadImage(null, iconPath, IMAGE_ICON, size, size, FROM_FILE)
})
/** Explorer says so when it has started, also anew after a crash: its tray is empty then. */
const trayCreated: number = registerMessage('TaskbarCreated')
/**
 * Replaced whole by the latest "menu" message and turned into a system menu only when the person
 * opens it.
 */
let menu: readonly MenuEntry[] = []

/**
 * Registered for good, because Windows keeps calling it after `registerClass` has returned.
 * `createWindow` already calls it, so `trayCreated`, which `handle` reads, must have its value by
 * then.
 */
const procedure = koffi.register(handle, 'WindowProcedure *')
registerClass({
  style: 0,
  procedure,
  classExtra: 0,
  windowExtra: 0,
  instance: null,
  icon: null,
  cursor: null,
  background: null,
  menuName: null,
  className: CLASS_NAME,
})
/**
 * Has no size and is not shown. It is still a top-level window, not a message-only one, because
 * Explorer's broadcast that the taskbar was created reaches only top-level windows.
 */
const trayWindow: bigint = createWindow(0, CLASS_NAME, 'Vellora', 0, 0, 0, 0, 0, null, null, null, null)
// From here on the other side can post `READ_MESSAGES`. What it sent earlier came without such a
// post, so the queue is read once below, after the icon is there for a pop-up to attach to.
Atomics.store(shared, WINDOW, trayWindow)
showIcon()
readMessages()
const message = {}
// This loop holds the thread, so Node's "message" events do not arrive and the port is read by
// hand. `STOPPED` is looked at only after input has ended the wait, so whoever sets it must also
// post something to the window.
while (Atomics.load(shared, STOPPED) === 0n) {
  // The last flag makes input that was already seen but still lies in the queue end the wait as
  // well; without it the thread could sleep on a waiting message.
  waitForInput(0, null, FOR_EVER, ANY_INPUT, ALSO_EARLIER_INPUT)
  // One wake may stand for several messages, so the queue is emptied before waiting again.
  while (takeMessage(message, null, 0, 0, 1)) dispatchMessage(message)
}
// Removed while the window still exists, since window and id together name the icon. Only then is
// the window given up and a thread waiting on that slot woken.
setIcon(ICON.remove, {})
Atomics.store(shared, WINDOW, 0n)
Atomics.notify(shared, WINDOW)

function handle(window: bigint, kind: number, word: number | bigint, long: number | bigint) {
  // The low 16 bits of `long` are the report and the high ones the icon's id: 0x0001007b is a
  // context menu on icon 1. `word` carries the place on the screen.
  if (kind === ICON_REPORT) iconReported(Number(long) & 0xffff, Number(word))
  else if (kind === READ_MESSAGES) readMessages()
  else if (kind === trayCreated) showIcon()
  else return usualProcedure(window, kind, word, long)
  return 0
}

function iconReported(report: number, place: number) {
  switch (report) {
    case REPORT.select:
    case REPORT.keySelect:
      return tellOfPress({ kind: 'icon pressed' })
    case MESSAGE.contextMenu:
      // Both halves are signed 16-bit numbers, negative on a screen to the left of or above the
      // main one. 0xff380064 gives x 100 and y -200.
      return openMenu((place << 16) >> 16, place >> 16)
    case REPORT.popUpPressed:
      return tellOfPress({ kind: 'pop-up pressed' })
    case REPORT.popUpHidden:
    case REPORT.popUpTimeout:
      return tell({ kind: 'pop-up gone' })
  }
}

function openMenu(x: number, y: number): void {
  // `trackMenu` returns only when the menu closes, and a new `menu` may arrive meanwhile. The one
  // on show stays as it was built, and the answer belongs to it.
  const shown = systemMenu(menu)
  // Without the first the menu would stay open when the person clicks elsewhere, and without the last the next one would.
  setForeground(trayWindow)
  const id: number = trackMenu(shown, MENU_ANSWERS, x, y, trayWindow, null)
  postMessage(trayWindow, MESSAGE.null, 0, 0)
  // Takes the submenus with it, as they are attached to this menu.
  destroyMenu(shown)
  // Zero means that the menu was closed without a choice, so an entry needs an id above zero for
  // its press to be told.
  if (id > 0) tellOfPress({ kind: 'item pressed', id })
}

function systemMenu(entries: readonly MenuEntry[]): bigint {
  const made: bigint = createMenu()
  // An entry without a label becomes a separator. One with entries of its own is built from the
  // inside out: its submenu is made first, and that handle goes where the id would. Disabled with
  // a submenu, its flags are 0x001 | 0x010 = 0x011.
  for (const { id, label, isEnabled, entries: below } of entries) {
    if (label === undefined) appendItem(made, ITEM.separator, 0, null)
    else {
      const flags = (isEnabled ? ITEM.text : ITEM.greyed) | (below ? ITEM.subMenu : 0)
      // A single "&" would mark the letter after it as the item's key.
      appendItem(made, flags, below ? systemMenu(below) : id, label.replaceAll('&', '&&'))
    }
  }
  return made
}

function readMessages(): void {
  if (!parentPort) return
  // Takes what is waiting in one go, so a later `READ_MESSAGES` may find nothing, which does no
  // harm. Of several menus the last one stays.
  for (let got = receiveMessageOnPort(parentPort); got; got = receiveMessageOnPort(parentPort)) {
    const told: ToTray = got.message
    if (told.kind === 'menu') menu = told.entries
    else showPopUp(told)
  }
}

function showPopUp({ title, body }: Extract<ToTray, { kind: 'pop-up' }>): void {
  const isShown = setIcon(ICON.modify, {
    flags: HAS.info,
    infoTitle: title,
    info: body,
    infoFlags: OWN_LARGE_ICON,
    popUpIcon: largeIcon,
  })
  // Windows will report no end for a pop-up it did not take, so this tells of it at once.
  if (!isShown) tell({ kind: 'pop-up gone' })
}

function showIcon(): void {
  const flags = HAS.message | HAS.icon | HAS.tip | HAS.showTip
  const isShown = setIcon(ICON.add, { flags, callbackMessage: ICON_REPORT, icon: smallIcon, tip: tooltip })
  // Has to follow a successful add, also after Explorer restarts: a new icon starts with the older
  // form of reports, which `iconReported` does not read.
  if (isShown) setIcon(ICON.setVersion, { version: ICON_VERSION })
  // Sent after a failed add too, so the other side learns whether there is an icon to rely on.
  tell({ kind: 'icon', isShown })
}

function setIcon(what: number, values: object): boolean {
  // Gives the fields of the structure that a caller leaves out an empty value; `flags` tells
  // Windows which ones count.
  const none = {
    flags: 0,
    callbackMessage: 0,
    icon: null,
    tip: '',
    state: 0,
    stateMask: 0,
    info: '',
    version: 0,
    infoTitle: '',
    infoFlags: 0,
    guid: [0, 0, 0, 0],
    popUpIcon: null,
  }
  // Size, window and id come last, so `values` can't change them. The same window and id make add,
  // modify and remove concern one icon.
  return notifyIcon(what, { ...none, ...values, size: ICON_DATA.size, window: trayWindow, id: 1 }) !== 0
}

/** The person's press is with this process: it lets the browser come to the front. */
function tellOfPress(report: FromTray): void {
  // Comes before the report, since the other side may try to bring a window to the front as soon
  // as it hears.
  allowForeground(ANY_PROCESS)
  tell(report)
}

function tell(report: FromTray): void {
  parentPort?.postMessage(report)
}
