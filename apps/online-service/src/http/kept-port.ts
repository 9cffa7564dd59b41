import { randomInt } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { writeWhole } from '../base/data-folder.ts'
import { type Listening, listen } from './server.ts'

/** Below the ports that systems hand to whatever asks for a free one. */
const OWN_PORTS = [20_000, 30_000] as const
const TRIES = 20

/** Listens where the service did before: mailed links and other people's Velloras look for it there. */
export async function listenAgain(file: string): Promise<Listening> {
  const kept = keptPort(file)
  const again = kept === undefined ? undefined : await listen(kept).catch(() => undefined)
  if (again) return again

  const anew = await listenAnew(TRIES)
  try {
    writeWhole(file, new URL(anew.address).port)
  } catch (error) {
    anew.server.close()
    throw error
  }
  if (kept !== undefined) console.error(movedWords(kept, anew.address))
  return anew
}

async function listenAnew(tries: number): Promise<Listening> {
  try {
    return await listen(randomInt(...OWN_PORTS))
  } catch (error) {
    if (tries <= 1) throw error
    return listenAnew(tries - 1)
  }
}

function movedWords(port: number, address: string): string {
  return [
    `Port ${port} is taken by another program, so the online service is at ${address} from now on.`,
    'Links in mails that it sent before no longer work, and others who joined start Vellora with the new address.',
  ].join('\n')
}

function keptPort(file: string): number | undefined {
  try {
    const port = Number(readFileSync(file, 'utf8'))
    return Number.isInteger(port) && port > 0 && port <= 65_535 ? port : undefined
  } catch {
    return undefined
  }
}
