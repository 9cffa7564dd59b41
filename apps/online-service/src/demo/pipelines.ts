import { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import { addDays, dayInZone } from '@vellora/records/core/calendar-days.ts'
import type { ExampleId } from '@vellora/records/recipes/examples.ts'
import type { Service } from '../base/service-context.ts'
import { addChannel } from '../domain/channels.ts'
import { addPipeline, addRecipeVersion, type Pipeline } from '../domain/pipelines.ts'
import type { DemoCast } from './people.ts'

/** The Pipelines that the demo's Posts are made for. */
export type DemoPipelines = Readonly<
  Record<'reels' | 'stories' | 'pictures' | 'films' | 'byHand', Pipeline>
> & {
  readonly drafts: Readonly<Record<'made' | 'inMaking' | 'stopped', Pipeline>>
}

type GivenPipeline = Pick<Pipeline, 'name' | 'goal'> & Partial<Pipeline>

/** Channels on every platform and Pipelines of every Format, on the Page with all the life on it. */
export function addDemoPipelines(service: Service, { bakery }: DemoCast): DemoPipelines {
  const pageId = bakery.id
  const instagram = addChannel(service, { pageId, platform: 'instagram', name: 'hollow.bakery' })
  const facebook = addChannel(service, { pageId, platform: 'facebook', name: 'Hollow Bakery' })
  const tiktok = addChannel(service, {
    pageId,
    platform: 'tiktok',
    name: 'hollowbakes',
    account: 'login_ends',
  })
  const youtube = addChannel(service, { pageId, platform: 'youtube', name: 'Hollow Bakery' })
  const x = addChannel(service, { pageId, platform: 'x', name: 'hollowbakery', account: 'refuses' })

  const add = (example: ExampleId, given: GivenPipeline) =>
    addWithRecipe(service, example, { pageId, state: 'live', channelIds: [instagram.id], ...given })

  const shown = {
    reels: add('kinetic', {
      name: 'Bread in one line',
      goal: 'One thing about good bread, every morning and evening.',
      channelIds: [instagram.id, facebook.id, tiktok.id],
      alsoStory: true,
      cadence: [...daily('08:00'), ...daily('18:30')],
    }),
    stories: add('story', {
      name: 'Fresh now',
      goal: 'What is warm on the shelf right now.',
      format: 'story',
      channelIds: [instagram.id, facebook.id],
      cadence: [{ period: 'week', days: ['mon', 'wed', 'fri'], time: '10:00', channelTimes: [] }],
    }),
    pictures: add('swipe_pictures', {
      name: 'Words to share',
      goal: 'A sentence worth a second look.',
      format: 'picture',
      picturesTo: 3,
      channelIds: [instagram.id, x.id],
      cadence: daily('12:15'),
    }),
    films: add('launch_film', {
      name: 'New on the menu',
      goal: 'A short film for each new loaf.',
      format: 'film',
      channelIds: [youtube.id],
      cadence: [{ period: 'month', days: [1, 15], time: '17:00', channelTimes: [] }],
    }),
    byHand: add('talking', {
      name: 'The baker explains',
      goal: 'Questions from the counter, answered to the camera.',
      autonomy: 'manual',
      cadence: [{ period: 'week', days: ['tue', 'thu'], time: '16:00', channelTimes: [] }],
    }),
  }

  add('kinetic', {
    name: 'Summer breads',
    goal: 'Light loaves for hot days.',
    state: 'paused',
    cadence: daily('09:00'),
  })
  add('kinetic', {
    name: 'Opening weeks',
    goal: 'Every day a thing that is new.',
    state: 'ended',
    cadence: daily('11:00'),
    endsOn: addDays(dayInZone(service.now(), bakery.timeZone), -20),
  })
  const bare = { pageId, channelIds: [instagram.id], cadence: daily('20:00') }
  addPipeline(service, { ...bare, name: 'Best of the stream', madeFrom: 'clips', state: 'live' })
  addPipeline(service, { ...bare, name: 'Still an idea', goal: 'Something about flour.' })

  const draft = (name: string) =>
    add('kinetic', {
      name,
      goal: 'What nobody sees at four in the morning.',
      state: 'draft',
      cadence: daily('07:00'),
    })
  return {
    ...shown,
    drafts: {
      made: draft('Crumb close-ups'),
      inMaking: draft('Behind the oven'),
      stopped: draft('Sourdough diary'),
    },
  }
}

export function addWithRecipe(
  service: Service,
  example: ExampleId,
  given: GivenPipeline & Pick<Pipeline, 'pageId'>,
): Pipeline {
  const pipeline = addPipeline(service, given)
  const { picturesFrom, picturesTo, storyKind, name, goal } = pipeline
  const pictures = { from: picturesFrom, to: picturesTo }
  const { steps, blueprint = null } = bundledExampleRecipes(example, { name, goal, pictures, storyKind })
  addRecipeVersion(service, { pipelineId: pipeline.id, example, steps, blueprint, start: 'as_it_is' })
  return pipeline
}

export function daily(time: string): Pipeline['cadence'] {
  return [{ period: 'day', time, channelTimes: [] }]
}
