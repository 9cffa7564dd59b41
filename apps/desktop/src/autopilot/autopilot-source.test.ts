/*
 * Runs the desktop's Autopilot calls against a test online service, so the paths, the bodies and
 * the wording of refusals are checked together with the service's own rules. Each test builds a
 * fresh world with two people, one Page and one live Pipeline. It acts as `noa` through
 * `autopilot` and writes the Pipeline's record straight into the store to set up what `amir` or
 * `noa` did earlier. The steps within a test build on one another, so their order matters.
 */
import { addRecipeVersion, type Pipeline, pipelines } from '@vellora/online-service/domain/pipelines.ts'
import { livePipeline } from '@vellora/online-service/fixtures/test-pipelines.ts'
import { testService } from '@vellora/online-service/fixtures/test-service.ts'
import { expect, test } from 'vitest'
import { signedInAt } from '../session/fixtures/test-service.ts'
import { onlineAutopilot } from './autopilot-source.ts'

const OK = { elevenlabs: 3000, withFixes: true } as const

test("Autopilot is refused while it is locked or another Member's, and its Maker may say OK to a new cost", async () => {
  const { autopilot, at, change, stored, standingOf } = await world()
  await expect(autopilot.switchOn(...at, OK)).rejects.toThrow(
    /^Autopilot opens when 3 of the last 5 .* has 0\.$/,
  )
  // Opens Autopilot and hands it to `amir` in one write, so the next refusal can only be about
  // whose it is.
  change({ autonomy: 'autopilot', autopilotOn: standingOf('amir') })
  await expect(autopilot.switchOn(...at, OK)).rejects.toThrow(/^@amir makes this Pipeline's Posts/)
  change({ autopilotOn: standingOf('noa') })
  // Switching on again as the same Maker replaces the empty `ok` but keeps `since`, so a new cost
  // does not restart the standing.
  await autopilot.switchOn(...at, OK)
  expect(stored()?.autopilotOn).toMatchObject({ ok: OK, since: standingOf('noa').since })
})

test("the evening OK is for a Grok Pipeline, and another Member's must be taken back first", async () => {
  const { online, autopilot, at, change, standingOf } = await world()
  await expect(autopilot.sayEveningOk(...at, OK)).rejects.toThrow(/^Grok does not paint/)
  // The same call now gets past the Grok refusal and meets the next one, that `amir` holds the OK.
  addRecipeVersion(online.service, { pipelineId: at[1], example: 'storybook', steps: [{ tool: 'grok' }] })
  change({ eveningPickUp: standingOf('amir') })
  await expect(autopilot.sayEveningOk(...at, OK)).rejects.toThrow(/^@amir said OK/)
  // `noa` may take back an OK that `amir` gave; after that `evening` answers null, not an error.
  await autopilot.takeBackEveningOk(...at)
  expect(await autopilot.evening(...at)).toBeNull()
  await autopilot.sayEveningOk(...at, OK)
  expect(await autopilot.evening(...at)).toMatchObject({ maker: { username: 'noa' }, ok: OK })
})

async function world() {
  const online = await testService()
  const people = { noa: online.join('noa'), amir: online.join('amir') }
  const pageId = await online.makePage(people.noa, 'Hollow Bakery')
  const { id } = livePipeline(online.service, pageId).pipeline
  const { store } = online.service
  return {
    online,
    at: [pageId, id] as const,
    autopilot: onlineAutopilot(signedInAt(online.address, people.noa.token)),
    stored: () => store.find(pipelines, { id }),
    change: (changes: Partial<Pipeline>) => store.change(pipelines, { id }, changes),
    // A standing with an old `since` and an empty `ok`, so a test can tell a kept time from a
    // fresh one and a replaced `ok` from the old.
    standingOf: (name: keyof typeof people) => ({
      personId: people[name].id,
      computerId: 'theirs',
      since: '2026-01-01T00:00:00.000Z',
      ok: {},
    }),
  }
}
