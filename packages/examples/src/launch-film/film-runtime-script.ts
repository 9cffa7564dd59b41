import { pageScript } from '@vellora/records/core/page-script.ts'
import { LAUNCH_FILM_PARTS } from '@vellora/records/launch-film/film-data.ts'
import { drawHeadings } from './film-runtime/draw-headings.ts'
import { drawScreens } from './film-runtime/draw-screens.ts'
import { followTimeline } from './film-runtime/follow-timeline.ts'
import { pageTools } from './film-runtime/page-tools.ts'
import { placeStage } from './film-runtime/place-stage.ts'
import { runFilm } from './film-runtime/run-film.ts'

/** The script that draws a launch film's screens, camera and typed lines in its page. */
export const LAUNCH_FILM_RUNTIME_SCRIPT = pageScript(
  runFilm,
  { pageTools, followTimeline, placeStage, drawScreens, drawHeadings },
  LAUNCH_FILM_PARTS,
)
