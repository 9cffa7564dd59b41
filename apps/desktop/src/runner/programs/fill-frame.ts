import type { MediaFacts } from './probe-media.ts'

/** FFmpeg's filter for a picture that fills a frame: what reaches past the frame is cut off. */
export function fillFrame(width: number, height: number): string {
  return `scale=${width}:${height}:force_original_aspect_ratio=increase,crop=${width}:${height}`
}

/** What stands before the other filters of a video, so that pixels which aren't square don't squash it. */
export function squarePixels(
  video: Pick<NonNullable<MediaFacts['video']>, 'hasOblongPixels'> | undefined,
): string {
  return video?.hasOblongPixels ? "scale='round(iw*max(sar,1))':'round(ih/min(sar,1))'," : ''
}
