import type { StepKind } from '../../recipes/recipe.ts'

type StepFacts = { readonly name: string; readonly kind: StepKind; readonly does: string }

/** The steps of a Talking Post by their ids, which are their folders. The texts are shown to people. */
export const TALKING_STEP_FACTS = {
  tk_clip: {
    name: 'Take the clip',
    kind: 'built_in',
    does: "Takes the clip that waited longest from the Pipeline's clips and fits it upright. Free, on your Computer.",
  },
  tk_words: {
    name: 'Hear it',
    kind: 'built_in',
    does: 'Writes down every word with its time, and finds your face so the words and pictures stay clear of it. Free, on your Computer.',
  },
  tk_plan: {
    name: 'Plan the edit',
    kind: 'ai',
    does: 'Picks the best part, the repeated takes and fillers to cut, the key words, the 3D pictures and a hook. Your AI Account does it.',
  },
  tk_cut: {
    name: 'Cut',
    kind: 'built_in',
    does: 'Cuts the clip to the plan and shortens long pauses to a breath. Free, on your Computer.',
  },
  tk_icons: {
    name: '3D pictures',
    kind: 'built_in',
    does: 'Takes a 3D picture for each topic: a free 3D icon, a free 3D model, or one Higgsfield makes after your OK. Only that one costs.',
  },
  tk_render: {
    name: 'Captions and render',
    kind: 'built_in',
    does: "Draws the moving captions in the Pipeline's look and the 3D pictures, and puts quiet music under your voice. Free, on your Computer.",
  },
  tk_text: {
    name: 'Words',
    kind: 'ai',
    does: "Writes the title and each platform's caption and hashtags from what you say. Your AI Account does it.",
  },
  tk_checks: {
    name: 'Checks',
    kind: 'check',
    does: "Checks the finished video's length, size and sound. Free.",
  },
  tk_upload: {
    name: 'Upload',
    kind: 'built_in',
    does: 'Sends the video and its cover to the online service, and the Post waits for your approval. Free.',
  },
} as const satisfies Readonly<Record<string, StepFacts>>

/** The files of a Talking Post. */
export const TALKING_FILES = {
  source: 'tk_clip/final.mp4',
  info: 'tk_clip/clip.json',
  /** Why clips were passed over for it; not there when none was. */
  passedOver: 'tk_clip/passed-over.json',
  cover: 'tk_clip/cover.jpg',
  sheet: 'tk_clip/sheet.jpg',
  frames: 'tk_clip/frames',
  words: 'tk_words/words.json',
  transcript: 'tk_words/transcript.txt',
  faces: 'tk_words/faces.json',
  plan: 'tk_plan/plan.json',
  cut: 'tk_cut/cut.mp4',
  timeline: 'tk_cut/timeline.json',
  kept: 'tk_cut/kept.json',
  icons: 'tk_icons',
  video: 'tk_render/final.mp4',
  captions: 'tk_render/captions.ass',
  text: 'tk_text/text.json',
  report: 'tk_checks/report.json',
  upload: 'tk_upload/upload.json',
} as const

export const TALKING_CLIP_ACTION = 'talking_clip'
export const TALKING_WORDS_ACTION = 'talking_words'
export const TALKING_CUT_ACTION = 'talking_cut'
export const TALKING_ICONS_ACTION = 'talking_icons'
export const TALKING_RENDER_ACTION = 'talking_render'
/** What the `talking` setting of the AI step holds that plans the edit. */
export const TALKING_PLAN_MARK = 'plan'

/** What rules the cut; the numbers are seconds but for those of words and parts. */
export const TALKING_RULES = {
  /** A clip that is spoken for no longer is kept whole. */
  keepWholeUpTo: 60,
  /** How long the kept part of a longer clip, or another part of it, is once cut. */
  shortest: 20,
  longest: 60,
  /** A longer silence between two words is shortened to a breath. */
  pause: 0.4,
  breath: 0.15,
  firstPicture: 1.5,
  /** From the start of a 3D picture to the start of the next. */
  pictureGap: 4,
  wordsPerKey: 3,
  hookWords: 8,
  moreParts: 4,
} as const

/** Why words of a Talking Post's clip are left out. */
export const TALKING_CUT_REASONS = ['repeat', 'filler', 'not_needed'] as const

/** A stretch of a clip's heard words, by their places from 0, both ends in it. */
export type WordRange = { readonly from: number; readonly to: number }

/** Words inside the kept part that are left out. */
export type PlanCut = WordRange & { readonly why: (typeof TALKING_CUT_REASONS)[number] }

/** A kept word with which a 3D picture comes on screen. */
export type PlanTopic = {
  readonly word: number
  readonly icon: string
  /** What the picture shows, in a few words. */
  readonly what: string
}

/** A word that was heard wrong, and its right spelling. */
export type SpellingFix = { readonly word: number; readonly text: string }

/** How a clip of somebody who talks to the camera becomes a Post. */
export type TalkingPlan = {
  readonly keep: WordRange
  readonly cut: readonly PlanCut[]
  /** The words that the captions set off. */
  readonly key: readonly number[]
  readonly topics: readonly PlanTopic[]
  readonly hook: string
  /** Other good parts of the clip, the best first. */
  readonly more: readonly WordRange[]
  readonly spelling?: readonly SpellingFix[]
}
