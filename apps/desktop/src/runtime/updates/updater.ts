/*
 * Looks in the feed for a signed release newer than the running version, downloads it in the
 * background and hands its installer over when the run ends. `check` settles once the feed is
 * read; how the download goes is told through events, "available" and then "downloaded" or
 * "failed". `isDownloading` keeps downloads from overlapping, and `installer` is set only after a
 * verified download. `setUp` supplies the logger and whether a plain quit installs too.
 */
import { existsSync } from 'node:fs'
import { readdir } from 'node:fs/promises'
import { join } from 'node:path'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { messageOf } from '../../base/error-message.ts'
import { createListeners } from '../../base/listeners.ts'
import { discard } from '../../files/move-and-remove.ts'
import type { ApplicationCalls, UpdateEvent, Updater } from '../runtime.ts'
import { downloadInstaller } from './download-installer.ts'
import {
  isNewer,
  isSignedWith,
  type Release,
  readRelease,
  signedText,
  THIS_TARGET,
  type UpdateFeed,
} from './release.ts'

export type UpdaterDeps = {
  readonly feed: UpdateFeed | undefined
  /** The version that runs. */
  readonly version: string
  /** Where installers are kept; the updater's alone. */
  readonly folder: () => string
  readonly fetch: typeof fetch
  readonly application: () => Pick<ApplicationCalls, 'arguments' | 'quit' | 'relaunch'>
}

export type RuntimeUpdater = Updater & {
  readonly onQuitForUpdate: ApplicationCalls['onQuitForUpdate']
  /**
   * The installer to run once this run has ended. Its arguments are the command to start when it is done; given none,
   * it installs without showing itself.
   */
  readonly installerAtEnd: () => string | undefined
}

const FEED_ANSWERS_WITHIN_MS = 30_000

/** What the new version takes over from this run's command line. */
const KEPT_ARGUMENT = /^--(user-data-dir=|vellora-)/

export function createUpdater({ feed, version, folder, fetch, application }: UpdaterDeps): RuntimeUpdater {
  const events = createListeners<[UpdateEvent]>()
  const quitForUpdate = createListeners()
  // Until `setUp` is called nothing is logged, and an ordinary quit installs nothing.
  let rules: Parameters<Updater['setUp']>[0] | undefined
  let isDownloading = false
  let installer: string | undefined
  let isInstallAsked = false

  async function check(): Promise<boolean> {
    if (isDownloading) return true
    // A failed look is both told as an event and thrown to the caller.
    const release = await newerRelease().catch(error => {
      fail('Could not look for a newer version', error)
      throw error
    })
    // Not awaited, so `check` answers true while the download runs; `download` reports its own
    // failures through `fail`.
    if (release) void download(release)
    else if (!isDownloading) {
      // Another check may have begun a download while this one waited for the feed. Clearing the
      // folder then would take away its partial file, hence the condition above.
      await removeOtherInstallers()
      events.emit({ kind: 'none' })
    }
    return release !== undefined
  }

  async function newerRelease(): Promise<Release | undefined> {
    if (!feed) return undefined
    const response = await fetch(feed.address, { signal: AbortSignal.timeout(FEED_ANSWERS_WITHIN_MS) })
    if (!response.ok) throw new Error(`The feed answered ${response.status}.`)
    // A feed without an entry for this target means no newer version; an entry that can't be read
    // is an error.
    const entry = fieldsOf(await response.json())[THIS_TARGET]
    if (entry === undefined) return undefined
    const release = readRelease(entry)
    if (!release) throw new Error('The feed names no release that can be read.')
    if (!isNewer(release.version, version)) return undefined
    if (!isSignedWith(feed.publicKey, signedText(release), release.signature))
      throw new Error(`Version ${release.version} is not signed.`)
    return release
  }

  async function download(release: Release) {
    // Two checks can both get past the test in `check` while they wait for the feed; the second
    // stops here.
    if (isDownloading) return
    isDownloading = true
    events.emit({ kind: 'available', version: release.version })
    // For 1.10.0 this is "Vellora-1.10.0.exe" on Windows and "Vellora-1.10.0" elsewhere.
    // `readRelease` takes only three numbers as a version, so it can't lead out of the folder.
    const path = join(folder(), `Vellora-${release.version}${process.platform === 'win32' ? '.exe' : ''}`)
    try {
      await downloadInstaller(release, path, () => fetch(new URL(release.file, feed?.address)))
      // Set before the clearing, which spares only this path. After a failed download it still
      // names the earlier installer, if there was one.
      installer = path
      await removeOtherInstallers()
    } catch (error) {
      fail(`Could not download version ${release.version}`, error)
      return
    } finally {
      isDownloading = false
    }
    rules?.logger.info(`Version ${release.version} is downloaded.`)
    events.emit({ kind: 'downloaded', version: release.version })
  }

  async function removeOtherInstallers() {
    // A folder that can't be read, such as one not made yet, counts as empty.
    const paths = (await readdir(folder()).catch(() => [])).map(name => join(folder(), name))
    await discard(...paths.filter(path => path !== installer))
  }

  function fail(what: string, error: unknown) {
    rules?.logger.warn(`${what}: ${messageOf(error)}`)
    events.emit({ kind: 'failed' })
  }

  return {
    setUp(given) {
      rules = given
    },
    check,
    on: events.add,
    isSigned: (text, signature) => feed !== undefined && isSignedWith(feed.publicKey, text, signature),
    quitAndInstall() {
      if (!installer) throw new Error('No newer version of Vellora has been downloaded.')
      const { arguments: args, relaunch, quit } = application()
      // Set before quitting, so that `installerAtEnd` gives the installer even when
      // `installOnQuit` is off. Listeners hear of it before the application is told to relaunch
      // and quit.
      isInstallAsked = true
      quitForUpdate.emit()
      relaunch([...args.filter(argument => KEPT_ARGUMENT.test(argument)), '--updated'])
      quit()
    },
    onQuitForUpdate: quitForUpdate.add,
    // Looks on disk at the moment of asking, as the file may have gone since the download.
    installerAtEnd: () =>
      (isInstallAsked || rules?.installOnQuit) && installer && existsSync(installer) ? installer : undefined,
  }
}
