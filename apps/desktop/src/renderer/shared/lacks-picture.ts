/** An English text for `t`. */
export const NO_PICTURE_WORDS = "This computer can't show this video's picture."

/** Whether a video whose metadata is there plays as sound alone, as a phone's HEVC does where nothing decodes it. */
export function lacksPicture({ videoWidth }: HTMLVideoElement): boolean {
  return videoWidth === 0
}
