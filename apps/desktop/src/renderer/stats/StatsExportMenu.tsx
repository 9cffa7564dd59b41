/*
 * Saves the Stats for the current choices as a PDF or Excel file, chosen from a small menu under a
 * button. A choice closes the menu, reads the headline, Posts and Pipelines, builds one report
 * from the three answers and hands it over for saving; a toast then tells the outcome. Focus goes
 * into the menu once it has its place, and returns to the button on Escape, on Tab and after a
 * choice.
 */
import { t } from '@vellora/records/core/words.ts'
import type { ReportFormat } from '@vellora/records/stats/stats-report.ts'
import { type KeyboardEvent, useId, useLayoutEffect, useRef, useState } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { moveFocus } from '../kit/focus/move-focus.ts'
import { useEscape } from '../kit/focus/presses.ts'
import { Layer } from '../kit/layers/Layer.tsx'
import { usePopoverPlacement } from '../kit/layers/popover-placement.ts'
import { answered } from '../kit/state/reader.ts'
import { useScreenToast } from '../shared/use-screen-toast.tsx'
import type { StatsChoices } from './stats-read.ts'
import { statsReport } from './stats-report.ts'
import '../kit/layers/Popover.css'

export function StatsExportMenu(choices: StatsChoices) {
  const menuId = useId()
  const area = useRef<HTMLDivElement>(null)
  const button = useRef<HTMLButtonElement>(null)
  const menu = useRef<HTMLDivElement>(null)
  const [isOpen, setOpen] = useState(false)
  const [isRunning, setRunning] = useState(false)
  const { toast, showToast } = useScreenToast()
  const place = usePopoverPlacement(isOpen, button, menu)
  // The menu is drawn hidden until its place is known, and a hidden element cannot take focus. The
  // effect below waits for this and not just for `isOpen`.
  const isPlaced = isOpen && place !== undefined

  // Focus returns to the button because the focused item is about to vanish. A press outside does
  // not come through here, so focus may go to what was pressed.
  function close() {
    setOpen(false)
    button.current?.focus({ preventScroll: true })
  }
  useEscape(close, isOpen)

  useLayoutEffect(() => {
    if (!isPlaced) return
    menu.current?.querySelector('button')?.focus({ preventScroll: true })
    const closeFromOutside = ({ target }: Event) => {
      // The Export button lies inside the area and is left out on purpose: closing on its
      // pointerdown would let the click that follows open the menu again.
      if (target instanceof Node && !area.current?.contains(target)) setOpen(false)
    }
    // Listens in the capture phase, so that a press still counts when something deeper in the page
    // stops the event.
    addEventListener('pointerdown', closeFromOutside, true)
    return () => removeEventListener('pointerdown', closeFromOutside, true)
  }, [isPlaced])

  function onKeyDown(event: KeyboardEvent<HTMLElement>) {
    // Tab keeps its default action: focus is first put back on the button, and the browser then
    // moves on from there. For other keys the default is stopped only if moveFocus made use of
    // them.
    if (event.key === 'Tab') close()
    else if (moveFocus([...event.currentTarget.querySelectorAll('button')], event.key)) event.preventDefault()
  }

  async function choose(format: ReportFormat) {
    close()
    // One export at a time. The button is marked with `aria-disabled` and not disabled, so it can
    // hold the focus that `close` has just given back.
    if (isRunning) return
    setRunning(true)
    // Takes away the toast of an earlier export, which could be mistaken for the result of this
    // one.
    showToast(undefined)
    const answer = await answered(() => exportStats(choices, format))
    setRunning(false)
    // There are three outcomes: a failure, a saved file, and an ok answer without a value. The
    // last shows no toast, as there is no file or folder to name.
    if (!answer.ok)
      showToast({ tone: 'error', title: t('The Stats were not saved'), text: t(answer.message) })
    else if (answer.value) {
      showToast({
        tone: 'success',
        title: t('Stats saved'),
        text: t('{file} is in {folder}.', answer.value),
        action: { label: t('Show in folder'), onPress: () => void window.vellora.statsExport.show() },
      })
    }
  }

  // `as const` keeps 'pdf' and 'xlsx' as literal types, which `choose` needs to accept them as a
  // ReportFormat.
  const formats = [
    { format: 'pdf', badge: 'PDF', name: 'PDF', line: t('A report to read or print') },
    { format: 'xlsx', badge: 'XLS', name: 'Excel', line: t('Every number, to sort and add up') },
  ] as const
  return (
    <div ref={area} className="vl-popover-area">
      <Button
        ref={button}
        className="st-export-btn"
        size="sm"
        icon="download"
        aria-haspopup="menu"
        aria-expanded={isOpen}
        aria-controls={isOpen ? menuId : undefined}
        aria-disabled={isRunning || undefined}
        onClick={() => isRunning || setOpen(!isOpen)}
      >
        {isRunning ? t('Exporting…') : t('Export')}
      </Button>
      {isOpen && (
        <Layer kind="menu">
          <div
            ref={menu}
            id={menuId}
            role="menu"
            tabIndex={-1}
            aria-label={t('Export Stats')}
            className="vl-popover st-export-menu"
            style={place ?? { visibility: 'hidden' }}
            onKeyDown={onKeyDown}
          >
            {formats.map(({ format, badge, name, line }) => (
              <button
                key={format}
                type="button"
                role="menuitem"
                tabIndex={-1}
                className="vl-popover-item"
                onClick={() => void choose(format)}
              >
                <span className="st-export-badge" aria-hidden>
                  {badge}
                </span>
                <span className="st-export-words">
                  <b>{name}</b>
                  <span className="vl-small vl-muted">{line}</span>
                </span>
              </button>
            ))}
          </div>
        </Layer>
      )}
      {toast}
    </div>
  )
}

async function exportStats({ page, days, platform, pipeline, tab }: StatsChoices, format: ReportFormat) {
  const { stats, statsExport } = window.vellora
  // The reads start together and do not wait for each other. The Posts are asked for without a
  // limit on rows, so the report does not depend on how many the table shows, and the Pipelines
  // are not narrowed to the chosen one.
  const [view, posts, pipelines] = await Promise.all([
    stats.headline(page.id, days, platform, pipeline?.id ?? null, tab),
    stats.posts(page.id, days, platform, pipeline?.id ?? null, tab),
    stats.pipelines(page.id, days, platform, tab),
  ])
  // A failed answer is returned as it is, for the toast to show its message. If several fail, the
  // first in this order is the one reported, and nothing is saved.
  if (!view.ok) return view
  if (!posts.ok) return posts
  if (!pipelines.ok) return pipelines
  const report = statsReport({
    pageName: page.name,
    pipelineName: pipeline?.name ?? null,
    view: view.value,
    posts: posts.value,
    pipelines: pipelines.value,
    now: Date.now(),
  })
  return statsExport.save(report, format)
}
