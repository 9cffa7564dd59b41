/*
 * Gives a ready-made bakery story when a schema asks for a quote, a look and a title. One entry is
 * chosen from the list, its quote and title are returned as they stand, and its look goes through
 * choiceOf together with the schema.
 */
import { type AnswerKind, asksFor, choiceOf } from './answer-kind.ts'

/**
 * The Hebrew entry has no suits pattern, so code that reads this list must accept an entry without
 * one.
 */
const STORIES = [
  {
    quote: 'The rye just came out. It is still crackling.',
    look: 'clay',
    title: 'The rye is out',
    suits: /warm|fresh|now/i,
  },
  {
    quote: 'Cardamom buns at ten. Last week they lasted until twenty past.',
    look: 'paper',
    title: 'Cardamom buns at ten',
    suits: /shelf|sweet|bun/i,
  },
  {
    quote: 'Rain outside. Warm sourdough inside. You know what to do.',
    look: 'midnight',
    title: 'A loaf for a rainy day',
    suits: /warm|rain/i,
  },
  {
    quote: 'Slow down. The good part of the day is not going anywhere.',
    look: 'forest',
    title: 'Slow down',
    suits: /slow|calm|garden/i,
  },
  {
    quote: 'Six loaves left, and one of them is yours.',
    look: 'dusk',
    title: 'The last six loaves',
    suits: /shelf|evening|last/i,
  },
  { quote: 'החלות יצאו מהתנור. בואו כשהן עוד חמות.', look: 'clay', title: 'החלות יצאו' },
]

export const STORY: AnswerKind = {
  name: 'story',
  fits: asksFor('quote', 'look', 'title'),
  answer({ schema, choose }) {
    const { quote, look, title } = choose(STORIES)
    return { quote, look: choiceOf(schema, 'look', look), title }
  },
}
