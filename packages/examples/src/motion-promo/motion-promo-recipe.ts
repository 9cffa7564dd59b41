import { MOTION_PROMO_CHECKS_SETTINGS } from '@vellora/records/checks/steps/motion-promo-checks.ts'
import { MOTION_PROMO_RENDER_ACTION } from '@vellora/records/compositions/motion-promo/motion-promo-render.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import { COMPOSE_MUSIC_ACTION } from '@vellora/records/steps/tools/elevenlabs-steps.ts'
import { TRANSCRIBE_ACTION } from '@vellora/records/steps/transcribe-step.ts'
import { EXAMPLE_UPLOAD_INPUTS, UPLOAD_ACTION, uploadReads } from '@vellora/records/steps/upload-step.ts'
import type { SafeArea } from '@vellora/records/text-style/safe-area.ts'
import {
  briefPrompt,
  PROMO_FRAMES_CHECK_PROMPT,
  type PromoProduct,
  scenePlanPrompt,
  scriptPrompt,
} from './motion-promo-prompts.ts'
import { PROMO_BRIEF_SCHEMA, PROMO_SCENE_PLAN_SCHEMA, PROMO_SCRIPT_SCHEMA } from './motion-promo-schemas.ts'
import {
  MOTION_PROMO_LANES,
  MOTION_PROMO_MOODS,
  MOTION_PROMO_PALETTES,
  PROMO_CHOICES,
} from './motion-promo-tables.ts'

const FILES = {
  brief: 'brief/brief.json',
  script: 'script/script.json',
  voice: 'voice/voice.mp3',
  timings: 'timings/words.json',
  plan: 'plan/scenes.json',
  music: 'music/music.mp3',
  video: 'render/final.mp4',
}

const VOICE_ID = 'SjwlCdJHQ1JxVWedjVNZ'
const MUSIC_TAIL_SECONDS = 2
const SAFE_AREA: SafeArea = { left: 140, right: 880, top: 340, bottom: 1380 }

/** ElevenLabs gets this with the words for the brief's mood and lane. */
const MUSIC_PROMPT =
  "An instrumental music bed for a short vertical product promo. Mood: {mood}. Sound: {lane}. No vocals. A steady pulse that sits under a narrator's voice, with a clean start and a clear ending."

/** A product promo of big moving type, told by a narrator over music. */
export function motionPromoRecipe(product: PromoProduct): Recipe {
  const { brief, script, voice, timings, plan, music, video } = FILES
  const { width, height, fps, loudness, maxTruePeak } = MOTION_PROMO_CHECKS_SETTINGS.rules
  const uploaded = EXAMPLE_UPLOAD_INPUTS.motion_promo
  return {
    steps: [
      {
        id: 'brief',
        name: 'Brief',
        kind: 'ai',
        does: 'Writes the brief: who the promo is for, what to say, and the mood, kind of product and colours it is made in',
        prompt: briefPrompt(product, PROMO_CHOICES),
        settings: { schema: PROMO_BRIEF_SCHEMA },
        reads: [],
        writes: brief,
      },
      {
        id: 'script',
        name: 'Script',
        kind: 'ai',
        does: 'Writes the narration, and the title, caption, hashtags and the caption of every platform of the Post',
        prompt: scriptPrompt(),
        settings: { schema: PROMO_SCRIPT_SCHEMA },
        reads: [brief],
        writes: script,
      },
      {
        id: 'voice',
        name: 'Voice',
        kind: 'tool',
        tool: 'elevenlabs',
        does: 'Reads the narration aloud',
        settings: { action: 'text_to_speech', voice_id: VOICE_ID, model_id: 'eleven_multilingual_v2' },
        reads: [script],
        writes: voice,
      },
      {
        id: 'timings',
        name: 'Word timings',
        kind: 'built_in',
        does: 'Listens to the voice and writes each word with the seconds it starts and ends',
        settings: { action: TRANSCRIBE_ACTION, model: 'small.en' },
        reads: [voice],
        writes: timings,
      },
      {
        id: 'plan',
        name: 'Scene plan',
        kind: 'ai',
        does: 'Plans the scenes of moving type and starts each where the voice says its word',
        prompt: scenePlanPrompt(),
        settings: {
          motion_promo: 'scene_plan',
          words: timings,
          // A text too wide to draw is refused while the AI can still shorten it.
          text_width: SAFE_AREA.right - SAFE_AREA.left,
          schema: PROMO_SCENE_PLAN_SCHEMA,
        },
        reads: [brief, timings],
        writes: plan,
      },
      {
        id: 'music',
        name: 'Music',
        kind: 'tool',
        tool: 'elevenlabs',
        does: 'Composes the bed under the voice, or takes a track from the Music Folder when ElevenLabs cannot',
        settings: {
          action: COMPOSE_MUSIC_ACTION,
          model_id: 'eleven_music_v1',
          prompt: MUSIC_PROMPT,
          moods: MOTION_PROMO_MOODS,
          lanes: MOTION_PROMO_LANES,
          tail_seconds: MUSIC_TAIL_SECONDS,
        },
        reads: [brief, voice],
        writes: music,
      },
      {
        id: 'render',
        name: 'Render',
        kind: 'built_in',
        does: 'Draws the scenes and captions with Remotion, puts the voice and music under them and takes the cover from the hook',
        settings: {
          action: MOTION_PROMO_RENDER_ACTION,
          inputs: { brief, timings, plan, voice, music },
          video: { width, height, fps },
          safe: SAFE_AREA,
          loudness,
          max_true_peak: maxTruePeak,
          palettes: MOTION_PROMO_PALETTES,
        },
        reads: [brief, timings, plan, voice, music],
        writes: video,
      },
      {
        id: 'checks',
        name: 'Checks',
        kind: 'check',
        does: "Checks the finished video: its size, length and sound, and the script's words against the Pipeline's rules",
        prompt: PROMO_FRAMES_CHECK_PROMPT,
        settings: MOTION_PROMO_CHECKS_SETTINGS,
        reads: [video, plan, timings],
        writes: 'checks/report.json',
      },
      {
        id: 'upload',
        name: 'Upload',
        kind: 'built_in',
        does: 'Sends the video and its cover to the online service; the Post waits for approval once the service has confirmed them',
        settings: { action: UPLOAD_ACTION, inputs: uploaded },
        reads: uploadReads(uploaded),
        writes: 'upload/upload.json',
      },
    ],
  }
}
