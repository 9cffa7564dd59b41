import { PRESSED } from '@vellora/records/agent/changes/agent-change-frame.ts'
import { addDays, dayAt, dayWords, weekdayOf } from '@vellora/records/core/calendar-days.ts'
import { type ChatTurn, mentions, pageOf } from './chat-prompt.ts'

type CalendarPost = {
  readonly id: string
  readonly day: string
  readonly time: string
  readonly name: string
  readonly pipeline: string
  readonly state: string
}

const POST_LINE =
  /^- \w+ (?<day>[\d-]+) (?<time>[\d:]+): a Post(?: ⟦(?<name>.*?)⟧)? \(id (?<id>[\w-]+)\) of the Pipeline ⟦(?<pipeline>.*?)⟧, (?<state>[^,]+),/gm
const WEEKDAYS = [
  /\bmon|שני/i,
  /\btue|שלישי/i,
  /\bwed|רביעי/i,
  /\bthu|חמישי/i,
  /\bfri|שישי/i,
  /\bsat|שבת/i,
  /\bsun|ראשון/i,
]
const MOVABLE = ['Scheduled', 'Needs approval']
const LISTED_MAX = 5

export async function whatIsComing(turn: ChatTurn): Promise<void> {
  const { posts } = await readCalendar(turn, 7)
  const coming = posts.filter(({ state }) => state !== 'Published')
  const lead = turn.inLanguage(
    `Posts in the next seven days: **${coming.length}**.`,
    `פוסטים בשבעת הימים הקרובים: **${coming.length}**.`,
  )
  await turn.say(listed(lead, coming))
}

export async function whatWaits(turn: ChatTurn): Promise<void> {
  const { posts } = await readCalendar(turn, 28)
  const waiting = posts.filter(({ state }) => state === 'Needs approval')
  const lead = turn.inLanguage(
    `Posts that wait for your approval: **${waiting.length}**.`,
    `פוסטים שמחכים לאישור שלכם: **${waiting.length}**.`,
  )
  await turn.say(listed(lead, waiting))
}

/** Moves the Post that is open or named, else the next one: to the day and time named, else a day later. */
export async function movePost(turn: ChatTurn): Promise<void> {
  const { prompt, message, say, call, inLanguage } = turn
  const { page, today, posts } = await readCalendar(turn, 28)
  const movable = posts.filter(({ state }) => MOVABLE.includes(state))
  const open = /Post id ([\w-]+)/.exec(prompt)?.[1]
  const post =
    posts.find(({ name }) => mentions(message, name)) ??
    posts.find(({ id }) => id === open) ??
    movable.find(({ pipeline }) => mentions(message, pipeline)) ??
    movable[0]
  if (!post) return say(inLanguage('There is no Post ahead to move.', 'אין פוסט קרוב שאפשר להזיז.'))

  const target = message.replace(/^.*(?:\bto\b|\sל)/is, '')
  const day = dayNamed(target, today) ?? (timeNamed(target) ? post.day : addDays(post.day, 1))
  await say(inLanguage(`Moving "${post.name}".`, `מזיז את "${post.name}".`))
  const answer = await call('ask_to_do', {
    action: 'move_post',
    page,
    post: post.id,
    day,
    time: timeNamed(target) ?? post.time,
  })
  if (answer.text.startsWith(PRESSED)) await say(inLanguage('It is moved.', 'הפוסט הוזז.'))
}

async function readCalendar(turn: ChatTurn, days: number) {
  const page = await pageOf(turn)
  const from = dayAt(Date.now())
  const { text } = await turn.call('calendar', {
    read: 'read_calendar',
    page,
    from,
    until: addDays(from, days - 1),
  })
  const posts = [...text.matchAll(POST_LINE)].map(({ groups = {} }): CalendarPost => {
    const { id = '', day = '', time = '', pipeline = '', name = pipeline, state = '' } = groups
    return { id, day, time, name, pipeline, state }
  })
  return { page, posts, today: /Today is \w+ ([\d-]+)/.exec(text)?.[1] ?? from }
}

function listed(lead: string, posts: readonly CalendarPost[]): string {
  const lines = posts.slice(0, LISTED_MAX).map(({ day, time, name }) => {
    const { weekday, date, month } = dayWords(day)
    return `- **${weekday} ${date} ${month}, ${time}** — "${name}"`
  })
  return [lead, lines.join('\n')].join('\n\n').trim()
}

function dayNamed(words: string, today: string): string | undefined {
  if (/tomorrow|מחר/i.test(words)) return addDays(today, 1)
  const weekday = WEEKDAYS.findIndex(name => name.test(words))
  if (weekday >= 0) return addDays(today, (weekday - weekdayOf(today) + 7) % 7 || 7)
  return /\d{4}-\d\d-\d\d/.exec(words)?.[0]
}

function timeNamed(words: string): string | undefined {
  return /\b\d\d?:\d\d\b/.exec(words)?.[0].padStart(5, '0')
}
