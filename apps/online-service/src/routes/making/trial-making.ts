/*
 * Starts and stops the making of a Pipeline's test Post on the Computer of the session. A start
 * first gathers the reasons against it, then in one transaction clears what is outdated, frees or
 * adds the Post and moves it to creating. A Pipeline's earlier test Post is used again, so the
 * answer also says whether the Computer must start over. Stopping lets a making go and leaves the
 * Post unclaimed.
 */
import { loginWorks } from '@vellora/records/channels/channel-login.ts'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { MAKE_POSTS_ACCESS } from '@vellora/records/people/members.ts'
import { isBuildingNow } from '@vellora/records/pipelines/pipeline-builds.ts'
import type { MakeTrialRefusal } from '@vellora/records/pipelines/trial-post.ts'
import { TRIAL_POST_SLOT } from '@vellora/records/posts/post-slot.ts'
import { BEING_MADE_STATES } from '@vellora/records/posts/post-states.ts'
import type { Store } from '../../base/database.ts'
import { notFound, refuse } from '../../base/refusal.ts'
import { makingOff } from '../../domain/people/sessions.ts'
import { testUnderWay } from '../../domain/pipeline-builds.ts'
import { channelsOf, currentRecipe, type Pipeline, pipelineOn, pipelines } from '../../domain/pipelines.ts'
import {
  FRESH_MAKING,
  forgetMaking,
  isOffline,
  isOfOldRecipe,
  letGo,
  stopMaking,
} from '../../domain/posts/makers.ts'
import { movePost } from '../../domain/posts/post-moves.ts'
import { addPost } from '../../domain/posts/post-slots.ts'
import { type Post, trialPostOf, versionInMaking } from '../../domain/posts/posts.ts'
import { keepingCosts } from '../../domain/posts/spent-so-far.ts'
import { isMadeElsewhere } from '../../domain/posts/step-results.ts'
import { type Answer, created, ok } from '../../http/answer.ts'
import type { Area, PageCall } from '../../http/route.ts'
import { makerOf } from './maker-calls.ts'

const TRIAL_POST = '/pages/{pageId}/pipelines/{pipelineId}/trial-post'

/** The making of a Pipeline's test Post. */
export const trialMakingArea: Area = {
  routes: [
    { method: 'POST', path: TRIAL_POST, access: MAKE_POSTS_ACCESS, answer: makeTrial },
    { method: 'POST', path: `${TRIAL_POST}/stop`, access: 'editor', answer: stopTrial },
  ],
}

function makeTrial(call: PageCall): Answer {
  const { service, page, path, session, body } = call
  const { store } = service
  const pipeline = pipelineOn(store, page.id, path('pipelineId'))
  const before = trialPostOf(store, pipeline.id)
  const { computerId } = session
  // Stranded means being made on a different Computer that is offline. Such a Post may be taken
  // over, while one whose Computer is online still blocks the start.
  const isStranded =
    before !== undefined &&
    BEING_MADE_STATES.includes(before.state) &&
    before.computerId !== computerId &&
    isOffline(service, before.computerId)
  const underWay = testUnderWay(service, pipeline, computerId)
  // The first reason found is the answer. A stranded Post is withheld from trialRefusal, which
  // would otherwise say being_made and prevent the take-over.
  const rule =
    trialRefusal(store, pipeline, isStranded ? undefined : before) ??
    (underWay && isBuildingNow(underWay) ? 'being_made' : undefined) ??
    computerRefusal(store, page.id, computerId)
  if (rule || computerId === null) refuse(409, 'invalid', { rule })
  // Worked out before the transaction, because the making it judges is forgotten there, and the
  // answer below needs it again.
  const isOld = before !== undefined && isOfOldRecipe(store, before)
  // A take-over keeps an earlier wish to go live. In other cases only thenLive: true in this call
  // counts, so starting again without it sets the wish back to false.
  const liveWhenTested = fieldsOf(body).thenLive === true || (isStranded && pipeline.liveWhenTested)
  const post = store.transaction(() => {
    if (isOld) keepingCosts(store, before, () => forgetMaking(service, before))
    store.change(pipelines, { id: pipeline.id }, { liveWhenTested })
    // It waits for a look, also where later Posts are made by hand.
    const trial = { slotAt: TRIAL_POST_SLOT, trial: true, autonomy: 'approve_first' } as const
    // A stranded Post has to be let go by its old Computer before movePost gives it to this one.
    // Without an earlier Post, one is added in the trial slot.
    const free = isStranded ? letGo(service, before, call.person.id) : before
    const fresh = free ?? addPost(service, pipeline, trial)
    const making = { ...makerOf(call, computerId), making: FRESH_MAKING }
    return movePost(service, fresh, 'creating', making, call.person.id)
  })
  const { id: postId, state, pickedUpAt } = post
  if (!before) return created({ postId, state, pickedUpAt })
  // What another Computer made since is carried on from here.
  const startOver = isOld || isMadeElsewhere(store, postId, versionInMaking(store, postId), computerId)
  return ok({ postId, state, pickedUpAt, ...(startOver && { startOver }) })
}

function trialRefusal(store: Store, pipeline: Pipeline, post?: Post): MakeTrialRefusal | undefined {
  const channels = channelsOf(store, pipeline)
  if (pipeline.madeFrom === 'clips') return 'clips'
  if (pipeline.state !== 'draft') return 'not_draft'
  // The length is checked as well, because every is true for an empty list and a Pipeline without
  // channels would pass.
  if (channels.length === 0 || !channels.every(({ state }) => loginWorks(state))) return 'needs'
  if (!currentRecipe(store, pipeline.id)) return 'no_recipe'
  // No Post, or one in a state not named here, is no obstacle, so a test can be made again. One
  // that waits for approval counts as made.
  if (post && BEING_MADE_STATES.includes(post.state)) return 'being_made'
  return post?.state === 'needs_approval' ? 'made' : undefined
}

function computerRefusal(
  store: Store,
  pageId: string,
  computerId: string | null,
): MakeTrialRefusal | undefined {
  // Has to come before the count, which looks for a row of this Computer on this page; making
  // turned off for another page doesn't matter here.
  if (computerId === null) return 'no_computer'
  return store.count(makingOff, { computerId, pageId }) > 0 ? 'making_off' : undefined
}

function stopTrial({ service, page, person, path }: PageCall): Answer {
  const pipeline = pipelineOn(service.store, page.id, path('pipelineId'))
  const post = trialPostOf(service.store, pipeline.id) ?? notFound()
  const isMade = BEING_MADE_STATES.includes(post.state)
  // A Post that is unclaimed already gets the same answer as one just stopped, so a second stop
  // does no harm. Other states are refused.
  if (!isMade && post.state !== 'unclaimed') refuse(409, 'not_being_made', { state: post.state })
  if (isMade) stopMaking(service, post, person.id)
  // The state is written out because post was read before stopMaking and still holds the old one.
  return ok({ postId: post.id, state: 'unclaimed' })
}
