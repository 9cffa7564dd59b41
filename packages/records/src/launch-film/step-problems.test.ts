import { expect, test } from 'vitest'
import { launchFilmStepProblems } from './step-problems.ts'

const reads = ['build/page.json', 'screens/screens.json', 'plan/plan.json']
const inputs = { page: reads[0], screens: reads[1], plan: reads[2] }
const folder = 'screens/pictures'
const video = { width: 1920, height: 1080, fps: 30 }
const SIZE = 'renders a Launch film at 1920×1080, which is what its Checks hold it to.'
const FPS = 'needs video.fps, a whole number of frames a second from 1 to 60.'

test.each([
  [undefined, []],
  [{ action: 'launch_film_track' }, []],
  [{ action: 'launch_film_screens', folder, address: ' ' }, []],
  [
    { action: 'launch_film_screens', folder: '../screens', address: 'http://a.io' },
    [
      "needs folder, where the product's screens are put.",
      'has a web address that cannot be used: The web address has to start with https://, so that the demo sign-in is not sent in the clear.',
    ],
  ],
  [
    { action: 'launch_film_screens', folder, address: 5 },
    ["needs address, the product's web address, as text."],
  ],
  [{ action: 'launch_film_self_check', inputs }, []],
  [
    { action: 'launch_film_self_check', inputs: { ...inputs, plan: 'checks/plan.json' } },
    ['needs inputs.plan, one of the paths it reads.'],
  ],
  [{ action: 'launch_film_render', inputs, video }, []],
  [{ action: 'launch_film_render', inputs, video: { ...video, width: 1080, fps: 29.97 } }, [SIZE, FPS]],
  [{ action: 'launch_film_render', inputs }, [SIZE, FPS]],
])('a step with the settings %j', (settings, problems) => {
  expect(launchFilmStepProblems({ kind: 'built_in', settings, reads })).toEqual(problems)
})
