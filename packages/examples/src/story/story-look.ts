/*
 * Gives the agent what it needs to judge a finished Story: the table of points and the prompt that
 * asks about them. Both depend on whether the Story is a picture or a video. A video is judged by
 * the points of a picture and one more, and the prompt says that the agent sees frames of it.
 */
import type { StoryKind } from '@vellora/records/posts/pipeline-format.ts'
import { MEMBER_WORDS_RULE } from '../about-line.ts'
import type { PipelineAbout } from '../example-project.ts'
import { pictureBrief } from '../picture-look.ts'
import type { LookPointTables } from '../picture-look-points.ts'

/**
 * These points hold for both kinds of Story, so their wording has to be true of a still picture
 * and of a frame from a video.
 */
const STORY_LOOK_POINTS: LookPointTables = {
  picture: {
    P1: 'The Story reads at a glance on a phone: the words are large and sharp and stand out from the background, and nothing is cut off, overlapped or covered.',
    P2: 'The Story looks finished: the words are set evenly, with no stray marks, no letter missing or drawn as a box, no word split across lines, and the rule and the author in place where there are any.',
    P3: "The words sit well clear of the top and the bottom of the Story, where Instagram and Facebook put the Page's name and the reply bar, so that nothing they draw can cover them.",
    P4: "The Story suits what the Pipeline is for (the brief line) and is nothing else: no logo but the Page's own, no watermark, and no words that the Story's own words do not give.",
  },
  words: {
    W1: 'The words on the Story are complete and correctly spelt and punctuated, and a quotation is credited only to a person known to have said it.',
    W2: 'The Story needs nothing it cannot have: no hashtag, no link and no call to tap a sticker, a button or a caption, which a Story does not carry; whatever it says is on the Story itself.',
  },
  order: {},
}

/**
 * Kept apart from the shared points because it speaks of lines coming in over time, which a single
 * picture cannot show.
 */
const STORY_VIDEO_POINT = {
  V1: 'The words come in one line after the other and are all there, complete and held long enough to read, at the end; no frame shows words half drawn, doubled or jumping, and the picture does not go black between them.',
}

/** The points that the agent judges a Story by. */
export function storyLookPoints(kind: StoryKind): LookPointTables {
  // A picture gets the shared table itself. A video gets a copy in which the picture points are
  // spread again before V1 is added; without that inner spread, V1 would take the place of P1 to
  // P4.
  if (kind === 'picture') return STORY_LOOK_POINTS
  return { ...STORY_LOOK_POINTS, picture: { ...STORY_LOOK_POINTS.picture, ...STORY_VIDEO_POINT } }
}

/** Asks the agent to judge a Story. Its places are filled like those of other pictures. */
export function storyLookPrompt(kind: StoryKind, about?: PipelineAbout): string {
  // Two kinds of places stand in this text. Those with a dollar sign are filled now, while
  // {files}, {says}, {title}, {history}, {picture} and {script} stay in the prompt as they are and
  // are filled later, so their names must match what fills them. The kind is printed as a plain
  // word, as in "one video", so each of its values has to read well in a sentence.
  return `You are looking at a finished Story before a person is asked to approve it. A Page posts it to Instagram and Facebook as a Story: one ${kind}, shown full screen on a phone for a few seconds and gone after a day. A Story carries no caption, hashtags or link, so everything it says is on it. Judge the Story itself, as a person looking at their phone would see it.

${pictureBrief(about)}

${MEMBER_WORDS_RULE}

${SHOWN[kind]}
{files}

What the Story says:
Words on the Story:
{says}
Title (the Post's name in Vellora, never shown on the Story): {title}
{history}
Judge every point. A point passes when the Story keeps to it, and a point that cannot be judged from what you are shown passes. A fail says where (the frame or the line of words), what is wrong, the change that fixes it, and whose job it is: "script" when the words must change (the agent that chose them is asked again), "director" when how the ${kind} is drawn is wrong. Be strict about what can be seen, and never fail a point for something the Story does not claim.

About the ${kind}:
{picture}

About the words:
{script}`
}

/**
 * The Record type makes the compiler ask for a text for each kind of Story. The constant stands
 * below the function that uses it, which works because it is read only when storyLookPrompt is
 * called, after the module has loaded.
 */
const SHOWN: Readonly<Record<StoryKind, string>> = {
  picture: 'The Story is one picture. Read the file below with the Read tool: it is a picture.',
  video:
    'The Story is a video, so you are shown frames of it: the one it ends on and others from earlier in it, each with the second it is taken at. Read every file below with the Read tool: they are pictures.',
}
