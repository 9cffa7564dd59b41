export type FiledEntry = {
  readonly assetId: string
  readonly name: string
  /** For a new path of Folders this is the outermost one, while the Asset lies in the innermost. */
  readonly folderId: string
  readonly folderName: string
  readonly newFolder: boolean
  /** It is a picture that this Computer can't open, so no Post made here shows it. */
  readonly isUnreadable?: true
  /** It is a video that ends too soon, or was copied so little of that it can't be opened. */
  readonly isCutOff?: true
}

export type NotFiledEntry = { readonly name: string; readonly problem: string }

export type FilingDone = {
  readonly filed: readonly FiledEntry[]
  readonly notFiled: readonly NotFiledEntry[]
  /** In the order they were made. */
  readonly madeFolderIds: readonly string[]
  readonly cancelled?: true
  /** Present when some files failed in a way that sending them again may mend. */
  readonly resendId?: string
}

/** In bytes. */
export type FilingProgress = {
  readonly sent: number
  readonly total: number
  /** Nothing can be sent at the moment. It is tried again by itself. */
  readonly isWaiting?: true
}
export type PageFilingProgress = FilingProgress & { readonly pageId: string }

export type DropMeasure = {
  readonly files: number
  readonly bytes: number
  /** Why the Library cannot take the drop. */
  readonly problem?: string
  /** Present when exactly one folder was dropped. */
  readonly folderName?: string
}

/** The window offers System Settings beside a problem that holds this sentence. */
export const WHERE_TO_ALLOW = 'Allow it in System Settings, Privacy & Security, Files and Folders.'
