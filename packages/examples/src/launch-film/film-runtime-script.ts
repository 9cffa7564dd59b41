import { LAUNCH_FILM_PARTS } from '@vellora/records/launch-film/film-data.ts'
import { drawHeadings } from './film-runtime/draw-headings.ts'
import { drawScreens } from './film-runtime/draw-screens.ts'
import { followTimeline } from './film-runtime/follow-timeline.ts'
import { pageTools } from './film-runtime/page-tools.ts'
import { placeStage } from './film-runtime/place-stage.ts'
import { runFilm } from './film-runtime/run-film.ts'

/** What `runFilm` is handed in the page, where nothing can be imported. */
const HANDED = { pageTools, followTimeline, placeStage, drawScreens, drawHeadings }

/**
 * The script that draws a launch film's screens, camera and typed lines in its page. It is the source of the functions
 * above, so each of them uses nothing but the page and what it is handed.
 */
export const LAUNCH_FILM_RUNTIME_SCRIPT = `(${runFilm})(window, {
${Object.entries(HANDED)
  .map(([name, part]) => `${name}: ${part}`)
  .join(',\n')}
}, ${JSON.stringify(LAUNCH_FILM_PARTS)})`
