import { hollowfernFiles } from '@vellora/examples/storybook/sample-files.ts'
import { storybookRecipe } from '@vellora/examples/storybook/storybook-recipe.ts'
import type { ChecksReport } from '@vellora/records/checks/checks.ts'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { DEFAULT_RULES_LOOK } from '@vellora/records/pipelines/pipeline-rules-look.ts'
import { alignWordsToNarration } from '@vellora/records/timings/narration-alignment.ts'
import { expect, test } from 'vitest'
import { hear } from '../../../../testing/stand-ins/engines/hearing.ts'
import { speak } from '../../../../testing/stand-ins/engines/speaking.ts'
import { argv } from '../../../programs/argv.ts'
import { runToEnd } from '../../../programs/run-to-end.ts'
import { useEngineStandIns } from '../../../runner/fixtures/test-engines.ts'
import { ffmpeg, mediaFolder, moving, RUN } from '../../../runner/fixtures/test-media.ts'
import type { StepExecutor } from '../../../runner/run-types.ts'
import { usable, writeJson } from '../../../runner/step-io.ts'
import { checksStep } from './checks-step.ts'

const NARRATION = 'Every evening the old man lit a lantern beside the empty road.'
const SCRIPT = {
  quote: 'The empty road',
  narration: NARRATION,
  title: 'A lantern',
  caption: 'A light.',
  hashtags: ['light', 'road', 'story'],
}
/**
 * These replace the Example's own measured limits, so that a Reel of 108 by 192 pixels with a
 * synthetic voice passes when nothing is spoiled. The other measured limits stay as the recipe has
 * them.
 */
const SMALL = { W: 108, H: 192, MIN_SECONDS: 1, LOUDNESS_TOLERANCE: 20, MAX_TRUE_PEAK: 3 }

type Spoiling = {
  readonly picture?: string
  readonly sound?: string
  readonly failsLook?: true
  readonly isDamaged?: true
}

/** Checks a small Reel of one shot. Returns each failed Check with the steps that it sends the Post back to. */
async function failuresOf({ picture = 'null', sound = 'anull', failsLook, isDamaged }: Spoiling) {
  useEngineStandIns()
  const media = await mediaFolder()
  const example = storybookRecipe(hollowfernFiles).steps.find(({ id }) => id === 'checks')
  if (!example) throw new Error('The Example has no Checks.')
  const { settings } = example
  const step = {
    ...example,
    settings: { ...settings, measured: { ...fieldsOf(settings.measured), ...SMALL } },
  }
  await media.write('plates/plate_01.png', '')
  await speak(NARRATION, media.path('voice.wav'))
  const heard = await hear(media.path('voice.wav'))
  const words = usable(alignWordsToNarration(heard, NARRATION, heard.at(-1)?.end ?? 0))
  // Leaves at least 0.9 s after the last word and rounds up to whole seconds. A last word that
  // ends at 4.3 s gives ceil(5.2) = 6 s.
  const seconds = Math.ceil((words.at(-1)?.end ?? 0) + 0.9)
  const captions = words.map(({ word: text, start, end }) => ({
    text,
    start,
    end,
    x: 200,
    y: 400,
    w: 300,
    h: 60,
  }))
  await media.write('timings/words.json', words)
  await media.write('render/captions.json', { drawn: true, style: 'word_cloud', captions })
  // One shot covers the whole video: at 30 frames a second, 6 s make 180 frames. A length that
  // differed from the video's would bring in faults that the test did not ask for.
  await media.write('layout/layout.json', {
    shots: [{ frames: 30 * seconds, plate: 'plate_01.png', camera: 'push' }],
  })
  await media.write('script/script.json', SCRIPT)
  await media.write('visual/visual_script.json', { shots: [{ n: 1 }] })
  // The defaults `null` and `anull` are ffmpeg filters that pass picture and sound through
  // unchanged, so one command serves each case. `apad` adds endless silence after the voice, and
  // `-t` cuts both streams at the same length.
  const args = argv`-v error -f lavfi -i ${moving(seconds)} -i ${media.path('voice.wav')} -vf ${picture}
    -af ${`${sound},apad`} -t ${seconds} -preset ultrafast ${media.path('render/final.mp4')}`
  await runToEnd('Making a Reel', ffmpeg.ffmpeg, args, RUN)
  // The damage comes after the encoding, because it overwrites the finished file with plain text.
  if (isDamaged) await media.write('render/final.mp4', 'no video')

  const ai: StepExecutor = async ({ settings: { schema } }, { output }) => {
    // The points are read from the schema that the step sends, so the answer covers just the
    // points that were asked about and need not be kept in line with a list here.
    const points = Object.keys(fieldsOf(fieldsOf(fieldsOf(fieldsOf(schema).properties).checks).properties))
    const broken = {
      pass: false,
      problem: 'Three arms.',
      fix: 'Two.',
      where: 'shot 1',
      owner: 'director',
      point: 'broken',
      repaint: true,
    }
    const verdicts = points.map(point => [point, failsLook && point === 'C8' ? broken : { pass: true }])
    await writeJson(output, { checks: Object.fromEntries(verdicts), summary: 'Seen.' })
  }
  const { rules, look: pipelineLook } = DEFAULT_RULES_LOOK
  await media.run(checksStep({ ffmpeg, rules, pipelineLook, ai, account: 'claude' }), step)
  const { checks }: ChecksReport = await media.json(step.writes)
  // Each problem becomes one string: the Check's number, the step to go back to, then the plates
  // to repaint. Check 5 sending plate_01 back to be painted gives "5 plates plate_01".
  const sentBack = checks.flatMap(({ check, problems }) =>
    problems.map(({ step, repaint = [] }) => [check, step, ...repaint].join(' ')),
  )
  // One fault can raise several problems with the same target, so repeats are dropped and the
  // order of first appearance is kept.
  return [...new Set(sentBack)]
}

// The damaged file fails Checks 2, 3 and 5, which need a readable video. Checks 1 and 4 still
// pass, because they judge the plan and the script.
test.each<[string, Spoiling, readonly string[]]>([
  ['nothing wrong', {}, []],
  ['a black stretch', { picture: "drawbox=c=black:t=fill:enable='between(t,1,1.5)'" }, ['2 render']],
  ['a voice that falls silent', { sound: "volume=0:enable='gt(t,1.2)'" }, ['3 render']],
  ['a badly painted plate', { failsLook: true }, ['5 plates plate_01']],
  ['a damaged file', { isDamaged: true }, ['2 render', '3 render', '5 render']],
])('a Reel with %s fails the right Checks', async (_, spoiling, expected) => {
  expect(await failuresOf(spoiling)).toEqual(expected)
})
