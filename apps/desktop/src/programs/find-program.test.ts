import { mkdir, mkdtemp, rm, utimes, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { findOnPath, findOnPathSync, findProgram } from './find-program.ts'

const onWindows = (...files: readonly string[]) => ({
  platform: 'win32' as const,
  isFile: async (path: string) => files.includes(path),
})

test.each([
  [
    'quotes around a folder',
    '"C:\\Program Files\\tool";D:\\',
    ['C:\\Program Files\\tool\\tool.exe'],
    'C:\\Program Files\\tool\\tool.exe',
  ],
  ['both endings', 'C:\\a', ['C:\\a\\tool.com', 'C:\\a\\tool.exe'], 'C:\\a\\tool.exe'],
  ['a script before the program', 'C:\\a;C:\\b', ['C:\\a\\tool.cmd', 'C:\\b\\tool.exe'], 'C:\\b\\tool.exe'],
])('%s', async (_, path, files, file) => {
  expect(await findOnPath('tool', { path, ...onWindows(...files) })).toEqual({ ok: true, file })
})

test('a folder that is not absolute is never searched', () => {
  expect(findOnPathSync('tool', { path: '.:bin', isFile: () => true })).toEqual({
    ok: false,
    problem: 'tool is not on the PATH.',
  })
})

test('a search ends where the program is', () => {
  const asked: string[] = []
  const isFile = (file: string) => asked.push(file) === 2
  const options = { path: '/a:/b:/slow', platform: 'linux', isFile } as const
  expect(findOnPathSync('tool', options)).toEqual({ ok: true, file: '/b/tool' })
  expect(asked).toEqual(['/a/tool', '/b/tool'])
})

test('a script leads to the program behind it', async () => {
  const files = onWindows('C:\\npm\\tool.cmd', 'C:\\npm\\lib\\tool.exe')
  const options = { path: 'C:\\npm', ...files }
  expect(await findProgram('tool', options)).toMatchObject({
    problem:
      'Only C:\\npm\\tool.cmd was found, a script that cannot be started directly, and tool.exe is not on the PATH.',
  })
  expect(await findProgram('tool', { ...options, shimProgramFolder: folder => `${folder}\\lib` })).toEqual({
    ok: true,
    file: 'C:\\npm\\lib\\tool.exe',
    onPath: false,
  })
})

test('the newest copy of a desktop application is taken', async () => {
  const root = await mkdtemp(join(tmpdir(), 'versions-'))
  onTestFinished(() => rm(root, { recursive: true }))
  for (const [version, time] of [
    ['1.0', 2],
    ['1.1', 3],
    ['1.2', 1],
  ] as const) {
    await mkdir(join(root, version, 'bin'), { recursive: true })
    await writeFile(join(root, version, 'bin', 'tool'), '')
    await utimes(join(root, version, 'bin', 'tool'), time, time)
  }
  const appFolders = [{ root: join(root, 'gone') }, { root, under: ['*', 'bin'] }]
  expect(await findProgram('tool', { path: '', platform: 'linux', appFolders })).toEqual({
    ok: true,
    file: join(root, '1.1', 'bin', 'tool'),
    onPath: false,
  })
})
