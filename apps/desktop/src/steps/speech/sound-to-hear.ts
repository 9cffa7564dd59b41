import { argv } from '../../programs/argv.ts'

/** Has FFmpeg write a sound as hearers take it, with silence before one that starts later than its picture. */
export const SOUND_TO_HEAR = argv`-vn -af aresample=async=1:first_pts=0 -ac 1 -ar 16000`
