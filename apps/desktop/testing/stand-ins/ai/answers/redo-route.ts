/*
 * Answers a note about a finished Post by matching words, where the app would expect a model to
 * choose the step to redo. The note is cut into wishes, and whyNoStep gives a reason for each one
 * that no step can grant. When every wish has a reason, the answer is to change the Recipe;
 * otherwise it names a step from the schema and carries the first reason along in notDone.
 */
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { CHANGE_THE_RECIPE, HOW_WORDS_ARE_READ } from '@vellora/records/making/redo/redo-route.ts'
import { type AnswerKind, asksFor, propertiesOf } from './answer-kind.ts'

const NEEDS_NEW_CODE = /confetti|animation|transition|effect|layout|אנימציה|אפקט/i
/** What the settings of some Recipes decide, and then no step. */
export const ABOUT_LOOK = /colou?r|font|lower|higher|צבע|גופן/i
const ABOUT_READING = /(calm|warm|slow|another).*voice|קול.*(רגוע|חם|איטי|אחר)/i
const FOR_EVERY_POST = /always|never|every post|from now on|תמיד|אף פעם/i

/** A note goes to the latest step that it names, else to the first step, which writes the words. */
export const REDO_ROUTE: AnswerKind = {
  name: 'redo route',
  fits: asksFor('step', 'why', 'everyPost'),
  answer({ prompt, schema }) {
    const note = prompt.split('"""')[1] ?? ''
    const wishes = note.split(', and ').map(wish => whyNoStep(wish, prompt))
    const notDone = wishes.find(why => why !== undefined)
    // "Shorter title, and add confetti" yields undefined and one reason, so it does not stop here:
    // a step is chosen and the confetti is reported as not done.
    if (notDone !== undefined && !wishes.includes(undefined))
      return { step: CHANGE_THE_RECIPE, why: notDone, everyPost: false }
    const choices = [fieldsOf(propertiesOf(schema).step).enum].flat().map(String)
    // The ids are looked for in the lowercased note, so an id with a capital letter would never
    // match.
    const step = choices.findLast(id => note.toLowerCase().includes(id)) ?? choices[0]
    return {
      step,
      why: 'That step chooses what the note asks to change.',
      notDone: notDone === undefined ? [] : [notDone],
      everyPost: FOR_EVERY_POST.test(note),
    }
  },
}

function whyNoStep(wish: string, prompt: string): string | undefined {
  if (NEEDS_NEW_CODE.test(wish)) return 'The Recipe would need a step that can draw that.'
  if (ABOUT_LOOK.test(wish) && prompt.includes('under "Change the look"'))
    return 'That is chosen in the Recipe, under "Change the look".'
  if (ABOUT_READING.test(wish) && prompt.includes(HOW_WORDS_ARE_READ))
    return 'The Recipe needs another voice.'
  return undefined
}
