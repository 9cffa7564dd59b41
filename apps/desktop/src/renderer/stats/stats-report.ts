/*
 * Turns the answers behind the stats screen into one plain report of figures, charts and tables,
 * with the words already translated and the numbers kept beside their text. `statsReport` sorts
 * the Posts once and hands the same rows to the charts and the Post tables. Small builders make
 * the columns, cells and bars, and cells and bar labels are cut to length there. Columns and cells
 * are matched by position alone, so the conditions that add a column and its cell must change
 * together.
 */
import type { FeedTab } from '@vellora/records/calendar/feed-tabs.ts'
import { PLATFORMS, platformName } from '@vellora/records/channels/channel.ts'
import { DAY_MS, partsOf } from '@vellora/records/core/calendar-days.ts'
import { t, wordsLanguage } from '@vellora/records/core/words.ts'
import { FORMAT_NAMES } from '@vellora/records/posts/pipeline-format.ts'
import {
  formatCount,
  formatHeadlineValue,
  type HeadlineCard,
  type HeadlineFormat,
  type StatsView,
} from '@vellora/records/stats/stats-headline.ts'
import type { StatsPipelines } from '@vellora/records/stats/stats-pipelines.ts'
import {
  cellOf,
  type StatsCells,
  type StatsColumn,
  type StatsPostRow,
  type StatsPosts,
  sortStatsPosts,
} from '@vellora/records/stats/stats-posts.ts'
import {
  MOST_BARS,
  MOST_LABEL,
  MOST_LEGEND_KEYS,
  MOST_LONG_LABEL,
  MOST_ROWS,
  MOST_TEXT,
  type ReportBar,
  type ReportCell,
  type ReportChart,
  type ReportColumn,
  type ReportFigure,
  type ReportStyle,
  type ReportTable,
  type StatsReport,
} from '@vellora/records/stats/stats-report.ts'
import { changeWords, statsSentenceWords, translateSentence } from '../logic/service-sentences.ts'
import {
  defaultSortOf,
  feedTabName,
  lastDaysWords,
  noPostsPublishedWords,
  postNounOf,
  statsColumnName,
  statsColumnsOf,
} from '../logic/stats-table.ts'
import { PLATFORM_NUMBERS_NOTE, publishTimeWords } from '../logic/stats-words.ts'

/**
 * Pipelines take colours from the front by their place in the list, platforms from the back. Past
 * the eight colours comes `FALLBACK_COLOUR`, as for the ninth Pipeline.
 */
const PALETTE = ['#2a78d6', '#eb6834', '#1baf7a', '#eda100', '#e87ba4', '#008300', '#4a3aa7', '#e34948']
const FALLBACK_COLOUR = '#8f889a'
const MOST_VIEWED = 8
/** The spreadsheet's day number of 1 January 1970. */
const UNIX_EPOCH_DAY = 25_569

type StatsReportInput = {
  readonly pageName: string
  readonly pipelineName: string | null
  readonly view: StatsView
  readonly posts: StatsPosts
  readonly pipelines: StatsPipelines
  /**
   * Serves only the line that says when the report was made.
   */
  readonly now: number
}

/** Keeps to the limits of `readStatsReport`, however large the Page is. */
export function statsReport({
  pageName,
  pipelineName,
  view,
  posts,
  pipelines,
  now,
}: StatsReportInput): StatsReport {
  // The choices named in the report come from `posts`, while the Pipelines' table and the charts
  // take `tab` from `pipelines`, so the answers must belong to the same choices.
  const { days, platform, tab, timeZone } = posts
  const { cards } = view.headline
  // A choice that narrows nothing, such as the tab `all` or no Pipeline, leaves `false` or `null`
  // here, which the filter below removes. The platform is named either way.
  const choices = [
    t('Stats'),
    lastDaysWords(days),
    platform === 'all' ? t('All platforms') : platformName(platform),
    tab !== 'all' && feedTabName(tab),
    pipelineName,
  ]
  const subtitle = choices.filter(Boolean).join(' · ').slice(0, MOST_LONG_LABEL)
  const made = t('Made {date}', { date: publishTimeWords(timeZone, true)(now) })
  const rows = sortStatsPosts(posts.posts, defaultSortOf(tab))
  // A chart with fewer than two bars is left out, as it would compare nothing. `postTables` adds
  // two tables, so the report has four.
  return {
    language: wordsLanguage(),
    // Direction marks have no place in a file name.
    fileName: t('{pageName} Stats, last {days} days', { pageName, days })
      .replace(/\p{Bidi_Control}/gu, '')
      .slice(0, MOST_LABEL),
    title: pageName.slice(0, MOST_LABEL),
    subtitle,
    made,
    figures: cards.map(figureOf),
    charts: chartsOf(rows, pipelines).filter(chart => chart.bars.length > 1),
    tables: [
      headlineTable(cards, [subtitle, made]),
      pipelinesTable(pipelines),
      ...postTables(rows, posts, pipelineName),
    ],
    note: t(PLATFORM_NUMBERS_NOTE),
  }
}

/** Days since 30 December 1899 on the zone's clock, to the minute. */
export function excelDateNumber(time: string, zone: string): number {
  // The zone's clock reading is given to `Date.UTC` as if it were UTC, so the zone's offset ends
  // up in the number itself. Noon on 2 January 1970 on that clock is 1.5 days, and with 25569
  // added it is 25570.5. `Date.UTC` counts months from 0, hence the minus one.
  const { year, month, day, hour, minute } = partsOf(Date.parse(time), zone)
  return (
    Date.UTC(Number(year), Number(month) - 1, Number(day), Number(hour), Number(minute)) / DAY_MS +
    UNIX_EPOCH_DAY
  )
}

/**
 * `headlineTable` takes the label, change and note from here too, but makes its own cell for the
 * value so that the number is kept. When `why` is set, its sentence takes the place of the card's
 * usual note.
 */
function figureOf({ label, format, value, change, why, note }: HeadlineCard): ReportFigure {
  return {
    label: t(label, { sense: 'stats' }),
    value: value === null ? 'n/a' : formatHeadlineValue(format, value),
    change: change && changeWords(change),
    direction: change?.direction ?? null,
    note: why === null ? statsSentenceWords(note) : translateSentence(why),
  }
}

function headlineTable(cards: readonly HeadlineCard[], lead: readonly string[]): ReportTable {
  return {
    title: t('Headline numbers'),
    sheet: t('Summary'),
    lead,
    inPdf: false,
    columns: [
      column(t('Number')),
      column(t('Value'), 'count'),
      column(t('Change (vs. before)')),
      column(t('What it is of')),
    ],
    rows: cards.map(card => {
      const { label, change, note } = figureOf(card)
      return [text(label), numberCell(card.format, card.value), text(change), text(note)]
    }),
  }
}

/**
 * Stories get four columns, the other tabs six. `isStories` splits the columns and the rows alike;
 * changing one branch without its twin would put cells under the wrong heads.
 */
function pipelinesTable({ pipelines, tab }: StatsPipelines): ReportTable {
  const isStories = tab === 'stories'
  return {
    title: t('By Pipeline'),
    sheet: t('By Pipeline'),
    lead: [],
    inPdf: true,
    columns: [
      column(t('Pipeline')),
      column(postNounOf(tab), 'count'),
      statsColumn('views'),
      ...(isStories
        ? [statsColumn('skipped')]
        : [statsColumn('engagement'), column(t('Change (vs. before)')), column(t('Best Post'))]),
    ],
    rows: pipelines.map(row => [
      text(row.name),
      numberCell('count', row.posts),
      numberCell('count', row.views),
      ...(isStories
        ? [numberCell('rate', row.skipped)]
        : [
            numberCell('rate', row.engagement),
            text(row.change && changeWords(row.change)),
            text(row.best?.title),
          ]),
    ]),
  }
}

/**
 * The first table has one line for each Post, the second one for each platform of each Post: a
 * Post on two platforms gives one line there and two here.
 */
function postTables(
  rows: readonly StatsPostRow[],
  { days, platform, tab, timeZone }: StatsPosts,
  pipelineName: string | null,
): readonly ReportTable[] {
  const timeWords = publishTimeWords(timeZone, false)
  // Carries words for reading and a day number for the date column, both on the same zone's clock.
  const published = ({ publishedAt }: StatsPostRow) => ({
    text: timeWords(publishedAt),
    number: excelDateNumber(publishedAt, timeZone),
  })
  // Built from the same `statsColumnsOf(tab)` as `numberCells`, which keeps the numbers under
  // their heads.
  const numbers = statsColumnsOf(tab).map(statsColumn)
  // Gives a list of one or none, to be spread in. The same test must guard a column and its cell.
  const only = <Item>(wanted: boolean, item: Item) => (wanted ? [item] : [])
  // With no rows, the last spread in the first table replaces the empty `lead` from `newestLines`,
  // so it must stay after that call.
  return [
    {
      title: postNounOf(tab),
      sheet: postNounOf(tab),
      inPdf: true,
      columns: [
        column(postNounOf(tab, 1)),
        { ...column(t('Pipeline')), inPdf: false },
        ...only<ReportColumn>(tab === 'all', { ...column(t('Format')), inPdf: false }),
        column(t('Published'), 'date'),
        ...numbers,
      ],
      ...newestLines(rows, row => [
        [
          text(titleOf(row)),
          text(row.pipelineName),
          ...only(tab === 'all', text(row.format && t(FORMAT_NAMES[row.format]))),
          published(row),
          ...numberCells(row, tab),
        ],
      ]),
      ...(rows.length === 0 && { lead: [noPostsPublishedWords(days, platform, pipelineName, tab)] }),
    },
    {
      title: t('On each platform'),
      sheet: t('On each platform'),
      inPdf: false,
      columns: [
        column(postNounOf(tab, 1)),
        column(t('Platform')),
        column(t('Published'), 'date'),
        ...numbers,
        ...only(tab !== 'stories', column(t('Average watch time (seconds)'), 'seconds')),
      ],
      ...newestLines(rows, row =>
        row.platforms.map(on => [
          text(titleOf(row)),
          text(platformName(on.platform)),
          published(row),
          ...numberCells(on, tab),
          ...only(tab !== 'stories', numberCell('seconds', on.watch.value)),
        ]),
      ),
    },
  ]
}

/** The Posts' lines in the order given; of too many, the newest, with a lead that says so. */
function newestLines(
  posts: readonly StatsPostRow[],
  linesOf: (row: StatsPostRow) => readonly (readonly ReportCell[])[],
): Pick<ReportTable, 'lead' | 'rows'> {
  // Each line takes the time of its Post, so the cut can fall between two lines of one Post.
  const lines = posts.flatMap(post =>
    linesOf(post).map(cells => ({ cells, at: Date.parse(post.publishedAt) })),
  )
  // `kept` holds the line objects themselves, so lines that look alike are still told apart. The
  // sort works on a copy and only chooses; filtering `lines` keeps the order given, even where
  // that is not by date. With 5200 lines and a limit of 5000, the 200 oldest go.
  const kept = new Set(lines.toSorted((one, other) => other.at - one.at).slice(0, MOST_ROWS))
  return {
    lead: lines.length > MOST_ROWS ? [t('Only the newest {rows} rows are listed.', { rows: MOST_ROWS })] : [],
    rows: lines.filter(line => kept.has(line)).map(line => line.cells),
  }
}

function chartsOf(rows: readonly StatsPostRow[], { pipelines, tab }: StatsPipelines): readonly ReportChart[] {
  // An id that is not in `pipelines` gives place -1, where the array has nothing, so it gets the
  // fallback colour.
  const colourOf = (id: string) =>
    PALETTE[pipelines.findIndex(row => row.pipelineId === id)] ?? FALLBACK_COLOUR
  const onPlatforms = rows.flatMap(row => row.platforms)
  const byPlatform = PLATFORMS.flatMap((platform, place) => {
    // The empty array makes `flatMap` drop a `null`, while 0 stays. A platform with no known
    // number gets no bar, but one whose views add up to 0 does.
    const views = onPlatforms.flatMap(on => (on.platform === platform ? (on.cells.views.value ?? []) : []))
    const sum = views.reduce((total, count) => total + count, 0)
    return views.length === 0
      ? []
      : bar(platformName(platform), sum, PALETTE.at(-1 - place) ?? FALLBACK_COLOUR)
  })
  const byPipeline = pipelines.flatMap(row =>
    row.posts > 0 && row.views !== null ? bar(row.name, row.views, colourOf(row.pipelineId)) : [],
  )
  // Chooses the largest bars by value, while the chart below keeps them in the Pipelines' own
  // order.
  const largest = new Set(byPipeline.toSorted((one, other) => other.value - one.value).slice(0, MOST_BARS))
  // Posts without a view count are dropped before the sort. The sort is stable, so Posts with
  // equal views keep the order of `rows`, and it acts on the new array, which leaves `rows` as it
  // was.
  const top = rows
    .flatMap(row => (row.cells.views.value === null ? [] : { row, views: row.cells.views.value }))
    .sort((one, other) => other.views - one.views)
    .slice(0, MOST_VIEWED)
  // One entry for each Pipeline among the top Posts, in the order of its most viewed one. With a
  // single Pipeline the bars share one colour, so the chart gets no legend.
  const names = new Map(top.map(({ row }) => [row.pipelineId, row.pipelineName]))
  const legend = [...names]
    .slice(0, MOST_LEGEND_KEYS)
    .map(([id, name]) => ({ label: name.slice(0, MOST_LABEL), color: colourOf(id) }))
  return [
    { title: t('Views by platform'), wide: false, bars: byPlatform, legend: [] },
    {
      title: t('Views by Pipeline'),
      wide: false,
      bars: byPipeline.filter(each => largest.has(each)),
      legend: [],
    },
    {
      title: tab === 'stories' ? t('Most viewed Stories') : t('Most viewed Posts'),
      wide: true,
      bars: top.map(({ row, views }) => bar(titleOf(row), views, colourOf(row.pipelineId))),
      legend: legend.length > 1 ? legend : [],
    },
  ]
}

/**
 * `value` stays a plain number; only `text` is formatted, and only the label is cut.
 */
function bar(label: string, value: number, color: string): ReportBar {
  return { label: label.slice(0, MOST_LONG_LABEL), value, text: formatCount(value), color }
}

function titleOf({ title, sharedFromReel }: StatsPostRow): string {
  return sharedFromReel ? t('{title} · Shared from a Reel', { title }) : title
}

function column(label: string, style: ReportStyle = 'text'): ReportColumn {
  return { label, style }
}

/**
 * Decides both the column's style and the format of its cells, so the two agree.
 */
function styleOf(id: StatsColumn): 'rate' | 'count' {
  return id === 'engagement' || id === 'skipped' ? 'rate' : 'count'
}

function statsColumn(id: StatsColumn): ReportColumn {
  return column(statsColumnName(id), styleOf(id))
}

/**
 * Missing words make an empty cell rather than none, which would shift the later cells of the row.
 */
function text(words: string | null | undefined): ReportCell {
  return { text: (words ?? '').slice(0, MOST_TEXT) }
}

/**
 * A missing number becomes a text cell without `number`, so it can't be taken for 0. A `gain`
 * keeps its own format in the words, but its style is `count`.
 */
function numberCell(format: HeadlineFormat, number: number | null): ReportCell {
  if (number === null) return text(t('n/a'))
  return { text: formatHeadlineValue(format, number), number, style: format === 'gain' ? 'count' : format }
}

/**
 * Takes a whole Post or one of its platforms, as both carry `cells`.
 */
function numberCells(row: StatsCells, tab: FeedTab): readonly ReportCell[] {
  return statsColumnsOf(tab).map(id => numberCell(styleOf(id), cellOf(row, id).value))
}
