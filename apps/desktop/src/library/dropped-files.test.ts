import { mkdirSync, mkdtempSync, realpathSync, rmSync, symlinkSync, writeFileSync } from 'node:fs'
import { opendir } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { dirname, join, relative, sep } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { NO_LINKS } from '../../testing/system-gaps.ts'
import { checkDroppedFiles } from './dropped-files.ts'
import { macRefusalLine } from './mac-refusal.ts'

const refusal = (code: string) => Object.assign(new Error('not permitted'), { code })

function disk(...files: readonly string[]) {
  const root = realpathSync(mkdtempSync(join(tmpdir(), 'vellora-drop-')))
  onTestFinished(() => rmSync(root, { recursive: true }))
  const at = (path: string) => join(root, path)
  for (const file of files) {
    mkdirSync(dirname(at(file)), { recursive: true })
    writeFileSync(at(file), 'x')
  }
  async function drop(...paths: readonly string[]) {
    const result = await checkDroppedFiles(paths.map(at), [at('home/data'), at('missing')], {
      opendir: path => (path.endsWith('locked') ? Promise.reject(refusal('EACCES')) : opendir(path)),
    })
    if (!result.ok) return result.problem
    const found = result.paths.map(path => [
      relative(root, path).replaceAll(sep, '/'),
      result.folders.get(path)?.join('>'),
    ])
    return { found, problems: result.notFiled.map(({ problem }) => problem) }
  }
  return { at, drop }
}

test('a folder keeps its shape and its order; hidden files in it are passed over', async () => {
  const { drop } = disk('trip/10.png', 'trip/2.png', 'trip/day/a.png', 'trip/.DS_Store')
  expect(await drop('trip', 'trip/2.png')).toEqual({
    found: [
      ['trip/2.png', undefined],
      ['trip/10.png', 'trip'],
      ['trip/day/a.png', 'trip>day'],
    ],
    problems: [],
  })
})

test.skipIf(NO_LINKS)(
  'a link in a folder is passed over; one that was dropped is what it leads to',
  async () => {
    const { at, drop } = disk('trip/a.png', 'home/data/session.json', 'home/data-2/b.png')
    symlinkSync(at('home'), at('trip/link'))
    symlinkSync(at('home/data-2/b.png'), at('alias.png'))
    symlinkSync(at('home/data/session.json'), at('sneaky.json'))
    expect(await drop('trip', 'alias.png')).toEqual({
      found: [
        ['trip/a.png', 'trip'],
        ['home/data-2/b.png', undefined],
      ],
      problems: [],
    })
    expect(await drop('sneaky.json')).toMatch(/^The file "sneaky.json" is one of the files Vellora keeps/)
  },
)

test('an empty, an unreadable and a too deep folder are each named once, and the rest goes on', async () => {
  const tenDown = `deep${'/d'.repeat(10)}`
  const { drop } = disk('empty/Thumbs.db', 'shut/locked/a.png', `${tenDown}/a.png`, `${tenDown}/e/b.png`)
  expect(await drop('empty', 'shut', 'deep')).toEqual({
    found: [[`${tenDown}/a.png`, `deep${'>d'.repeat(10)}`]],
    problems: [
      'The folder "empty" has no files to file.',
      expect.stringContaining('could not open the folder "locked"'),
      expect.stringContaining('"e" is more than 10 folders down'),
    ],
  })
})

test.each([
  ['home/data', /^The folder "data" is one of the folders Vellora keeps/],
  ['home/data/session.json', /^The file "session.json" is one of the files Vellora keeps/],
  ['home', /^The folder "home" holds files Vellora keeps/],
  ['gone.png', /^Vellora could not read "gone.png": .*\. Nothing was filed\.$/],
])('dropping %s refuses the whole drop', async (path, sentence) => {
  const { drop } = disk('home/a.png', 'home/data/session.json')
  expect(await drop('home/a.png', path)).toMatch(sentence)
})

test.each([
  ['darwin', 'EPERM', '/users/NOA/desktop/a.png', 'your Desktop folder'],
  ['darwin', 'EPERM', '/Volumes/Card/a.png', 'that drive'],
  ['darwin', 'EPERM', '/Users/noa/Pictures/a.png', undefined],
  ['darwin', 'EACCES', '/Users/noa/Desktop/a.png', undefined],
  ['linux', 'EPERM', '/Users/noa/Desktop/a.png', undefined],
])('on %s, %s for %s names the place to allow: %s', (platform, code, path, place) => {
  expect(macRefusalLine(refusal(code), path, platform, '/Users/noa')?.match(/read (.*?)\./)?.[1]).toBe(place)
})
