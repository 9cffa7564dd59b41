import { KINETIC_CHECKS_ACTION } from '@vellora/records/checks/steps/kinetic-checks.ts'
import {
  KINETIC_MUSIC_ACTION,
  KINETIC_RENDER_ACTION,
} from '@vellora/records/compositions/kinetic/kinetic-steps.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import { UPLOAD_ACTION, type UploadInputs, uploadReads } from '@vellora/records/steps/upload-step.ts'
import type { SafeArea } from '@vellora/records/text-style/safe-area.ts'
import { type PipelineAbout, type SampleFileReader, sampleFields } from '../example-project.ts'
import { KINETIC_PALETTES, kineticPrompt, kineticSheetSchema } from './kinetic-sheet-prompt.ts'

const FILES = {
  sheet: 'beats/sheet.json',
  music: 'music/music.wav',
  beats: 'music/beats.json',
  video: 'render/final.mp4',
  cover: 'render/cover.jpg',
  report: 'checks/report.json',
}

/** Where the words are set, in pixels of the frame. */
const SAFE: SafeArea = { left: 140, right: 880, top: 340, bottom: 1380 }
const BED_SECONDS = 60
const PULSE_BPM = 112

/** A Reel of one line, whose words land in huge letters on the beat of its music. */
export function kineticRecipe(
  files: SampleFileReader,
  { about }: { readonly about?: PipelineAbout } = {},
): Recipe {
  const { sheet, music, beats, video, cover, report } = FILES
  const uploaded: UploadInputs = { report, video, cover, words: sheet }
  const measured = sampleFields(files, 'publisher/measured-checks.json')
  return {
    steps: [
      {
        id: 'beats',
        name: 'Beat sheet',
        kind: 'ai',
        does: 'Writes one short line, cuts it into the beats its words land on and how each arrives, chooses the colours, and writes the title, caption and hashtags of every platform',
        prompt: kineticPrompt(about),
        settings: { schema: kineticSheetSchema() },
        reads: [],
        writes: sheet,
      },
      {
        id: 'music',
        name: 'Music and beat',
        kind: 'built_in',
        does: "Takes a track of the Pipeline's Music Folder that suits the mood and hears its beat; with no track, or none with a beat to hear, makes Vellora's own beat. Free, on this computer",
        settings: {
          action: KINETIC_MUSIC_ACTION,
          inputs: { sheet },
          seconds: BED_SECONDS,
          bpm: PULSE_BPM,
        },
        reads: [sheet],
        writes: 'music',
      },
      {
        id: 'render',
        name: 'Render',
        kind: 'built_in',
        does: 'Draws the words on the beat with Remotion (slams, whip pans, colour flips and 3D letters), puts the music under them and takes the cover from the longest words',
        settings: {
          action: KINETIC_RENDER_ACTION,
          inputs: { sheet, beats, music },
          video: { width: 1080, height: 1920, fps: 30 },
          safe: SAFE,
          type: { max: 320, min: 72 },
          min_word_seconds: 0.75,
          end_seconds: 1.2,
          loudness: -14,
          max_true_peak: -1,
          palettes: KINETIC_PALETTES,
        },
        reads: [sheet, beats, music],
        writes: video,
      },
      {
        id: 'checks',
        name: 'Checks',
        kind: 'check',
        does: "Checks the finished video (its size, frame rate, 8 to 60 seconds, no black, a file under the limit), its sound at the platforms' loudness, and the line, title and captions against the Pipeline's rules",
        settings: {
          action: KINETIC_CHECKS_ACTION,
          inputs: { video, sheet },
          owners: { words: 'beats', render: 'render' },
          measured: { ...measured, MIN_SECONDS: 8, MAX_SECONDS: 60 },
        },
        reads: [video, sheet],
        writes: report,
      },
      {
        id: 'upload',
        name: 'Upload',
        kind: 'built_in',
        does: 'Sends the video and its cover to the online service; the Post is Scheduled once the service has confirmed them',
        settings: { action: UPLOAD_ACTION, inputs: uploaded },
        reads: uploadReads(uploaded),
        writes: 'upload/upload.json',
      },
    ],
  }
}
