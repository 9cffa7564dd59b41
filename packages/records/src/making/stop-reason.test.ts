import { expect, test } from 'vitest'
import { addWords, spokenIn } from '../core/words.ts'
import {
  isMakingStoppedLine,
  makingStoppedLine,
  sayMakingStoppedLine,
  stopReasonOf,
  stopReasonWords,
  whyInLanguage,
} from './stop-reason.ts'

test.each([
  ['Higgsfield answered 402 Payment Required.', 'credits', 'Higgsfield'],
  ['Sign in to Claude Code again (start "claude" and use /login) and make again.', 'ai_signed_out', 'Claude'],
  ['The Credit cap of 80 is reached.', 'credit_cap', undefined],
  ['The key was refused.', 'key', undefined],
  ['The key is here. The file was refused.', 'other', undefined],
  ['The request timed out', 'timeout', undefined],
  ['Higgsfield did not answer in time', 'timeout', 'Higgsfield'],
  ['Higgsfield did not answer', 'network', 'Higgsfield'],
  ['The file is missing from this computer', 'other', undefined],
  ['The file is missing', 'footage', undefined],
  ['The clip is missing from this computer', 'footage', undefined],
  ['We had to slow down', 'other', undefined],
  ['Please slow down', 'rate_limit', undefined],
])('"%s" is a stop of kind %s', (reason, kind, tool) => {
  expect(stopReasonOf(reason)).toEqual(tool ? { kind, tool } : { kind })
})

test('a reason that only a programmer reads is not shown', () => {
  expect(stopReasonWords('The Credit cap of 80 is reached.')).toBe('The Credit cap of 80 is reached.')
  expect(stopReasonWords('HIGGSFIELD_CAP: Credit cap of 80')).toMatch(
    /^The Pipeline's Credit cap was reached/,
  )
  expect(stopReasonWords('Cannot read "id" of undefined')).toMatch(/^This step did not work/)
  expect(whyInLanguage('Sign in to Codex again ("codex login") and make again.')).toMatch(
    /^Codex is signed out/,
  )
})

test('the line of a stop fits a Notification, whatever the step is called', () => {
  const line = makingStoppedLine('Step '.repeat(90), 'It broke here. '.repeat(40))
  expect(line.length).toBeLessThanOrEqual(300)
  expect(line).toMatch(/: It broke here\..*\.$/)
  expect(makingStoppedLine('Voice', '')).toBe('Making stopped at Voice: The step did not say why.')
})

test('the English line is said again in another language, and only that', () => {
  addWords('he', { 'Making stopped at {step}': 'ההכנה נעצרה בשלב ״{step}״' })
  const line = 'Making stopped at Voice: part one: ElevenLabs timed out.'
  expect(sayMakingStoppedLine(line)).toBe(line)
  spokenIn('he', () => {
    expect(sayMakingStoppedLine(line)).toBe(
      'ההכנה נעצרה בשלב ״Voice״: ElevenLabs took too long to answer. Try again: it usually works the next time.',
    )
    expect(isMakingStoppedLine('ההכנה נעצרה בשלב ״קול״: אין קרדיטים')).toBe(true)
    expect(isMakingStoppedLine('Instagram was disconnected.')).toBe(false)
  })
})

test('a reason that was filled in English is said in Hebrew, unless half of it would stay English', () => {
  addWords('he', {
    'There is no room left on this computer to keep {name}.': 'אין במחשב מקום ל{name}.',
    'Step "{id}"': 'שלב ״{id}״',
    'The product lies in its own network.': 'המוצר נמצא ברשת משלו.',
    'Use a JPEG.': 'השתמשו בקובץ JPEG.',
    'The check found {things} still wrong. {more}': 'הבדיקה מצאה תקלות.',
  })
  spokenIn('he', () => {
    expect(stopReasonWords('There is no room left on this computer to keep FFmpeg.')).toBe(
      'אין במחשב מקום ל-FFmpeg.',
    )
    // "network" alone would tell of a lost connection.
    expect(stopReasonWords('The product lies in its own network.')).toBe('המוצר נמצא ברשת משלו.')
    expect(stopReasonWords('Use a JPEG.')).toBe('השתמשו בקובץ JPEG.')
    expect(stopReasonWords('Step "video": the film has no beats.')).toMatch(/^This step did not work/)
    expect(stopReasonWords('The check found 2 things still wrong. See rounds.json.')).toBe(
      'הבדיקה מצאה תקלות.',
    )
  })
})
