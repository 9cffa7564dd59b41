import { type ChatPiece, readChatInline } from './chat-inline.ts'

/** One of a list of steps over time. `Body` is a block of the message. */
export type TimelineStep<Body> = {
  readonly title: readonly ChatPiece[]
  readonly when?: string
  readonly body: readonly Body[]
}

type StepLabel = { readonly title: string; readonly when?: string; readonly rest: string }

const LABEL_MAX = 80
const PLAIN_LABEL_WORDS_MAX = 8

const BOLD_LED = /^\*\*(.{1,200}?)\*\*(?: ?(\([^()]+\)))?(?: ?(:|[—–]|-(?= )))?(.*)$/s
const PLAIN_LED = /^(.{1,200}?)(?: — | - |: )(.*)$/s
const TITLE_AND_WHEN = /^(.+?)(?: [·|] (.+)| ?\((.+)\))$/
const MONTHS =
  'jan(uary)?|feb(ruary)?|mar(ch)?|apr(il)?|may|june?|july?|aug(ust)?|sep(t|tember)?|oct(ober)?|nov(ember)?|dec(ember)?'
const DATES = [
  new RegExp(`\\d(st|nd|rd|th)? (${MONTHS})\\b|\\b(${MONTHS})\\.? \\d`, 'i'),
  /\b(mon|tue|tues|wed|wednes|thu|thurs|fri|sat|satur|sun)(day)?\b/i,
  /\d[/.-]\d|\d:\d\d/,
  /ינו|פבר|מרץ|אפר|מאי|יוני|יולי|אוג|ספט|אוק|נוב|דצמ/,
]
const STEP_TITLE = /^(?:days?|weeks?|months?|steps?|phase|stage|יום|ימים|שבוע|שבועות|חודש|שלב) \d/i

/** The steps of a list whose items are led by dates or by names such as "Week 2". */
export function readTimeline<Body>(
  items: readonly (readonly string[])[],
  live: boolean,
  readDeeper: (lines: readonly string[]) => readonly Body[],
): readonly TimelineStep<Body>[] | undefined {
  const labels = items.map(([first = '']) => readStepLabel(first))
  // The last item's label may still be on its way.
  const counted = live && labels.length > 1 && !labels.at(-1) ? labels.slice(0, -1) : labels
  if (!counted.every(label => label !== undefined) || !areSteps(counted)) return undefined
  return items.map(([first = '', ...others], index) => {
    const label = labels[index]
    return {
      title: readChatInline(label?.title ?? first.trim(), live),
      ...(label?.when && { when: label.when }),
      body: readDeeper(label ? [label.rest, ...others] : others),
    }
  })
}

export function readStepLabel(written: string): StepLabel | undefined {
  const line = written.trim()
  const bold = BOLD_LED.exec(line)
  if (bold) return readBoldLabel(bold)
  const [, label = '', rest = ''] = PLAIN_LED.exec(line) ?? []
  const isShort = label.trim().split(/\s+/).length <= PLAIN_LABEL_WORDS_MAX
  return isShort ? splitLabel(label.trim(), rest) : undefined
}

function readBoldLabel([, written = '', addition, separator, rest = '']: RegExpExecArray) {
  const bold = written.trim()
  const isSetOff = separator || addition || bold.endsWith(':') || rest.trim() === ''
  if (!isSetOff || /[.!?]$/.test(bold)) return undefined
  return splitLabel(bold.replace(/:$/, '') + (addition ? ` ${addition}` : ''), rest)
}

function splitLabel(label: string, rest: string): StepLabel | undefined {
  if (label === '' || label.length > LABEL_MAX) return undefined
  const [, title = label, afterDot, inBrackets] = TITLE_AND_WHEN.exec(label) ?? []
  const when = afterDot ?? inBrackets
  return { title, ...(when && { when }), rest: rest.trim() }
}

function areSteps(labels: readonly StepLabel[]): boolean {
  const dated = labels.filter(({ when = '' }) => DATES.some(date => date.test(when))).length
  if (labels.length < 2) return dated === 1
  return 2 * dated >= labels.length || labels.every(({ title }) => STEP_TITLE.test(title))
}
