import {
  type Calendar,
  type CalendarEntry,
  calendarEntries,
  POST_STATE_NAMES,
} from '../../calendar/calendar.ts'
import { type Platform, platformName } from '../../channels/channel.ts'
import {
  QUOTE_OPEN,
  QUOTED_MAX,
  QUOTED_NOTE,
  quoted,
  quotedForJson,
  quoteFields,
} from '../../core/agent-quoted.ts'
import { clockInZone, DAY_MS, dayAt, dayInZone, WEEKDAYS_LONG, weekdayOf } from '../../core/calendar-days.ts'
import { counted } from '../../core/counted.ts'
import { textStart } from '../../core/cut-text.ts'
import { describeFileSize } from '../../core/file-size.ts'
import { joinedWithAnd } from '../../core/joined-words.ts'
import { isNotBlank, jsonText } from '../../core/parsed.ts'
import { spokenIn } from '../../core/words.ts'
import { folderAndInside, folderTreeRows } from '../../library/library-tree.ts'
import type { LibraryView, LibraryViewAsset } from '../../library/library-view.ts'
import type { VersionPicture } from '../../making/picture-list.ts'
import { normalizeTimeZone } from '../../people/page.ts'
import type { PostSheet } from '../../post-sheet/post-sheet.ts'
import { CAPTION_KEYS } from '../../posts/captions/platform-texts.ts'
import { publishedCaption } from '../../posts/captions/published-captions.ts'
import {
  type PostChannel,
  TIKTOK_ONLY_ME_UNTIL_AUDIT,
  YOUTUBE_PRIVATE_UNTIL_AUDIT,
} from '../../posts/post-channels.ts'
import {
  formatCount,
  formatHeadlineValue,
  type HeadlineCard,
  type HeadlineKey,
  MINUS,
  type StatsPeriod,
  type StatsView,
  statsWindows,
} from '../../stats/stats-headline.ts'
import {
  bestStatsPost,
  formatStatsPostCell,
  isStatsPostStillCounting,
  STATS_POST_COLUMNS,
  STILL_COUNTING_NOTE,
  type StatsCell,
  type StatsCells,
  type StatsPostRow,
  type StatsPosts,
} from '../../stats/stats-posts.ts'
import {
  type BestPost,
  type PageNumbersBlock,
  SHOWN_TITLE_MAX,
  type ShownNumber,
} from '../chat/agent-shown.ts'

/** The most days of one look at the Calendar, the first and the last among them. */
export const AGENT_CALENDAR_DAYS_MAX = 42

/** How far back Stats is read for one Post. */
export const POST_STATS_DAYS = 90

const COLUMN_WORDS: Readonly<Record<(typeof STATS_POST_COLUMNS)[number], string>> = {
  views: 'Views',
  likes: 'Likes',
  comments: 'Comments',
  shares: 'Shares',
  saves: 'Saves',
  engagement: 'Engagement rate',
}

type ReadPage = { readonly id: string; readonly name: string }

/** What the agent reads of a Page's Stats, and the numbers that stand under its answer. */
export function statsPageAnswer({
  page,
  days,
  headline: { cards },
  posts: { posts, timeZone },
  now,
}: {
  readonly page: ReadPage
  readonly days: StatsPeriod
  readonly headline: StatsView['headline']
  readonly posts: StatsPosts
  readonly now: number
}): { readonly text: string; readonly shown?: PageNumbersBlock } {
  const published = new Set(posts.map(({ postId }) => postId)).size
  const best = bestStatsPost(posts, now)
  const { from, until } = statsWindows(now, days).current
  const span = `${dayAt(Date.parse(from))} to ${dayAt(Date.parse(until) - 1)}`
  const text = [
    todayLine(now, timeZone),
    QUOTED_NOTE,
    `The Stats of the Page ${quoted(page.name)} for the last ${days} days, ${span} (days in UTC, today among them), against the ${days} days before, on all its Channels.`,
    published === 0
      ? 'No Post went out in these days: say so plainly. Vellora shows no numbers under your answer.'
      : 'Vellora shows the Member Posts published, Views, the Engagement rate and the best Post in a card under your answer, with a link to these days in Stats. Write one or two short sentences on what they mean for the Member, and do not list the numbers again or write a link.',
    `- Posts published: ${published}`,
    ...cards.map(card => cardLine(card, days)),
    best
      ? bestPostLine(best)
      : "- Best Post: none yet. No Post of these days has an Engagement rate whose numbers are final (a Post's numbers are still counting for 3 days after it goes out).",
  ].join('\n')
  if (published === 0) return { text }
  return {
    text,
    shown: {
      kind: 'page_numbers',
      pageId: page.id,
      days,
      posts: published,
      views: shownNumber(cards, 'views'),
      engagement: shownNumber(cards, 'engagement'),
      best: best ? bestPostShown(best) : null,
    },
  }
}

/** What the agent reads of some days of a Page's Calendar. */
export function calendarPageAnswer({
  page,
  from,
  until,
  calendar,
  now,
  timeZone,
}: {
  readonly page: ReadPage
  readonly from: string
  readonly until: string
  readonly calendar: Calendar
  readonly now: number
  /** This Computer's, by which every screen goes. */
  readonly timeZone?: string
}): string {
  const zone = normalizeTimeZone(calendar.pages.find(({ id }) => id === page.id)?.timeZone)
  const name = quoted(page.name)
  if (zone === undefined) return `The Calendar has nothing of the Page ${name}.`
  const entries = calendarEntries(calendar, now, { pageId: page.id }).filter(({ at }) => {
    const day = dayInZone(at, zone)
    return from <= day && day <= until
  })
  return [
    todayLine(now, zone),
    ...otherClockLines(now, zone, timeZone),
    QUOTED_NOTE,
    `The Calendar of the Page ${name} from ${dayWords(from)} to ${dayWords(until)}, on the Page's clock: its Posts, and the open Slots still ahead.`,
    'A Post is named by its own words (its title, or the first line of a caption) when it has them, then by its Pipeline. Find the Post the Member means by these names. A Post that went out stays on its day, so a Post not here may be on days before these.',
    ...(entries.length > 0
      ? entries.map(entry => entryLine(entry, zone))
      : ['Nothing is on the Calendar on these days.']),
  ].join('\n')
}

/** What the agent reads of a Page's Library. */
export function libraryPageAnswer(page: ReadPage, { folders, assets }: LibraryView): string {
  const filesIn = Map.groupBy(assets, ({ folderId }) => folderId)
  const lines = folderTreeRows(folders).flatMap(({ folder: { id, name, isBrand }, depth }) => {
    const indent = '  '.repeat(depth)
    const own = filesIn.get(id) ?? []
    const all = [...folderAndInside(folders, id)].reduce(
      (sum, each) => sum + (filesIn.get(each)?.length ?? 0),
      0,
    )
    const inner = all - own.length
    const more =
      inner === 0
        ? ''
        : ` of its own, and ${counted(inner, 'more file')} in the Folders inside it (listed under it)`
    return [
      `${indent}- Folder ${quoted(name)} (${isBrand ? 'the Brand folder; ' : ''}id ${id}): ${counted(own.length, 'file')}${more}`,
      ...own.map(asset => `${indent}  ${assetLine(asset)}`),
    ]
  })
  return [
    QUOTED_NOTE,
    `The Library of the Page ${quoted(page.name)}: ${counted(folders.length, 'Folder')} and ${counted(assets.length, 'file')}.`,
    ...lines,
  ].join('\n')
}

/** What the agent reads of one Post: how it did, and its whole sheet. Stats may be missing. */
export function postReadAnswer(
  sheet: PostSheet,
  stats: StatsPosts | undefined,
  now: number,
  pictures: readonly VersionPicture[] = [],
): string {
  const lines = [
    'How the Post did:',
    ...numbersLines(sheet, stats, now),
    ...sheet.channels.flatMap(wentOutNotes),
    ...pictures.flatMap(({ position, says }) =>
      isNotBlank(says) ? [`The words on its picture ${position}: ${quoted(says)}`] : [],
    ),
    ...longCaptions(sheet),
    'The Post as its sheet reads it (times in UTC):',
    jsonText(quoteFields(sheet)),
  ].join('\n')
  return lines.includes(QUOTE_OPEN) ? `${QUOTED_NOTE}\n${lines}` : lines
}

function cardLine({ label, format, value, change, why }: HeadlineCard, days: StatsPeriod): string {
  if (value === null) return `- ${label}: none${why === null ? '' : `, because ${why}`}`
  const compared = change ? `${change.text} on the ${days} days before` : 'nothing to compare it with'
  return `- ${label}: ${formatHeadlineValue(format, value)}, ${compared}`.replaceAll(MINUS, '-')
}

function bestPostLine({ title, pipelineName, platforms, publishedAt, cells }: StatsPostRow): string {
  const { views, engagement } = cells
  const seen = views.value === null ? 'no views read yet' : `${formatCount(views.value)} views`
  const rate =
    engagement.value === null
      ? 'no Engagement rate'
      : `${formatStatsPostCell('engagement', engagement.value)} Engagement rate`
  return `- Best Post: ${quoted(title)} of the Pipeline ${quoted(pipelineName)}, on ${listed(platforms)}, published ${dayAt(Date.parse(publishedAt))}: ${seen}, ${rate}.`
}

function bestPostShown({ postId, title, platforms, cells, cover, pictures, format }: StatsPostRow): BestPost {
  return {
    postId,
    title: textStart(title, SHOWN_TITLE_MAX),
    platforms: platforms.map(({ platform }) => platform),
    views: cells.views.value,
    ...(cover && { cover }),
    ...(pictures && { pictures }),
    ...(format && { format }),
  }
}

function shownNumber(cards: readonly HeadlineCard[], key: HeadlineKey): ShownNumber | null {
  const card = cards.find(each => each.key === key)
  if (!card || card.value === null) return null
  const { value, change } = card
  return { value, change: change && { value: change.value, direction: change.direction } }
}

function entryLine(entry: CalendarEntry, zone: string): string {
  const { day, time } = clockInZone(entry.at, zone)
  const when = `- ${dayWords(day)} ${time}`
  const pipeline = `the Pipeline ${quoted(entry.title)}`
  const where = entry.platforms.length === 0 ? 'on no Channel yet' : `on ${listed(entry.platforms)}`
  if (entry.state === null) {
    return `${when}: an open Slot of ${pipeline}, ${where}, with no Post made for it yet.`
  }
  const name = entry.name === undefined ? '' : ` ${quoted(entry.name)}`
  const isLetGo = entry.letGo && entry.state === 'needs_approval'
  const letGo = isLetGo
    ? " It doesn't go out at this time: it is let go then, unless it was approved, and takes its Pipeline's next free Slot once it is."
    : ''
  return `${when}: a Post${name} (id ${entry.postId}) of ${pipeline}, ${POST_STATE_NAMES[entry.state]}, ${where}.${letGo}`
}

function assetLine({ id, name, type, size, addedAt, description }: LibraryViewAsset): string {
  const added = addedAt === '' ? '' : `, added ${addedAt.slice(0, 10)}`
  const described = description === '' ? '' : `, described as ${quoted(description)}`
  const bytes = spokenIn('en', () => describeFileSize(size))
  return `- ${quoted(name)} (id ${id}): ${type}, ${bytes}${added}${described}`
}

function numbersLines(
  { id, channels }: PostSheet,
  stats: StatsPosts | undefined,
  now: number,
): readonly string[] {
  const out = channels.flatMap(({ included, state, publishedAt, platform }) =>
    included && state === 'published' && publishedAt !== null ? [{ platform, publishedAt }] : [],
  )
  const [first] = out.map(({ publishedAt }) => publishedAt).sort()
  if (first === undefined) {
    return [
      'It has not gone out on any Channel yet, so it has no numbers: say so plainly if asked how it did.',
    ]
  }
  if (!stats) return ['Vellora could not read its numbers from Stats just now: say so in one line.']
  const { day, time } = clockInZone(first, stats.timeZone)
  const rows = stats.posts.filter(({ postId }) => postId === id)
  return [
    `It went out ${dayWords(day)} ${time} on the Page's clock (${stats.timeZone}), on ${listed(out)}.`,
    numbersLead(rows, now - Date.parse(first) > POST_STATS_DAYS * DAY_MS),
    ...rows.flatMap(row => rowLines(row, now)),
  ]
}

function numbersLead(rows: readonly StatsPostRow[], isTooOld: boolean): string {
  if (rows.length > 0) {
    return "Its numbers, the ones the Stats screen shows for this Post. When the Member asks how this Post did, answer from these in one or two short sentences (its Views and Engagement rate, and a platform that stands out). Vellora shows no card for one Post: do not read the Page's Stats (read_stats) for it, and say nothing of the Page's week or its best Post unless asked."
  }
  return isTooOld
    ? `Stats keeps the last ${POST_STATS_DAYS} days, and this Post went out before them, so Vellora has no numbers for it: say so in one line, and bring no other numbers.`
    : 'Stats has no numbers for it yet (a platform gives its first ones about an hour after a Post goes out): say so in one line, and bring no other numbers.'
}

function rowLines(row: StatsPostRow, now: number): readonly string[] {
  const isCopy = row.sharedFromReel === true
  const lead = isCopy ? 'As the Story it is also shared as' : 'On all its Channels'
  const platforms = row.platforms.length > 1 || isCopy ? row.platforms : []
  return [
    `- ${lead}: ${numbersLine(row)}.`,
    ...platforms.map(each => `  - On ${platformName(each.platform)}: ${numbersLine(each, each.watch)}.`),
    ...(isStatsPostStillCounting(row, now) ? [`  - Still counting: ${STILL_COUNTING_NOTE}`] : []),
  ]
}

function numbersLine({ cells }: StatsCells, watch?: StatsCell): string {
  const numbers = STATS_POST_COLUMNS.map(column => {
    const { value, why } = cells[column]
    return `${COLUMN_WORDS[column]} ${value === null ? `none (${quoted(why)})` : formatStatsPostCell(column, value)}`
  })
  const watched = watch && watch.value !== null ? [`average watch ${Math.round(watch.value)} s`] : []
  return [...numbers, ...watched].join(', ')
}

/** The sheet's long texts are cut, and `edit_caption` takes the whole one. */
function longCaptions({ versions }: PostSheet): readonly string[] {
  const latest = versions.at(-1)
  if (!latest) return []
  return CAPTION_KEYS.flatMap(key => {
    const text = publishedCaption(latest, key)
    if (text.length <= QUOTED_MAX) return []
    const whole = jsonText(quotedForJson(text, Number.POSITIVE_INFINITY))
    return `The ${key} text of Version ${latest.number}, which is cut below, as a whole: ${whole}`
  })
}

function wentOutNotes({ included, state, platform, ...channel }: PostChannel): readonly string[] {
  if (!included || state !== 'published') return []
  const sentence = channel.youtubeHeld
    ? `${YOUTUBE_PRIVATE_UNTIL_AUDIT}, so this one went out Private.`
    : channel.onlyMeUntilAudit && TIKTOK_ONLY_ME_UNTIL_AUDIT
  if (!sentence) return []
  return [
    `- On ${platformName(platform)}, the Post sheet says: "${sentence}" It went out; this is how the platform holds every post of Vellora's for now, not a problem with this Post: say it in these words if at all, never as held, stuck or failed.`,
  ]
}

function todayLine(now: number, zone: string): string {
  const { day, time } = clockInZone(now, zone)
  return `Today is ${dayWords(day)}, and it is ${time} now, on the Page's clock (${zone}).`
}

/** Without it, noon would be asked for on the Page's clock, and come at another time on the Member's screens. */
function otherClockLines(now: number, zone: string, own = zone): readonly string[] {
  if (clockInZone(now, own).time === clockInZone(now, zone).time) return []
  return [
    `The Member's Computer and all their screens show ${own} time, where it is ${clockInZone(now, own).time} now; on the Page's clock it is ${clockInZone(now, zone).time}. A time that the Member names is on their own clock unless they say otherwise: convert it to the Page's clock for Vellora's tools.`,
  ]
}

function dayWords(day: string): string {
  return `${WEEKDAYS_LONG[weekdayOf(day)]} ${day}`
}

function listed(on: readonly { readonly platform: Platform }[]): string {
  return spokenIn('en', () => joinedWithAnd(on.map(({ platform }) => platformName(platform))))
}
