import { mkdtempSync, rmSync, statSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { NO_SHELL_SCRIPTS } from '../../testing/system-gaps.ts'
import { writePrivately } from '../base/umask.ts'
import { createAddresses } from './addresses.ts'
import { standInProgram } from './fixtures/stand-in-program.ts'

test.skipIf(NO_SHELL_SCRIPTS)(
  'an address reaches the system whole, and its refusal comes back in its own words',
  async () => {
    const opener = standInProgram(
      'xdg-open',
      'echo "$# $1" >"$HERE/opened"; case "$1" in *none*) echo "No browser" >&2; exit 3;; esac',
    )
    onTestFinished(opener.remove)
    const addresses = createAddresses('linux', async () => undefined, tmpdir)
    await addresses.open('https://vellora.example/a&b="two words";$(x)')
    expect(opener.wrote('opened')).toBe('1 https://vellora.example/a&b="two words";$(x)\n')
    await expect(addresses.open('https://none.example')).rejects.toThrow('No browser')

    addresses.showInFolder('/home/me/My videos/one.mp4')
    await vi.waitFor(() => expect(opener.wrote('opened')).toBe('1 /home/me/My videos\n'))
  },
)

test.skipIf(NO_SHELL_SCRIPTS)(
  "what the person's browser writes is not closed to other accounts, as Vellora's own files are",
  async () => {
    const opener = standInProgram('xdg-open', 'umask >"$HERE/umask"')
    onTestFinished(opener.remove)
    const umask = process.umask(0o027)
    onTestFinished(() => void process.umask(umask))
    writePrivately()
    await createAddresses('linux', async () => undefined, tmpdir).open('https://vellora.example/')
    expect(opener.wrote('umask')).toMatch(/^0*27\n$/)
    expect(process.umask()).toBe(0o077)
  },
)

const CODE = 'T0k3n-'.repeat(8)
const LEADS_ON = /url=(.*)">/

test.skipIf(NO_SHELL_SCRIPTS).each([
  [
    'a code',
    'linux',
    `https://vellora.example/phone#code=${CODE}`,
    'chromium.desktop',
    'data/vellora-opens/',
  ],
  ['a state', 'linux', `https://tool.example/?a=1&state=${CODE}`, '', 'data/vellora-opens/'],
  [
    'a token',
    'linux',
    `http://127.0.0.1:1/logins/${CODE}`,
    'firefox_firefox.desktop',
    'snap/firefox/common/',
  ],
  ['a code', 'darwin', `https://vellora.example/phone#code=${CODE}`, '', ''],
] as const)(
  'an address with %s stands on no command line on %s',
  async (_what, system, address, browser, place) => {
    const home = mkdtempSync(join(tmpdir(), 'vellora-home-'))
    onTestFinished(() => rmSync(home, { recursive: true }))
    const asked = standInProgram('xdg-mime', `echo "${browser}"`)
    onTestFinished(asked.remove)
    const opener = standInProgram(
      system === 'linux' ? 'xdg-open' : 'osascript',
      'echo "$*" >"$HERE/arguments"; cat "$@" >"$HERE/read"',
    )
    onTestFinished(opener.remove)
    vi.stubEnv('HOME', home)
    await createAddresses(
      system,
      async () => undefined,
      () => join(home, 'data'),
    ).open(address)

    const [seen, read] = [opener.wrote('arguments').trim(), opener.wrote('read')]
    expect(seen).not.toContain(CODE)
    if (system === 'darwin') return expect([seen, read]).toEqual(['', `open location "${address}"`])
    expect(seen.startsWith(join(home, place))).toBe(true)
    expect(LEADS_ON.exec(read)?.[1]).toBe(address.replace('&', '&amp;'))
    expect(statSync(seen).mode & 0o777).toBe(0o600)
  },
)

test.skipIf(NO_SHELL_SCRIPTS).each([
  ['unseen', 0],
  ['all the same when that cannot be started by its name', 1],
])(
  'where files of pages open in an editor, an address reaches the browser %s',
  async (_how, launcherEnds) => {
    const asked = standInProgram(
      'xdg-mime',
      'case "$3" in text/html) echo editor.desktop;; *) echo browser.desktop;; esac',
    )
    onTestFinished(asked.remove)
    const launcher = standInProgram(
      'gtk-launch',
      `echo "$1" >"$HERE/browser"; cat "$2" >"$HERE/read"; exit ${launcherEnds}`,
    )
    onTestFinished(launcher.remove)
    const opener = standInProgram('xdg-open', 'echo "$*" >"$HERE/opened"')
    onTestFinished(opener.remove)
    const address = 'https://tool.example/?state=1'
    await createAddresses('linux', async () => undefined, tmpdir).open(address)
    expect(launcher.wrote('browser')).toBe('browser.desktop\n')
    expect(LEADS_ON.exec(launcher.wrote('read'))?.[1]).toBe(address)
    if (launcherEnds === 0) expect(() => opener.wrote('opened')).toThrow()
    else expect(opener.wrote('opened')).toBe(`${address}\n`)
  },
)
