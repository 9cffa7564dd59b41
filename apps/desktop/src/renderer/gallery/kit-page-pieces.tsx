/*
 * Arranges the kit's layout pieces as one made-up Pipelines screen. `KitPieces` holds the chosen
 * view and tab, and the samples below it each keep their own state, so they can be worked
 * independently. Layers open out of one another: the "Cadence" row opens a side sheet, the sheet
 * opens a dialog, and the dialog contains a filter popover. `BarSample` is drawn elsewhere in the
 * document, through a portal into a bar host.
 */
import { useState } from 'react'
import { createPortal } from 'react-dom'
import { Button } from '../kit/controls/Button.tsx'
import { Badge, Chip, StateMark, ToggleChip } from '../kit/controls/Chip.tsx'
import { ChoiceRow, TickBox } from '../kit/controls/ChoiceRow.tsx'
import { Field } from '../kit/controls/Field.tsx'
import { PickGroup } from '../kit/controls/PickGroup.tsx'
import { Segmented } from '../kit/controls/Segmented.tsx'
import { Select } from '../kit/controls/Select.tsx'
import { Switch } from '../kit/controls/Switch.tsx'
import { TabPanel, Tabs } from '../kit/controls/Tabs.tsx'
import { Card, RowList } from '../kit/display/Card.tsx'
import { Notice } from '../kit/display/Notice.tsx'
import { PageHeader, SectionHead, Toolbar } from '../kit/display/PageHeader.tsx'
import { ProgressBar } from '../kit/display/Progress.tsx'
import { Row } from '../kit/display/Row.tsx'
import { EmptyBox, FailedBox, LoadingLine } from '../kit/display/StateBoxes.tsx'
import { SummaryRow } from '../kit/display/SummaryRow.tsx'
import { useBarHosts } from '../kit/layers/bar-hosts.ts'
import { Dialog } from '../kit/layers/Dialog.tsx'
import { Popover } from '../kit/layers/Popover.tsx'
import { SideSheet } from '../kit/layers/SideSheet.tsx'
import { Presence } from '../kit/motion/Presence.tsx'

/**
 * `id` is what the state holds and `label` is what is read on screen. Choosing a view only moves
 * the selection, since nothing else on the page depends on it.
 */
const VIEWS = [
  { id: 'week', label: 'Week' },
  { id: 'month', label: 'Month' },
  { id: 'day', label: 'Day' },
]
/**
 * The counts are fixed. "Stories" has 0, which differs from having no count at all.
 */
const TABS = [
  { id: 'all', label: 'All', count: 24 },
  { id: 'feed', label: 'Feed', count: 24 },
  { id: 'stories', label: 'Stories', count: 0 },
]
/**
 * `null` is a choice in its own right and not a missing one: `SheetSample` starts with it, so "As
 * the Recipe says" is held from the beginning.
 */
const PACES = [
  { id: null, name: 'As the Recipe says' },
  { id: 'calm', name: 'Calm' },
  { id: 'quick', name: 'Quick' },
]

/**
 * A control with a fixed value and this handler does not move when pressed, as with the "Start at
 * login" switch.
 */
const none = () => {}

/** The pieces that screens are laid out with. */
export function KitPieces() {
  const [view, setView] = useState('week')
  // Holds an `id` from `TABS`. The panel's contents are the same for each tab; only `current`
  // changes. `panelId` on the tabs and `id` on the panel must stay equal for the one to refer to
  // the other.
  const [tab, setTab] = useState('all')
  return (
    <section>
      <PageHeader
        title="Pipelines"
        lead="Each one makes Posts on its own Cadence."
        back={{ label: 'Home', onPress: none }}
        tight
      >
        <Button variant="primary" icon="plus">
          New Pipeline
        </Button>
      </PageHeader>
      <Toolbar
        end={
          <>
            <Segmented role="radiogroup" label="View" options={VIEWS} value={view} onChange={setView} />
            <FilterSample />
          </>
        }
      >
        <Field small icon="search" aria-label="Search" placeholder="Search the Library" />
        <Select small aria-label="Sort by">
          <option>Newest first</option>
        </Select>
        <ToggleChip pressed>All</ToggleChip>
        <ToggleChip pressed={false} icon="image" count={29}>
          Images
        </ToggleChip>
      </Toolbar>
      <Tabs label="Posts" tabs={TABS} current={tab} onSelect={setTab} panelId="kit-panel" />
      <SectionHead title="Steps" lead="Vellora picked a tool for each step.">
        <Button variant="ghost" size="sm" destructive>
          Delete Pipeline
        </Button>
      </SectionHead>
      <TabPanel id="kit-panel" current={tab} className="kit-columns">
        <RowsSample />
        <ChoicesSample />
        <div className="kit-stack">
          <Notice tone="approval" lead="Needs you." action={<Button size="sm">Open</Button>}>
            Two Posts wait.
          </Notice>
          <Notice tone="failed">Facebook did not take it.</Notice>
          <Notice tone="cost">This costs 12 credits.</Notice>
          <Notice>Only a Manager can change this.</Notice>
          <ProgressBar percent={62} label="Setup" />
        </div>
        <EmptyBox icon="sparkles" title="No Pipelines yet" text="Tell the agent your goal." />
        <FailedBox title="Could not read the Stats" message="Check the connection." onRetry={none} />
        <LoadingLine>Opening…</LoadingLine>
      </TabPanel>
    </section>
  )
}

/**
 * Used twice, in the toolbar and inside the rename dialog. Each use has its own `isOn`, so
 * unticking Instagram in one leaves the other as it was.
 */
function FilterSample() {
  const [isOn, setOn] = useState(true)
  return (
    <Popover label="Channels" button={{ children: 'Channels' }}>
      <TickBox checked={isOn} onChange={setOn}>
        Instagram
      </TickBox>
      <TickBox checked={false} onChange={none} disabled>
        TikTok
      </TickBox>
    </Popover>
  )
}

/**
 * The sheet is a child of `Presence`, which stays mounted whether the sheet is open or not, so the
 * sheet's going can be handled there. Only the "Cadence" row opens it; "Music" shows a problem in
 * place of a summary and has no `onOpen`.
 */
function RowsSample() {
  const [isOpen, setOpen] = useState(false)
  const [isOn, setOn] = useState(true)
  return (
    <>
      <RowList>
        <SummaryRow icon="clock" title="Cadence" summary="Every day at 08:00" onOpen={() => setOpen(true)} />
        <SummaryRow icon="music" title="Music" problem="The Folder is empty." aside={<Chip>Free</Chip>} />
        <Row title="Show guides" note="Each opens once.">
          <Switch on={isOn} label="Show guides" onChange={setOn} />
        </Row>
        <Row title="Start at login">
          <Switch on={false} label="Start at login" onChange={none} />
        </Row>
        <Row title="Daily Bake" mark={<StateMark tone="published" label="Live" />}>
          <Badge tone="neutral">Draft</Badge>
        </Row>
      </RowList>
      <Presence>{isOpen && <SheetSample onClose={() => setOpen(false)} />}</Presence>
      <BarSample />
    </>
  )
}

function ChoicesSample() {
  // One string for both rows keeps them exclusive: setting "manual" makes `way === 'first'` false
  // in the same render.
  const [way, setWay] = useState('first')
  const [isTicked, setTicked] = useState(true)
  return (
    <Card className="kit-stack">
      <ChoiceRow
        title="Approve first"
        note="You see every Post."
        checked={way === 'first'}
        onChange={() => setWay('first')}
      />
      <ChoiceRow title="Manual" checked={way === 'manual'} onChange={() => setWay('manual')} />
      <TickBox checked={isTicked} onChange={setTicked}>
        Also as a Story
      </TickBox>
      <Select label="Time zone">
        <option>Europe/Lisbon</option>
      </Select>
    </Card>
  )
}

/**
 * There are two ways to close here: `onClose` belongs to `RowsSample` and takes the whole sheet
 * away, while `close` ends only the dialog. The dialog is rendered within the sheet, so it cannot
 * outlast it. The pace is held here too, and is back at `null` when the sheet is mounted anew.
 */
function SheetSample({ onClose }: { readonly onClose: () => void }) {
  const [pace, setPace] = useState<string | null>(null)
  const [isRenaming, setRenaming] = useState(false)
  // Cancelling, submitting and dismissing the dialog all end here, and the name typed is not kept.
  // The field is uncontrolled, so a newly mounted dialog begins with "Morning Bake" again.
  const close = () => setRenaming(false)
  return (
    <SideSheet title="Cadence" lead="When this Pipeline's Posts go out." onClose={onClose}>
      <PickGroup label="Pace" held={pace} choices={PACES} editable onPick={setPace} />
      <Button onClick={() => setRenaming(true)}>Rename</Button>
      <Presence>
        {isRenaming && (
          <Dialog
            wide
            title="Rename Daily Bake?"
            text="Its Posts take the new name."
            problem="Another Pipeline has that name."
            onClose={close}
            onSubmit={close}
            foot={
              <>
                <Button onClick={close}>Cancel</Button>
                <Button variant="primary" type="submit">
                  Save name
                </Button>
              </>
            }
          >
            <Field label="New name" defaultValue="Morning Bake" autoFocus />
            <FilterSample />
          </Dialog>
        )}
      </Presence>
    </SideSheet>
  )
}

/**
 * The button appears in the host's element, yet for React it remains a child of `RowsSample`:
 * context and bubbling React events follow that tree and not the place on screen.
 */
function BarSample() {
  // The last host in the list is taken. With an empty list `at(-1)` gives `undefined`, and nothing
  // is rendered.
  const host = useBarHosts().at(-1)
  return host && createPortal(<Button variant="primary">Save Cadence</Button>, host)
}
