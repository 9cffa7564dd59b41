import type { VersionFacts } from '@vellora/records/checks/upload-finish.ts'
import type { Service } from './frame/service-parts.ts'
import { addChannel } from './store/channels.ts'
import { addPipeline, addRecipeVersion, type Pipeline } from './store/pipelines.ts'
import { keepSlots } from './store/post-slots.ts'
import { type Post, posts } from './store/posts.ts'

/** An AI step that writes a line, and a paid one that makes a file from it. */
export const TEST_STEPS = [
  {
    id: 'words',
    name: 'Words',
    kind: 'ai',
    prompt: 'Write a line.',
    settings: { schema: { type: 'object', properties: { line: { type: 'string' } }, required: ['line'] } },
    writes: 'words/words.json',
  },
  {
    id: 'video',
    name: 'Video',
    kind: 'tool',
    tool: 'higgsfield',
    settings: { action: 'plate', prompt: 'A loaf of bread.', model: 'soul' },
    reads: ['words/words.json'],
    writes: 'video/video.mp4',
  },
]

const CHECK = { passed: true, reason: null }

/** What an upload tells of a Version that came through its Checks. */
export const TEST_VERSION: VersionFacts = {
  lengthSeconds: 6,
  creditsSpent: 0,
  checks: [CHECK, CHECK, CHECK, CHECK, CHECK],
  words: { title: 'Good bread', caption: 'Takes time.', description: '', hashtags: ['bread'] },
  fix: null,
  redoNote: null,
}

/** A live Pipeline with a Channel, a Recipe and a Slot a day, and its next Posts, the first to come first. */
export function livePipeline(
  service: Service,
  pageId: string,
  given: Partial<Pipeline> = {},
): { readonly pipeline: Pipeline; readonly posts: readonly Post[] } {
  const channel = addChannel(service, { pageId, platform: 'instagram', name: 'hollow.bakery' })
  const pipeline = addPipeline(service, {
    pageId,
    name: 'Daily bread',
    state: 'live',
    channelIds: [channel.id],
    cadence: [{ period: 'day', time: '18:00', channelTimes: [] }],
    ...given,
  })
  addRecipeVersion(service, { pipelineId: pipeline.id, example: 'storybook', steps: TEST_STEPS })
  keepSlots(service, pipeline.id)
  return { pipeline, posts: service.store.list(posts, { pipelineId: pipeline.id }, 'slotAt') }
}
