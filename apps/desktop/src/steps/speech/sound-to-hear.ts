import { argv } from '../../programs/argv.ts'

/** DJs' sets last this long. A sound is written out whole, and a small file can hold days of silence. */
export const LONGEST_SOUND_HOURS = 4

/** Ends what FFmpeg writes there, whatever length a file states. */
export const AT_MOST_LONGEST = argv`-t ${LONGEST_SOUND_HOURS * 3600}`

/** Has FFmpeg write a sound as hearers take it, with silence before one that starts later than its picture. */
export const SOUND_TO_HEAR = argv`${AT_MOST_LONGEST} -vn -af aresample=async=1:first_pts=0 -ac 1 -ar 16000`
