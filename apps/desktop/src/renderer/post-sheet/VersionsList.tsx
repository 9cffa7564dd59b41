import { t } from '@vellora/records/core/words.ts'
import type { Lesson } from '@vellora/records/lessons/lessons.ts'
import type { PostVersion } from '@vellora/records/post-sheet/post-version.ts'
import { useRef, useState } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { Icon } from '../kit/display/Icon.tsx'
import { localTimeZone } from '../logic/dates.ts'
import { versionRow } from '../logic/posts/post-sheet.ts'

type VersionsProps = {
  readonly versions: readonly PostVersion[]
  /** What was paid for those that are not finished. */
  readonly spent: readonly string[]
  /** The making of the last one failed. */
  readonly hasStopped: boolean
  readonly shown: PostVersion | undefined
  readonly now: number
  readonly lessons: readonly Lesson[]
  readonly onPick: (number: number) => void
  readonly onOnlyThisPost: ((lesson: Lesson) => void) | undefined
}

export function VersionsList({ versions, spent, ...list }: VersionsProps) {
  return (
    <section className="ps-section">
      <h3 className="vl-title-3">{t('Versions')}</h3>
      {versions.length === 0 ? (
        <p className="vl-small vl-muted">{t('No versions yet.')}</p>
      ) : (
        <ol className="ps-list">
          {versions.map(version => (
            <VersionItem key={version.number} {...list} version={version} />
          ))}
        </ol>
      )}
      {spent.map(line => (
        <p key={line} className="ps-line vl-small vl-muted">
          <Icon name="coin" size={14} />
          {line}
        </p>
      ))}
    </section>
  )
}

function VersionItem({
  version,
  hasStopped,
  shown,
  now,
  lessons,
  onPick,
  onOnlyThisPost,
}: Omit<VersionsProps, 'versions' | 'spent'> & { readonly version: PostVersion }) {
  const row = useRef<HTMLButtonElement>(null)
  // Keeps the line drawn until it has faded.
  const [isTakenBack, setTakenBack] = useState(false)
  const { label, title, detail, perhaps } = versionRow(version, now, localTimeZone(), hasStopped)
  const lesson = lessons.find(({ key }) => key === `asked redo ${version.redoId}`)
  return (
    <li>
      <button
        ref={row}
        type="button"
        className="ps-version"
        aria-pressed={version === shown}
        onClick={() => onPick(version.number)}
      >
        <span className="vl-small vl-muted">{label}</span>
        <b className="ps-grows vl-truncate" title={title}>
          {title}
        </b>
        <span className="vl-small vl-muted">{detail}</span>
      </button>
      {perhaps && (
        <p className="ps-perhaps ps-line vl-small vl-muted">
          <Icon name="coin" size={14} />
          {perhaps}
        </p>
      )}
      {(lesson || isTakenBack) && (
        <p
          className="ps-lesson ps-line vl-small vl-muted"
          data-leaving={lesson ? undefined : ''}
          onAnimationEnd={() => lesson || setTakenBack(false)}
        >
          <Icon name="check" size={14} />
          {t('Vellora will do this from now on')}
          {lesson && onOnlyThisPost && (
            <Button
              variant="ghost"
              size="sm"
              onClick={() => {
                row.current?.focus()
                setTakenBack(true)
                onOnlyThisPost(lesson)
              }}
            >
              {t('Only this Post')}
            </Button>
          )}
        </p>
      )}
    </li>
  )
}
