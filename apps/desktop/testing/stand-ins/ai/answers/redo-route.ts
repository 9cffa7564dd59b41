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
    if (NEEDS_NEW_CODE.test(note)) {
      return {
        step: CHANGE_THE_RECIPE,
        why: 'The Recipe would need a step that can draw that.',
        everyPost: false,
      }
    }
    if (ABOUT_LOOK.test(note) && prompt.includes('under "Change the look"')) {
      return {
        step: CHANGE_THE_RECIPE,
        why: 'That is chosen in the Recipe, under "Change the look".',
        everyPost: false,
      }
    }
    if (ABOUT_READING.test(note) && prompt.includes(HOW_WORDS_ARE_READ)) {
      return { step: CHANGE_THE_RECIPE, why: 'The Recipe needs another voice.', everyPost: false }
    }
    const choices = [fieldsOf(propertiesOf(schema).step).enum].flat().map(String)
    const step = choices.findLast(id => note.toLowerCase().includes(id)) ?? choices[0]
    return {
      step,
      why: 'That step chooses what the note asks to change.',
      everyPost: FOR_EVERY_POST.test(note),
    }
  },
}
