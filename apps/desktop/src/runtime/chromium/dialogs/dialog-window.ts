/*
 * Opens a browser window for one dialog, serves its page and waits for a single result. Requests
 * from the page arrive in `answerPage`, which handles closing and sizing itself and passes other
 * questions to the dialog's own `answer`. The result settles through one promise, whether it comes
 * from an answer, a cancel or the window's disappearance. Whatever the outcome, the `finally`
 * block gives the parent its input back and waits until the window is gone.
 */
import { tokens } from '@vellora/design-system/tokens.ts'
import { fieldsOf, isNumber, parsedJson } from '@vellora/records/core/parsed.ts'
import type { Language } from '@vellora/records/core/words.ts'
import type { AppWindow, OperatingSystem } from '../../runtime.ts'
import { type Browser, type OpenPage, whenGone, whenReadyToLoad } from '../browser.ts'
import { DIALOG_ADDRESS, type PageRequests } from '../page-requests.ts'
import type { Bounds } from '../protocol.ts'
import type { SystemWindows } from '../system-windows.ts'
import type { Theme } from '../theme.ts'
import { windowFrame } from '../window-frame.ts'
import { dialogFile } from './dialog-files.ts'
import type { DialogView } from './dialog-view.ts'

export type DialogWindowDeps = {
  readonly platform: OperatingSystem
  readonly browser: Browser
  readonly pageRequests: PageRequests
  readonly theme: Theme
  readonly systemWindows: SystemWindows | undefined
  readonly language: () => Language
  /** The page of a window, while it has one. */
  readonly pageOf: (window: AppWindow) => Promise<OpenPage | undefined>
}

export type Dialog<Result> = {
  readonly title: string
  readonly width: number
  readonly height: number
  readonly parent: AppWindow | undefined
  readonly view: DialogView
  /** Answers what the page asks; `close` ends the dialog with its result. */
  readonly answer: (name: unknown, args: readonly unknown[], close: (result?: Result) => void) => unknown
}

/**
 * Shows a modal window over its parent, which gets no input meanwhile.
 * Resolves to `undefined` when it is closed without an answer.
 */
export async function showDialog<Result>(
  deps: DialogWindowDeps,
  { title, width, height, parent, view, answer }: Dialog<Result>,
): Promise<Result | undefined> {
  const { platform, browser, pageRequests, theme, systemWindows, language } = deps
  const owner = parent && (await deps.pageOf(parent))
  const background = tokens.color.canvas?.[theme.calls.isDark() ? 'dark' : 'light'] ?? '#ffffff'
  const page = await browser.openPage({ title, background, width, height })
  const { targetId, session, browser: devTools } = page
  const frame = windowFrame(page, systemWindows)
  const done = Promise.withResolvers<Result | undefined>()
  const isGone = whenGone(page)
  // Covers a window closed by its frame. After an answer this changes nothing, because a promise
  // keeps its first result.
  void isGone.then(() => done.resolve(undefined))

  async function answerPage(request: Request): Promise<Response> {
    const { pathname } = new URL(request.url)
    // Any other path is a file of the page.
    if (pathname !== '/ask') {
      return dialogFile(pathname, { title, language: language(), isMac: platform === 'darwin', view })
    }
    const { name, args } = fieldsOf(parsedJson(await request.text()))
    const given = Array.isArray(args) ? args : []
    // For `fit`, the first argument is the wanted height. It is rounded up, so that a fraction of
    // a pixel cuts nothing off.
    const [wanted] = given
    if (name === 'cancel') done.resolve(undefined)
    else if (name !== 'fit') return Response.json((await answer(name, given, done.resolve)) ?? null)
    else if (isNumber(wanted)) await frame.setBounds({ height: Math.ceil(wanted) })
    return Response.json(null)
  }

  try {
    // Must be in place before the navigation below, since the dialog's address is answered by
    // `answerPage`.
    pageRequests.guard(targetId, {
      mayShow: ({ address, isMainFrame }) => !isMainFrame || address === DIALOG_ADDRESS,
      answer: answerPage,
    })
    theme.dress(session)
    owner?.session.send('Input.setIgnoreInputEvents', { ignore: true })
    // Centres over the parent, or on the screen when there is none.
    const around = owner ? await windowFrame(owner, systemWindows).bounds() : await screenOf(page)
    await frame.setBounds(middleOf(around, { width, height }))
    await whenReadyToLoad(page)
    session.send('Page.navigate', { url: DIALOG_ADDRESS })
    // Staying above the parent is optional: not every system offers it, and a failure is ignored.
    if (owner) systemWindows?.keepAbove?.(page.systemName, owner.systemName).catch(() => {})
    // The `await` matters: without it the `finally` block would run at once and close the window
    // before anyone could answer.
    return await done.promise
  } finally {
    theme.undress(session)
    // Sent without waiting, because the parent may be closing too.
    owner?.session.send('Input.setIgnoreInputEvents', { ignore: false })
    devTools.send('Target.closeTarget', { targetId })
    await isGone
  }
}

/**
 * Asks the page itself for the usable screen size. Without usable numbers the empty bounds make
 * `middleOf` choose the top left corner.
 */
async function screenOf({ session }: OpenPage): Promise<Bounds> {
  const expression = '({ left: 0, top: 0, width: screen.availWidth, height: screen.availHeight })'
  const { value } = (await session.ask('Runtime.evaluate', { expression, returnByValue: true })).result
  const { width, height } = fieldsOf(value)
  return isNumber(width) && isNumber(height) ? { width, height } : {}
}

/**
 * Centres across, but leaves only a third of the spare height above. A 760 by 540 box on a 1920 by
 * 1080 screen gets left 580 and top 180. A box larger than its surroundings is kept from negative
 * positions.
 */
function middleOf(around: Bounds, size: { readonly width: number; readonly height: number }): Bounds {
  const { left = 0, top = 0, width = size.width, height = size.height } = around
  return {
    left: Math.max(0, Math.round(left + (width - size.width) / 2)),
    top: Math.max(0, Math.round(top + (height - size.height) / 3)),
    ...size,
  }
}
