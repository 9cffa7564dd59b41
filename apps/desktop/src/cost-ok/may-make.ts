/** What Home allows this Computer to start. Each check throws its refusal as a `CostOkError`. */

import { asSentence, sentence, type Wording } from '@vellora/records/core/sentence.ts'
import { homeJob } from '@vellora/records/home/home-cards.ts'
import type { Home, HomePostRow, HomeState } from '@vellora/records/home/home-rows.ts'
import { isTakeOverState } from '@vellora/records/making/take-over.ts'
import { canMakePosts } from '@vellora/records/people/members.ts'
import { type PipelineFormat, testPostName } from '@vellora/records/posts/pipeline-format.ts'
import { CostOkError } from '../session/cost-ok-error.ts'

export function notWaiting(): CostOkError {
  return new CostOkError('That Post is not waiting to be picked up any more.', false)
}

export function homeForPickUp(state: HomeState): Home {
  return readyHome(state, 'that Post can be picked up')
}

export function postToPickUp(state: HomeState, postId: string, now: number): HomePostRow {
  const { posts, pages } = homeForPickUp(state)
  const post = posts.find(({ id }) => id === postId)
  const page = pages.find(({ id }) => id === post?.pageId)
  if (!post || !page || !canMakePosts(page.access) || homeJob(post, page.access, now) !== 'pick_up')
    throw notWaiting()
  if (page.making) return post
  throw makingIsOff(page.name, isTakeOverState(post.state) ? 'take this Post over' : 'pick this Post up')
}

export function checkMayMakeTrial(state: HomeState, pageId: string, format?: PipelineFormat): void {
  const test = { test: asSentence(testPostName(format)) }
  const home = readyHome(state, sentence('the {test} can be made', test))
  checkMayMake(home, pageId, sentence('make its {test}', test), sentence('make the {test}', test))
}

export function checkMaySwitchAutopilotOn(state: HomeState, pageId: string): void {
  const home = readyHome(state, 'Autopilot can be switched on')
  checkMayMake(home, pageId, 'switch Autopilot on', "make Autopilot's Posts")
}

function readyHome(state: HomeState, whether: Wording): Home {
  if (state.phase === 'ready') return state
  throw new CostOkError(
    sentence('Home has not been read yet, so Vellora cannot tell whether {question}.', {
      question: asSentence(whether),
    }),
    true,
  )
}

function checkMayMake({ pages }: Home, pageId: string, editorsCan: Wording, computerCannot: Wording): void {
  const page = pages.find(({ id }) => id === pageId)
  if (!page || !canMakePosts(page.access)) {
    throw new CostOkError(
      sentence('Only an Editor or a Manager of the Page can {what}.', { what: asSentence(editorsCan) }),
      false,
    )
  }
  if (!page.making) throw makingIsOff(page.name, computerCannot)
}

function makingIsOff(pageName: string, cannot: Wording): CostOkError {
  return new CostOkError(
    sentence('Making is off on this computer for {pageName}, so it cannot {what}. Turn it on in Members.', {
      pageName,
      what: asSentence(cannot),
    }),
    false,
  )
}
