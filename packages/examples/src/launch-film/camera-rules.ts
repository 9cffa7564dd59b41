import { LAUNCH_FILM_RUNTIME } from '@vellora/records/launch-film/film-schedule.ts'
import { LAUNCH_FILM } from '@vellora/records/launch-film/launch-film.ts'
import { LAUNCH_FILM_SELF_CHECK } from '@vellora/records/launch-film/self-check/self-check.ts'

const { move, placeholderLeadSeconds } = LAUNCH_FILM_RUNTIME
const { cutScreen } = LAUNCH_FILM_SELF_CHECK.camera

/** How long a move of the camera takes, in beats. */
export const MOVE_BEATS = `${move.minBeats} to ${move.maxBeats}`

/** What the AI is told of a launch film's camera. */
export const CAMERA_RULES = `The camera (rules 13 to 18 of the launch-film skill): a move is a calm glide of ${MOVE_BEATS} beats that has landed before the stop where the viewer reads or a result shows, and the camera then holds still to the end of that stop. Never lay one slow push-in or zoom across a scene or a stop: a creep from 1.00 to 1.08 over a scene runs through every result in it.
Show a whole screen whole, at zoom 1.00, or go in to ${cutScreen.to} or closer on the one part being used: a zoom in between only cuts the screen's edges. Never go past the screen's own pixels: a screenshot ${LAUNCH_FILM.width} px wide allows zoom 1.00, a 2x capture zoom 2, and anything closer needs a 6x close-up.
A line that a user types into an input starts at least ${placeholderLeadSeconds} s after its screen is on and the camera has landed on it, so that the empty input and its placeholder are read first. Its first letter is on the line's start frame.`
