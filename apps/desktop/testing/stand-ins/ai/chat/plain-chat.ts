import { AGENT_SYSTEM_PROMPT } from '@vellora/records/agent/chat/agent-prompt.ts'
import type { ToolAnswer } from '@vellora/records/agent/tools/tool-answer.ts'
import { BUILD_AGAIN_CLOSE, BUILD_AGAIN_OPEN } from '@vellora/records/planning/build-again.ts'
import type { AnswerKind } from '../answers/answer-kind.ts'
import { ABOUT_LOOK } from '../answers/redo-route.ts'
import { movePost, whatIsComing, whatWaits } from './calendar-talk.ts'
import { type ChatTurn, chatTurn, jsonIn, mentions, pageOf } from './chat-prompt.ts'
import type { Conversation } from './conversation.ts'

const HELP_QUESTION = /^(?:how (?:do|does|can) |what is an? |what does |איך (?:אני|עושים|מתחילים) |מה זה )/i

/** What the stand-in can talk about, by words of the message. The first that fits answers. */
const TOPICS: readonly (readonly [RegExp, (turn: ChatTurn) => Promise<void>])[] = [
  [HELP_QUESTION, fromHelp],
  [/\b(?:move|reschedule|postpone)\b|הזז|תזיז|להזיז|העבר/i, movePost],
  [/\b(?:new|plan|make|create|start)\b.*\b(?:pipeline|launch film)|מסלול (?:תוכן )?חדש|תכנן/i, planPipeline],
  [/\bdoing\b|\bstats\b|numbers|\bviews\b|best post|מצב העמוד|מספרים|צפיות|ביצועים/i, howItGoes],
  [/approv|waiting|waits|אישור|מחכ/i, whatWaits],
  [/coming|this week|next week|calendar|scheduled|השבוע|לוח|מתוכנן/i, whatIsComing],
  [/pipelines|מסלולי/i, listPipelines],
  [/library|ספרי/i, listLibrary],
]

export const PLAIN_CHAT: AnswerKind = {
  name: 'chat',
  fits: ({ system }) => system === AGENT_SYSTEM_PROMPT,
  answer:
    ({ prompt }): Conversation =>
    async agent => {
      const turn = chatTurn(prompt, { ...agent, call: (...asked) => agent.call(...asked).then(answered) })
      try {
        await answerTo(turn)
      } catch (error) {
        if (!(error instanceof ToolProblem)) throw error
        await turn.say(error.message)
      }
    },
}

/** Ends the turn with the sentence that a tool gave for the Member. */
class ToolProblem extends Error {}

function answered(answer: ToolAnswer): ToolAnswer {
  if (answer.isError) throw new ToolProblem(/⟦(.*?)⟧/s.exec(answer.text)?.[1] ?? answer.text)
  return answer
}

function answerTo(turn: ChatTurn): Promise<void> {
  if (turn.prompt.includes(BUILD_AGAIN_OPEN)) return changeBuild(turn)
  if (turn.prompt.includes('it keeps needing them')) return fixPipeline(turn)
  return (TOPICS.find(([words]) => words.test(turn.message))?.[1] ?? admitStandIn)(turn)
}

export function changeBuild({ prompt, message, say, inLanguage }: ChatTurn): Promise<void> {
  if (ABOUT_LOOK.test(message) && prompt.includes('under "Change the look"')) {
    const chosen = inLanguage(
      'Keep the test Post, and choose that in the Recipe tab, under "Change the look".',
      'שמרו את פוסט הניסיון, ובחרו את זה בלשונית המתכון.',
    )
    return say(`${chosen} ${BUILD_AGAIN_OPEN}{}${BUILD_AGAIN_CLOSE}`)
  }
  const block = BUILD_AGAIN_OPEN + JSON.stringify({ change: message }) + BUILD_AGAIN_CLOSE
  return say(`${inLanguage('The next Build will take that in.', 'הבנייה הבאה תביא את זה בחשבון.')} ${block}`)
}

function admitStandIn({ say, inLanguage }: ChatTurn): Promise<void> {
  return say(
    inLanguage(
      'I am a stand-in for Claude, and nobody has written me an answer to that. You can ask me:\n\n- How is the Page doing?\n- What is coming this week?\n- What waits for my approval?\n- Move the next Post to Friday at 10:00\n- Plan a new Pipeline',
      'אני רק ממלא מקום של Claude, ואף אחד לא כתב לי תשובה לזה. אפשר לשאול אותי:\n\n- מה מצב העמוד?\n- מה מתוכנן השבוע?\n- מה מחכה לאישור שלי?\n- הזז את הפוסט הבא ליום שישי ב-10:00\n- תכנן מסלול תוכן חדש',
    ),
  )
}

async function howItGoes(turn: ChatTurn): Promise<void> {
  const { message, call, say, inLanguage } = turn
  const days = /week|\b7\b|שבוע/i.test(message) ? 7 : 28
  const { text } = await call('stats', { read: 'read_stats', page: await pageOf(turn), days })
  const posts = /Posts published: (\d+)/.exec(text)?.[1]
  const views = /^- Views: (\d\S*),/m.exec(text)?.[1]
  const best = /Best Post: ⟦(.*?)⟧/.exec(text)?.[1]
  const sentences = [
    inLanguage(
      `Posts that went out in the last ${days} days: **${posts}**.`,
      `פוסטים שיצאו ב-${days} הימים האחרונים: **${posts}**.`,
    ),
    views && inLanguage(`The Page had **${views}** views.`, `לעמוד היו **${views}** צפיות.`),
    best && inLanguage(`"${best}" did best.`, `"${best}" הצליח יותר מכולם.`),
  ]
  await say(sentences.filter(Boolean).join(' '))
}

async function listPipelines(turn: ChatTurn): Promise<void> {
  const { text } = await turn.call('pipelines', { read: 'read_pipelines', page: await pageOf(turn) })
  const pipelines: { name: string; goal: string }[] = jsonIn(text)?.pipelines ?? []
  const lead = turn.inLanguage(
    `Pipelines on this Page: **${pipelines.length}**.`,
    `מסלולי תוכן בעמוד: **${pipelines.length}**.`,
  )
  await turn.say([lead, '', ...pipelines.map(({ name, goal }) => `- **${name}** — ${goal}`)].join('\n'))
}

async function listLibrary(turn: ChatTurn): Promise<void> {
  const { text } = await turn.call('library', { read: 'read_library', page: await pageOf(turn) })
  const lines = [...text.matchAll(/^- Folder ⟦(.*?)⟧ .*?\): (\d+)/gm)].map(
    ([, name, files]) => `- **${name}**: ${files}`,
  )
  await turn.say(
    [
      turn.inLanguage('Files in each Folder of the Library:', 'הקבצים בכל תיקייה בספרייה:'),
      '',
      ...lines,
    ].join('\n'),
  )
}

async function fromHelp({ message, call, say, inLanguage }: ChatTurn): Promise<void> {
  const found = [...(await call('help', { search: message })).text.matchAll(/^- (\S+) \(.*$/gm)]
  const subject = message.replace(HELP_QUESTION, '').replace(/\?$/, '')
  const name = (found.find(([line]) => mentions(line, subject)) ?? found[0])?.[1]
  if (!name)
    return say(inLanguage("Vellora's Help has no answer to that yet.", 'בעזרה של Vellora עוד אין תשובה לזה.'))
  const entry = await call('help', { read: name })
  await say(entry.text.split('\n\n')[1] ?? entry.text)
}

async function planPipeline(turn: ChatTurn): Promise<void> {
  const { text } = await turn.call('ask_to_do', { action: 'make_pipeline', page: await pageOf(turn) })
  await turn.say(
    text.startsWith('Done')
      ? turn.inLanguage("Let's plan it together.", 'בוא נתכנן אותו יחד.')
      : turn.inLanguage('Nothing was planned.', 'לא תוכנן דבר.'),
  )
}

async function fixPipeline({ prompt, say, call, inLanguage }: ChatTurn): Promise<void> {
  const [, pipeline, page] = /\(pipeline ([\w-]+), page ([\w-]+)\)/.exec(prompt) ?? []
  const most = /the most common first: ([^;.]+)/.exec(prompt)?.[1]
  await say(
    inLanguage(
      `Most often: ${most}. A Lesson may stop that.`,
      'אותה תקלה חוזרת שוב ושוב. לקח יכול לעצור את זה.',
    ),
  )
  const text = inLanguage('Keep every line short and plain', 'לשמור על שורות קצרות ופשוטות')
  await call('ask_to_do', { action: 'edit_lessons', page, pipeline, set: { edit: 'add', text } })
}
