import type { LibraryViewAsset } from '@vellora/records/library/library-view.ts'
import type { ReactNode } from 'react'
import { Icon } from '../../kit/display/Icon.tsx'
import { localTimeZone, shortDateInZone } from '../../logic/dates.ts'
import { describeAsset } from '../../logic/library.ts'
import { KIND_ICONS } from '../asset-kinds.ts'

/** One row of a `dl.lib-facts`; left out when it has nothing to show. */
export function Fact({ term, children }: { readonly term: string; readonly children: ReactNode }) {
  if (!children) return null
  return (
    <>
      <dt>{term}</dt>
      <dd>{children}</dd>
    </>
  )
}

export function AssetKind({ asset }: { readonly asset: LibraryViewAsset }) {
  return (
    <>
      <Icon name={KIND_ICONS[asset.type]} size={13} />
      <span className="vl-truncate">{describeAsset(asset)}</span>
    </>
  )
}

/** Empty when the day is not known. */
export function addedDay({ addedAt }: LibraryViewAsset): string {
  return shortDateInZone(addedAt, Date.now(), localTimeZone())
}
