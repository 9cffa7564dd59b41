import { IDEAS_WAITING_MAX } from '@vellora/records/pipelines/pipeline-ideas.ts'
import { DEFAULT_RULES_LOOK } from '@vellora/records/pipelines/pipeline-rules-look.ts'
import { DEFAULT_TEXT_STYLE } from '@vellora/records/text-style/text-style.ts'
import type { Service } from '../base/service-context.ts'
import { addIdea } from '../domain/ideas.ts'
import { lessonsOf, saveLesson, switchLesson } from '../domain/lessons.ts'
import { saveLooks } from '../domain/pipeline-looks.ts'
import type { DemoCast } from './people.ts'
import type { DemoPipelines } from './pipelines.ts'

const FIXED = [
  'Captions come on with the word that is said',
  'No word of a caption stands alone on its line',
  'The first frame is never black',
  'The voice is louder than the music',
  'A shot stays for no more than four seconds',
  'The last line stays until it can be read',
  'Hands have five fingers',
  'Steam rises and does not fall',
]
const ASKED = [
  'Say loaf, not product',
  'Never promise that bread is healthy',
  'Begin with the sound of the crust',
  'Name the flour',
  'Speak as one baker to one guest',
  'Show the oven before the loaf',
  'Keep the street name out of the picture',
  'No jokes about calories',
  'Warm light, also in the morning',
  'End without a question',
  'Numbers are written as words',
  'One thought for each Post',
]
const IDEAS = ['Why the first slice is the best', 'What happens at four in the morning', 'A loaf that failed']
const THINGS = ['rye', 'spelt', 'oats', 'the old oven', 'the first guest', 'butter', 'a rainy day', 'crumbs']

/** What two Pipelines know by now: Lessons up to the last place, ideas up to the last place, and their look. */
export function addDemoLearning(
  service: Service,
  { noa, amir }: DemoCast,
  { reels, pictures }: DemoPipelines,
): void {
  const { store } = service
  for (const text of FIXED) saveLesson(service, reels.id, { key: `fix ${text}`, text, origin: 'build_fix' })
  for (const text of ASKED) saveLesson(service, reels.id, { key: `added ${text}`, text, origin: 'added' })
  for (const row of lessonsOf(store, reels.id).slice(7, 9)) switchLesson(service, row, 'look', 'member')

  for (const text of IDEAS) addIdea(service, { pipelineId: reels.id, text, addedBy: noa.id })
  for (let count = 0; count < IDEAS_WAITING_MAX; count += 1) {
    const thing = THINGS[count % THINGS.length]
    addIdea(service, {
      pipelineId: pictures.id,
      text: `${count + 1}. A sentence about ${thing}`,
      addedBy: amir.id,
    })
  }

  const rules = {
    themes: ['Patience', 'Craft', 'Mornings'],
    themeRest: 2,
    quoteMemory: 20,
    wordsToAvoid: ['cheap'],
  }
  const look = {
    captions: 'Short, in the lower third',
    colours: ['#5b3fd9', '#f2c14e'],
    voice: 'Calm and warm',
  }
  saveLooks(store, reels.id, {
    rulesLook: { ...DEFAULT_RULES_LOOK, rules, look },
    textStyle: { ...DEFAULT_TEXT_STYLE, animations: ['slam', 'whip'], colour: '#f2c14e', capitals: true },
  })
}
