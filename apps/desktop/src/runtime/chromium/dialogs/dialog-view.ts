import type { DialogCalls } from '../../runtime.ts'

/** What a dialog's page is given to show, every text already in the person's language. */
export type DialogView = MessageView | FilesView

export type MessageView = {
  readonly kind: 'error' | Parameters<DialogCalls['ask']>[0]['kind']
  readonly message: string
  readonly detail: string
  readonly buttons: readonly string[]
  readonly usual: number
}

export type FilesView = {
  readonly kind: 'files'
  readonly choose: 'file' | 'files' | 'folder' | 'save'
  /** The label of the confirm button. */
  readonly button: string
  /** The name that a file to save begins with. */
  readonly suggested: string
  readonly kinds: readonly string[]
  readonly places: readonly Place[]
  readonly start: FolderView
  readonly words: Readonly<Record<FilesWord, string>>
}

export type FilesWord = 'cancel' | 'places' | 'up' | 'files' | 'empty' | 'name' | 'kind' | 'replace' | 'keep'

export type Place = { readonly name: string; readonly path: string }

export type FolderView = {
  readonly path: string
  /** Breadcrumbs, from the outermost folder to this one. */
  readonly trail: readonly Place[]
  readonly entries: readonly FolderEntry[]
  /** Why the folder could not be read. */
  readonly problem?: string
}

export type FolderEntry = Place & {
  readonly isFolder: boolean
  readonly size: string
  readonly changed: string
}

/** What a dialog's page asks the main process, by the question's name. */
export type DialogAsks = {
  /** The window's height that the page needs. */
  readonly fit: (height: number) => null
  readonly press: (button: number) => null
  readonly cancel: () => null
  readonly list: (folder: string, kind: number) => FolderView
  readonly open: (paths: readonly string[]) => null
  readonly save: (folder: string, name: string, kind: number, replaces: boolean) => SaveRefusal | null
}

/** `isThere`: a file of that name exists, so saving would overwrite it. */
export type SaveRefusal = { readonly words: string; readonly isThere: boolean }
