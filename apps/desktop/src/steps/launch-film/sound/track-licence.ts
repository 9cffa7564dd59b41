import { parse } from 'node:path'
import type { MusicTrack } from '../../../library-cache/library-cache.ts'
import { readServedPart } from '../served-files.ts'

const LICENCE_BYTES = 20_000
const LICENCE_NAME = /licen[cs]e.*\.(?:txt|md|markdown|json|html?)$/is

export type TrackLicence = { readonly asset: MusicTrack; readonly text: string }

/** The licence kept beside a track. One that is named after the track goes first. */
export async function findLicence(
  tracks: readonly MusicTrack[],
  track: MusicTrack,
): Promise<TrackLicence | undefined> {
  const title = parse(track.name).name.toLowerCase()
  const namesTrack = ({ name }: MusicTrack) => Number(name.toLowerCase().includes(title))
  const candidates = tracks
    .filter(({ id, name }) => id !== track.id && LICENCE_NAME.test(name))
    .sort((one, other) => namesTrack(other) - namesTrack(one) || one.name.localeCompare(other.name, 'en'))
  for (const asset of candidates) {
    const bytes = await readServedPart(asset.file, 0, LICENCE_BYTES - 1).catch(() => undefined)
    const text = bytes?.toString('utf8').trim()
    if (text) return { asset, text }
  }
  return undefined
}
