/*
 * Plays the four answers behind a storybook Post: idea, script, shots and layout. Nothing is
 * remembered between them, so each reads the prompt to find out which story is being told: the
 * script looks for an idea, the shots for a quote or a spoken sentence, and the layout for the
 * places that the shots wrote. Quotes and ideas found in a prompt also rule stories out, which
 * keeps a story from being repeated while others are left.
 */
import { splitSentences } from '@vellora/examples/storybook/writer-rules.ts'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { CHIMNEY, FLAME, LAKE, type Spot, sceneOf } from '../../paid-tools/storybook-scene.ts'
import { type AnswerKind, asksFor, choiceOf, propertiesOf } from './answer-kind.ts'
import { postWords } from './post-words.ts'
import { RETELLINGS } from './storybook-retellings.ts'
import { type Beat, STORIES, type Story } from './storybook-stories.ts'

const CAMERAS = ['push', 'drift_left', 'push', 'drift_right']
/** Asked for at most so many words, it tells only the core of a story. */
const SHORT_WORDS = 90
const LOWER_HALF = { x: 0, y: 0.45, w: 1, h: 0.55 }

export const STORYBOOK_IDEA: AnswerKind = {
  name: 'storybook idea',
  fits: asksFor('lane', 'theme', 'mood', 'idea'),
  answer({ schema, prompt, choose }) {
    // Only the first item of that list is taken, up to the end of its line, and it wins over the
    // ideas of the stories.
    const waiting = /first first:\n\s*- (.+)/.exec(prompt)?.[1]
    return {
      lane: choiceOf(schema, 'lane', 'forest'),
      theme: choiceOf(schema, 'theme', 'kindness nobody sees'),
      mood: choiceOf(schema, 'mood', 'warm'),
      idea: waiting ?? choose(unless(({ idea }) => prompt.includes(idea))).idea,
    }
  },
}

export const STORYBOOK_SCRIPT: AnswerKind = {
  name: 'storybook script',
  fits: asksFor('quote', 'author', 'hook', 'script'),
  answer({ prompt, choose }) {
    const fresh = unless(({ quote }) => prompt.includes(quote))
    // A story whose quote is already in the prompt is gone from this list, even if the prompt asks
    // for its idea; then another one is chosen.
    const story = fresh.find(({ idea }) => prompt.includes(idea)) ?? choose(fresh)
    const { quote, author, source, subject, beats } = story
    // Without that phrase in the prompt this is Number(undefined), which is NaN, and a comparison
    // with NaN is false, so the full story is told.
    const isShort = Number(/to (\d+) words in all/.exec(prompt)?.[1]) <= SHORT_WORDS
    const script = beats.flatMap(({ says, isCore }) => (isCore || !isShort ? says : [])).join(' ')
    return {
      quote,
      author,
      source,
      subject,
      hook: splitSentences(script)[0],
      script,
      key_words: story.keyWords.split(' ').filter(word => script.toLowerCase().includes(word)),
      key_word: story.keyWord,
      youtube_description: `${author}: "${quote}"\n\n${story.story}`,
      ...postWords(story),
    }
  },
}

/** A line that no story has, since a Member wrote it, gets the shot of the story's next beat. */
export const STORYBOOK_SHOTS: AnswerKind = {
  name: 'storybook visual script',
  fits: ({ schema }) => shotsHave(schema, 'place'),
  answer({ prompt }) {
    // Retellings are tried first, by quote. They share their other beats with the original, so a
    // search by sentence would find the original instead and lose the new moral.
    const { world, beats, other } =
      RETELLINGS.find(({ quote }) => prompt.includes(quote)) ??
      STORIES.find(story => story.beats.some(({ says }) => prompt.includes(says))) ??
      STORIES[0]
    const shots: { beat: Beat; lines: number[] }[] = []
    for (const [, line, sentence = ''] of prompt.matchAll(/^(\d+)\. \[[\d.]+s\] (.+)$/gm)) {
      // With three shots made so far, an unknown sentence gets beats[3]; the remainder starts over
      // after the last beat.
      const beat = beats.find(({ says }) => says.includes(sentence)) ?? beats[shots.length % beats.length]
      // Neighbouring lines of one beat join the same shot. A beat that returns after another one
      // opens a new shot.
      if (beat && shots.at(-1)?.beat !== beat) shots.push({ beat, lines: [] })
      shots.at(-1)?.lines.push(Number(line))
    }
    return {
      world,
      shots: shots.map(({ beat: { says, place, poses, life }, lines }, index) => ({
        lines,
        place: `${place}. Open ground in front, and a wide calm sky above.`,
        figures: poses.map((pose, who) => ({ ...(who === 0 ? { role: 'the hero' } : other), pose })),
        why: says,
        life: life.map(kind => ({ kind, where: 'where the painting has it' })),
        camera: CAMERAS[index % CAMERAS.length],
      })),
    }
  },
}

export const STORYBOOK_LAYOUT: AnswerKind = {
  name: 'storybook layout',
  fits: ({ schema }) => shotsHave(schema, 'caption_y'),
  answer: ({ prompt }) => ({
    shots: Array.from(prompt.matchAll(/^(\d+)\. ".* \| place: (.*) \| figures: /gm), ([, n, place = '']) => ({
      n: Number(n),
      life: lifeIn(place),
      caption_y: 0.3,
      cover: [],
    })),
  }),
}

/** The stories that are not ruled out, else such retellings, else all the stories. */
function unless(isRuledOut: (story: Story) => boolean): readonly Story[] {
  const left = [STORIES, RETELLINGS].map(stories => stories.filter(story => !isRuledOut(story)))
  return left.find(stories => stories.length > 0) ?? STORIES
}

/**
 * Both the shots and the layout schema have a list named shots, so a field of its items has to
 * tell them apart.
 */
function shotsHave(schema: unknown, field: string): boolean {
  return Object.hasOwn(propertiesOf(fieldsOf(propertiesOf(schema).shots).items), field)
}

/** Where each kind would go in this painting. The step passes over the kinds that its shot does not have. */
function lifeIn(place: string) {
  const { cottage, lantern } = sceneOf(place).things
  const at = (thing: Spot, part: Spot) => ({ x: thing.x + part.x, y: thing.y + part.y })
  return [
    ...(cottage ? [{ kind: 'smoke', ...at(cottage, CHIMNEY) }] : []),
    ...(lantern ? [{ kind: 'glow', ...at(lantern, FLAME), w: 0.11 }] : []),
    { kind: 'shimmer', ...LAKE },
    { kind: 'mist', y: 0.6 },
    { kind: 'birds', y: 0.07, h: 0.07 },
    ...['snow', 'rain', 'petals', 'leaves'].map(kind => ({ kind, ...LOWER_HALF })),
  ]
}
