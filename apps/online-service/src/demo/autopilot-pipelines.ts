import { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import type { ExampleId } from '@vellora/records/recipes/examples.ts'
import type { Service } from '../base/service-context.ts'
import { computers } from '../domain/people/sessions.ts'
import { addPipeline, addRecipeVersion, type Pipeline } from '../domain/pipelines.ts'
import { movePost } from '../domain/posts/post-moves.ts'
import { addPost } from '../domain/posts/post-slots.ts'
import type { DemoMaker } from './maker.ts'
import type { DemoCast } from './people.ts'
import type { DemoPipelines } from './pipelines.ts'

/** Before the longest period that Stats show. */
const LONG_AGO_DAYS = [100, 107]

const GROK_PLATES = {
  tool: 'grok',
  settings: {
    action: 'plates',
    via: 'hollowfern/plates',
    reference: 'hero/hero.png',
    fallback: 'klein',
    grok: {
      SUFFIX: 'Nobody is in the painting.',
      SUFFIX_IN: 'The hero is the one of the reference.',
      REFERENCE: 'hero/hero.png',
    },
  },
}

/** Autopilot on, and locked at 2 of 3, and Grok plates with an evening OK. Amir's Computer is away, so nothing starts. */
export function addDemoAutopilot(
  service: Service,
  { amir, bakery }: DemoCast,
  { byHand }: DemoPipelines,
  { pickUp, approve, publish }: DemoMaker,
): void {
  const { store, now } = service
  const daysAgo = (days: number) => new Date(now() - days * DAY_MS).toISOString()
  const computerId = store.find(computers, { personId: amir.id })?.id ?? ''
  const standing = { personId: amir.id, computerId, since: daysAgo(12), ok: { withFixes: true } } as const

  function add(example: ExampleId, given: Pick<Pipeline, 'name' | 'goal'> & Partial<Pipeline>): Pipeline {
    const pipeline = addPipeline(service, {
      pageId: bakery.id,
      state: 'paused',
      channelIds: byHand.channelIds,
      cadence: [{ period: 'month', days: [22], time: '13:30', channelTimes: [] }],
      ...given,
    })
    const { steps, blueprint = null } = bundledExampleRecipes(example, {
      ...given,
      pictures: { from: 1, to: 1 },
      storyKind: 'picture',
    })
    const withGrok = steps.map(step =>
      fieldsOf(step).tool === 'higgsfield' ? { ...fieldsOf(step), ...GROK_PLATES } : step,
    )
    addRecipeVersion(service, {
      pipelineId: pipeline.id,
      example,
      steps: withGrok,
      blueprint,
      start: 'as_it_is',
    })
    return pipeline
  }

  add('kinetic', {
    name: 'Flour of the month',
    goal: 'One flour, and what it is good for.',
    state: 'live',
    autonomy: 'autopilot',
    autopilotOn: standing,
  })
  const tales = add('storybook', {
    name: 'Tales from the mill',
    goal: 'A small story about patience.',
    eveningPickUp: { ...standing, ok: { elevenlabs: 4000, withFixes: true } },
  })
  const sentAt = new Date(now()).toISOString()
  const until = new Date(now() + 5 * DAY_MS).toISOString()
  movePost(
    service,
    pickUp(addPost(service, tales, { slotAt: new Date(now() + 6 * DAY_MS).toISOString() })),
    'waiting_for_grok_plates',
    {
      wait: { back: 'creating' },
      plates: {
        request: 'vellora-2026-10-28-0a1b2c3d-0a1b2c',
        via: GROK_PLATES.settings.via,
        commit: '5b3fd9a',
        sentAt,
        until,
      },
    },
  )
  for (const at of LONG_AGO_DAYS.map(daysAgo)) {
    publish(approve(addPost(service, tales, { slotAt: at })), at)
  }
}
