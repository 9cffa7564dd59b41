import { fieldsOf, isString, parsedJson } from '@vellora/records/core/parsed.ts'
import { THIS_COMPUTER } from '../session/online-address.ts'
import { PRIVATE_PYTHON, type PrivatePython } from './private-python.ts'

export type PlayedComputer = { readonly system: string; readonly python: PrivatePython }

/**
 * Lets a run from source try the installer on any system. `VELLORA_PLAYED_COMPUTER` holds the system to play and, for
 * each of the private Python's files, the address on this computer, fingerprint and size of a stand-in.
 */
export function playedComputer(
  isPackaged: boolean,
  environment: NodeJS.ProcessEnv,
): PlayedComputer | undefined {
  if (isPackaged) return undefined
  const { system, pythonFiles } = fieldsOf(parsedJson(environment.VELLORA_PLAYED_COMPUTER ?? ''))
  if (!isString(system) || !Array.isArray(pythonFiles)) return undefined
  const files = PRIVATE_PYTHON.kit.files.map((file, index) => {
    const { url, sha256, bytes } = fieldsOf(pythonFiles[index])
    const isHere = isString(url) && THIS_COMPUTER.includes(URL.parse(url)?.hostname ?? '')
    return isHere && isString(sha256) && typeof bytes === 'number' ? { ...file, url, sha256, bytes } : file
  })
  return { system, python: { ...PRIVATE_PYTHON, kit: { ...PRIVATE_PYTHON.kit, files } } }
}
