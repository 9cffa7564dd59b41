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
    const addresses = createAddresses('linux', undefined)
    await addresses.open('https://vellora.example/?a=1&b="two words";$(x)')
    expect(opener.wrote('opened')).toBe('1 https://vellora.example/?a=1&b="two words";$(x)\n')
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
    await createAddresses('linux', undefined).open('https://vellora.example/')
    expect(opener.wrote('umask')).toMatch(/^0*27\n$/)
    expect(process.umask()).toBe(0o077)
  },
)
