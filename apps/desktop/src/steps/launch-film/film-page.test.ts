/*
 * Checks where launchFilmPage puts the runtime in pages with a head, with only an html tag and
 * with neither, and that unusable film data leaves the page unchanged.
 */
import { expect, test } from 'vitest'
import { launchFilmPage } from './film-page.ts'

/**
 * The text would close a script element if left raw, and $' would paste in the rest of the page if
 * it reached a string replacement.
 */
const typed = [{ text: "</script>$'", start: 1, framesPerLetter: 1 }]
const plan = { bpm: 120, bars: 32, open: 0, fadeBars: 2, fps: 30, scenes: [], typed }
const pictures = [{ file: 'a.png', width: 1920, height: 1080 }]
const film = { shots: [{ id: 'one', screen: 'a.png', from: 0, to: 1 }] }

test.each([
  ['<html><HEAD lang="en"><title>x</title>', /^<html><HEAD lang="en"><style.*<\/script><title>/s],
  ['<html><header>', /^<html><head><style.*<\/head><header>$/s],
  ['<div>', /^<style.*<\/script><div>$/s],
])('the runtime comes first in %s, and no typed line can end its script', (html, expected) => {
  const page = launchFilmPage({ html, film, plan, pictures })
  expect(page.html).toMatch(expected)
  expect(page.html).toContain(String.raw`"\u003c/script>$'"`)
})

test('film data without a usable shot leaves the page as it is, and says so', () => {
  expect(launchFilmPage({ html: '<div>', film: { shots: [{ id: 'one' }] }, plan, pictures })).toEqual({
    html: '<div>',
    problems: [expect.stringContaining('has no shot')],
    runtime: false,
  })
})
