import { type RefObject, useEffect } from 'react'

/** Gives a player its file for as long as the player is shown. */
export function useMediaSource(media: RefObject<HTMLMediaElement | null>, address: string | undefined): void {
  useEffect(() => {
    const element = media.current
    if (!element || address === undefined) return
    element.src = address
    return () => releaseMedia(element)
  }, [media, address])
}

/** Stops a player and closes its file. Left to itself, it would go on downloading until it is collected. */
export function releaseMedia(media: HTMLMediaElement): void {
  media.pause()
  media.removeAttribute('src')
  media.load()
}
