import {
  CADENCE_ROWS_MAX,
  type Cadence,
  type CadencePeriod,
  type CadenceRow,
  type Weekday,
} from '@vellora/records/pipelines/cadence/cadence.ts'
import { WHOLE_HOURS } from '@vellora/records/pipelines/cadence/cadence-edit.ts'
import { type ChannelTimeChange, toggleCadenceDay, withChannelTime } from '../logic/pipelines/cadence.ts'

export type CadenceRowChange =
  | { readonly period: CadencePeriod }
  | { readonly time: string }
  | { readonly toggleDay: Weekday | number }
  | { readonly channelTime: ChannelTimeChange }

export const cadenceRowEdits = {
  change: (rows: Cadence, index: number, change: CadenceRowChange): Cadence =>
    rows.map((row, place) => (place === index ? changedRow(row, change) : row)),

  /** A daily row at the first whole hour that no row has. */
  add(rows: Cadence): Cadence {
    if (rows.length >= CADENCE_ROWS_MAX) return rows
    const time = WHOLE_HOURS.find(hour => rows.every(row => row.time !== hour)) ?? ''
    return [...rows, { period: 'day', time, channelTimes: [] }]
  },

  remove: (rows: Cadence, index: number): Cadence => rows.filter((_, place) => place !== index),
}

/** Drops the own times of Channels that the Pipeline no longer posts to. */
export function fitRowsToChannels(rows: Cadence, channelIds: readonly string[]): Cadence {
  return rows.map(row => ({
    ...row,
    channelTimes: row.channelTimes.filter(({ channelId }) => channelIds.includes(channelId)),
  }))
}

function changedRow(row: CadenceRow, change: CadenceRowChange): CadenceRow {
  if ('time' in change) return { ...row, time: change.time }
  if ('toggleDay' in change) return toggleCadenceDay(row, change.toggleDay)
  if ('channelTime' in change) return withChannelTime(row, change.channelTime)
  const { period } = change
  if (period === row.period) return row
  const { time, channelTimes } = row
  if (period === 'day') return { period, time, channelTimes }
  return period === 'week'
    ? { period, days: ['mon'], time, channelTimes }
    : { period, days: [1], time, channelTimes }
}
