import type { ToolCost } from '@vellora/records/addons/tool-cost.ts'
import { t } from '@vellora/records/core/words.ts'
import { stepName } from '@vellora/records/recipes/step-name.ts'
import type { ReactNode } from 'react'
import { guideTarget } from '../../guides/guide-targets.ts'
import { Chip } from '../../kit/controls/Chip.tsx'
import { Icon } from '../../kit/display/Icon.tsx'
import {
  reasonDirection,
  type ShownToolRow,
  type ToolGroup,
  toolWhy,
} from '../../logic/pipelines/recipe-tools.ts'
import { ToolTile, tileOfRow } from '../../shared/tools/ToolTile.tsx'
import './ToolRows.css'

type RowHandlers = {
  readonly onOpen: (row: ShownToolRow) => void
  /** Both give what stands under a row, if anything. */
  readonly extra: (row: ShownToolRow) => ReactNode
  readonly advice: (row: ShownToolRow) => ReactNode
}

type ToolRowListProps = RowHandlers & {
  readonly part: readonly ShownToolRow[]
  /** The place of its first row in the whole list, from 0. */
  readonly from: number
  readonly label: string
}

type RowGroup = {
  readonly group: ToolGroup | undefined
  readonly from: number
  readonly part: ShownToolRow[]
}

const COST_WORDS: Readonly<Record<ToolCost, string>> = { free: 'Free', on_plan: 'On your plan', paid: 'Paid' }

export function ToolRowGroups({
  rows,
  ...handlers
}: RowHandlers & { readonly rows: readonly ShownToolRow[] }) {
  return grouped(rows).map(({ group, from, part }) =>
    group ? (
      <section key={from} className="tool-group">
        <h3 className="vl-small vl-muted">
          <b>{t(group.title)}</b>
          {group.note && ` · ${t(group.note)}`}
        </h3>
        <ToolRowList
          part={part}
          from={from}
          label={t('Steps {title}', { title: t(group.title) })}
          {...handlers}
        />
        {group.costLine && <p className="vl-small vl-muted">{t(group.costLine)}</p>}
      </section>
    ) : (
      <ToolRowList key={from} part={part} from={from} label={t('Steps')} {...handlers} />
    ),
  )
}

export function ToolRowList({ part, from, label, onOpen, extra, advice }: ToolRowListProps) {
  return (
    <ol className="tool-rows vl-rows" start={from + 1} aria-label={label}>
      {part.map((row, index) => {
        const number = from + index + 1
        const under = [extra(row), advice(row)]
        return (
          <li key={row.key} data-step={row.key} {...(number === 1 && guideTarget('builder.recipe'))}>
            {row.tool ? (
              <button
                type="button"
                className="tool-row vl-row"
                aria-haspopup="dialog"
                onClick={() => onOpen(row)}
              >
                <RowContent row={row} number={number} />
                <Icon name="chevronRight" />
              </button>
            ) : (
              <div className="tool-row vl-row">
                <RowContent row={row} number={number} />
              </div>
            )}
            {under.some(Boolean) && (
              <div className="tool-row-extras">
                {under[0]}
                {under[1]}
              </div>
            )}
          </li>
        )
      })}
    </ol>
  )
}

function RowContent({ row, number }: { readonly row: ShownToolRow; readonly number: number }) {
  const { endWord, cost } = row
  const why = toolWhy(row)
  return (
    <>
      <span className="step-number" aria-hidden="true">
        {number}
      </span>
      <ToolTile tool={tileOfRow(row)} size="md" />
      <span className="vl-row-words">
        <span>
          {stepName(row.name, { sense: 'tool' })} · <b>{t(row.toolName)}</b>
        </span>
        <span className="vl-row-note">
          <bdi dir={reasonDirection(why)}>{why}</bdi>
        </span>
      </span>
      {endWord || cost === 'built_in' ? (
        <span className="tool-row-end vl-small vl-muted">{t(endWord ?? 'Built in')}</span>
      ) : (
        <Chip>{t(COST_WORDS[cost])}</Chip>
      )}
    </>
  )
}

function grouped(rows: readonly ShownToolRow[]): readonly RowGroup[] {
  const groups: RowGroup[] = []
  for (const [from, row] of rows.entries()) {
    const last = groups.at(-1)
    if (last && last.group?.title === row.group?.title) last.part.push(row)
    else groups.push({ group: row.group, from, part: [row] })
  }
  return groups
}
