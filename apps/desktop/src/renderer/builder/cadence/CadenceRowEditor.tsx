import { t } from '@vellora/records/core/words.ts'
import {
  CADENCE_PERIODS,
  type CadenceRow,
  weekdaysListed,
} from '@vellora/records/pipelines/cadence/cadence.ts'
import type { CadenceEditProblem } from '@vellora/records/pipelines/cadence/cadence-edit.ts'
import { Button } from '../../kit/controls/Button.tsx'
import { ToggleChip } from '../../kit/controls/Chip.tsx'
import { Segmented } from '../../kit/controls/Segmented.tsx'
import { Select } from '../../kit/controls/Select.tsx'
import { TimeField } from '../../kit/controls/TimeField.tsx'
import { PlatformMark } from '../../kit/display/PlatformMark.tsx'
import { zoneName } from '../../logic/dates.ts'
import {
  type CadenceChannel,
  labelAmong,
  rowChannelsLine,
  weekdayName,
} from '../../logic/pipelines/cadence.ts'
import type { CadenceRowChange } from '../cadence-rows.ts'
import { ProblemLine } from '../TabPieces.tsx'
import './CadenceRowEditor.css'

type RowProps = {
  readonly row: CadenceRow
  readonly channels: readonly CadenceChannel[]
  readonly pageTimeZone: string
  readonly editable: boolean
  readonly onChange: (change: CadenceRowChange) => void
}

type CadenceRowEditorProps = RowProps & {
  readonly number: number
  readonly problems: readonly CadenceEditProblem[]
  /** Whether the Channel times show. */
  readonly open: boolean
  readonly onOpen: (open: boolean) => void
  readonly onRemove: () => void
}

const PERIOD_NAMES = { day: 'Every day', week: 'Every week', month: 'Every month' }
const MONTH_DAYS = Array.from({ length: 31 }, (_, place) => place + 1)
const ZONES = Intl.supportedValuesOf('timeZone')

export function CadenceRowEditor({
  number,
  problems,
  open,
  onOpen,
  onRemove,
  ...shared
}: CadenceRowEditorProps) {
  const { row, channels, editable, onChange } = shared
  const problemOf = (part: CadenceEditProblem['part'], channelId: string | null = null) =>
    problems.find(problem => problem.part === part && problem.channelId === channelId)?.text
  const line = rowChannelsLine(row, channels)
  const [toggleLabel, toggleName] = timesToggleWords(open, editable, number)

  return (
    <fieldset className="cadence-row" aria-label={t('Row {number}', { number })}>
      <Segmented
        label={t('How often row {number} posts', { number })}
        options={CADENCE_PERIODS.map(id => ({ id, label: t(PERIOD_NAMES[id]) }))}
        value={row.period}
        disabled={!editable}
        onChange={period => onChange({ period })}
      />
      <div className="cadence-row-time">
        <TimeField
          label={t('Time')}
          value={row.time}
          disabled={!editable}
          aria-invalid={problemOf('time') !== undefined}
          onChange={time => onChange({ time })}
        />
        {editable && (
          <Button
            variant="ghost"
            destructive
            icon="x"
            aria-label={t('Remove row {number}', { number })}
            onClick={onRemove}
          >
            {t('Remove')}
          </Button>
        )}
      </div>
      <RowDays {...shared} number={number} />
      <ProblemLine>{problemOf('days')}</ProblemLine>
      <ProblemLine>{problemOf('time')}</ProblemLine>
      <div className="cadence-row-channels">
        <b>{t('Channels')}</b>
        <span className="vl-small vl-muted vl-truncate" title={line}>
          {line}
        </span>
        {channels.length > 0 && (
          <Button
            variant="ghost"
            size="sm"
            aria-expanded={open}
            aria-label={toggleName}
            onClick={() => onOpen(!open)}
          >
            {toggleLabel}
          </Button>
        )}
      </div>
      {open && (
        <>
          {channels.map(channel => (
            <ChannelTimeRow
              key={channel.id}
              {...shared}
              channel={channel}
              problem={problemOf('channelTime', channel.id)}
            />
          ))}
          <p className="vl-small vl-muted">
            {t("Leave a time empty for the row's, and a zone on the Page's for the Page's time zone.")}
          </p>
        </>
      )}
    </fieldset>
  )
}

type ChannelTimeRowProps = RowProps & {
  readonly channel: CadenceChannel
  readonly problem: string | undefined
}

export function ChannelTimeRow({
  row,
  channel,
  channels,
  pageTimeZone,
  problem,
  editable,
  onChange,
}: ChannelTimeRowProps) {
  const channelId = channel.id
  const own = row.channelTimes.find(entry => entry.channelId === channelId)
  const label = labelAmong(channel, channels)
  // The stored zone may go by a name that this browser does not list.
  const zones = own?.timeZone && !ZONES.includes(own.timeZone) ? [own.timeZone, ...ZONES] : ZONES
  return (
    <div className="channel-time">
      <div className="channel-time-head">
        <PlatformMark platform={channel.platform} decorative />
        <b className="vl-truncate" title={label}>
          {label}
        </b>
        {editable && own && (
          <Button
            variant="ghost"
            size="sm"
            onClick={() => onChange({ channelTime: { channelId, time: null, timeZone: null } })}
          >
            {t("Use the row's")}
          </Button>
        )}
      </div>
      <TimeField
        small
        aria-label={t('{label} time', { label })}
        aria-invalid={problem !== undefined}
        value={own?.time ?? ''}
        disabled={!editable}
        onChange={time => onChange({ channelTime: { channelId, time: time || null } })}
      />
      <Select
        small
        aria-label={t('{label} time zone', { label })}
        value={own?.timeZone ?? ''}
        disabled={!editable}
        onChange={event =>
          onChange({ channelTime: { channelId, timeZone: event.currentTarget.value || null } })
        }
      >
        <option value="">{t("The Page's zone ({zone})", { zone: zoneName(pageTimeZone) })}</option>
        {zones.map(zone => (
          <option key={zone} value={zone}>
            {zone.replaceAll('_', ' ')}
          </option>
        ))}
      </Select>
      <ProblemLine>{problem}</ProblemLine>
    </div>
  )
}

function RowDays({ row, number, editable, onChange }: RowProps & { readonly number: number }) {
  if (row.period === 'day') return null
  const picked: readonly unknown[] = row.days
  const toggles = (row.period === 'week' ? weekdaysListed() : MONTH_DAYS).map(day => (
    <ToggleChip
      key={day}
      pressed={picked.includes(day)}
      disabled={!editable}
      onClick={() => onChange({ toggleDay: day })}
    >
      {typeof day === 'number' ? day : weekdayName(day)}
    </ToggleChip>
  ))
  if (row.period === 'week') {
    return (
      <fieldset className="cadence-days" aria-label={t('Days of the week of row {number}', { number })}>
        {toggles}
      </fieldset>
    )
  }
  return (
    <>
      <fieldset className="cadence-days" aria-label={t('Days of the month of row {number}', { number })}>
        {toggles}
      </fieldset>
      <p className="vl-small vl-muted">
        {t(
          "A day past the end of a short month is the month's last day, so the 31st is also the 30th of April.",
        )}
      </p>
    </>
  )
}

function timesToggleWords(open: boolean, editable: boolean, number: number): [label: string, name: string] {
  if (open)
    return [t('Done', { sense: 'editing' }), t('Done with the Channel times of row {number}', { number })]
  return editable
    ? [t('Channel times'), t('Edit the Channel times of row {number}', { number })]
    : [t('See times'), t('See the Channel times of row {number}', { number })]
}
