/** What the self-check holds a film's page to. */
export const LAUNCH_FILM_SELF_CHECK = {
  camera: {
    /** The longest that a move may take. */
    glideBeats: 2.4,
    /** Zooms between these only cut the edges of a whole screen. */
    cutScreen: { from: 1.02, to: 1.3 },
  },
} as const
