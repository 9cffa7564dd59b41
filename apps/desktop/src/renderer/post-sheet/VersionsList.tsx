import { t } from '@vellora/records/core/words.ts'
import type { PostVersion } from '@vellora/records/posts/sheet/post-version.ts'
import { localTimeZone } from '../logic/dates.ts'
import { versionRow } from '../logic/posts/post-sheet.ts'

type VersionsProps = {
  readonly versions: readonly PostVersion[]
  readonly shown: PostVersion | undefined
  readonly now: number
  readonly onPick: (number: number) => void
}

export function VersionsList({ versions, shown, now, onPick }: VersionsProps) {
  return (
    <section className="ps-versions">
      <h3 className="vl-title-3">{t('Versions')}</h3>
      {versions.length === 0 && <p className="vl-small vl-muted">{t('No versions yet.')}</p>}
      {versions.map(version => {
        const { label, title, detail } = versionRow(version, now, localTimeZone())
        return (
          <button
            key={version.number}
            type="button"
            className="ps-version"
            aria-pressed={version === shown}
            onClick={() => onPick(version.number)}
          >
            <span className="vl-small vl-muted">{label}</span>
            <b className="ps-channel-name vl-truncate" title={title}>
              {title}
            </b>
            <span className="vl-small vl-muted">{detail}</span>
          </button>
        )
      })}
    </section>
  )
}
