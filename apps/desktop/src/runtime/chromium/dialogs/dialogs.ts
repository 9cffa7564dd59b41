/*
 * Implements the application's message boxes and file pickers on top of `showDialog`. Each call
 * builds a view with its texts in the current language and supplies an `answer` function that
 * checks what the page sends before closing with a result. Pickers share `showFiles`, which
 * answers requests for folder listings itself and leaves the confirming question to the caller. A
 * picker only returns paths; nothing is opened or written here.
 */
import { existsSync } from 'node:fs'
import { homedir } from 'node:os'
import { basename, dirname, isAbsolute, join } from 'node:path'
import { isCount, isText } from '@vellora/records/core/parsed.ts'
import { spokenIn, t } from '@vellora/records/core/words.ts'
import type { AppWindow, DialogCalls, FileKind, OperatingSystem } from '../../runtime.ts'
import type { FilesView, MessageView, SaveRefusal } from './dialog-view.ts'
import { type Dialog, type DialogWindowDeps, showDialog } from './dialog-window.ts'
import { nameToSave, readFolderView } from './folder-view.ts'
import { readPlaces } from './places.ts'

/**
 * What differs between opening and saving; `showFiles` adds the places, the first listing and the
 * words.
 */
type FilesBox<Result> = {
  readonly title: string
  readonly parent: AppWindow | undefined
  readonly folder: string | undefined
  readonly kinds: readonly FileKind[]
  readonly view: Pick<FilesView, 'choose' | 'button' | 'suggested'>
  readonly answer: Dialog<Result>['answer']
}

/** The initial size; a box with more text grows. */
const MESSAGE_SIZE = { width: 460, height: 200 }
const FILES_SIZE = { width: 760, height: 540 }

/**
 * The last alternative refuses an empty name and names made of dots alone, such as `.` and `..`,
 * which mean folders.
 */
const NOT_IN_NAMES: Readonly<Record<OperatingSystem, RegExp>> = {
  linux: /[/\0]|^\.*$/,
  darwin: /[/:\0]|^\.*$/,
  win32: /[\\/:*?"<>|\0]|^\.*$/,
}

/** The system's own boxes are out of a browser's reach, so these are windows of ours, the same on every system. */
export function createDialogs(deps: DialogWindowDeps): DialogCalls {
  const { platform, language } = deps

  // Reads the language at each call, so a change applies to the next text. `t` takes no language
  // itself and relies on `spokenIn` around it.
  function inWords<Result>(work: () => Result): Result {
    return spokenIn(language(), work)
  }

  function showMessage(parent: AppWindow | undefined, view: MessageView) {
    return showDialog<number>(deps, {
      ...MESSAGE_SIZE,
      title: 'Vellora',
      parent,
      view,
      // Closes with the button's position; other questions and malformed arguments leave the box
      // open.
      answer(name, [button], close) {
        if (name === 'press' && isCount(button)) close(button)
      },
    })
  }

  async function showFiles<Result>({ title, parent, folder, kinds, view, answer }: FilesBox<Result>) {
    const read = (path: string, kind: number) =>
      readFolderView(path, { files: view.choose !== 'folder', kind: kinds[kind], language: language() })
    return showDialog<Result>(deps, {
      ...FILES_SIZE,
      title,
      parent,
      view: {
        ...view,
        kind: 'files',
        kinds: kinds.map(({ name }) => name),
        places: inWords(() => readPlaces(platform)),
        start: await read(folder && existsSync(folder) ? folder : homedir(), 0),
        words: inWords(filesWords),
      },
      answer(name, args, close) {
        const [path, kind] = args
        // Listing a folder keeps the dialog open, so it never reaches the caller's `answer`.
        return name === 'list' && isText(path) && isCount(kind) ? read(path, kind) : answer(name, args, close)
      },
    })
  }

  // Once the person has agreed to replace the file, its existence no longer counts.
  function refusal(path: string, replaces: boolean): SaveRefusal | undefined {
    const name = basename(path)
    if (replaces || !existsSync(path)) return undefined
    return {
      words: inWords(() => t('"{name}" is already in this folder. Replace it?', { name })),
      isThere: true,
    }
  }

  return {
    async showError(title, text) {
      const button = inWords(() => t('OK'))
      const view = { kind: 'error', message: title, detail: text, buttons: [button], usual: 0 } as const
      try {
        // Waits until the box is closed, so `true` means that it was shown.
        await showMessage(undefined, view)
        return true
      } catch {
        // Without a browser or a screen, the one who started Vellora can still read it.
        console.error(`${title}\n${text}`)
        return false
      }
    },
    async ask({ parent, kind, message, detail = '', buttons, usual, closed }) {
      // Only a box closed without a press gives `closed`; `??` keeps button 0 as an answer.
      return (await showMessage(parent, { kind, message, detail, buttons, usual })) ?? closed
    },
    async chooseToOpen({ parent, title, button, startAt, kinds = [], choose }) {
      const chosen = await showFiles<readonly string[]>({
        title,
        parent,
        folder: startAt,
        kinds,
        view: { choose, button: button ?? inWords(() => t('Open')), suggested: '' },
        answer(name, [paths], close) {
          if (name === 'open' && Array.isArray(paths)) close(paths.filter(isText))
        },
      })
      // Cancelling gives an empty list rather than `undefined`.
      return chosen ?? []
    },
    // An absolute suggestion such as `/home/a/b.pdf` opens `/home/a` with `b.pdf` filled in. A
    // bare name starts in the home folder.
    chooseToSave({ parent, title, suggested, kinds }) {
      return showFiles<string>({
        title,
        parent,
        folder: isAbsolute(suggested) ? dirname(suggested) : undefined,
        kinds,
        view: { choose: 'save', button: inWords(() => t('Save')), suggested: basename(suggested) },
        answer(name, [folder, typed, kind, replaces], close) {
          if (name !== 'save' || !isText(folder) || !isText(typed) || !isCount(kind)) return undefined
          // The extension is added first, so that the checks below see the final name: typing
          // `report` must find an existing `report.pdf`.
          const file = nameToSave(typed, kinds[kind])
          if (NOT_IN_NAMES[platform].test(file)) {
            return { words: inWords(() => t('A file cannot have this name.')), isThere: false }
          }
          const path = join(folder, file)
          const refused = refusal(path, replaces === true)
          // Closing and returning `undefined` go together: the page receives null and shows no
          // refusal.
          if (!refused) close(path)
          return refused
        },
      })
    },
  }
}

/**
 * Must run inside `inWords`, or the words would not follow the dialog's language.
 */
function filesWords(): FilesView['words'] {
  return {
    cancel: t('Cancel'),
    places: t('Places'),
    up: t('Folder above'),
    files: t('Files'),
    empty: t('Nothing to choose here'),
    name: t('Name'),
    kind: t('Kind'),
    replace: t('Replace'),
    keep: t('Keep it'),
  }
}
