/** Reads and lays out the largest answers a person meets, beside the JSON.parse of the same texts. */
import { measureBlueprint } from '@vellora/records/blueprint/measure-blueprint.ts'
import { parseBlueprint } from '@vellora/records/blueprint/parse-blueprint.ts'
import { calendarEntries, readCalendar } from '@vellora/records/calendar/calendar.ts'
import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import type { ReadResult } from '@vellora/records/core/parsed.ts'
import { folderTreeRows } from '@vellora/records/library/library-tree.ts'
import { readLibraryView } from '@vellora/records/library/library-view.ts'
import { median } from './median.ts'

const ROUNDS = 60
const FRAME_MS = 16
const NOW = Date.parse('2026-03-01T00:00:00Z')

compare('A Calendar of 5,000 Posts', JSON.stringify(calendarAnswer(5_000)), body =>
  calendarEntries(readValue(readCalendar(body)), NOW),
)
compare('A Library of 20,000 Assets', JSON.stringify(libraryAnswer(20_000)), body =>
  folderTreeRows(readValue(readLibraryView(body, 'page')).folders),
)

const blueprint = blueprintOf(40)
const measuring = timeOf(() => readValue(measureBlueprint(readValue(parseBlueprint(blueprint)), {})))
console.log(
  `A Blueprint of 60 s and 40 Parts is measured in ${measuring.toFixed(2)} ms (aim: below ${FRAME_MS})`,
)

function compare(name: string, text: string, readAndLayOut: (body: unknown) => unknown): void {
  const parsing = timeOf(() => JSON.parse(text))
  const body: unknown = JSON.parse(text)
  const reading = timeOf(() => readAndLayOut(body))
  const times = (reading / parsing).toFixed(1)
  console.log(
    `${name}: ${reading.toFixed(1)} ms, JSON.parse ${parsing.toFixed(1)} ms, ${times} times (aim: at most 4)`,
  )
}

function timeOf(work: () => unknown): number {
  const rounds = Array.from({ length: ROUNDS }, () => {
    const startedAt = performance.now()
    work()
    return performance.now() - startedAt
  })
  return median(rounds.slice(ROUNDS / 3))
}

function readValue<Value>(read: ReadResult<Value>): Value {
  if (!read.ok) throw new Error(read.problems[0])
  return read.value
}

function calendarAnswer(count: number) {
  const channels = ['instagram', 'tiktok', 'youtube'].map(platform => ({
    id: platform,
    platform,
    name: 'bakery',
  }))
  const pipelines = Array.from({ length: 20 }, (_, place) => ({
    id: `pipeline-${place}`,
    pageId: 'page',
    name: `Pipeline ${place}`,
    state: 'live',
    format: 'reel',
    channels,
  }))
  const timeOfPost = (place: number) => new Date(NOW + ((place * 7919) % count) * 600_000).toISOString()
  const posts = Array.from({ length: count }, (_, place) => {
    const at = timeOfPost(place)
    const channelTimes = channels.map(({ id }) => ({ channelId: id, at }))
    const cover = { version: 1, source: 'agent', ms: 1200, bytes: 48_000 }
    const pipelineId = `pipeline-${place % 20}`
    return {
      id: `post-${place}`,
      pageId: 'page',
      pipelineId,
      slotAt: at,
      publishAt: at,
      state: 'scheduled',
      channelTimes,
      cover,
    }
  })
  const page = {
    id: 'page',
    name: 'Bakery',
    colour: '#5b3fd9',
    logo: null,
    timeZone: 'Europe/Berlin',
    access: 'editor',
  }
  return {
    pages: [page],
    pipelines,
    posts,
    slots: posts.map(({ pipelineId, slotAt, channelTimes }) => ({ pipelineId, at: slotAt, channelTimes })),
  }
}

function libraryAnswer(count: number) {
  const folders = Array.from({ length: 400 }, (_, place) => ({
    id: `folder-${place}`,
    pageId: 'page',
    name: `Folder ${place}`,
    isBrand: place === 0,
    ...(place >= 20 && { parentId: `folder-${Math.floor(place / 20)}` }),
  }))
  const addedAt = new Date(NOW - DAY_MS).toISOString()
  const assets = Array.from({ length: count }, (_, place) => ({
    id: `asset-${place}`,
    pageId: 'page',
    folderId: `folder-${place % 400}`,
    name: `Picture ${place}.jpg`,
    type: 'image',
    size: 200_000 + place,
    description: 'Fresh bread on a wooden table, in the morning light',
    filedByAgent: true,
    addedBy: 'noa',
    savedFromPost: null,
    addedAt,
  }))
  return { folders, assets, pipelines: [], usedBytes: 4_000_000_000, maxBytes: null }
}

function blueprintOf(count: number) {
  const parts = Array.from({ length: count }, (_, place) =>
    place % 2 === 0
      ? { id: `card-${place}`, kind: 'scene', draws: 'card', items: timesOf(20) }
      : {
          id: `words-${place}`,
          kind: 'words',
          items: timesOf(20).map(times => ({ text: 'Fresh every morning', ...times })),
        },
  )
  return { blueprint: 1, size: [1080, 1920], fps: 30, length: 60, parts }
}

function timesOf(count: number) {
  return Array.from({ length: count }, (_, place) => ({ from: place * 3, to: place * 3 + 3 }))
}
