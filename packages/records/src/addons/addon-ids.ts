/**
 * Holds the id strings of three Add-ons as named constants.
 */
export const LYRIC_TIMING_ADDON = 'lyric-timing'
export const LAUNCH_FILM_ADDON = 'launch-film'
export const DUDAROD_ADDON = 'dudarod'
