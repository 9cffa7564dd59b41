/**
 * Holds the texts and settings for planning a reel's shots and painting them. The prompt turns the
 * timed lines of the narration into shots, with the poses, accents and living details allowed in
 * them filled in from lists. The same tables of poses and accents also give the painter the words
 * for each, so what a shot may name and what can be described stay in step. Doubled braces in the
 * prompt come out as single ones, which keeps its JSON example intact. The example uses only kinds
 * from the lists, and should go on doing so when these change.
 */
const VISUAL_SCRIPT_PROMPT = `You plan the film behind a Page's narrated reel: an upright video of storybook paintings, one for each shot, with a slow camera and small things that move. Somebody who watches it without sound should still follow the story.

The narration, line by line, each with the second at which it starts. The voice ends at {duration} s.
{lines}

The film as a whole:
- A shot covers one line, or two or three short ones that belong together. The shots take the lines in order and leave none out.
- A shot lasts 3 to 6 seconds; reckon it from the seconds above. There are at most 20.
- Show what a line means in the life of its person, not its words. "He carried it for years" is a man with a full sack on a long hill road.
- The hero is the same from the first shot to the last, and the last shot answers the first: the same table, now laid for two.
- From one shot to the next the place changes, or how near we are. No two neighbours look alike.

What a shot has:
- "lines": the numbers of its lines.
- "place": what is painted, in 30 to 60 words: where it is, the season, the hour and its light, two or three things that the line needs, and free ground in the lower half where the figures can be. The upper half is open sky or a plain wall. The painter reads only this text, so say everything anew in every shot, the region and the colours of your "world" too; never "the same room". Leave people out of it, and everything that carries writing: signs, clocks, screens, open books.
- "figures": who is there, three at most, and an empty list for a place alone. Each has a "role" ("the hero", or who else it is: "a baker", "the hero's daughter"), a "pose" out of {poses}, "child": true for a child, and for everybody but the hero "accents" to tell them apart: each a "kind" out of {accents} with a "color" such as "#4a6b8a". Only the hero wears red. Somebody who comes back looks the same again.
- "why": what happens in the picture, in one plain sentence that could be painted: who does what, and with what.
- "life": one to three things that move, each a "kind" out of {life} (shimmer only on water), and "where" in the painting it is.
- "camera": "push" to come closer to a feeling, "drift_left" or "drift_right" to look along a place.

Reply with only JSON:
{{"world": "A fishing town on a northern coast in late autumn, slate blue and ochre", "shots": [{{"lines": [1, 2], "place": "A stone quay in a northern fishing town in late autumn, just before dawn. Slate blue sea, ochre lamplight from one small window, a wooden bench with a folded blanket on it, coils of rope, wet cobbles in front. Above the low roofs a wide, empty, blue-grey sky.", "figures": [{{"role": "the hero", "pose": "sit_cup"}}, {{"role": "an old fisherman", "pose": "carry", "accents": [{{"kind": "cap", "color": "#4a6b8a"}}]}}], "why": "The hero holds a warm cup and watches an old fisherman carry a net to his boat", "life": [{{"kind": "steam", "where": "over the cup"}}, {{"kind": "shimmer", "where": "on the water behind the quay"}}], "camera": "push"}}]}}`

/** What a figure does in each pose, as the painter is told it. */
const POSES = {
  stand: 'standing with its arms at its sides',
  stand_lookup: 'standing and looking up',
  stand_hunch: 'standing with its head and shoulders low',
  wave: 'standing and waving with one hand',
  reach: 'standing and reaching out with one hand',
  hold: 'standing and holding something small in both hands',
  carry: 'standing with a load in both arms',
  lean: 'leaning against something solid',
  walk: 'walking',
  sit: 'sitting upright',
  sit_hunch: 'sitting bent forward with its head low',
  sit_lookup: 'sitting and looking up',
  sit_cup: 'sitting with a cup in both hands',
  sit_phone: 'sitting and looking down at a small phone in its hand',
  sit_ground: 'sitting on the ground with its knees drawn up',
  sit_ground_lookup: 'sitting on the ground and looking up',
  crouch: 'crouching close to the ground',
  kneel: 'kneeling on the ground',
  lie: 'lying on its back',
}

/** What figures wear or carry, so that they are told apart. Only the hero has a scarf. */
const ACCENTS = {
  hat: 'a soft hat with a brim',
  cap: 'a flat cap',
  bow: 'a bow on the head',
  shawl: 'a knitted shawl',
  apron: 'an apron',
  bag: 'a shoulder bag',
  cane: 'a walking cane',
}

/** Without a red, which is the hero's. */
const COLOURS = {
  white: [244, 241, 234],
  grey: [138, 138, 140],
  black: [43, 41, 48],
  brown: [122, 84, 56],
  'mustard yellow': [214, 164, 55],
  'moss green': [112, 124, 66],
  'pine green': [44, 84, 70],
  'sky blue': [134, 178, 206],
  'slate blue': [74, 107, 138],
  'navy blue': [36, 52, 86],
  lavender: [160, 146, 190],
  'pale pink': [226, 178, 176],
}

/**
 * Poses and accents are taken from the keys of the tables above, so a new entry there is offered
 * to the planner and described to the painter at once. "top" has to be added by hand: it has no
 * words in ACCENTS, because the plate prompts write it themselves as a plain sweater in its
 * colour. Each kind in LIFE has its own rule for placing in the director's layout prompt, so a new
 * kind needs one there too, or the director is asked for a place without being told which fields
 * to give.
 */
const LOOKS = {
  LIFE: [
    'smoke',
    'steam',
    'glow',
    'rays',
    'mist',
    'shimmer',
    'birds',
    'snow',
    'rain',
    'petals',
    'leaves',
    'dust',
    'fireflies',
    'embers',
  ],
  POSES: Object.keys(POSES),
  ACCENTS: ['top', ...Object.keys(ACCENTS)],
  // A figure is painted in the pose that it ends in, so none may change by itself.
  STILL_NEXT: {},
  TAIL: 1.2,
  MIN_SHOT: 2,
}

/**
 * The texts for plates are pieces of sentences. The prompt puts its own full stop after {place}
 * and {style}; platePrompt strips one from the place but not from the style, so the style text
 * ends without one. COLOURS names the nearest colour for an accent: "#4a6b8a" is 74, 107, 138,
 * exactly slate blue, which turns "a flat cap" into "a slate blue flat cap". As the table has no
 * red, even "#ff0000" is told as brown, which keeps red for the hero. Accents should begin with
 * "a" or "an", since the colour goes in there.
 */
export const PICTURE_SAMPLES = {
  'visual-script/prompt.txt': VISUAL_SCRIPT_PROMPT,
  'visual-script/settings.json': JSON.stringify(LOOKS),
  'plates/settings.json': JSON.stringify({ PROMPT_KIND: 'storybook' }),
  'plates/prompt-storybook.txt': `An upright storybook painting that fills the whole frame, seen from far enough back that the place is large and whoever is in it is small. {place}. The picture is {style}. Its upper half is calm, with nothing bright or busy in it.`,
  'plates/style.txt': `painted by hand in gouache on rough paper: broad visible brush strokes, soft edges, muted earthy colours with one warm light, deep shadows, no outlines around the scenery`,
  'plates/cast.json': JSON.stringify({
    CHARACTER:
      'a flat cartoon figure in one plain cream colour with a thick dark ink outline, a round bald head and two black dot eyes, wearing nothing but a rust red scarf',
    OTHERS:
      'in one plain cream colour with a thick dark ink outline, a round bald head and two black dot eyes',
    POSE: POSES,
    ACCENT: ACCENTS,
    COLOURS,
  }),
  'look/storybook-look.md': `# The storybook look

What the reels share that this look was taken from.

## The picture
- A painted world and a drawn person. The place is gouache: rough paper, broad strokes, muted earth colours, one warm light. The person is flat: one cream colour, a thick ink outline, a round head, two dot eyes.
- The person is small, a sixth of the frame or so, and stands low in it. The place is what one feels; the person is what one follows.
- The upper half stays quiet: sky, mist or a bare wall. The words live there.
- Red belongs to the hero alone, so that the eye finds the same person in every shot.

## The pace
- A shot lasts three to six seconds and shows one thought. Two short sentences may share one; a long sentence may not be cut in two.
- Cuts fall where a sentence begins. There are no fades and no black.
- The last picture stays for about a second after the voice has ended.

## What moves
- The camera, always and slowly: a push where something is felt, a drift where something is seen.
- Two or three small things: steam over a cup, leaves, light on water, birds in a band of sky. Each has its reason in the painting.

## How pictures tell the words
- They show what a sentence means in somebody's life, not what it says. "Time passed" is the same bench under snow.
- Things carry the story: a second cup, a coat on a hook, a light left on. What matters comes back, changed.
- The last shot answers the first.
`,
}
