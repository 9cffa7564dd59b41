/*
 * Builds the request that has an AI choose a reel's lane, theme, mood and idea, and turns the
 * answer into a brief. The calendar, with any rotation applied, and the past briefs decide what is
 * allowed, and that one result feeds both the prompt's lists and the enums of the schema. The
 * prompt's places are filled first, then the idea rule is ensured, and last the notes on stats and
 * past ideas go in before the reply instruction. The finishing function works on the same
 * calendar, so look, voice and family come from there and not from the AI.
 */
import { fieldsOf, isNotBlank, isRecord, typedText } from '@vellora/records/core/parsed.ts'
import { choiceField, closedObject } from '@vellora/records/recipes/answer-fields.ts'
import { type StepSchema, withFilledText } from '@vellora/records/recipes/answer-schema.ts'
import { type IdeaStats, ideaStatsLine } from '@vellora/records/stats/idea-stats.ts'
import { formatLikePython } from '../prompt-filling.ts'
import {
  allowedStories,
  familyOf,
  readStoryCalendar,
  type StoryCalendar,
  type ThemeRotation,
  withRotation,
} from './story-calendar.ts'
import { newest, type PastBrief, type StoryMemory } from './story-memory.ts'
import { listed, type PreparedTextStep, type Settings, usableSetting } from './text-step-settings.ts'

/**
 * Single braces are places that placesOf fills; the doubled ones around the JSON example come out
 * as single braces. The words "never empty" near the end keep withIdea from adding its own
 * sentence, and the line starting "Reply with only" is where beforeReply puts the notes.
 */
export const IDEA_PROMPT = `You choose what a Page's reel for today is about: its lane, its theme and its mood. The reel is a short narrated picture story that leaves the viewer with one small lesson about living.

The Idea list comes first. When an idea waits, today's reel is built on the first one: choose the lane, theme and mood that suit it. When none waits, choose freely and think of an idea of your own: one person, one ordinary moment, and what it shows. For example: "A man keeps setting two cups out every morning, and one day a neighbour knocks and drinks from the second."

The ideas that wait, first first:
{ideas}

The lanes you may choose (the last reel's lane is left out, so that no lane comes twice in a row):
{lanes}

The themes you may choose ({resting}):
{themes}

The moods you may choose:
{moods}

The last reels, newest last:
{last}

Reply with only a JSON object, no code fence:
{{"lane": "one of the lanes above, by its name", "theme": "one of the themes above, as written", "mood": "one of the moods above", "idea": "what the reel is about in one or two plain sentences, never empty: the waiting idea copied exactly as written or, if none was waiting, your own idea that suits the lane, theme and mood"}}`

const PAST_IDEAS_SHOWN = 300
/**
 * The leading blank line is part of the match, so the same words in the middle of a paragraph do
 * not count.
 */
const REPLY_INSTRUCTION = '\n\nReply with only'

/** What older prompts asked for, and what is asked in its place. */
const IDEA_WAS_EMPTY = 'or empty if none was waiting'
const IDEA_NOT_EMPTY = 'or if none was waiting, your own idea that suits the lane, theme and mood'

/** The form of the Example's answer. */
export function ideaSchema({ lanes, themes, moods }: StoryCalendar): StepSchema {
  // Lists every lane and theme of the calendar; narrowed later cuts these two down to what is
  // allowed on the day.
  return closedObject({
    lane: choiceField([...lanes.keys()]),
    theme: choiceField(themes),
    mood: choiceField(moods),
    idea: { type: 'string', minLength: 1 },
  })
}

/** Prepares the step that chooses what a reel is about, so that it does not repeat the past ones. */
export function prepareIdeaStep(
  prompt: string,
  settings: Settings,
  memory: StoryMemory,
  rotation?: ThemeRotation,
): PreparedTextStep {
  // The rotation goes in before anything is read from the calendar, so that the choice, the
  // wording and the family lookup agree.
  const calendar = withRotation(readStoryCalendar(settings), rotation)
  const schema = usableSetting(settings)('schema', isRecord, 'the shape of the answer')
  const allowed = allowedStories(calendar, memory.briefs)
  const notes = [...statsNote(memory.stats), ...pastIdeasNote(memory.briefs)]
  // Notes are added only after the filling, so braces in a Post's title or a past idea are not
  // taken for places.
  const filled = withIdea(formatLikePython(prompt, placesOf(calendar, allowed, memory)))
  // Each note lands directly before the reply instruction, so a later note stands below an earlier
  // one: stats first, then past ideas.
  return {
    prompt: notes.reduce(beforeReply, filled),
    schema: narrowed(schema, allowed),
    // Checks against the whole calendar and not against what was allowed, so a brief with a
    // resting lane still goes through.
    finish: answer => briefOf(answer, calendar),
  }
}

function placesOf(
  calendar: StoryCalendar,
  { lanes, themes }: ReturnType<typeof allowedStories>,
  { ideas, briefs }: StoryMemory,
) {
  const { cooldown, families, familyCooldown, moods } = calendar
  const lookOf = (lane: string) => calendar.lanes.get(lane)?.look ?? ''
  return {
    ideas: listed(ideas, 'none'),
    lanes: listed(
      lanes.map(lane => `${lane}: ${lookOf(lane)}`),
      'none',
    ),
    cooldown,
    resting: families
      ? `the themes of the last ${cooldown} reels, and the families of the last ${familyCooldown}, are left out`
      : `the themes of the last ${cooldown} reels are left out`,
    themes: themes.join(', '),
    moods: moods.join(', '),
    last: listed(
      newest(briefs, cooldown).map(({ lane, theme }) => `${lane}: ${theme}`),
      'none',
    ),
  }
}

/** Makes a prompt ask for an idea even when none waits; older ones did not. */
function withIdea(prompt: string): string {
  // Replaces the first occurrence only. The new words do not contain "never empty", so such a
  // prompt still gets the closing sentence below unless it says so elsewhere.
  const asked = prompt.replace(IDEA_WAS_EMPTY, IDEA_NOT_EMPTY)
  return /never empty/i.test(asked)
    ? asked
    : `${asked}\n\nThe "idea" is never empty: when no idea is waiting, think of your own that suits the lane, theme and mood.`
}

function statsNote(stats: IdeaStats | undefined): readonly string[] {
  // One Post in either list is enough for a note; the other heading then stands over an empty
  // list.
  if (!stats || stats.best.length + stats.worst.length === 0) return []
  const lines = (posts: IdeaStats['best']) => posts.map(post => `  - ${ideaStatsLine(post)}`)
  return [
    [
      `How this Pipeline's Posts did, by Engagement rate, over the last ${stats.days} days (a Post that is still counting is left out: its numbers are not final):`,
      'Best:',
      ...lines(stats.best),
      'Worst:',
      ...lines(stats.worst),
      'Lean toward what the best Posts are about and away from what the worst are about. A waiting idea still comes first and is used as written: this only helps you choose the lane, theme and mood, and an idea of your own.',
    ].join('\n'),
  ]
}

function pastIdeasNote(briefs: readonly PastBrief[]): readonly string[] {
  // Briefs without an idea are dropped before the newest are taken, so they use up none of the 300
  // places.
  const ideas = briefs.flatMap(({ idea }) => (isNotBlank(idea) ? [idea.trim()] : []))
  if (ideas.length === 0) return []
  return [
    `What the past reels were about, newest last. Today's reel teaches a lesson none of them taught: a new idea, not one of these said another way. A waiting idea is still used as written.\n${listed(newest(ideas, PAST_IDEAS_SHOWN), 'none')}`,
  ]
}

/** Puts a note into a prompt, before the instruction on how to reply, which has to come last. */
function beforeReply(prompt: string, note: string): string {
  const reply = prompt.indexOf(REPLY_INSTRUCTION)
  // Without the instruction the note goes to the very end. With it, "A\n\nReply with only x" and
  // note N give "A\n\nN\n\nReply with only x".
  const end = reply < 0 ? prompt.length : reply
  return `${prompt.slice(0, end)}\n\n${note}${prompt.slice(end)}`
}

/**
 * Mood and idea keep their stored rules, since only lanes and themes rest between reels.
 */
function narrowed(schema: Settings, { lanes, themes }: ReturnType<typeof allowedStories>): StepSchema {
  const properties = fieldsOf(schema.properties)
  const oneOf = (name: string, values: readonly string[]) => {
    const { [name]: stored } = properties
    // The enum comes last, so it replaces a stored list while the field's other rules stay. A
    // field that is not an object becomes a plain string with the enum.
    return { ...(isRecord(stored) ? stored : { type: 'string' }), enum: values }
  }
  return withFilledText({
    ...schema,
    properties: { ...properties, lane: oneOf('lane', lanes), theme: oneOf('theme', themes) },
  })
}

function briefOf(answer: unknown, calendar: StoryCalendar): Settings {
  // A brief that a person changed still has the family of its old theme.
  const { family: _, ...answered } = fieldsOf(answer)
  // A lane must be known, because look and voice hang on it. A theme need not be: an unknown one
  // just gives a brief without a family.
  const chosen = calendar.lanes.get(typedText(answered.lane))
  if (!chosen) throw new Error('got an answer with a lane that is not in the calendar.')
  const family = familyOf(calendar, typedText(answered.theme))
  return {
    ...answered,
    look: chosen.look,
    voice: chosen.voice,
    ...(family !== undefined && { family }),
  }
}
