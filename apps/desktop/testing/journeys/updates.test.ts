/*
 * Runs Vellora against a local update feed and follows two ways to an installation: the card's
 * button, after which a new window opens, and a quit while the card is still unanswered. The
 * installer notes its arguments in a file, so that file has one line for each run.
 */
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { startFeed } from '../../src/runtime/updates/fixtures/feed.ts'
import { NO_SHELL_SCRIPTS } from '../system-gaps.ts'
import { launchVellora } from './journey.ts'

/**
 * Given a command, the script notes it and then becomes it. Without one, exec starts nothing and
 * the script ends.
 */
const INSTALLER = '#!/bin/sh\necho "installed, then: $*" >>"$HOME/installs"\nexec "$@"\n'

test.skipIf(NO_SHELL_SCRIPTS)(
  'an update is put off, then accepted on its card; one that is left alone installs at the quit',
  async () => {
    const feed = await startFeed()
    const environment = { VELLORA_UPDATE_FEED: feed.address, VELLORA_UPDATE_KEY: feed.publicKey }
    const vellora = await launchVellora({ as: 'noa', environment })
    const look = () => vellora.page.evaluate(() => window.vellora.updates.check())
    const card = () => vellora.page.getByRole('dialog', { name: 'Update Vellora?' })
    const installs = async () =>
      (await readFile(join(vellora.homeFolder, 'installs'), 'utf8')).trim().split('\n')
    expect(await look()).toBe('none')

    feed.publish('99.0.0', INSTALLER)
    expect(await look()).toBe('found')
    await card().getByText('Version 99.0.0 is ready.').waitFor()
    await vellora.picture('update-card')
    await card().getByRole('button', { name: 'Later' }).click()
    await card().waitFor({ state: 'detached' })
    await look()
    await card().getByRole('button', { name: 'Yes, update' }).click()
    await vellora.nextWindow()
    // A single line also shows that Later installed nothing.
    expect(await installs()).toEqual([expect.stringMatching(/entry\.js .* --updated$/)])

    await look()
    await card().waitFor()
    await vellora.quit()
    // No command was handed over, so nothing starts again. The blank that echo leaves after the
    // colon is taken off by the trim, as this is the last line.
    expect((await installs())[1]).toBe('installed, then:')
  },
)
