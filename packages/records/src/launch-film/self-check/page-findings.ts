/** The rule for a page's backdrop, as the AI is told it. */
export const LAUNCH_FILM_BACKDROP =
  "Vellora draws the screens right above the page's backdrop and under everything else the page draws. Make the backdrop one full-frame element that is a child of the root itself and mark it data-backdrop (or paint the background on the root); every other full-frame layer (the soft world, the overlays, the ending) has no background of its own while a screen is on."
