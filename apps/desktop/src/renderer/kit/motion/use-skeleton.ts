import { useEffect, useState } from 'react'

/** A load that is quicker than this shows no skeleton at all. */
const SKELETON_DELAY_MS = 150

export type SkeletonTiming = {
  /** Whether loading has lasted long enough to show the skeleton. */
  readonly shown: boolean
  /** Whether the content that follows a shown skeleton plays its arrival. */
  readonly arrives: boolean
}

export function useSkeleton(loading: boolean): SkeletonTiming {
  const [late, setLate] = useState(false)
  const [wasShown, setWasShown] = useState(false)

  useEffect(() => {
    if (!loading) return setLate(false)
    setWasShown(false)
    const timer = setTimeout(() => {
      setLate(true)
      setWasShown(true)
    }, SKELETON_DELAY_MS)
    return () => clearTimeout(timer)
  }, [loading])

  return { shown: loading && late, arrives: !loading && wasShown }
}
