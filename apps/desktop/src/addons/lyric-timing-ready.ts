import { LYRIC_TIMING_ADDON } from '@vellora/records/addons/addon-ids.ts'
import type { AddonInstalls } from '@vellora/records/addons/install-standings.ts'
import { fieldsOf, recordsIn } from '@vellora/records/core/parsed.ts'
import { messageOf } from '../base/error-message.ts'
import type { AddonInstaller } from './addon-installer.ts'

type Installer = Pick<AddonInstaller, 'state' | 'install' | 'onChange'>
type PostToMake = { readonly recipe: { readonly steps: unknown } | null }

/** Installs Lyric timing for a song Post, and resolves when it is there or will not be. It never rejects. */
export async function lyricTimingReady(
  installer: Installer,
  post: PostToMake,
  signal: AbortSignal,
  log: (line: string) => void,
): Promise<void> {
  if (!timesLyrics(post) || signal.aborted) return
  try {
    if (isInstalled(await installer.state())) return
    const answer = await installer.install(LYRIC_TIMING_ADDON)
    const state = await installer.state()
    if (isInstalled(state)) return
    if (!answer.began && !isOnItsWay(state)) {
      return log(
        `The Lyric timing Add-on could not be installed for a song Post, so the song hearer times its lyrics: ${answer.words}`,
      )
    }
    const end = await installEnd(installer, signal)
    const words = end && !isInstalled(end) ? end.failed[LYRIC_TIMING_ADDON] : undefined
    if (words) {
      log(
        `The Lyric timing Add-on did not install for a song Post, so the song hearer times its lyrics: ${words}`,
      )
    }
  } catch (error) {
    log(
      `Whether the Lyric timing Add-on is installed could not be worked out, so the song hearer times the lyrics: ${messageOf(error)}`,
    )
  }
}

/** A stop ends the wait, not the install. */
async function installEnd(installer: Installer, signal: AbortSignal): Promise<AddonInstalls | undefined> {
  const { promise, resolve, reject } = Promise.withResolvers<AddonInstalls | undefined>()
  const look = (state: AddonInstalls) => {
    if (signal.aborted || !isOnItsWay(state)) resolve(state)
  }
  const onStop = () => void installer.state().then(resolve, () => resolve(undefined))
  const stopListening = installer.onChange(look)
  signal.addEventListener('abort', onStop)
  try {
    installer.state().then(look, reject)
    return await promise
  } finally {
    stopListening()
    signal.removeEventListener('abort', onStop)
  }
}

function timesLyrics({ recipe }: PostToMake): boolean {
  return recordsIn(recipe?.steps).some(({ settings }) => fieldsOf(settings).action === 'align_lyrics')
}

function isInstalled({ installed }: AddonInstalls): boolean {
  return installed.some(({ id }) => id === LYRIC_TIMING_ADDON)
}

function isOnItsWay(state: AddonInstalls): boolean {
  return !isInstalled(state) && Object.hasOwn(state.working, LYRIC_TIMING_ADDON)
}
