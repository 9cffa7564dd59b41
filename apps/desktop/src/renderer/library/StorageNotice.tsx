import type { LibraryRoom } from '@vellora/records/library/library-room.ts'
import { useState } from 'react'
import { Notice } from '../kit/display/Notice.tsx'
import { storageNoticeWords } from '../logic/library-drops.ts'

/** Folds open while the Library is over its storage, and keeps its last words while it folds shut. */
export function StorageNotice({ room }: { readonly room: LibraryRoom | undefined }) {
  const notice = storageNoticeWords(room, Date.now())
  const [last, setLast] = useState(notice)
  if (notice && notice.text !== last?.text) setLast(notice)
  return (
    <div className="lib-banner" data-open={notice ? '' : undefined} inert={!notice}>
      <div>
        {last && (
          <Notice role="status" tone="approval" icon="alert" lead={last.title}>
            {last.text}
          </Notice>
        )}
      </div>
    </div>
  )
}

export function LibrarySkeleton() {
  const bars = (count: number) =>
    Array.from({ length: count }, (_, at) => <span key={at} className="vl-skeleton" />)
  return (
    <div className="lib lib-skeleton" aria-hidden="true">
      <div className="lib-skeleton-rail">{bars(6)}</div>
      <div className="lib-skeleton-main">
        {bars(1)}
        {Array.from({ length: 8 }, (_, at) => (
          <div key={at} className="vl-card">
            {bars(3)}
          </div>
        ))}
      </div>
    </div>
  )
}
