import {
  type CaptionStyle,
  STORYBOOK_RENDER_ACTION,
} from '@vellora/records/compositions/reel/storybook-render.ts'
import { areStrings, fieldsOf } from '@vellora/records/core/parsed.ts'
import type { StepSchema } from '@vellora/records/recipes/answer-schema.ts'
import type { Recipe, Step } from '@vellora/records/recipes/recipe.ts'
import { COMPOSE_MUSIC_ACTION } from '@vellora/records/steps/tools/elevenlabs-steps.ts'
import { TRANSCRIBE_ACTION } from '@vellora/records/steps/transcribe-step.ts'
import { EXAMPLE_UPLOAD_INPUTS, UPLOAD_ACTION, uploadReads } from '@vellora/records/steps/upload-step.ts'
import type { SampleFileReader } from '../example-project.ts'
import { IDEA_PROMPT, ideaSchema } from './idea-step.ts'
import { SCRIPT_SCHEMA } from './script-step.ts'
import { readStoryCalendar } from './story-calendar.ts'

type StorybookOptions = { readonly captionStyle?: CaptionStyle }
type TextSteps = Readonly<Record<'idea' | 'script' | 'visualScript' | 'layout', Step>>

const FILES = {
  brief: 'idea/brief.json',
  script: 'script/script.json',
  voice: 'voice/voice.mp3',
  timings: 'timings/words.json',
  visual: 'visual/visual_script.json',
  plates: 'plates',
  layout: 'layout/layout.json',
  music: 'music/music.mp3',
  video: 'render/final.mp4',
  captions: 'render/captions.json',
  report: 'checks/report.json',
}

const VOICE_ID = 'SjwlCdJHQ1JxVWedjVNZ'
const MUSIC_MODEL = 'eleven_music_v1'
const TRANSCRIBER_MODEL = 'small.en'
const PLATE_LOOK = { model: 'flux_2', variant: 'pro', resolution: '2k', aspect_ratio: '9:16' }
/** The picture in the Pipeline's Library that the hero is painted after. */
const HERO_PICTURE = 'hero'
const PLATE_END =
  'There is no signature and there are no letters, words, numbers or signs anywhere in the painting.'

const FILLED_TEXT = { type: 'string', minLength: 1 }
const NUMBER_FROM_1 = { type: 'integer', minimum: 1 }
const OBJECTS = { type: 'array', items: { type: 'object' } }

const VISUAL_SCRIPT_SCHEMA = shotsSchema(
  { lines: { type: 'array', minItems: 1, items: NUMBER_FROM_1 }, place: FILLED_TEXT },
  ['lines', 'place'],
  { world: { type: 'string' } },
)

const LAYOUT_SCHEMA = shotsSchema(
  {
    n: NUMBER_FROM_1,
    figures: OBJECTS,
    life: { type: 'array', items: { type: 'object', properties: { kind: FILLED_TEXT }, required: ['kind'] } },
    caption_y: { type: 'number' },
    cover: OBJECTS,
  },
  ['n'],
)

/** A narrated picture story: painted shots behind a voice, with music under it. */
export function storybookRecipe(files: SampleFileReader, options: StorybookOptions = {}): Recipe {
  const { idea, script, visualScript, layout } = storybookTextSteps(files, options)
  return {
    steps: [
      idea,
      script,
      {
        id: 'voice',
        name: 'Voice',
        kind: 'tool',
        tool: 'elevenlabs',
        does: 'Reads the narration aloud',
        settings: {
          action: 'text_to_speech',
          voice_id: VOICE_ID,
          model_id: files('voice/model-id.txt').trim(),
        },
        reads: [FILES.script],
        writes: FILES.voice,
      },
      {
        id: 'timings',
        name: 'Word timings',
        kind: 'built_in',
        does: 'Listens to the voice and writes each word with the seconds it starts and ends',
        settings: { action: TRANSCRIBE_ACTION, model: TRANSCRIBER_MODEL },
        reads: [FILES.voice],
        writes: FILES.timings,
      },
      visualScript,
      {
        id: 'plates',
        name: 'Plates',
        kind: 'tool',
        tool: 'higgsfield',
        does: "Paints one plate for each shot, from the visual script's list",
        settings: { action: 'plates', ...PLATE_LOOK, reference: HERO_PICTURE, prompt_end: PLATE_END },
        reads: [FILES.visual],
        writes: FILES.plates,
      },
      layout,
      {
        id: 'music',
        name: 'Music',
        kind: 'tool',
        tool: 'elevenlabs',
        does: 'Composes the bed under the voice, or takes a track from the Music Folder when ElevenLabs cannot',
        settings: {
          action: COMPOSE_MUSIC_ACTION,
          model_id: MUSIC_MODEL,
          prompt: files('music/prompt.txt'),
          moods: json(files, 'music/moods.json'),
          lanes: json(files, 'music/lanes.json'),
        },
        reads: [FILES.brief, FILES.voice],
        writes: FILES.music,
      },
      renderStep(files, options),
      checksStep(files),
      {
        id: 'upload',
        name: 'Upload',
        kind: 'built_in',
        does: 'Sends the video and its cover to the online service, and the plates to the Plates Folder; the Post waits for approval once the service has confirmed the files',
        settings: { action: UPLOAD_ACTION, inputs: { ...EXAMPLE_UPLOAD_INPUTS.storybook } },
        reads: uploadReads(EXAMPLE_UPLOAD_INPUTS.storybook),
        writes: 'upload/upload.json',
      },
    ],
  }
}

/** The four steps in which an AI writes the reel. Each call makes them anew. */
export function storybookTextSteps(
  files: SampleFileReader,
  { captionStyle = 'word_cloud' }: StorybookOptions = {},
): TextSteps {
  const calendar = json(files, 'brief/calendar.json')
  const writer = json(files, 'write/settings.json')
  const director = json(files, 'director/settings.json')
  return structuredClone<TextSteps>({
    idea: {
      id: 'idea',
      name: 'Idea',
      kind: 'ai',
      does: 'Chooses the lane, theme and mood of the Post, from the Idea list first',
      prompt: IDEA_PROMPT,
      settings: { storybook: 'idea', calendar, schema: ideaSchema(readStoryCalendar({ calendar })) },
      reads: [],
      writes: FILES.brief,
    },
    script: {
      id: 'script',
      name: 'Script',
      kind: 'ai',
      does: 'Writes the narration around one quote, with its title, caption and hashtags and the caption of every platform',
      prompt: files('write/prompt.txt'),
      settings: {
        storybook: 'script',
        writer,
        structures: structuresOf(files, writer),
        screen_rule: files('write/screen-rule.txt'),
        worn_themes: files('write/worn-themes.txt'),
        schema: SCRIPT_SCHEMA,
      },
      reads: [FILES.brief],
      writes: FILES.script,
    },
    visualScript: {
      id: 'visual',
      name: 'Visual script',
      kind: 'ai',
      does: 'Writes the film that plays behind the voice, shot by shot',
      prompt: files('visual-script/prompt.txt'),
      settings: {
        storybook: 'visual_script',
        looks: json(files, 'visual-script/settings.json'),
        // Shots are cut to the frames of the picture that the render makes.
        fps: json(files, 'publisher/measured-checks.json').FPS,
        plates: {
          prompt: files(`plates/prompt-${json(files, 'plates/settings.json').PROMPT_KIND}.txt`),
          style: files('plates/style.txt'),
          cast: json(files, 'plates/cast.json'),
        },
        more_life: lifeRules(director),
        schema: VISUAL_SCRIPT_SCHEMA,
      },
      reads: [FILES.script, FILES.timings],
      writes: FILES.visual,
    },
    layout: {
      id: 'layout',
      name: 'Layout',
      kind: 'ai',
      does: 'Looks at the paintings and decides where each figure stands, how tall it is, where the living details go and where the caption sits',
      prompt: files('director/layout-prompt.txt'),
      settings: {
        storybook: 'layout',
        director,
        text: json(
          files,
          `director/text-rules-${captionStyle === 'sky' ? 'sky-captions' : 'word-cloud'}.json`,
        ),
        cover: json(files, 'director/cover.json'),
        schema: LAYOUT_SCHEMA,
      },
      reads: [FILES.visual, FILES.plates],
      writes: FILES.layout,
    },
  })
}

function renderStep(files: SampleFileReader, { captionStyle = 'word_cloud' }: StorybookOptions): Step {
  const { layout, timings, voice, music, plates, script } = FILES
  const inputs = { layout, timings, voice, music, plates, script }
  return {
    id: 'render',
    name: 'Render',
    kind: 'built_in',
    does: "Draws the picture with Hollowfern's Remotion code, puts the voice and music under it and takes the cover from it",
    settings: {
      action: STORYBOOK_RENDER_ACTION,
      captionStyle,
      inputs,
      director: json(files, 'director/settings.json'),
      cover: json(files, 'director/cover.json'),
      wordCloud: json(files, 'director/word-cloud.json'),
      measured: json(files, 'publisher/measured-checks.json'),
    },
    reads: Object.values(inputs),
    writes: FILES.video,
  }
}

function checksStep(files: SampleFileReader): Step {
  const { video, captions, script, layout, timings, plates, visual } = FILES
  return {
    id: 'checks',
    name: 'Checks',
    kind: 'check',
    does: "Checks the finished video against Hollowfern's publisher checks, 1 to 5; a Check that fails sends the Post back to the step that caused it, twice at most",
    prompt: files('publisher/prompt.txt'),
    settings: {
      measured: json(files, 'publisher/measured-checks.json'),
      inputs: { video, layout, timings, plates, captions, script, visual },
      // The writer, the one who planned the shots, the drawing, and who placed what is on them.
      owners: { narration: 'script', script: 'visual', director: 'render', layout: 'layout' },
      transcribe: { model: TRANSCRIBER_MODEL },
      script_checks: json(files, 'publisher/script-checks.json'),
      picture_checks: json(files, 'publisher/picture-checks.json'),
      contact_sheets: json(files, 'publisher/contact-sheets.json'),
      narration_checks: ['D1', 'D2', 'D3', 'D6', 'D7'],
    },
    reads: [video, captions, script, layout, timings, plates, visual],
    writes: FILES.report,
  }
}

/** The rule of each structure, of the two that every writer needs and then of the writer's own. */
function structuresOf(files: SampleFileReader, { CYCLE: cycle }: Readonly<Record<string, unknown>>) {
  const names = new Set(['close', 'open', ...(areStrings(cycle) ? cycle : [])])
  return Object.fromEntries(Array.from(names, name => [name, files(`write/structure-${name}.txt`)]))
}

function lifeRules({ LIFE_MIN, LIFE_MAX, LIFE_HINTS, INDOOR }: Readonly<Record<string, unknown>>) {
  return { LIFE_MIN, LIFE_MAX, LIFE_HINTS, INDOOR }
}

function shotsSchema(
  properties: StepSchema,
  required: readonly string[],
  others: StepSchema = {},
): StepSchema {
  const shot = { type: 'object', properties, required }
  return {
    type: 'object',
    properties: { ...others, shots: { type: 'array', minItems: 1, items: shot } },
    required: ['shots'],
  }
}

function json(files: SampleFileReader, path: string): Readonly<Record<string, unknown>> {
  return fieldsOf(JSON.parse(files(path)))
}
