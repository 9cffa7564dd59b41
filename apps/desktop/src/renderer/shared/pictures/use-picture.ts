import { sameJson } from '@vellora/records/core/same-json.ts'
import { useEffect, useEffectEvent, useState } from 'react'

export type PictureRead =
  { readonly phase: 'none' | 'loading' | 'failed' } | { readonly phase: 'ready'; readonly picture: string }

export type WantedPicture = {
  readonly key: string
  readonly cached: string | undefined
  readonly load: () => Promise<string | null>
  /** While another picture of the same subject loads, the last one stays. */
  readonly subject?: string
  /** The record that names the picture. After each new reading of it, one that failed is asked for again. */
  readonly namedBy?: object
}

type Loaded = Pick<WantedPicture, 'key' | 'subject'> & { readonly picture: string | null }

/** Follows one picture of a cache. It stays shown when the cache drops it. */
export function usePicture(wanted: WantedPicture | undefined): PictureRead {
  // A cached picture is there from the start: were it set later, each would be drawn twice.
  const [loaded, setLoaded] = useState(() => cachedPicture(wanted))
  const load = useEffectEvent(() => {
    if (!wanted || (loaded?.key === wanted.key && loaded.picture)) return
    const { key, subject } = wanted
    let isWanted = true
    void wanted.load().then(picture => {
      const next = { key, subject, picture }
      // Some callers make `namedBy` anew at each drawing. Were each answer a change, they would draw and load for ever.
      if (isWanted) setLoaded(last => (sameJson(last, next) ? last : next))
    })
    return () => {
      isWanted = false
    }
  })
  useEffect(() => load(), [wanted?.key, wanted?.namedBy])

  if (!wanted) return { phase: 'none' }
  const isLoaded = loaded?.key === wanted.key
  const stays = wanted.subject !== undefined && loaded?.subject === wanted.subject
  const picture = wanted.cached ?? (isLoaded || stays ? loaded?.picture : null)
  return picture ? { phase: 'ready', picture } : { phase: isLoaded ? 'failed' : 'loading' }
}

function cachedPicture(wanted: WantedPicture | undefined): Loaded | undefined {
  return wanted?.cached ? { key: wanted.key, subject: wanted.subject, picture: wanted.cached } : undefined
}
