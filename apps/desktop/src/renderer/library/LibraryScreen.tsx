import { t } from '@vellora/records/core/words.ts'
import { isOverRoom } from '@vellora/records/library/library-room.ts'
import { useEffect, useState } from 'react'
import { PageHeader } from '../kit/display/PageHeader.tsx'
import { FailedBox } from '../kit/display/StateBoxes.tsx'
import { useSkeleton } from '../kit/motion/use-skeleton.ts'
import { answered } from '../kit/state/reader.ts'
import { useLocalCopy } from '../kit/state/use-local-copy.ts'
import { useRead } from '../kit/state/use-read.ts'
import { DEFAULT_SORT } from '../logic/library-listing.ts'
import { LIBRARY_CHANGED, SETTINGS_CHANGED, settingsChangedNotice } from '../shared/change-notices.ts'
import { useChosenPage } from '../shared/frame/frame-context.ts'
import { useUnsavedGuard } from '../shared/frame/unsaved-edits.ts'
import { WORDS_EDITOR } from './asset/AssetWords.tsx'
import { FilingToast, UploadQuestion } from './filing/FilingToasts.tsx'
import { useLibraryFiling } from './filing/library-filing.ts'
import { LibraryBody } from './LibraryBody.tsx'
import type { LibraryLayout } from './LibraryTools.tsx'
import { libraryBeginning, libraryLayoutSettings, readLibrary } from './library-read.ts'
import { LibrarySkeleton } from './StorageNotice.tsx'
import './LibraryScreen.css'

export function LibraryScreen() {
  const page = useChosenPage()
  const beginning = libraryBeginning(page.id)
  const library = useRead(() => readLibrary(page.id), beginning.key, {
    refreshOnFocus: true,
    refreshOn: LIBRARY_CHANGED,
    remember: beginning.remember,
    onlyUntilRead: true,
    firstPart: { ask: beginning.ask, isWhole: ({ counts }) => counts === undefined },
  })
  const ready = library.phase === 'ready' ? library : undefined
  const skeleton = useSkeleton(library.phase === 'loading')
  const { choose, landing } = useLibraryFiling(page, ready?.reload, isOverRoom(ready?.value.room))
  const [layout, setLayout] = useLayout()
  const [sort, setSort] = useState(DEFAULT_SORT)
  const [folderId, setFolderId] = useState<string>()
  const [seenLanding, setSeenLanding] = useState(landing?.n ?? 0)
  const guard = useUnsavedGuard()

  function openFolder(id: string | undefined) {
    setFolderId(id)
    document.querySelector('.frame-screen')?.scrollTo({ top: 0 })
  }

  // A landing builds the body afresh, which would drop words that are being edited.
  useEffect(() => {
    if (!landing || landing.n <= seenLanding) return
    void guard.ask('close', WORDS_EDITOR).then(mayLeave => {
      if (!mayLeave) return
      setSeenLanding(landing.n)
      openFolder(landing.folderId)
    })
  }, [landing])

  return (
    <>
      <PageHeader title={t('Library')} tight />
      {skeleton.shown && (
        <p role="status" className="vl-unseen">
          {t('Opening the Library…')}
        </p>
      )}
      {skeleton.shown && <LibrarySkeleton />}
      {library.phase === 'failed' && (
        <FailedBox
          title={t('The Library did not open')}
          message={library.message}
          onRetry={library.retryable ? library.reload : undefined}
        />
      )}
      {ready && layout && (
        <LibraryBody
          key={seenLanding}
          page={page}
          read={ready.value}
          reload={ready.reload}
          catchUp={ready.catchUp}
          arrives={skeleton.arrives}
          folderId={folderId}
          sort={sort}
          layout={layout}
          onFolder={openFolder}
          onSort={setSort}
          onLayout={setLayout}
          onChooseFiles={() => void choose()}
        />
      )}
      <UploadQuestion pageId={page.id} />
      <FilingToast pageId={page.id} />
    </>
  )
}

/** This Computer's layout; `undefined` until it is read. One that cannot be saved still applies to this visit. */
function useLayout(): readonly [LibraryLayout | undefined, (layout: LibraryLayout) => void] {
  const { ask, key, remember } = libraryLayoutSettings()
  const read = useRead(ask, key, { refreshOn: SETTINGS_CHANGED, remember })
  const stored = read.phase === 'ready' ? read.value.libraryLayout : 'grid'
  const [layout, setLayout] = useLocalCopy(read.phase === 'loading' ? undefined : stored)

  function change(libraryLayout: LibraryLayout) {
    setLayout(libraryLayout)
    // Read again, or the next visit would begin with the last layout.
    void answered(() => window.vellora.settings.changeComputer({ libraryLayout })).then(settingsChangedNotice)
  }

  return [layout, change]
}
