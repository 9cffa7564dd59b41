import { existsSync } from 'node:fs'
import { homedir } from 'node:os'
import { t } from '@vellora/records/core/words.ts'
import { personalFolder } from '../../paths.ts'
import type { OperatingSystem } from '../../runtime.ts'
import type { Place } from './dialog-view.ts'

/** Where people keep their files on this computer, in the language in force. */
export function readPlaces(platform: OperatingSystem): readonly Place[] {
  const own = [
    { name: t('Home'), path: homedir() },
    { name: t('Desktop'), path: personalFolder(platform, 'desktop') },
    { name: t('Documents'), path: personalFolder(platform, 'documents') },
    { name: t('Downloads'), path: personalFolder(platform, 'download') },
    { name: t('Pictures'), path: personalFolder(platform, 'pictures') },
    { name: t('Videos'), path: personalFolder(platform, 'videos') },
    { name: t('Music'), path: personalFolder(platform, 'music') },
  ]
  // A desktop that lacks one of these folders names the home folder in its place.
  const seen = new Set<string>()
  const isNew = ({ path }: Place) => !seen.has(path) && seen.add(path) && existsSync(path)
  return [...own.filter(isNew), ...drives(platform)]
}

function drives(platform: OperatingSystem): readonly Place[] {
  if (platform !== 'win32')
    return [{ name: t('This computer'), path: platform === 'darwin' ? '/Volumes' : '/' }]
  const letters = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ'].map(letter => `${letter}:\\`)
  return letters.filter(path => existsSync(path)).map(path => ({ name: path, path }))
}
