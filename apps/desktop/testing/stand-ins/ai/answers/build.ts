/*
 * Answers two questions about a Build: whether a try looks right, and what a requested change
 * touches. Both answers are worked out from the prompt's text with patterns, so they depend on how
 * its lines are laid out. The look returns a value for a schema, while the change returns JSON
 * between two markers.
 */
import { CHANGE_CLOSE, CHANGE_OPEN } from '@vellora/records/builds/build-change-question.ts'
import { type AnswerKind, asksFor } from './answer-kind.ts'
import { ABOUT_LOOK } from './redo-route.ts'

const FAILED = {
  point: 'words',
  problem: 'The last line promises something that the Post does not keep.',
  fix: 'End on a line that is true as it stands.',
  he: { problem: 'השורה האחרונה מבטיחה משהו שהפוסט לא מקיים.' },
}

const NEEDS_NEW_CODE = /confetti|3d|קונפטי/i
const ABOUT_WORDS = /word|line|text|say|מיל|שורה|טקסט/i
const WORDS_PART = /word|line|text|caption/i

/** The Look at a Build's try. Asked to fail a Check, it fails the first words on screen. */
export const BUILD_LOOK: AnswerKind = {
  name: 'build look',
  fits: asksFor('findings', 'summary'),
  answer({ prompt, failsCheck }) {
    if (!failsCheck)
      return { findings: [], summary: 'The draft shows what was asked, and its words are whole.' }
    // Takes the name from the first line such as `- "hook": words, ...`, which gives `hook`.
    // Without such a line, the finding carries no `part`.
    const part = /^- "([^"]+)": words,/m.exec(prompt)?.[1]
    return { findings: [{ ...FAILED, ...(part && { part }) }], summary: FAILED.problem }
  },
}

const ABOUT_RECIPE = /second|short|long|colou?r|שניות|צבע/i

/** A change that speaks of words is about the Parts that show them; any other is about the whole Post. */
export const CHANGE_ROUTE: AnswerKind = {
  name: 'change route',
  fits: ({ schema, prompt }) => !schema && prompt.includes(`nothing else: ${CHANGE_OPEN}`),
  answer({ prompt }) {
    const change = /^The change: (.*)$/m.exec(prompt)?.[1] ?? ''
    // Both tests must pass: "Fix the last line" speaks of words, so a Part listed as `- end:
    // caption` gives `["end"]`. A change about anything else leaves the list empty.
    const parts = Array.from(prompt.matchAll(/^- (\S+): .*$/gm))
      .filter(([line]) => ABOUT_WORDS.test(change) && WORDS_PART.test(line))
      .map(([, id]) => id)
    // The first reason that holds wins, and any reason outranks both other answers below.
    const why =
      (NEEDS_NEW_CODE.test(change) && 'No step of this Post can draw that.') ||
      (ABOUT_LOOK.test(change) &&
        prompt.includes('under "Change the look"') &&
        'How the captions look and where they stand is chosen in the Recipe, under Look.')
    // Composing again is answered only if the prompt itself offers `{"recipe": true}`.
    const isComposedAgain = ABOUT_RECIPE.test(change) && prompt.includes('{"recipe": true}')
    const answer = why ? { cannot: true, why } : isComposedAgain ? { recipe: true } : { parts }
    return CHANGE_OPEN + JSON.stringify(answer) + CHANGE_CLOSE
  },
}
