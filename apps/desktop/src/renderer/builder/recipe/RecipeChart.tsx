import { t } from '@vellora/records/core/words.ts'
import { type AddBackRow, PLACE_WORDS } from '@vellora/records/planning/compose/recipe-chart.ts'
import { type ReactNode, useId, useRef } from 'react'
import { Button } from '../../kit/controls/Button.tsx'
import { Chip } from '../../kit/controls/Chip.tsx'
import { Slides } from '../../kit/display/Slides.tsx'
import type { ShownChartRow } from '../../logic/pipelines/recipe-chart.ts'
import { useLeadLines, useSettledCount } from './chart-layout.ts'
import { type OpenChoices, PartChoicesPopover } from './PartChoicesPopover.tsx'
import { PickWords } from './PickWords.tsx'
import './RecipeChart.css'

/** What lets a Member change the chart. */
export type ChartEditor = {
  readonly open: OpenChoices | undefined
  /** The Part that is being added back. */
  readonly adding: string | undefined
  readonly onOpen: (part: string) => void
  readonly onClose: () => void
  readonly onChoose: (choiceId: string) => void
  readonly onAdd: (part: string) => void
  readonly onTellAgent: () => void
}

type RecipeChartProps = {
  readonly preview: ReactNode
  readonly rows: readonly ShownChartRow[]
  readonly addBack?: readonly AddBackRow[]
  /** Without it the chart can only be read. */
  readonly editor?: ChartEditor
}

/** What each Post is made of: a preview, and beside it one entry for each Part. */
export function RecipeChart({ preview, rows, addBack = [], editor }: RecipeChartProps) {
  const root = useRef<HTMLElement>(null)
  const list = useRef<HTMLElement>(null)
  const settled = useSettledCount(list, rows.length)
  useLeadLines(root, rows)

  return (
    <section ref={root} className="ch vl-card" aria-label={t('What each Post is made of')}>
      <div className="ch-layout">
        <div className="ch-post">{preview}</div>
        <div className="ch-side">
          <Slides as="ul" className="ch-parts" elementRef={list} style={{ '--parts': settled }}>
            {rows.map((row, index) => (
              <PartEntry
                key={row.part}
                row={row}
                startsPlace={rows[index - 1]?.place !== row.place}
                editor={editor}
              />
            ))}
          </Slides>
          {editor &&
            addBack.map(({ part, label, title }) => (
              <Button
                key={part}
                className="ch-add"
                size="sm"
                icon="plus"
                title={t(title)}
                aria-busy={editor.adding === part}
                onClick={() => editor.onAdd(part)}
              >
                {t(label)}
              </Button>
            ))}
        </div>
      </div>
    </section>
  )
}

type PartEntryProps = {
  readonly row: ShownChartRow
  readonly startsPlace: boolean
  readonly editor: ChartEditor | undefined
}

function PartEntry({ row, startsPlace, editor }: PartEntryProps) {
  const id = useId()
  const open = editor?.open?.choices.part === row.part ? editor.open : undefined
  const pick = <PickWords words={t(row.pick)} />

  return (
    <li className="ch-part" data-part={row.part} data-place={row.place} data-slide={row.part} tabIndex={-1}>
      <span className="ch-lead" aria-hidden="true" />
      <div className="ch-place">
        <div className="ch-words">
          {startsPlace && <span className="vl-label vl-muted">{t(PLACE_WORDS[row.place])}</span>}
          <b id={`${id}-title`}>{t(row.title)}</b>
          <span className="vl-small vl-muted">{t(row.line)}</span>
          {row.found && <span className="vl-small">{row.found.join(' ')}</span>}
        </div>
        {editor && row.choices ? (
          <Button
            className="ch-pick"
            size="sm"
            iconRight="chevronDown"
            aria-haspopup="dialog"
            aria-expanded={open !== undefined}
            aria-controls={open && id}
            aria-describedby={`${id}-title`}
            onClick={() => (open ? editor.onClose() : editor.onOpen(row.part))}
          >
            {pick}
          </Button>
        ) : (
          <Chip className="ch-pick">{pick}</Chip>
        )}
        {editor && open && (
          <PartChoicesPopover
            id={id}
            open={open}
            onChoose={editor.onChoose}
            onClose={editor.onClose}
            onTellAgent={editor.onTellAgent}
          />
        )}
      </div>
    </li>
  )
}
