import { entryWords } from '@vellora/records/actions/action-list.ts'
import { clockInZone, dayInZone } from '@vellora/records/core/calendar-days.ts'
import { t, tn } from '@vellora/records/core/words.ts'
import { isBuildingNow, type TestUnderWay } from '@vellora/records/pipelines/pipeline-builds.ts'
import type { PipelineEntry } from '@vellora/records/pipelines/pipelines-list.ts'
import { type PipelineFormat, testPostName } from '@vellora/records/posts/pipeline-format.ts'
import type { Autonomy } from '@vellora/records/posts/post-states.ts'
import { slotInSentence } from '@vellora/records/posts/slot-label.ts'
import { localTimeZone } from '../dates.ts'
import { isolated } from '../members.ts'

const GO_LIVE_LINES: Readonly<Record<Autonomy, () => string>> = {
  approve_first: () =>
    t('No Post goes out until an Editor approves it. You can pause the Pipeline at any time.'),
  manual: () =>
    t(
      'An Editor makes each Post with the agent, and finishing it schedules it. You can pause the Pipeline at any time.',
    ),
  autopilot: () =>
    t('Posts that pass their Checks go out by themselves. You can pause the Pipeline at any time.'),
}

export function goLiveWords(pipelineName: string, autonomy: Autonomy) {
  const { button, leave } = entryWords('go_live')
  return {
    title: t('Turn {pipelineName} on?', { pipelineName }),
    line: GO_LIVE_LINES[autonomy](),
    leave,
    confirm: button,
  }
}

export function stopTrialWords(format: PipelineFormat) {
  const test = testPostName(format)
  return {
    title: t('Stop making the {test}?', { test }),
    body: t(
      'The steps that are done are kept, and you can make it again later. Credits already spent are not given back.',
    ),
    keep: t('Keep making it'),
    stop: t('Stop the {test}', { test }),
  }
}

type DeleteFacts = Pick<PipelineEntry, 'state' | 'test' | 'format' | 'publishedPosts' | 'partlyOut'> & {
  readonly postsAhead: number
  /** The user name of whoever is asked. */
  readonly viewer: string
}

/** What deleting does, a paragraph for each sentence. */
export function deleteQuestionWords(facts: DeleteFacts): readonly string[] {
  const { state, test, format, viewer } = facts
  const others = test?.maker && {
    maker: isolated(`@${test.maker}`),
    test: testPostName(format),
  }
  return [
    ...(state === 'draft'
      ? [t('Its Recipe, Cadence and ideas go with it. This cannot be undone.')]
      : deletedPostsWords(facts)),
    ...(others
      ? [
          test.maker === viewer
            ? t('The {test} on your other computer is deleted, too.', others)
            : t('The {test} on the computer of {maker} is deleted, too.', others),
        ]
      : []),
  ]
}

function deletedPostsWords({
  postsAhead,
  publishedPosts: published,
  partlyOut = 0,
}: DeleteFacts): readonly string[] {
  return [
    t('It makes no more Posts. This cannot be undone.'),
    ...(postsAhead === 0
      ? []
      : [
          tn(
            postsAhead,
            'Its 1 Post that has not gone out is cancelled.',
            'Its {count} Posts that have not gone out are cancelled.',
          ),
        ]),
    ...(published === 0
      ? []
      : [
          tn(
            published,
            'Its 1 published Post stays, with its stats.',
            'Its {count} published Posts stay, with their stats.',
          ),
        ]),
    ...(partlyOut === 0
      ? []
      : [
          tn(
            partlyOut,
            '1 Post that is out on some of its Channels goes to no others.',
            '{count} Posts that are out on some of their Channels go to no others.',
          ),
        ]),
  ]
}

/** Somebody is at the test Post already; on this Computer unless a maker is named. `viewer` is a user name, too. */
export function testUnderWayWords(
  { stage, maker }: TestUnderWay,
  viewer: string | undefined,
  format: PipelineFormat,
): string {
  const test = testPostName(format)
  if (maker === undefined) return t('The {test} is being made', { test })
  if (maker === viewer)
    return stage === 'built' ? t('Ready on your other computer') : t('Your other computer is making it')
  const who = { test, maker: isolated(`@${maker}`) }
  return stage === 'built'
    ? t('{maker} has a {test} to look at', who)
    : t('{maker} is making the {test}', who)
}

/** `maker` and `viewer` are user names. */
export function madeElsewhereTitle(maker: string, viewer: string | undefined, test: string): string {
  return maker === viewer
    ? t('Your other computer is making the {test}…', { test })
    : t('{maker} is making the {test}…', { test, maker: isolated(`@${maker}`) })
}

/** A Build on another Computer. Another test Post is offered once nobody is at that one. */
export function othersBuildWords(build: TestUnderWay, viewer: string, format: PipelineFormat, now: number) {
  const { stage, maker = '', awaySince } = build
  const test = testPostName(format)
  const who = { test, maker: isolated(`@${maker}`) }
  const isOwn = maker === viewer
  const built = isOwn
    ? t('The {test} is ready on your other computer.', who)
    : t('{maker} has the {test} ready.', who)
  const begun = isOwn ? t('Your other computer began the {test}.', who) : t('{maker} began the {test}.', who)
  const making = awaySince === undefined ? madeElsewhereTitle(maker, viewer, test) : begun
  const onceKept = isOwn
    ? t(
        'Look at it there. Once you keep it, you can go on from here, too: make the {test} here, then turn the Pipeline on.',
        who,
      )
    : t(
        'They look at it first. Once they keep it, you can go on from here, too: make the {test} here, then turn the Pipeline on.',
        who,
      )
  return {
    title: stage === 'built' ? built : making,
    detail: awaySince === undefined ? onceKept : awayWords(awaySince, isOwn, now),
    another: isBuildingNow(build) ? undefined : t('Make another one here'),
    ask: t('Make a second {test}?', who),
    askBody: t('The first one stays where it is. Each is made, and paid for, by itself.'),
    keep: t('Wait for the first'),
  }
}

/** A Build whose Pipeline was turned on without it. */
export function lateBuildWords(format: PipelineFormat) {
  const test = testPostName(format)
  return {
    lead: t('This Pipeline was turned on without this {test}.', { test }),
    whileBuilding: t(
      'It makes its Posts already. Once the {test} is ready, you choose whether the next ones are made like it.',
      { test },
    ),
    choice: t('Keep the {test}, and the next Posts are made like it. Or leave the Pipeline as it is.', {
      test,
    }),
    leave: t('Leave it as it is'),
    ask: t('Delete this {test}?', { test }),
    askBody: t('The Pipeline goes on as it is. What was built is deleted, which cannot be undone.'),
    keep: t('Not now'),
    remove: t('Delete the {test}', { test }),
  }
}

/** What a Pipeline's going live does to the Build that somebody has of it. */
export function othersBuildStays({ stage, maker }: TestUnderWay, format: PipelineFormat): string | undefined {
  if (stage === 'making' || maker === undefined) return undefined
  return t(
    'The {test} of {maker} stays on their computer. They can still have the next Posts made like it.',
    {
      test: testPostName(format),
      maker: isolated(`@${maker}`),
    },
  )
}

function awayWords(awaySince: string, isOwn: boolean, now: number): string {
  const zone = localTimeZone()
  const isToday = dayInZone(awaySince, zone) === dayInZone(now, zone)
  const time = isToday ? clockInZone(awaySince, zone).time : slotInSentence(awaySince, now, zone)
  return isOwn
    ? t("That computer hasn't been heard from since {time}. Wait for it, or go on here.", { time })
    : t("Their computer hasn't been heard from since {time}. Wait for it, or go on here.", { time })
}
