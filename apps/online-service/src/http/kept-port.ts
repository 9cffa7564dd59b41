import { randomInt } from 'node:crypto'
import { existsSync, readFileSync } from 'node:fs'
import { writeWhole } from '../base/data-folder.ts'
import { type Door, openDoor } from './door.ts'

/** Below the ports that systems hand to whatever asks for a free one. */
const OWN_PORTS = [20_000, 30_000] as const
const TRIES = 20

/** Listens where the service did before: other people's Velloras look for it there. */
export async function openKeptDoor(file: string, certificate: string): Promise<Door> {
  const kept = keptPort(file)
  const again = typeof kept === 'number' && (await openDoor(kept, certificate).catch(() => undefined))
  if (again) return again

  const anew = await openNewDoor(TRIES, certificate)
  try {
    writeWhole(file, String(anew.port))
  } catch (error) {
    await anew.close()
    throw error
  }
  if (kept !== undefined) console.error(movedWords(file, kept, anew.port))
  return anew
}

async function openNewDoor(tries: number, certificate: string): Promise<Door> {
  try {
    return await openDoor(randomInt(...OWN_PORTS), certificate)
  } catch (error) {
    if (tries <= 1) throw error
    return openNewDoor(tries - 1, certificate)
  }
}

function movedWords(file: string, kept: number | 'damaged', port: number): string {
  const isDamaged = kept === 'damaged'
  const why = isDamaged ? `${file} was damaged` : `Port ${kept} is taken by another program`
  const links = isDamaged ? 'Links in earlier mails' : `Links in mails that lead to port ${kept}`
  return [
    `${why}, so the online service is at port ${port} from now on.`,
    `${links} no longer work. Vellora mails new ones: press "Sign in", or "Forgot your password?".`,
    'Others who joined start Vellora with the new address.',
  ].join('\n')
}

function keptPort(file: string): number | 'damaged' | undefined {
  if (!existsSync(file)) return undefined
  const text = readFileSync(file, 'utf8').trim()
  const [first, end] = OWN_PORTS
  // Of a port that was cut off, what is left may be another one.
  return /^\d+$/.test(text) && Number(text) >= first && Number(text) < end ? Number(text) : 'damaged'
}
