import { t } from '@vellora/records/core/words.ts'
import type { AssetUse } from '@vellora/records/library/library-use.ts'
import { classNames } from '../../kit/class-names.ts'
import { Icon } from '../../kit/display/Icon.tsx'
import { usedByChips } from '../../logic/library-used-by.ts'

const USE_ICONS = { every: 'star', none: 'link', pipeline: 'pipeline' } as const

type UsedByProps = { readonly use: AssetUse }

/** Under its heading. `plain` leaves out how each Pipeline comes by it, which differs among several items. */
export function UsedByList({ use, plain }: UsedByProps & { readonly plain?: boolean }) {
  return (
    <div className="lib-group">
      <h3 className="vl-label">{t('Used by')}</h3>
      <ul className="lib-uselist" aria-label={t('Used by')}>
        {usedByChips(use).map(({ id, kind, label, detail }) => (
          <li key={id} className={classNames('lib-use', kind === 'none' && 'lib-use-none')}>
            <Icon name={USE_ICONS[kind]} size={15} />
            <span>
              <bdi>{label}</bdi>
              {detail && !(plain && kind === 'pipeline') && (
                <small className="vl-small vl-muted">{detail}</small>
              )}
            </span>
          </li>
        ))}
      </ul>
    </div>
  )
}

export function UsedByLine({ use }: UsedByProps) {
  return (
    <div className="lib-used-by vl-chips vl-small vl-muted">
      {t('Used by')}
      <ul className="vl-chips" aria-label={t('Used by')}>
        {usedByChips(use).map(({ id, kind, label }) => (
          <li key={id} className={`vl-chip lib-chip lib-chip-${kind}`}>
            {kind !== 'none' && <Icon name={USE_ICONS[kind]} size={12} />}
            <bdi className="vl-truncate" title={label}>
              {label}
            </bdi>
          </li>
        ))}
      </ul>
    </div>
  )
}
