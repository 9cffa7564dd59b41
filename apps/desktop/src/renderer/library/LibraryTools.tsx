import { type ComputerSettings, LIBRARY_LAYOUTS } from '@vellora/records/accounts/computer-settings.ts'
import { t } from '@vellora/records/core/words.ts'
import type { AssetType } from '@vellora/records/library/library.ts'
import { guideTarget } from '../guides/guide-targets.ts'
import { ToggleChip } from '../kit/controls/Chip.tsx'
import { Field } from '../kit/controls/Field.tsx'
import { Segmented } from '../kit/controls/Segmented.tsx'
import { Select } from '../kit/controls/Select.tsx'
import { Toolbar } from '../kit/display/PageHeader.tsx'
import { countText } from '../logic/library.ts'
import type { LibraryListing, LibraryQuery, LibrarySort } from '../logic/library-listing.ts'
import { KIND_ICONS } from './asset-kinds.ts'

export type LibraryLayout = ComputerSettings['libraryLayout']

type LibraryToolsProps = {
  /** The view in words, as it follows "Search". */
  readonly where: string
  readonly listing: LibraryListing
  readonly query: string
  readonly layout: LibraryLayout
  readonly maySort: boolean
  readonly onQuery: (query: LibraryQuery) => void
  readonly onSort: (sort: LibrarySort) => void
  readonly onLayout: (layout: LibraryLayout) => void
}

const SORT_WORDS: Readonly<Record<LibrarySort, () => string>> = {
  newest: () => t('Newest first'),
  oldest: () => t('Oldest first'),
  name: () => t('Name'),
  largest: () => t('Largest first'),
  folder: () => t('Folder'),
}

const LAYOUT_WORDS: Readonly<Record<LibraryLayout, () => string>> = {
  grid: () => t('Grid'),
  list: () => t('List'),
  details: () => t('Details'),
}

const KINDS_WORDS: Readonly<Record<AssetType, () => string>> = {
  image: () => t('Images'),
  video: () => t('Videos'),
  audio: () => t('Audio'),
  font: () => t('Fonts'),
  document: () => t('Documents'),
}

export function LibraryTools({
  where,
  listing,
  query,
  layout,
  maySort,
  onQuery,
  onSort,
  onLayout,
}: LibraryToolsProps) {
  const { type, sort, sorts, chips } = listing
  const search = t('Search {where}', { where })
  const layouts = LIBRARY_LAYOUTS.map(id => ({ id, icon: id, iconOnly: true, label: LAYOUT_WORDS[id]() }))
  return (
    <div className="lib-tools">
      <Toolbar
        end={
          <>
            <Select
              small
              label={t('Sort by')}
              value={sort}
              inert={!maySort}
              onChange={event => onSort(sorts[event.currentTarget.selectedIndex] ?? sort)}
            >
              {sorts.map(each => (
                <option key={each} value={each}>
                  {SORT_WORDS[each]()}
                </option>
              ))}
            </Select>
            <Segmented label={t('Show as')} options={layouts} value={layout} onChange={onLayout} />
          </>
        }
      >
        <div className="lib-search" {...guideTarget('library.search')}>
          <Field
            small
            type="search"
            icon="search"
            placeholder={search}
            aria-label={search}
            value={query}
            onChange={event => onQuery({ type, query: event.currentTarget.value })}
          />
        </div>
      </Toolbar>
      <fieldset className="vl-chips" aria-label={t('Kind of file')} {...guideTarget('library.kinds')}>
        <ToggleChip pressed={type === undefined} onClick={() => onQuery({ query, type: undefined })}>
          {t('All')}
        </ToggleChip>
        {chips.map(chip => (
          <ToggleChip
            key={chip.type}
            pressed={chip.type === type}
            icon={KIND_ICONS[chip.type]}
            count={countText(chip.count)}
            onClick={() => onQuery({ query, type: chip.type })}
          >
            {KINDS_WORDS[chip.type]()}
          </ToggleChip>
        ))}
      </fieldset>
    </div>
  )
}
