import { pageScopeOf, withPageChoice } from '@vellora/records/people/page-choices.ts'

export const NOA_ID = '6a0e2c1b-5f43-4d8e-9a57-1c3be0f7d214'
export const BAKERY_ID = 'b3d94f60-27ac-4e1f-8c05-7e62a9d1f438'

/**
 * What a Computer has in its `page-choices.json` once Noa chose the bakery.
 * @kept script/start and script/drive open the demo with it. It stands apart, so that they load nothing else with it.
 */
export const DEMO_PAGE_CHOICES = withPageChoice({}, NOA_ID, pageScopeOf(BAKERY_ID))
