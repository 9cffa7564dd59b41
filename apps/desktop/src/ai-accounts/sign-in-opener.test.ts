/*
 * Follows the sign-in from the choice of a launch to the terminal that is opened. The Windows and
 * Linux cases run on any system, because the platform, the file check and the start are passed in.
 * The last test runs the generated script in a real shell.
 */
import { execFileSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { expect, test, vi } from 'vitest'
import { NO_SHELL_SCRIPTS } from '../../testing/system-gaps.ts'
import { cliLaunches } from '../programs/ai-cli-places.ts'
import { findProgram } from '../programs/find-program.ts'
import { cliPrograms } from './cli-programs.ts'
import { signInOpener } from './sign-in-opener.ts'
import { macTerminalScript, writeCommandFile } from './sign-in-terminal.ts'

/**
 * Uses the real search and replaces only its file check, so the splitting of `Path` is tested too:
 * it holds a relative entry, a quoted folder and a folder with a percent sign.
 */
function onWindowsWith(...files: readonly string[]) {
  return cliPrograms({
    env: { Path: 'relative;"C:\\npm";C:\\50%', ANTHROPIC_API_KEY: 'key' },
    launches: {},
    platform: 'win32',
    search: (name, options) => findProgram(name, { ...options, isFile: async file => files.includes(file) }),
  })
}

// One argument that is not text empties the whole list, an empty command drops its account, and a
// packaged application ignores the variable.
test.each([
  [
    false,
    '{"claude":{"command":"a","args":["b",1]},"codex":{"command":""}}',
    { claude: { command: 'a', args: [] } },
  ],
  [false, 'not JSON', {}],
  [true, '{"claude":{"command":"a"}}', {}],
])('packaged %s: the launches %s', (isPackaged, named, launches) => {
  expect(cliLaunches({ isPackaged, env: { VELLORA_FAKE_AI_CLIS: named } })).toEqual(launches)
})

test("on Windows the program behind npm's script signs in, in a console and without an API key", async () => {
  const exe = 'C:\\npm\\node_modules\\@anthropic-ai\\claude-code\\bin\\claude.exe'
  const start = vi.fn()
  await signInOpener({
    programs: onWindowsWith('C:\\npm\\claude.cmd', exe),
    platform: 'win32',
    isStandIn: () => false,
    start,
  })('claude')
  const [launch, env] = start.mock.lastCall ?? []
  expect(launch).toMatchObject({ file: expect.stringMatching(/\\System32\\cmd\.exe$/), verbatim: true })
  // With `/s`, cmd strips the first and the last quote of this argument. What remains is the
  // quoted path followed by `auth login --claudeai`.
  expect(launch.args.at(-1)).toBe(`""${exe}" auth login --claudeai"`)
  expect(env).not.toHaveProperty('ANTHROPIC_API_KEY')
})

// The Linux row lists a program that is found because the search comes before the platform check.
// With no file it would get the install sentence instead.
test.each([
  ['win32', [], 'Install Codex first, then check again.'],
  ['win32', ['C:\\npm\\codex.cmd'], 'a script from npm cannot be started that way.'],
  ['win32', ['C:\\50%\\codex.exe'], 'has a character it cannot pass on safely (C:\\50%\\codex.exe)'],
  ['linux', ['C:\\npm\\codex.exe'], 'Vellora cannot open the sign in on this kind of computer.'],
] as const)('on %s with %j nothing is started', async (platform, files, words) => {
  const start = vi.fn()
  const open = signInOpener({ programs: onWindowsWith(...files), platform, isStandIn: () => false, start })
  await expect(open('codex')).rejects.toThrow(words)
  expect(start).not.toHaveBeenCalled()
})

test('a search that never ends is given up', async () => {
  const programs = cliPrograms({
    env: {},
    launches: {},
    // Never settles, so only the 1 ms limit can end the wait.
    search: () => new Promise(() => {}),
    searchTimeoutMs: 1,
  })
  expect(await programs.locate('codex')).toMatchObject({
    status: { reason: expect.stringContaining('still looking for Codex') },
  })
})

test.skipIf(NO_SHELL_SCRIPTS)(
  "Terminal's script passes odd arguments on as they are, drops the key and deletes itself",
  async () => {
    // A quote, a command substitution and a `%s`: each would come out changed if the shell or
    // `printf` interpreted it. It serves as both title and argument.
    const odd = `it's $(echo no) %s`
    const args = ['-c', 'printf "[%s|%s]" "$1" "$KEY"', 'sh', odd]
    const file = await writeCommandFile(macTerminalScript(odd, '/bin/sh', args, ['KEY']))
    const env = { PATH: '/usr/bin:/bin', HOME: tmpdir(), KEY: 'secret' }
    // The line break answers the script's closing wait for Return.
    const printed = execFileSync('/bin/sh', [file], { env, input: '\n', encoding: 'utf8' })
    // Nothing stands between `|` and `]` because `KEY` was unset before the program ran, although
    // it is in `env`.
    expect(printed).toContain(`]0;${odd}\u0007[${odd}|]\nDone. You can close this window`)
    expect(existsSync(file)).toBe(false)
  },
)
