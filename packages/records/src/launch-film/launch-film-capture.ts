/** How a product's screens are taken for a launch film, and how far its tour may go. */
export const LAUNCH_FILM_CAPTURE = {
  /** A screen's frame, in the film's pixels, and how many of its own a screen and a close-up have for each. */
  width: 1920,
  height: 1080,
  scale: 2,
  closeScale: 6,
  /** How much larger than its own pixels a page is shown, so that one can read it in the film. */
  zoom: 1.5,
  /** The pause after a press, before the page is watched until it stands still. */
  settleMs: 700,
  /** The room around a pressed control, and the width of a close-up, in the film's pixels. */
  closeMargin: 48,
  closeWidth: { min: 320, max: 640 },
  mostFeatures: 7,
  /** Clicks and texts typed in the whole tour. */
  mostPresses: 30,
  /** The actions of one feature, its waits too. */
  mostActions: 8,
  waitMs: { min: 100, max: 5000 },
  addressChars: 300,
  userChars: 200,
  passwordChars: 200,
  nameChars: 120,
  textChars: 200,
  /** How much of a page's structure the AI is shown. */
  snapshotChars: 14_000,
  /** Answers taken from the AI before its step fails. */
  answers: { brief: 3, tour: 3 },
  /** How often a running tour may ask for other actions, for one feature and in all. */
  corrections: { feature: 2, all: 6 },
} as const
