/** FFmpeg's filter for a picture that fills a frame: what reaches past the frame is cut off. */
export function fillFrame(width: number, height: number): string {
  return `scale=${width}:${height}:force_original_aspect_ratio=increase,crop=${width}:${height}`
}
