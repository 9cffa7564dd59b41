import type { AssetType, LibraryAsset } from '@vellora/records/library/library.ts'
import type { LibraryMediaKind } from '@vellora/records/window/library-media.ts'
import { forgetWithPerson } from '../shared/person-stores.ts'
import { libraryFileAddress } from '../shared/posts/media-addresses.ts'
import { drawThumbnail } from './draw-thumbnail.ts'

const MOST_CACHED = 240
const MOST_DRAWINGS = 3
const FAILURE_WINDOW_MS = 60_000

export type ThumbnailKeeperDeps = {
  readonly now: () => number
  readonly kept: (pageId: string, assetId: string) => Promise<string | null>
  readonly draw: (address: string, type: AssetType) => Promise<Blob>
  readonly keep: (pageId: string, assetId: string, picture: Uint8Array) => Promise<unknown>
}

type Asset = Pick<LibraryAsset, 'id' | 'pageId' | 'type'>

export type ThumbnailKeeper = {
  /** The cached picture's address. */
  readonly held: (asset: Asset) => string | undefined
  readonly failedLately: (asset: Asset) => boolean
  /**
   * A `data:` address, or null; never rejects. A drawing that still waits its turn is skipped once the signals of
   * all who asked have aborted, so that tiles scrolled past do not hold up those in view.
   */
  readonly ask: (
    asset: Asset,
    kind: LibraryMediaKind,
    mayDraw: boolean,
    signal?: AbortSignal,
  ) => Promise<string | null>
  readonly forget: () => void
}

type Ask = { readonly signals: (AbortSignal | undefined)[]; readonly answer: Promise<string | null> }

export const thumbnailKeeper = createThumbnailKeeper({
  now: Date.now,
  kept: (pageId, assetId) => window.vellora.library.thumbnail(pageId, assetId),
  draw: drawThumbnail,
  keep: (pageId, assetId, picture) => window.vellora.library.keepThumbnail(pageId, assetId, picture),
})
forgetWithPerson(thumbnailKeeper.forget)

export function createThumbnailKeeper(deps: ThumbnailKeeperDeps, capacity = MOST_CACHED): ThumbnailKeeper {
  const pictures = new Map<string, string>()
  const failures = new Map<string, number>()
  const asks = new Map<string, Ask>()
  const inTurn = createLimiter(MOST_DRAWINGS)

  async function draw({ pageId, id, type }: Asset, kind: LibraryMediaKind): Promise<string> {
    const picture = await deps.draw(libraryFileAddress(pageId, id, kind), type)
    const bytes = new Uint8Array(await picture.arrayBuffer())
    await deps.keep(pageId, id, bytes).catch(() => {})
    return `data:${picture.type};base64,${btoa(Array.from(bytes, byte => String.fromCharCode(byte)).join(''))}`
  }

  function start(asset: Asset, kind: LibraryMediaKind, mayDraw: boolean): Ask {
    const key = keyOf(asset)
    const signals: Ask['signals'] = []

    async function drawIfWanted() {
      if (!signals.every(signal => signal?.aborted)) return draw(asset, kind)
      if (asks.get(key) === ask) asks.delete(key)
      return null
    }

    function settle(picture: string | null) {
      if (asks.get(key) !== ask) return null
      asks.delete(key)
      if (picture === null) failures.set(key, deps.now())
      else pictures.set(key, picture)
      for (const oldest of [...pictures.keys()].slice(0, -capacity)) pictures.delete(oldest)
      return picture
    }

    const answer = deps
      .kept(asset.pageId, asset.id)
      .catch(() => null)
      .then(kept => kept ?? (mayDraw ? inTurn(drawIfWanted) : null))
      .then(settle, () => settle(null))
    const ask: Ask = { signals, answer }
    asks.set(key, ask)
    return ask
  }

  return {
    held: asset => pictures.get(keyOf(asset)),
    failedLately: asset =>
      deps.now() - (failures.get(keyOf(asset)) ?? Number.NEGATIVE_INFINITY) < FAILURE_WINDOW_MS,
    async ask(asset, kind, mayDraw, signal) {
      const cached = pictures.get(keyOf(asset))
      if (cached !== undefined) return cached
      const { signals, answer } = asks.get(keyOf(asset)) ?? start(asset, kind, mayDraw)
      signals.push(signal)
      return answer
    },
    forget() {
      for (const table of [pictures, failures, asks]) table.clear()
    },
  }
}

function keyOf({ pageId, id }: Asset): string {
  return `${pageId}/${id}`
}

/** Runs at most `most` jobs at once; the others wait in order. */
function createLimiter(most: number) {
  const waiting: (() => void)[] = []
  let running = 0
  return async <Result>(job: () => Promise<Result>): Promise<Result> => {
    if (running < most) running++
    else await new Promise<void>(start => waiting.push(start))
    try {
      return await job()
    } finally {
      const startNext = waiting.shift()
      if (startNext) startNext()
      else running--
    }
  }
}
