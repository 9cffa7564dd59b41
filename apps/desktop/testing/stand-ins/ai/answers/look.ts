import { type AnswerKind, asksFor, propertiesOf } from './answer-kind.ts'

const FAILED = {
  pass: false,
  owner: 'script',
  point: 'words',
  where: 'picture 1',
  problem: 'The words promise something that the Post does not keep.',
  fix: 'Choose a line that is true as it stands.',
  he: { problem: 'המילים מבטיחות משהו שהפוסט לא מקיים.' },
}

/** The verdicts on a Post's pictures or frames. Asked to fail a Check, it fails the last point, which is about words. */
export const LOOK: AnswerKind = {
  name: 'look',
  fits: asksFor('checks', 'summary'),
  answer({ schema, failsCheck }) {
    const points = Object.keys(propertiesOf(propertiesOf(schema).checks))
    const verdictOf = (point: string) => (failsCheck && point === points.at(-1) ? FAILED : { pass: true })
    return {
      checks: Object.fromEntries(points.map(point => [point, verdictOf(point)])),
      summary: failsCheck ? FAILED.problem : 'The words are whole, easy to read, and fit the Pipeline.',
    }
  },
}
