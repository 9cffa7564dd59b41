import { existsSync } from 'node:fs'
import { mkdir, readdir, realpath, symlink, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { expect, test } from 'vitest'
import { aiStandInLaunches } from '../../../testing/stand-ins/ai/ai-stand-in.ts'
import { type Behaviour, setAiBehaviour } from '../../../testing/stand-ins/ai/behaviour.ts'
import { aiCalls } from '../../../testing/stand-ins/ai/calls.ts'
import { NO_LINKS } from '../../../testing/system-gaps.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { type AskCli, type CliRun, CliTimeout } from './ai-cli.ts'
import { codexProgram } from './codex-program.ts'
import { proveReadsConfined } from './codex-proofs.ts'
import { copyReads } from './codex-reads.ts'
import { codexAiStep } from './codex-step.ts'
import { testAiStep } from './fixtures/test-ai-step.ts'

test('Codex works in a folder of its own that is gone afterwards, and may read its own program', async () => {
  const post = await testAiStep()
  setAiBehaviour(post.folder, { codex: 'subscription' })
  await post.run(codexAiStep({ launch: aiStandInLaunches(post).codex }))
  const [{ cwd = '', args = [] } = {}] = aiCalls(post.folder)
  expect(cwd).toMatch(/vellora-codex-\w+[\\/]step$/)
  expect(existsSync(dirname(cwd))).toBe(false)
  // Its sandbox on Windows needs no such word.
  if (process.platform === 'win32') return
  expect(args.join(' ')).toContain(`${JSON.stringify(dirname(await realpath(process.execPath)))}="read"`)
})

test.each<[Partial<Behaviour>, string]>([
  [
    { codex: 'signed_out' },
    'Codex is not signed in on this computer (Codex said: Not logged in). Sign in with "',
  ],
  [{ codex: 'api_key' }, 'Codex is signed in with an API key'],
  [
    { codex: 'subscription', fault: { is: 'open_sandbox' } },
    "let a command read a file outside the AI's folder",
  ],
])('Codex is not given the step when a proof fails: %j', async (behaviour, words) => {
  const post = await testAiStep()
  setAiBehaviour(post.folder, behaviour)
  const failure = await post.run(codexAiStep({ launch: aiStandInLaunches(post).codex })).catch(error => error)
  expect(failure).toBeInstanceOf(PermanentStepFailure)
  expect(failure.message).toContain(words)
  expect(aiCalls(post.folder)).toEqual([])
})

const ran = (ok: boolean, stderr = ''): CliRun => ({
  ok,
  stderr,
  stdout: '',
  ended: { form: 'code 0' },
  stopped: undefined,
})

test.each<[string, AskCli, string]>([
  [
    'the token leaks into an error',
    async args => ran(args.includes('dir'), 'TOKEN'),
    'let a command read a file',
  ],
  [
    'listing fails',
    async () => ran(false, 'not set up'),
    `(Codex said: not set up). If the Windows sandbox is not set up for Codex yet, run "& 'C:\\Ann''s\\codex.exe' sandbox setup --elevated --current-user"`,
  ],
  [
    'it stays silent',
    () => Promise.reject(new CliTimeout('Codex was silent.')),
    'had not answered after 1 minute, which Vellora needs',
  ],
])('the sandbox is not trusted when %s', async (_, ask, words) => {
  const tools = { ask, program: { file: "C:\\Ann's\\codex.exe", onPath: false }, readFolders: [] }
  await expect(proveReadsConfined('C:\\step', 'TOKEN', tools, 60_000, 'win32')).rejects.toThrow(words)
})

test.skipIf(NO_LINKS)(
  "reads are copied without their links, and none from outside the Post's folder",
  async () => {
    const { root, postFolder } = await testAiStep()
    const [stills, copy] = [join(postFolder, 'files', 'stills'), join(root, 'copy')]
    await mkdir(stills, { recursive: true })
    await writeFile(join(stills, '1.jpg'), '')
    await symlink('/etc/passwd', join(stills, 'link'))
    await copyReads(postFolder, [stills], copy)
    expect(await readdir(join(copy, 'files', 'stills'))).toEqual(['1.jpg'])
    for (const read of [postFolder, root]) {
      await expect(copyReads(postFolder, [read], copy)).rejects.toThrow(
        `Vellora will not give Codex ${read},`,
      )
    }
  },
)

test.skipIf(NO_LINKS)(
  'Codex is started by its real path and may read the folder of each link, but none that holds the home',
  async () => {
    const root = await realpath((await testAiStep()).root)
    for (const folder of ['bin', 'app']) await mkdir(join(root, folder))
    await writeFile(join(root, 'app/codex'), '')
    await symlink('app', join(root, 'current'))
    await symlink('../current/codex', join(root, 'bin/codex'))
    expect(await codexProgram(join(root, 'bin/codex'), 'darwin', join(root, 'ann'))).toEqual({
      startPath: join(root, 'app/codex'),
      folders: ['bin', 'current', 'app'].map(name => join(root, name)),
    })
  },
)

test('a Codex from npm may also read the package that holds its real program', async () => {
  const { folders } = await codexProgram('/opt/lib/node_modules/@openai/codex/bin/codex.js', 'linux')
  expect(folders).toContain('/opt/lib/node_modules/@openai')
})
