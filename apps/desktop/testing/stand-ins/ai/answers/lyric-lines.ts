/*
 * Plans the lines of a lyric Post in two ways. For a song, the rows and the offered range are read
 * from the prompt, and each line's motion and emphasis are worked out from its place and text. For
 * lines of its own, a ready set is chosen and its stars become the emphasis. Both ways keep `slam`
 * for the last line and get their captions from `postWords`.
 */
import { type AnswerKind, asksFor } from './answer-kind.ts'
import { type PostCopy, postWords } from './post-words.ts'

/** Stressed words are between stars. */
type OwnLines = PostCopy & { readonly lines: readonly string[]; readonly accent: string }

const OFFERED_PART = /^- lines (\d+) to (\d+)/m
/**
 * Skips what stands in square brackets, and in round ones right after, and keeps the row's number
 * and words.
 */
const LYRIC_ROW = /^(\d+) \[[^\]]*\] (?:\([^)]*\) )?(.+)$/gm
const QUIET_MOTIONS = ['rise', 'fade', 'rise', 'sweep']

const OWN_LINES: readonly OwnLines[] = [
  {
    lines: ['Nobody claps for the *4 a.m.* shift', 'They just come back for *more*'],
    accent: 'gold',
    title: 'The early shift',
    caption: 'We are up before the street is, so that your morning is ready.',
    story:
      'The ovens go on at four. By the time you are up, the first trays are cooling by the window. Come and get them.',
    tease: 'While you were asleep.',
    tags: 'bakery earlyshift freshbread morning',
  },
  {
    lines: ['Some things *cannot* be rushed', 'This is *one* of them'],
    accent: 'gold',
    suits: /slow|patien/i,
    title: 'Worth the wait',
    caption: 'Good things take their time. We let them.',
    story:
      'There is a quick way to do almost everything we do. We tried it once. Then we went back to the slow one.',
    tease: 'No shortcuts here.',
    tags: 'slowfood handmade bakery craft',
  },
  {
    lines: ['אף אחד לא מוחא כפיים *בארבע* בבוקר', 'הם פשוט חוזרים *לעוד*'],
    accent: 'gold',
    title: 'המשמרת המוקדמת',
    caption: 'אנחנו קמים לפני הרחוב, כדי שהבוקר שלכם יהיה מוכן.',
    story: 'התנורים נדלקים בארבע. עד שאתם קמים, המגשים הראשונים כבר מתקררים ליד החלון. בואו לקחת.',
    tease: 'בזמן שישנתם.',
    tags: 'מאפייה לחםטרי בוקר אופים',
  },
]

/** Takes the first part of the song that is offered, and leans on each line's longest word. */
export const LINE_PLAN: AnswerKind = {
  name: 'line plan',
  fits: asksFor('accent', 'from', 'to', 'lines'),
  answer({ prompt }) {
    const rows = Array.from(prompt.matchAll(LYRIC_ROW), ([, n, text = '']) => ({ n: Number(n), text }))
    // Index 0 is the whole match, which turns into NaN and is skipped. Without an offered part the
    // range runs from 1 to the number of rows.
    const [, from = 1, to = rows.length] = OFFERED_PART.exec(prompt)?.map(Number) ?? []
    const part = rows.filter(({ n }) => n >= from && n <= to)
    // With a single row both are that row, and with none both are empty strings, so the copy below
    // still gets text.
    const [opening = '', closing = opening] = [part[0]?.text, part.at(-1)?.text]
    return {
      accent: 'gold',
      from,
      to,
      lines: part.map(({ n, text }, place) => ({
        n,
        motion: n === to ? 'slam' : QUIET_MOTIONS[place % QUIET_MOTIONS.length],
        zone: 'lower',
        emphasis: [
          text.split(' ').reduce((longest, word) => (word.length > longest.length ? word : longest)),
        ],
      })),
      ...postWords({
        title: opening.split(' ').slice(0, 5).join(' '),
        caption: `${closing}. This is the part I keep singing to myself.`,
        story: `"${opening}" was the first line I wrote, and the rest of the song grew around it. Tell me where it finds you.`,
        tease: 'Sound on for this part.',
        tags: 'newmusic lyrics singersongwriter indie',
      }),
    }
  },
}

export const OWN_LINE: AnswerKind = {
  name: 'own line',
  fits: asksFor('accent', 'lines'),
  answer({ choose }) {
    const { lines, accent, ...copy } = choose(OWN_LINES)
    // A line can hold one starred stretch: `*4 a.m.*` gives ["4", "a.m."], but the greedy pattern
    // would join two stretches into one. A line without stars gets no emphasis.
    return {
      accent,
      lines: lines.map((line, place) => ({
        text: line.replaceAll('*', ''),
        motion: place === lines.length - 1 ? 'slam' : 'rise',
        zone: 'lower',
        emphasis: /\*(.+)\*/.exec(line)?.[1]?.split(' ') ?? [],
      })),
      ...postWords(copy),
    }
  },
}
