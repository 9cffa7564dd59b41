import { expect, test } from 'vitest'
import { parseKineticChecks } from '../checks/steps/kinetic-checks.ts'
import { parseKineticMusic, parseKineticRender } from '../compositions/kinetic/kinetic-steps.ts'
import { parseQuotePictureRender } from '../compositions/pictures/quote-picture.ts'
import { parseSwipePicturesRender } from '../compositions/pictures/swipe-pictures.ts'
import { fieldsOf, type ReadResult } from '../core/parsed.ts'
import { parseLyricRender } from '../footage/lyric/lyric-render.ts'
import { parseLyricSourcesStep } from '../footage/lyric/lyric-sources.ts'
import { problemsOf, type WrittenStep } from '../recipes/step-settings.ts'
import { FOOTAGE_STEPS } from './fixtures/footage-steps.ts'
import { MOTION_STEPS } from './fixtures/motion-steps.ts'
import { NARRATED_STEPS } from './fixtures/narrated-steps.ts'
import { PICTURE_STEPS } from './fixtures/picture-steps.ts'
import { parseRecipe } from './parse-recipe.ts'
import { STEP_TYPES, stepTypeOf } from './step-types.ts'
import { parseChatterboxVoiceStep } from './tools/chatterbox-voice-step.ts'
import { parseMusicStep } from './tools/elevenlabs-steps.ts'
import { parseGrokPlatesStep } from './tools/grok-plates-step.ts'
import { parsePlatesStep } from './tools/higgsfield-step.ts'
import { parseKokoroVoiceStep } from './tools/kokoro-voice-step.ts'
import { parseRemoveBackgroundStep } from './tools/remove-background-step.ts'
import { parseUploadPicturesStep } from './upload-pictures-step.ts'

const EXAMPLES = { ...NARRATED_STEPS, ...MOTION_STEPS, ...PICTURE_STEPS, ...FOOTAGE_STEPS }
type Type = keyof typeof EXAMPLES

const STEPS = Object.entries(EXAMPLES).map(([type, example]) => ({ id: type, name: type, ...example }))

const recipeProblems = problemsOf((steps: readonly unknown[]) =>
  parseRecipe({ steps }, { refuseUnknownStepTypes: true, byHand: true }),
)

test('there is a step of every type', () => {
  expect(recipeProblems(STEPS)).toEqual([])
  const types = STEPS.map(step => stepTypeOf(step)?.id)
  expect(types).toEqual(STEPS.map(({ id }) => id))
  expect(new Set(types)).toEqual(new Set(STEP_TYPES.map(({ id }) => id)))
})

test.each<[type: Type, place: string, value: unknown, problem: string]>([
  ['copy', 'kind', 'hand', 'kind "hand" is not one of ai, tool, built_in, check.'],
  ['copy', 'does', 7, 'does is not text.'],
  ['copy', 'model', 7, 'model is not text.'],
  ['copy', 'tool', 'grok', 'names a tool, which only a Tool step does.'],
  ['copy', 'reads', 'write_text', 'reads is not a list of paths.'],
  ['storybook_checks', 'settings', 'all', 'settings is not an object.'],
  ['ai_prompt', 'settings.launchFilm', 'yes', 'has launchFilm in its settings that is not true or false.'],
  ['ai_prompt', 'settings.schema.properties', [], 'schema has properties that are not an object.'],
  ['ai_prompt', 'settings.schema.enum', [], 'schema has an enum that is not a list with something in it.'],
  [
    'elevenlabs_voice',
    'settings.speed',
    1,
    'has the setting "speed", which ElevenLabs\' connection does not take (only voice_id and model_id).',
  ],
  ['elevenlabs_voice', 'reads', [], 'reads exactly one file, the script with the narration, and it reads 0.'],
  [
    'chatterbox_voice',
    'settings.voice',
    'a',
    'has the setting "voice", which the Chatterbox voice does not take (only addon and language).',
  ],
  ['chatterbox_voice', 'reads', [], 'reads exactly one file, the script with the narration, and it reads 0.'],
  [
    'chatterbox_voice',
    'writes',
    'chatterbox_voice/voice.mp3',
    'writes "chatterbox_voice/voice.mp3", but the Chatterbox voice is a WAV file, so the file it writes must end in .wav.',
  ],
  [
    'elevenlabs_music',
    'settings.model_id',
    '_v1',
    'needs settings.model_id, such as "eleven_music_v1" (it has "_v1").',
  ],
  [
    'elevenlabs_music',
    'settings.prompt',
    ' ',
    'needs settings.prompt, the text of the music prompt with {mood} and {lane} where they go.',
  ],
  [
    'elevenlabs_music',
    'settings.seconds',
    30,
    'has the setting "seconds", which a compose step does not have (only model_id, prompt, moods, lanes, tail_seconds).',
  ],
  [
    'grok_plates',
    'tool',
    undefined,
    'needs a tool, the Tool Account it calls (elevenlabs, higgsfield, canva, heygen, grok).',
  ],
  ['grok_plates', 'settings.action', 'plate', 'has action "plate", and a Grok step can only paint "plates".'],
  [
    'grok_plates',
    'settings.reference',
    ' ',
    "needs reference in its settings, the path of the character's picture in the plates repository.",
  ],
  ['grok_plates', 'reads', [], 'reads exactly one file, the list of plates to ask Grok for, and it reads 0.'],
  [
    'storybook_render',
    'settings.director.TURNS.side',
    '0',
    'has TURNS missing or not a number of degrees for each turn in director.',
  ],
  ['picture_measures', 'reads', [], 'reads the one video it measures, and reads 0.'],
  ['storybook_checks', 'settings.measured.HOLD_MIN', 3, 'has HOLD_MIN 3 above HOLD_MAX 2 in measured.'],
  [
    'storybook_checks',
    'prompt',
    ' ',
    "needs a prompt: the publisher's prompt, which Check 5 sends to the AI with the sheets.",
  ],
  [
    'motion_promo_render',
    'settings.inputs',
    undefined,
    'needs inputs in its settings: which of its reads is the brief, timings, plan, voice, music.',
  ],
  [
    'motion_promo_render',
    'settings.safe.left',
    '140',
    'needs safe in its settings: left, right, top and bottom numbers.',
  ],
  ['kinetic_music', 'settings.inputs', undefined, 'needs inputs.sheet, the beat sheet it reads.'],
  [
    'kinetic_music',
    'settings.inputs.sheet',
    'a.json',
    'has sheet "a.json" in its inputs, but does not read it.',
  ],
  [
    'kinetic_music',
    'settings.mood',
    'calm',
    'has the setting "mood", which the Kinetic music step does not have (only inputs, seconds, bpm).',
  ],
  [
    'kinetic_render',
    'settings.inputs',
    undefined,
    'needs inputs in its settings: which of its reads is the sheet, beats, music.',
  ],
  ['kinetic_render', 'settings.safe.top', undefined, 'needs safe.top as a number.'],
  ['kinetic_render', 'settings.max_true_peak', '-1', 'needs max_true_peak as a number of dB.'],
  ['kinetic_render', 'settings.palettes', {}, 'needs palettes: at least one name with its two sides.'],
  [
    'kinetic_checks',
    'settings.rules',
    {},
    'has the setting "rules", which the Kinetic Checks do not have (only inputs, owners, measured).',
  ],
  [
    'swipe_pictures',
    'settings.text.lineHeight',
    2.1,
    'needs text type sizes: maxSize and minSize in pixels (the smallest not over the biggest) and a lineHeight from 1 to 2.',
  ],
  [
    'swipe_pictures',
    'settings.quote',
    {},
    'has the setting "quote", which the swipe pictures do not have (only inputs, pictures, width, height, safe, text, detail, number, looks).',
  ],
  [
    'canva_pictures',
    'settings.standIn',
    undefined,
    'needs a standIn: the Built-in Pictures step that makes these pictures the free way when Canva cannot, as its settings.',
  ],
  [
    'picture_checks',
    'settings.measured',
    undefined,
    'needs measured in its settings: RATIO, MAX_MB, MIN_TEXT and EDGE.',
  ],
  [
    'picture_checks',
    'settings.measured',
    { RATIO: '1:1', MAX_MB: 8, MIN_TEXT: 36, EDGE: 0 },
    'has RATIO "1:1" in measured, which must be "4:5" or "9:16".',
  ],
  [
    'picture_checks',
    'settings.measured.MIN_SECONDS',
    61,
    'has MIN_SECONDS 61 above MAX_SECONDS 60 in measured.',
  ],
  [
    'picture_checks',
    'settings.inputs',
    undefined,
    "needs inputs in its settings: which of its reads is the pictures' manifest and which the Post's words.",
  ],
  [
    'picture_checks',
    'settings.owners',
    undefined,
    'needs owners in its settings: the step to run again for the pictures and for the words.',
  ],
  [
    'picture_checks',
    'settings.owners.words',
    undefined,
    'needs owners.words, the id of the step to run again for it.',
  ],
  [
    'picture_checks',
    'settings.look',
    undefined,
    'needs look in its settings: the points the agent judges by, as { picture, words, order }.',
  ],
  ['picture_checks', 'settings.look.words.W1', '', 'has look.words.W1 that is not text.'],
  ['picture_checks', 'settings.look.sound', {}, 'has look settings other than picture, words and order.'],
  [
    'upload_pictures',
    'settings.inputs',
    undefined,
    "needs inputs in its settings: which of its reads is the pictures and the words (and the Checks' report, when the Post has one).",
  ],
  [
    'shop_page',
    'settings.address',
    ' ',
    "has no address: the web address of the shop's page of the product.",
  ],
  ['shop_page', 'reads', ['ai_prompt'], "reads files, and it reads only the shop's page."],
  [
    'lyric_motion_render',
    'settings.maxTruePeak',
    0.1,
    'needs settings.maxTruePeak, in dB at or below 0, such as -1 (it has 0.1).',
  ],
  ['lyric_motion_render', 'settings.look', undefined, 'needs settings.look, how the type is set.'],
  [
    'lyric_motion_render',
    'settings.look.safeX',
    -1,
    'needs look.safeX, the pixels kept clear at the sides (it has -1).',
  ],
  [
    'cut_footage',
    'settings.footage',
    'clips',
    'needs settings.footage, the folder of the Member\'s footage, as one of the paths it reads (it has "clips").',
  ],
  [
    'cut_footage',
    'writes',
    'cut_footage/clip.mov',
    'writes "cut_footage/clip.mov", but the cuts are one clip, so the file it writes must end in .mp4.',
  ],
])('a step %s whose %s is %j %s', (type, place, value, problem) => {
  const steps = STEPS.map(step => (step.id === type ? changed(step, place.split('.'), value) : step))
  expect(recipeProblems(steps)).toEqual([`Step "${type}": ${problem}`])
})

test.each<[type: Type, read: (step: WrittenStep) => ReadResult<unknown>, problem: string]>([
  [
    'kokoro_voice',
    parseKokoroVoiceStep,
    'needs settings.action "kokoro_voice", the action that speaks the narration with Kokoro (it has "copy").',
  ],
  [
    'chatterbox_voice',
    parseChatterboxVoiceStep,
    'needs settings.action "chatterbox_voice", the action that speaks the narration with Chatterbox (it has "copy").',
  ],
  [
    'elevenlabs_music',
    parseMusicStep,
    'needs settings.action "compose_music" to make music (it has "copy").',
  ],
  ['higgsfield_plates', parsePlatesStep, 'has action "copy", and a batch of plates has action "plates".'],
  [
    'remove_background',
    parseRemoveBackgroundStep,
    'needs settings.action "remove_background", the action that takes the background out of a picture (it has "copy").',
  ],
  [
    'quote_picture',
    parseQuotePictureRender,
    'needs settings.action "quote_picture" to draw the quote picture (it has "copy").',
  ],
  [
    'swipe_pictures',
    parseSwipePicturesRender,
    'needs settings.action "swipe_pictures" to draw the swipe pictures (it has "copy").',
  ],
  [
    'upload_pictures',
    parseUploadPicturesStep,
    'needs settings.action "upload_pictures" to upload the Post\'s pictures (it has "copy").',
  ],
  [
    'kinetic_music',
    parseKineticMusic,
    'needs settings.action "kinetic_music" to make the music and find its beat (it has "copy").',
  ],
  [
    'kinetic_render',
    parseKineticRender,
    'needs settings.action "kinetic_render" to draw the Kinetic Reel (it has "copy").',
  ],
  [
    'kinetic_checks',
    parseKineticChecks,
    'needs settings.action "kinetic_checks" to check a Kinetic Reel (it has "copy").',
  ],
  [
    'bring_lyric_sources',
    parseLyricSourcesStep,
    'needs settings.action "bring_lyric_sources" (it has "copy").',
  ],
  ['lyric_motion_render', parseLyricRender, 'needs settings.action "lyric_motion_render" (it has "copy").'],
])('the reader of %s takes no other action', (type, read, problem) => {
  const step = changed(EXAMPLES[type], ['settings', 'action'], 'copy')
  expect(read(step)).toEqual({ ok: false, problems: [problem] })
})

test('a reader that is handed no settings says what it needs', () => {
  expect(problemsOf(parsePlatesStep)({})).toEqual(['needs settings: a model.'])
  expect(problemsOf(parseGrokPlatesStep)({})).toEqual([
    "needs settings: the repository it sends the request to (via), the character's picture (reference), the fallback and the Example's plates/grok.json (grok).",
  ])
})

/** A step with another value at one place. */
function changed(whole: unknown, [name = '', ...rest]: readonly string[], value: unknown): object {
  const fields = fieldsOf(whole)
  return { ...fields, [name]: rest.length > 0 ? changed(fields[name], rest, value) : value }
}
