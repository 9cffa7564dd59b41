/*
 * Checks which Latin text may stand in a Hebrew sentence, and that quoted English is set apart
 * there.
 */
import { expect, test } from 'vitest'
import { spokenIn } from '../core/words.ts'
import { isolateQuoted, readsInLanguage } from './said-in-language.ts'

test.each([
  ['הקובץ "clip one" נפתח', true],
  ['הקול של ElevenLabs ב-voice.mp3', true],
  ['נאמר ”yes“ פעמיים', true],
  ['״bye״ נשמע כמו ״buy״', true],
  ['elevenlabs לא עונה', false],
  ['סיבה: {reason}', false],
])('in Hebrew "%s" reads: %s', (text, reads) => {
  expect(spokenIn('he', () => readsInLanguage(text))).toBe(reads)
})

test('quoted English is set apart once, and only inside Hebrew', () => {
  const text = 'המילים "sea", \u2068“sky”\u2069 ו"ים"'
  // The second quote already has its marks and must not get them twice; the third holds no Latin
  // letters.
  expect(isolateQuoted(text)).toBe(text)
  expect(spokenIn('he', () => isolateQuoted(text))).toBe('המילים \u2068"sea"\u2069, \u2068“sky”\u2069 ו"ים"')
})
