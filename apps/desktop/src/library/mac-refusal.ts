import { t } from '@vellora/records/core/words.ts'
import { WHERE_TO_ALLOW } from '@vellora/records/library/filing-progress.ts'
import { hasCode } from '../base/error-code.ts'

/** The folders of the home folder that macOS protects, by their names in lower case. */
const FOLDERS_UNDER_HOME: ReadonlyMap<string, string> = new Map([
  ['desktop', 'Desktop'],
  ['documents', 'Documents'],
  ['downloads', 'Downloads'],
])

/** Says where to allow access when macOS's privacy protection refused a read; else `undefined`. */
export function macRefusalLine(
  error: unknown,
  path: string,
  platform: string,
  home: string,
): string | undefined {
  const place = platform === 'darwin' && hasCode(error, 'EPERM') ? placeOf(path, home) : undefined
  return (
    place &&
    t('macOS is not letting Vellora read {place}. {why}', { place: t(place), why: t(WHERE_TO_ALLOW) })
  )
}

function placeOf(path: string, home: string): string | undefined {
  const parts = partsOf(path)
  if (parts[0] === 'volumes' && parts.length > 1) return 'that drive'
  const homeParts = partsOf(home)
  const isInHome = homeParts.length > 0 && homeParts.every((part, at) => part === parts[at])
  const folder = isInHome ? FOLDERS_UNDER_HOME.get(parts[homeParts.length] ?? '') : undefined
  return folder && `your ${folder} folder`
}

function partsOf(path: string): readonly string[] {
  return path.toLowerCase().split('/').filter(Boolean)
}
