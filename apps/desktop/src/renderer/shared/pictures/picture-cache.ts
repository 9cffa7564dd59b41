import type { WindowCallAnswer } from '@vellora/records/window/window-call.ts'

export type ReadPicture = () => Promise<WindowCallAnswer<string>>

/** Pictures as addresses that the window can show, by key. */
export type PictureCache = {
  /** Marks the picture as the one used last. */
  readonly cached: (key: string) => string | undefined
  /** Reads a picture that is not cached, once for all who ask meanwhile. A failure gives `null` and is not kept. */
  readonly ask: (key: string, read: ReadPicture) => Promise<string | null>
  readonly keep: (key: string, picture: string) => void
  /** Also drops the answers still on their way. */
  readonly forget: () => void
}

/** Beyond `most` pictures, the one used longest ago goes. */
export function createPictureCache(most = Number.POSITIVE_INFINITY): PictureCache {
  const pictures = new Map<string, string>()
  const reads = new Map<string, Promise<string | null>>()

  function keep(key: string, picture: string) {
    pictures.delete(key)
    pictures.set(key, picture)
    for (const oldest of pictures.keys()) {
      if (pictures.size <= most) break
      pictures.delete(oldest)
    }
  }

  function cached(key: string) {
    const picture = pictures.get(key)
    if (picture !== undefined) keep(key, picture)
    return picture
  }

  function startRead(key: string, read: ReadPicture) {
    const reading: Promise<string | null> = read()
      .then(
        answer => (answer.ok ? answer.value : null),
        () => null,
      )
      .then(picture => {
        if (reads.get(key) !== reading) return null
        reads.delete(key)
        if (picture !== null) keep(key, picture)
        return picture
      })
    reads.set(key, reading)
    return reading
  }

  return {
    cached,
    ask: async (key, read) => cached(key) ?? reads.get(key) ?? startRead(key, read),
    keep,
    forget: () => {
      pictures.clear()
      reads.clear()
    },
  }
}
