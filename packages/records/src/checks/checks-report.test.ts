import { expect, test } from 'vitest'
import { checkOutcome, checksReport, type Finding } from './checks.ts'
import { parseChecksReport } from './checks-report.ts'
import { megabytes, places, seconds } from './words/shown-values.ts'

const fixIn = { layout: 'place', timings: 'align' }
const finding: Finding = { owner: 'timings', problem: 'A word is late', he: undefined, fix: 'Time it again.' }
const noted: Finding = { ...finding, kind: 'worth-knowing', where: 'shot 2', he: { problem: 'מילה מאחרת' } }
const failed = { check: 3, name: 'Sound', passed: false, problems: [{ step: 'a', problem: 'b', fix: 'c' }] }
const passed = { check: 1, name: 'Plan', passed: true, problems: [] }

test('must-fix findings fail a Check and go to the steps that mend them; the others are noted', () => {
  const findings: Finding[] = [finding, { ...finding, owner: 'plates', repaint: ['p1'] }, noted]
  expect(checkOutcome(3, findings, fixIn)).toEqual({
    check: 3,
    name: 'Sound and captions',
    passed: false,
    problems: [
      { step: 'align', problem: 'A word is late', fix: 'Time it again.', rerun: true },
      { step: 'place', problem: 'A word is late', fix: 'Time it again.', repaint: ['p1'] },
    ],
    notes: ['A word is late. (shot 2)'],
    notesHe: [{ of: 'A word is late', problem: 'מילה מאחרת' }],
  })
  expect(checkOutcome(3, [noted], fixIn).passed).toBe(true)
})

test('one long note leaves the others their Hebrew', () => {
  const long = { ...noted, problem: 'a'.repeat(1001) }
  const report = checksReport([checkOutcome(2, [long, noted], fixIn)], [{ check: 1, why: 'No plan.' }], [0.5])
  expect(report.checks[0]).toMatchObject({ notes: [{}, {}], notesHe: [{ of: 'A word is late' }] })
  expect(parseChecksReport(JSON.parse(JSON.stringify(report)))).toEqual({ ok: true, value: report })
})

test('what a report has too much is dropped, and it still reads', () => {
  const problem = { step: 'a', problem: 'b', fix: 'c' }
  const odd = { ...problem, rerun: 'yes', repaint: [], he: { problem: ' ' }, point: 'none' }
  const notesHe = [{ of: 'x', problem: 'y' }, { of: 'x' }]
  const read = parseChecksReport({
    passed: false,
    checks: [{ ...failed, problems: [odd], notes: ['x', ' ', 1], notesHe }],
    shots: [1, -1],
  })
  expect(read).toEqual({
    ok: true,
    value: { passed: false, checks: [{ ...failed, problems: [problem], notes: ['x'] }] },
  })
})

test.each<[object, string[]]>([
  [{ checks: [] }, ['The report has no Checks in it.']],
  [
    { passed: false, checks: [{ ...failed, passed: true }, { ...passed, passed: false }, { check: 0 }] },
    [
      'Check 1 of the report says it passed and has problems.',
      'Check 2 of the report says it failed and has no problems.',
      'Check 3 of the report is not ( check, name, passed, problems ).',
    ],
  ],
  [
    { checks: [passed, passed, { ...failed, problems: [{ step: '', problem: 'b', fix: 'c' }] }] },
    [
      'Check 2 of the report repeats Check 1.',
      'Check 3 of the report has a problem that is not ( step, problem, fix ).',
    ],
  ],
  [{ passed: true, checks: [failed] }, ["The report's top line does not agree with its Checks."]],
  [
    {
      passed: false,
      checks: [failed],
      notRun: [
        { check: 3, why: 'a' },
        { check: 6, why: 'a' },
      ],
    },
    [
      'Check 3 is in the report twice, as run and as not run.',
      'A Check the report says was not run is not { check, why }.',
    ],
  ],
])('the report %j is refused', (report, problems) => {
  expect(parseChecksReport(report)).toEqual({ ok: false, problems })
})

test('a value is shown so exactly that it differs from its limit', () => {
  expect([seconds(2), seconds(2.04, 1, 2), seconds(2.001, 2), seconds(1.96, 3)]).toEqual([
    '2 s',
    '2.04 s',
    '2.001 s',
    '2 s',
  ])
  expect(megabytes(60.004 * 1024 * 1024, 60)).toBe('60.004 MB')
  expect(places([...'abcdefgh'])).toBe('a, b, c, d, e, f and 2 more')
})
