/*
 * Checks the move from a passing profile to the lasting one on real folders in the system's
 * temporary directory.
 */
import { mkdtempSync, readdirSync, rmSync, symlinkSync } from 'node:fs'
import { hostname, tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { NO_LINKS } from '../../../testing/system-gaps.ts'
import { createProfile } from './profile.ts'

test.skipIf(NO_LINKS)(
  'a profile that another Vellora may use is left alone, and so is the lock of a browser that is still ending',
  async () => {
    const lasting = mkdtempSync(join(tmpdir(), 'vellora-profile-'))
    onTestFinished(() => rmSync(lasting, { recursive: true }))
    // The target of this link need not exist, as the lock is only read as a link. It carries this
    // computer's own name, so takeOver has to keep it.
    symlinkSync(`${hostname()}-4242`, join(lasting, 'SingletonLock'))
    const profile = createProfile(() => lasting)
    const passing = profile.folder()
    expect(readdirSync(passing)).toEqual([])
    await profile.discardPassing()
    expect(() => readdirSync(passing)).toThrow('ENOENT')
    profile.takeOver()
    expect(profile.folder()).toBe(lasting)
    expect(readdirSync(lasting)).toEqual(['SingletonLock'])
  },
)
