/*
 * Shows live samples of the kit's menus, layers, motion hooks and unsaved-edits guard, and writes
 * what happens in them to a log on the same page. `KitBehaviour` owns the log and passes `report`
 * down, while each sample keeps its own open or chosen state. The question about closing the
 * window travels as window events: a button sends `kit-close`, `SAMPLE_BRIDGE` turns that into a
 * question for its listener, and the answer returns as `kit-answer`, which `UnsavedSample`
 * reports.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { UnsavedKeeper } from '../frame/UnsavedKeeper.tsx'
import { Button } from '../kit/controls/Button.tsx'
import { DateField } from '../kit/controls/DateField.tsx'
import { Field } from '../kit/controls/Field.tsx'
import { useTabMarker } from '../kit/controls/use-tab-marker.ts'
import { Slides } from '../kit/display/Slides.tsx'
import { useEscape, useOutsidePress } from '../kit/focus/presses.ts'
import { trapTab } from '../kit/focus/trap-tab.ts'
import { useFocusBack } from '../kit/focus/use-focus-back.ts'
import { Layer } from '../kit/layers/Layer.tsx'
import { PopupMenuHolder } from '../kit/layers/PopupMenu.tsx'
import type { MenuPlace } from '../kit/layers/placement.ts'
import { Toast } from '../kit/layers/Toast.tsx'
import { useDismissTimer } from '../kit/layers/use-dismiss-timer.ts'
import { Presence } from '../kit/motion/Presence.tsx'
import { useGrowFrom } from '../kit/motion/use-grow-from.ts'
import { useHeightAnimation } from '../kit/motion/use-height-animation.ts'
import { useMorph } from '../kit/motion/use-morph.ts'
import { ColourChoice } from '../shared/ColourChoice.tsx'
import { useUnsavedEdits } from '../shared/frame/unsaved-edits.ts'

/** Stands in for the main process: asks when "Close window" is pressed, and notes what it is answered. */
export const SAMPLE_BRIDGE = {
  // Returns its own unsubscribe. `ask` is kept in a constant because `removeEventListener` only
  // removes the very function that was added.
  onAsk: (listener: (question: { id: number }) => void) => {
    // The id is 1 for each question and `answer` ignores it, which is enough for one open question
    // at a time.
    const ask = () => listener({ id: 1 })
    addEventListener('kit-close', ask)
    return () => removeEventListener('kit-close', ask)
  },
  // The event is dispatched before the promise settles, so its listeners have already run when a
  // caller gets past its `await`.
  answer: async (_id: number, answer: string) => {
    dispatchEvent(new CustomEvent('kit-answer', { detail: answer }))
  },
}

/** What happened, newest last, for the tests to read. */
export function KitBehaviour() {
  const [log, setLog] = useState<readonly string[]>([])
  // Appends to the latest log and not to the one this render saw. Two reports from one press, such
  // as "menu closed" and "opened", are therefore both kept.
  const report = (what: string) => setLog(last => [...last, what])
  return (
    <>
      <section>
        <h2>Menu, dialog and toast</h2>
        <MenuSample report={report} />
        <DialogSample report={report} />
        <ToastSample report={report} />
        <UndoSample report={report} />
        <PanelSample />
      </section>
      <section>
        <h2>Day</h2>
        <DaySample report={report} />
      </section>
      <section>
        <h2>Unsaved edits</h2>
        <UnsavedKeeper>
          <UnsavedSample report={report} />
        </UnsavedKeeper>
      </section>
      <section>
        <h2>Moves</h2>
        <SlidesSample report={report} />
        <AnsweredSample />
        <MorphSample />
        <HeightSample />
        <TabsSample />
      </section>
      <section>
        <h2>Log</h2>
        <output>{log.join(', ')}</output>
      </section>
      <section>
        <h2>A choice saved at once</h2>
        <ColourChoice value="" onChange={report} />
      </section>
    </>
  )
}

type SampleProps = { readonly report: (what: string) => void }

function MenuSample({ report }: SampleProps) {
  // `undefined` means closed. Otherwise it is where the menu belongs: the pointer for a
  // right-click, or the rectangle of the button. Both are measured from the window's viewport.
  const [open, setOpen] = useState<MenuPlace>()
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: a right-click opens what the button opens
    <div
      className="kit-card"
      onContextMenu={event => {
        // Without this the system's own context menu would open as well.
        event.preventDefault()
        setOpen({ x: event.clientX, y: event.clientY })
      }}
    >
      <Button
        icon="more"
        aria-label="More"
        onClick={event => setOpen({ button: event.currentTarget.getBoundingClientRect() })}
      />
      <PopupMenuHolder
        open={open}
        label="Post"
        onClose={() => {
          report('menu closed')
          setOpen(undefined)
        }}
        entries={[
          { key: 'open', label: 'Open', keys: 'Enter', run: () => report('opened') },
          { key: 'share', label: 'Share', disabled: true, run: () => report('shared') },
          'line',
          { key: 'delete', label: 'Delete', danger: true, run: () => report('deleted') },
        ]}
      />
    </div>
  )
}

/**
 * "dialog left" is logged from `onLeft` of `Presence` and not from the press that closes the
 * dialog, so the log tells the end of the leaving apart from its beginning.
 */
function DialogSample({ report }: SampleProps) {
  const [open, setOpen] = useState(false)
  // `opener.current` is read while rendering. That works because the dialog is only rendered after
  // a press on this button, when the ref is already filled.
  const opener = useRef<HTMLButtonElement>(null)
  return (
    <>
      <Button ref={opener} className="kit-keeps" onClick={() => setOpen(true)}>
        Open dialog
      </Button>
      <Presence onLeft={() => report('dialog left')}>
        {open && (
          <Layer kind="dialog">
            <SampleDialog opener={opener.current} report={report} onClose={() => setOpen(false)} />
          </Layer>
        )}
      </Presence>
    </>
  )
}

/**
 * Has a menu and a day field of its own, so pop-ups can be opened from inside a dialog. Their
 * reports land in the same log as those of the samples outside it.
 */
function SampleDialog({
  opener,
  report,
  onClose,
}: SampleProps & { readonly opener: Element | null; readonly onClose: () => void }) {
  const box = useRef<HTMLDivElement>(null)
  useGrowFrom(box, opener)
  useFocusBack()
  useEscape(onClose)
  return (
    <div className="kit-scrim">
      <div
        ref={box}
        className="kit-card"
        role="dialog"
        aria-modal="true"
        aria-label="A dialog"
        onKeyDown={trapTab}
      >
        <MenuSample report={report} />
        <DaySample report={report} />
        <Button onClick={onClose}>Close dialog</Button>
      </div>
    </div>
  )
}

/**
 * `title` is both the text and the open flag. Pressing "Show toast" while the toast is up sets the
 * same string, which React treats as no change, so the timer hook sees no new title.
 */
function ToastSample({ report }: SampleProps) {
  const [title, setTitle] = useState<string>()
  const hide = () => {
    report('toast gone')
    setTitle(undefined)
  }
  // The timer and the toast's own dismissal share `hide`, so either way out logs "toast gone".
  const dismissHandlers = useDismissTimer(title, hide)
  return (
    <div className="kit-card">
      <Button onClick={() => setTitle('Saved')}>Show toast</Button>
      <Presence>
        {title && (
          <Layer kind="toast">
            <Toast {...dismissHandlers} className="kit-toast" title={title} onDismiss={hide} />
          </Layer>
        )}
      </Presence>
    </div>
  )
}

function UndoSample({ report }: SampleProps) {
  const [sent, setSent] = useState(false)
  // `sent` is the value before the press: the first press logs "sent" and turns the button to
  // "Undo", the second logs "undone" and turns it back.
  const press = () => {
    report(sent ? 'undone' : 'sent')
    setSent(!sent)
  }
  return (
    <Button tookPlace={sent} onClick={press}>
      {sent ? 'Undo' : 'Send'}
    </Button>
  )
}

function PanelSample() {
  const [open, setOpen] = useState(false)
  return (
    <>
      <Button onClick={() => setOpen(true)}>Open panel</Button>
      {open && <SamplePanel onClose={() => setOpen(false)} />}
    </>
  )
}

/**
 * A component of its own, so that the outside-press hook lives just as long as the panel does and
 * needs no open flag.
 */
function SamplePanel({ onClose }: { readonly onClose: () => void }) {
  const panel = useRef<HTMLDivElement>(null)
  // The selector matches the "Open dialog" button of `DialogSample`, which carries this class.
  // Rename it in both places or the two samples lose their tie.
  useOutsidePress(panel, onClose, '.kit-keeps')
  return (
    <div ref={panel} className="kit-card" data-sample="panel">
      A press elsewhere closes this.
    </div>
  )
}

/**
 * "Today" is fixed, so the field looks the same on whichever day the page is opened. `earliest`
 * lies two days before it, which leaves the 10th and 11th as past days within the range.
 */
function DaySample({ report }: SampleProps) {
  const [day, setDay] = useState<string>()
  const pick = (picked: string) => {
    report(picked)
    setDay(picked)
  }
  return <DateField label="Day" value={day} onChange={pick} today="2026-03-12" earliest="2026-03-10" />
}

/**
 * The goal counts as unsaved for as long as it has text: typing "a" makes `names` `['the goal']`,
 * and clearing the field makes it empty again. Saving and discarding both clear the field, so only
 * the log shows which one was chosen.
 */
function UnsavedSample({ report }: SampleProps) {
  const [goal, setGoal] = useState('')
  const { leave } = useUnsavedEdits({
    names: goal ? ['the goal'] : [],
    saveLabel: 'Save goal',
    save: () => {
      setGoal('')
      return true
    },
    discard: () => setGoal(''),
  })
  // An effect event sees the latest `report` without being a dependency, so the listener below is
  // added once and not on each render. A plain `Event` has no detail and is logged as an empty
  // string.
  const answered = useEffectEvent((event: Event) => report(event instanceof CustomEvent ? event.detail : ''))
  useEffect(() => {
    const listener = (event: Event) => answered(event)
    addEventListener('kit-answer', listener)
    return () => removeEventListener('kit-answer', listener)
  }, [])
  return (
    <div className="kit-card">
      <Field label="Goal" value={goal} onChange={event => setGoal(event.target.value)} />
      <Button onClick={async () => report((await leave()) ? 'left' : 'stayed')}>Close editor</Button>
      <Button onClick={() => dispatchEvent(new Event('kit-close'))}>Close window</Button>
    </div>
  )
}

/**
 * The items are their own keys, so "Turn items" moves the same elements: one, two, three becomes
 * two, three, one. "New items" shares no key with those three and replaces them all. "under it" is
 * logged only for a press on the list itself, since a press on a button bubbles up with another
 * target.
 */
function SlidesSample({ report }: SampleProps) {
  const [items, setItems] = useState(['one', 'two', 'three'])
  return (
    <div className="kit-card">
      <Button onClick={() => setItems([...items.slice(1), items[0] ?? ''])}>Turn items</Button>
      <Button onClick={() => setItems(items.slice(1))}>Drop item</Button>
      <Button onClick={() => setItems(['four', 'five'])}>New items</Button>
      <Slides
        className="kit-list"
        othersChange
        onClick={({ target, currentTarget }) => target === currentTarget && report('under it')}
      >
        {items.map(item => (
          <Button key={item} data-slide={item} size="sm" onClick={() => report(item)}>
            {item}
          </Button>
        ))}
      </Slides>
    </div>
  )
}

/** An item goes once it is approved. Only the first one's button stands out. */
function AnsweredSample() {
  const [items, setItems] = useState(['morning', 'evening'])
  const [asked, setAsked] = useState<string>()
  // Both updates land in one render: the approved item and the question go together. After
  // "morning" is approved, "evening" moves to place 0 and its button becomes the primary one.
  const answer = () => {
    setItems(items.filter(item => item !== asked))
    setAsked(undefined)
  }
  return (
    <Slides className="kit-list">
      {items.map((item, place) => (
        <div key={item} data-slide={item}>
          <Button variant={place === 0 ? 'primary' : 'secondary'} onClick={() => setAsked(item)}>
            Approve
          </Button>
        </div>
      ))}
      {asked && <SampleQuestion onAnswer={answer} />}
    </Slides>
  )
}

/**
 * Separate from `AnsweredSample` so that `useFocusBack` is mounted and unmounted with the
 * question. When it goes, the "Approve" button that led to it is gone too.
 */
function SampleQuestion({ onAnswer }: { readonly onAnswer: () => void }) {
  useFocusBack()
  return <Button onClick={onAnswer}>Yes, approve it</Button>
}

/**
 * The button keeps its slot among the children while the paragraphs around it come and go, so
 * React keeps the same element through both phases and the focus stays on it.
 */
function MorphSample() {
  const [asking, setAsking] = useState(true)
  const block = useMorph(asking)
  return (
    <div ref={block} className="kit-card" data-sample="morph">
      {asking && <p>Shall the Pipeline begin on Monday?</p>}
      {asking && <p>It makes two Posts a week from then on.</p>}
      <Button onClick={() => setAsking(!asking)}>Change phase</Button>
      {!asking && <p>It begins on Monday.</p>}
    </div>
  )
}

/**
 * Each press adds three rows: 1, 4, 7. Rows are only ever added at the end, so the index is a
 * steady key.
 */
function HeightSample() {
  const [rows, setRows] = useState(1)
  const block = useRef<HTMLDivElement>(null)
  useHeightAnimation(block, rows)
  return (
    <div ref={block} className="kit-card" data-sample="height">
      <Button onClick={() => setRows(rows + 3)}>Add rows</Button>
      {Array.from({ length: rows }, (_, row) => row).map(row => (
        <p key={row}>Row {row + 1}</p>
      ))}
    </div>
  )
}

/**
 * The name serves as key, label, selected value and panel text at once. Both tabs point to the one
 * panel, whose text changes with the selection.
 */
function TabsSample() {
  const [tab, setTab] = useState('Posts')
  const list = useRef<HTMLDivElement>(null)
  useTabMarker(list, tab)
  return (
    <div className="kit-card">
      <div ref={list} className="kit-tabs" role="tablist">
        {['Posts', 'Best times'].map(name => (
          <button
            key={name}
            type="button"
            role="tab"
            aria-selected={name === tab}
            aria-controls="kit-panel"
            onClick={() => setTab(name)}
          >
            {name}
          </button>
        ))}
      </div>
      <div id="kit-panel" role="tabpanel">
        {tab}
      </div>
    </div>
  )
}
