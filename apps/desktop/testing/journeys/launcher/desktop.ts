import { basename, dirname } from 'node:path'
import type { Locator, Page } from 'playwright-core'
import { until } from './until.ts'

/** Each waits for the runtime's next dialog, and returns once that has closed. */
export type DialogAnswers = {
  /** Chooses files, or a folder. */
  readonly open: (...paths: readonly string[]) => Promise<void>
  /** Replaces a file that is there. */
  readonly save: (path: string) => Promise<void>
  readonly press: (button: string) => Promise<void>
  readonly cancel: () => Promise<void>
  /** The dialog itself, left open. */
  readonly page: () => Promise<Page>
}

const DIALOG_PAGE = 'https://dialog.vellora.localhost/'

export function dialogAnswers(window: () => Page): DialogAnswers {
  async function page() {
    const dialog = await until('a dialog', () => openDialog(window()))
    await dialog.getByRole('button').first().waitFor()
    return dialog
  }

  async function answer(act: (dialog: Page) => Promise<unknown>) {
    const dialog = await page()
    // The dialog may close before the action is reported done.
    const failure = await act(dialog).catch((error: Error) => error)
    await until(`the dialog to close${failure ? ` (${failure})` : ''}`, () => dialog.isClosed())
  }

  const ask = (name: string, ...args: readonly unknown[]) =>
    answer(dialog =>
      dialog.evaluate(body => void fetch('/ask', { method: 'POST', body }), JSON.stringify({ name, args })),
    )

  return {
    open: (...paths) => ask('open', paths),
    save: path => ask('save', dirname(path), basename(path), 0, true),
    press: name => answer(dialog => dialog.getByRole('button', { name, exact: true }).click()),
    cancel: () => ask('cancel'),
    page,
  }
}

export function openDialog(window: Page): Page | undefined {
  return window
    .context()
    .pages()
    .find(page => page.url() === DIALOG_PAGE)
}

/** Drags files or folders from the desktop onto the middle of `target`. */
export async function dropFiles(target: Locator, files: readonly string[]): Promise<void> {
  await target.scrollIntoViewIfNeeded()
  const box = await target.boundingBox()
  if (!box) throw new Error('What the files should be dropped on is not shown.')
  const devTools = await target.page().context().newCDPSession(target.page())
  for (const type of ['dragEnter', 'dragOver', 'drop'] as const) {
    await devTools.send('Input.dispatchDragEvent', {
      type,
      x: box.x + box.width / 2,
      y: box.y + box.height / 2,
      data: { items: [], files: [...files], dragOperationsMask: 1 },
    })
  }
  await devTools.detach()
}
