import { t } from '@vellora/records/core/words.ts'
import { fittingAssetName } from '@vellora/records/library/asset-file-types.ts'
import type { LibraryFolder } from '@vellora/records/library/library.ts'
import type { LibraryView } from '@vellora/records/library/library-view.ts'
import { useEffect, useLayoutEffect, useRef, useState, useSyncExternalStore } from 'react'
import { createStore } from '../kit/state/store.ts'
import { useLocalCopy } from '../kit/state/use-local-copy.ts'
import { goneFromLibraryWords, itemCountWords, shortName, shownFolderName } from '../logic/library.ts'
import {
  type ActionHost,
  type ActionState,
  type Batch,
  type OpenDialog,
  runBatch,
  runOneAction,
} from './action-runner.ts'
import type { PastePlan } from './filing/paste-plan.ts'
import { gatherItems, type LibraryItem, outermostItems } from './library-items.ts'
import { type LibraryStep, stepCaller, viewAfter, wasMovedSince } from './library-steps.ts'

export type LibraryActions = ActionState & ReturnType<typeof createLibraryActions>

const LEFT_NAMED = 2

const moving: Batch['progress'] = counts => t('Moving {done} of {total}…', counts)
const copying: Batch['progress'] = counts => t('Copying {done} of {total}…', counts)
const deleting: Batch['progress'] = counts => t('Deleting {done} of {total}…', counts)

/** `view` is the read with the actions' changes laid over it, until the next read replaces them. */
export function useLibraryActions(
  pageId: string,
  read: LibraryView,
  { reload, catchUp }: { readonly reload: () => void; readonly catchUp: () => void },
) {
  const [view, show] = useLocalCopy(read)
  const shown = useRef(view)
  useLayoutEffect(() => {
    shown.current = view
  })
  const [store] = useState(() => createStore<ActionState>({ busy: false }))
  const [operations] = useState(() =>
    createLibraryActions({
      store,
      assets: window.vellora.assets,
      pageId,
      view: () => shown.current,
      show,
      reload,
    }),
  )
  useEffect(
    () =>
      window.vellora.calendar.onChanged(changed => {
        // An action under way reads the Library again when it ends.
        if (changed.pageId === pageId && changed.change === 'library' && !store.get().busy) catchUp()
      }),
    [pageId, store, catchUp],
  )
  const actions: LibraryActions = { ...useSyncExternalStore(store.subscribe, store.get), ...operations }
  return { view, actions }
}

/** Each change resolves to whether it was done. While one runs, the others do nothing. */
export function createLibraryActions(host: ActionHost) {
  const { store, assets, pageId } = host
  const assetOf = (assetId: string) => host.view().assets.find(({ id }) => id === assetId)
  const folderOf = (folderId: string | null) => host.view().folders.find(({ id }) => id === folderId)
  const renamed = (name: string) => () => t('Renamed to {name}.', { name: shortName(name) })
  const runStep = (step: LibraryStep, words: string) =>
    runOneAction(host, { step, call: () => stepCaller(assets, pageId)(step), words: () => words })

  async function paste({ steps, left, full }: PastePlan, target: LibraryFolder | undefined) {
    const leftOut = left
      .slice(0, LEFT_NAMED)
      .map(({ name, why }) => t('{name} was left out: {why}', { name: shortName(name), why }))
    if (steps.length === 0) {
      const text = full ?? leftOut.join(' ')
      store.set({ dialog: undefined, ...(text !== '' && { said: { text, failed: true } }) })
      return false
    }
    const isCopy = steps.some(({ kind }) => kind === 'copy' || kind === 'makeFolder')
    const folders = steps.filter(({ kind }) => kind === 'makeFolder' || kind === 'moveFolder').length
    const words = pastedWords(isCopy, itemCountWords(steps.length - folders, folders), target)
    return runBatch(host, {
      steps,
      progress: isCopy ? copying : moving,
      words: [words, ...leftOut].join(' '),
    })
  }

  return {
    paste,
    open: (dialog: OpenDialog) => store.set({ dialog, error: undefined }),
    close: () => store.set({ dialog: undefined, error: undefined }),
    /** Shows a text in the Library's toast. */
    say: (text: string, how?: { readonly failed?: boolean; readonly show?: boolean }) =>
      store.set({ said: { text, ...how } }),
    dismiss: () => store.set({ said: undefined }),

    async undo() {
      const { said, busy } = store.get()
      const { left = [], steps = [] } = Object.groupBy(said?.back ?? [], step =>
        wasMovedSince(host.view(), step) ? 'left' : 'steps',
      )
      const whyLeft = left
        .slice(0, LEFT_NAMED)
        .map(({ name }) =>
          t('Someone has moved {name} since, so Undo left it as it is.', { name: shortName(name) }),
        )
      if (steps.length === 0 && left.length > 0 && !busy) {
        store.set({ said: { text: whyLeft.join(' '), failed: true } })
        return false
      }
      const words = [t('Moved back.'), ...whyLeft].join(' ')
      return runBatch(host, { steps, progress: moving, words, isUndo: true })
    },

    async move(assetId: string, folderId: string) {
      const [asset, folder] = [assetOf(assetId), folderOf(folderId)]
      if (!folder) store.set({ error: goneFromLibraryWords('folder') })
      if (!asset || !folder || asset.folderId === folderId) return false
      return runStep(
        { kind: 'move', assetId, folderId, name: asset.name },
        movedWords(shortName(asset.name), folder),
      )
    },

    async moveFolder(folderId: string, parentId: string | null) {
      const folder = folderOf(folderId)
      if (!folder || parentId === folderId || (folder.parentId ?? null) === parentId) return false
      const name = shownFolderName(folder)
      return runStep({ kind: 'moveFolder', folderId, parentId, name }, movedWords(name, folderOf(parentId)))
    },

    rename(assetId: string, name: string) {
      const { type = 'document', name: before } = assetOf(assetId) ?? {}
      const words = renamed(fittingAssetName(name.trim(), type, before))
      return runOneAction(host, { call: () => assets.rename(pageId, assetId, name), words })
    },

    renameFolder: (folderId: string, name: string) =>
      runOneAction(host, { call: () => assets.renameFolder(pageId, folderId, name), words: renamed(name) }),

    makeFolder: (name: string, parentId: string | null) =>
      runOneAction(host, {
        call: () => assets.makeFolder(pageId, name, parentId),
        words: () => t('Made the Folder {name}.', { name: name.trim() }),
      }),

    copy: (assetId: string, toPageId: string) =>
      runOneAction(host, {
        call: () => assets.copy(pageId, assetId, toPageId),
        words: ({ pageName, folderName }) =>
          t('Copied to {pageName}, into {folderName}.', {
            pageName,
            folderName: shownFolderName({ name: folderName }),
          }),
      }),

    async remove(assetId: string) {
      const name = assetOf(assetId)?.name ?? ''
      const words = t('Deleted {what}.', { what: shortName(name) })
      const isDone = await runOneAction(host, {
        call: () => assets.remove(pageId, assetId),
        words: () => words,
      })
      if (isDone) host.show(view => viewAfter(view, { kind: 'remove', assetId, name }))
      return isDone
    },

    removeMany(items: readonly LibraryItem[]) {
      const all = gatherItems(host.view(), items)
      const gone = outermostItems(all)
      const holds = [...all.folders, ...all.assets].map(({ id }) => id)
      const steps: readonly LibraryStep[] = [
        ...gone.folders.map(
          folder =>
            ({ kind: 'removeFolder', folderId: folder.id, name: shownFolderName(folder), holds }) as const,
        ),
        ...gone.assets.map(({ id, name }) => ({ kind: 'remove', assetId: id, name }) as const),
      ]
      const words = t('Deleted {what}.', { what: itemCountWords(gone.assets.length, gone.folders.length) })
      return runBatch(host, { steps, progress: deleting, words })
    },
  }
}

function movedWords(name: string, folder: LibraryFolder | undefined): string {
  return folder
    ? t('Moved {name} into {into}.', { name, into: shownFolderName(folder) })
    : t('Moved {name} to the top of the Library.', { name })
}

function pastedWords(isCopy: boolean, what: string, target: LibraryFolder | undefined): string {
  if (!target) {
    return isCopy
      ? t('Copied {what} to the top of the Library.', { what })
      : t('Moved {what} to the top of the Library.', { what })
  }
  const name = shownFolderName(target)
  return isCopy
    ? t('Copied {what} into {name}.', { what, name })
    : t('Moved {what} into {name}.', { what, name })
}
