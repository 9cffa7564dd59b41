import { LAUNCH_FILM_CHECKS_SETTINGS } from '@vellora/records/launch-film/film-checks-settings.ts'
import {
  LAUNCH_FILM,
  LAUNCH_FILM_FILES,
  LAUNCH_FILM_RENDER_ACTION,
  LAUNCH_FILM_SCREENS_ACTION,
  LAUNCH_FILM_SCREENS_FOLDER,
  LAUNCH_FILM_SELF_CHECK_ACTION,
  LAUNCH_FILM_STEPS,
  LAUNCH_FILM_TRACK_ACTION,
} from '@vellora/records/launch-film/launch-film.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import { UPLOAD_ACTION, type UploadInputs, uploadReads } from '@vellora/records/steps/upload-step.ts'
import type { PipelineAbout } from '../example-project.ts'
import { launchFilmBriefPrompt, launchFilmBuildPrompt, launchFilmPlanPrompt } from './launch-film-prompts.ts'
import { launchFilmBriefSchema, launchFilmPageSchema, launchFilmPlanSchema } from './launch-film-schemas.ts'

/** Marks a step whose AI writes the film's page, and is given the launch film's skills to read. */
export const LAUNCH_FILM_BUILD_SETTINGS = { hyperframesPage: true, launchFilm: true } as const

/** A wide film that shows the Member's own product at work, cut to the bars of a track. */
export function launchFilmRecipe({ about }: { readonly about?: PipelineAbout } = {}): Recipe {
  const files = LAUNCH_FILM_FILES
  const steps = LAUNCH_FILM_STEPS
  const { brief, screens, plan, track } = files
  const { width, height, fps } = LAUNCH_FILM
  const uploaded: UploadInputs = {
    report: files.report,
    video: files.video,
    cover: files.cover,
    words: brief,
    film: files.contents,
  }
  return {
    steps: [
      {
        id: steps.brief,
        name: 'Brief',
        kind: 'ai',
        does: 'Writes the words of the film: the product, its features in film order (each a heading of 2 to 4 words), the problem line, the swapping line, the slogan and the address, and the title and captions of the Post',
        prompt: launchFilmBriefPrompt(about),
        settings: { schema: launchFilmBriefSchema() },
        reads: [],
        writes: brief,
      },
      {
        id: steps.screens,
        name: 'Screens',
        kind: 'built_in',
        does: "Gets the product's own screens: with the product's web address and a demo sign-in, Vellora's browser goes through the product's features in the film's order and captures every screen, every press with the box of what was pressed, and a close-up of it; with no web address, the screenshots uploaded to the Pipeline's Library are used",
        settings: {
          action: LAUNCH_FILM_SCREENS_ACTION,
          folder: LAUNCH_FILM_SCREENS_FOLDER,
          address: '',
        },
        reads: [brief],
        writes: steps.screens,
      },
      {
        id: steps.track,
        name: 'Hear the track',
        kind: 'built_in',
        does: "Listens to the tracks of the Pipeline's Music Folder and picks the first one with a steady beat a launch film can be cut to, so that the Plan is laid on its real tempo and the music is not stretched to meet a guess. With no track the Post stops here, before anything is paid for",
        settings: { action: LAUNCH_FILM_TRACK_ACTION },
        reads: [],
        writes: track,
      },
      {
        id: steps.plan,
        name: 'Plan',
        kind: 'ai',
        does: "Lays the film on the music's beat grid: the story script (story.js: when each feature starts and how long it runs, and the typed lines), the shots script (shots.js: the scene bars, the slogan bar and the end bar) and the numbers the sound is laid from (bar 1, the scenes on their bars, the typed lines)",
        prompt: launchFilmPlanPrompt(),
        settings: { schema: launchFilmPlanSchema(), launch_film: 'plan', track },
        reads: [track, brief, screens],
        writes: plan,
      },
      {
        id: steps.build,
        name: 'Build',
        kind: 'ai',
        does: "Builds the film as one HyperFrames page with one paused GSAP timeline, following the launch-film skill with dudarod's engine notes and GreenSock's skills",
        prompt: launchFilmBuildPrompt(),
        settings: { schema: launchFilmPageSchema(), ...LAUNCH_FILM_BUILD_SETTINGS },
        reads: [brief, screens, plan],
        writes: files.page,
      },
      {
        id: steps.selfCheck,
        name: 'Self-check',
        kind: 'built_in',
        does: 'Goes through the page in a browser before anything is drawn: takes a frame at every key moment of every shot, measures what code can (a hand-off within 1 px, text inside the frame, headings that hold, no black frame, the length), and has the AI look at the frames for the rest. A page that fails is fixed and looked at again, twice at most; one that still fails stops the Post with the reasons. The page that passed is the one drawn',
        settings: {
          action: LAUNCH_FILM_SELF_CHECK_ACTION,
          inputs: { page: files.page, screens, plan },
        },
        reads: [files.page, screens, plan],
        writes: files.selfCheck,
      },
      {
        id: steps.sound,
        name: 'Sound and render',
        kind: 'built_in',
        does: "Renders the page with HyperFrames at 1920×1080, then puts the Music Folder's track under it on the plan's bars (sped up or slowed by 4 % at most), a soft key tap on every typed letter, at the platforms' loudness with the music fading out under the lockup; the track's licence is kept with the Post",
        settings: {
          action: LAUNCH_FILM_RENDER_ACTION,
          inputs: { page: files.checkedPage, screens, plan },
          video: { width, height, fps },
        },
        reads: [files.checkedPage, screens, plan],
        writes: steps.sound,
      },
      {
        id: steps.checks,
        name: 'Checks',
        kind: 'check',
        does: "Checks the film (1920×1080, wide, 60 to 100 seconds, no black, a file under the limit), its sound at the platforms' loudness and that it fades out, and its words against the Pipeline's rules; makes the frames sheet and the short list of what is in the film",
        settings: LAUNCH_FILM_CHECKS_SETTINGS,
        reads: [files.video, brief, screens, files.selfCheck, files.sound],
        writes: files.report,
      },
      {
        id: steps.upload,
        name: 'Upload',
        kind: 'built_in',
        does: 'Sends the film and its cover to the online service; the Post waits in Needs you with the film, its frames sheet and what is in it, once the service has confirmed them',
        settings: { action: UPLOAD_ACTION, inputs: uploaded, cover: 'given' },
        reads: uploadReads(uploaded),
        writes: 'upload/upload.json',
      },
    ],
  }
}
