/*
 * Holds the storybook tales as plain data, from which the played answers for idea, script and
 * shots are all cut. A story carries the words of its Post, the facts about its quote, and a list
 * of beats that pair spoken sentences with a picture. The script answer joins what the beats say
 * into one narration, and the shots answer later finds the story and its beats again by searching
 * the prompt for those same sentences. The texts therefore serve as lookup keys too, and a changed
 * sentence changes what is matched.
 */
import type { PostCopy } from './post-words.ts'

/** One shot of a story, with the sentences that are said over it. */
export type Beat = {
  /**
   * A beat may hold more than one sentence. When the script comes back as numbered lines, each
   * line is looked up by asking which beat contains it, and the first such beat wins, so a
   * sentence should not also occur inside an earlier beat. "Nobody ever thanked him." and "Nobody
   * even seemed to pass." both lead to the third beat of the lantern story and share its shot. The
   * beat with the moral must contain the story's quote letter for letter, or a retelling would go
   * on speaking the old one.
   */
  readonly says: string
  /** In the words that the played painter knows (paid-tools/storybook-scene.ts). */
  readonly place: string
  /** The hero's pose, then the other person's. */
  readonly poses: readonly string[]
  /**
   * Names of the moving things in the picture. The spelling has to agree with the kinds that
   * lifeIn in storybook.ts places, such as smoke, glow, shimmer or petals. Smoke gets a position
   * there only when the scene has a cottage, and glow only when it has a lantern, so a beat that
   * lists either should name that thing in its place. The beats below keep to this: the hill path
   * with a cottage and a lantern has both.
   */
  readonly life: readonly string[]
  /** It stays when a short narration is asked for. */
  readonly isCore?: true
}

/**
 * The quote and the idea act as identities: a story is passed over when the prompt already
 * contains one of them, so two stories must not share either. The keyWords are one string,
 * separated by single spaces and in lower case, because each word is searched for in the
 * lowercased script and dropped when it is missing. In the short lantern script "nobody" and
 * "woman" fall away, while "light" stays, since "lightens" contains it. The keyWord is passed on
 * without that check.
 */
export type Story = PostCopy &
  Readonly<
    Record<'idea' | 'subject' | 'quote' | 'author' | 'source' | 'world' | 'keyWord' | 'keyWords', string>
  > & {
    /**
     * The second person of the story. These fields are copied into the figure for each pose after
     * the first, while the first pose belongs to the hero. In the fourth beat of the apple tree
     * story the poses are reach and hold, so the hero reaches and the girl, with her bow and the
     * child mark, holds. A third pose would draw this same person twice, so no beat has more than
     * two. A beat with one pose leaves this person out, and one with none shows an empty
     * landscape.
     */
    readonly other: {
      readonly role: string
      readonly child?: true
      readonly accents: readonly { kind: string; color: string }[]
    }
    /**
     * Told in this order, and the order also numbers the fallback shots. The core beats must make
     * sense when read without the others. The first beat is core in each story, so the hook, which
     * is the first sentence of the script, is the same in the short and the full telling. The beat
     * with the quote is core as well, since an answer that names a quote should also speak it. The
     * lantern story has 109 words in full and 50 in its four core beats.
     */
    readonly beats: readonly Beat[]
  }

/**
 * The type promises at least one story, so STORIES[0] can serve as the last resort without a check
 * for undefined. The position of a story matters: the morals in storybook-retellings.ts are
 * matched to it by index, so a story put in front or moved would receive the morals of another one
 * unless that list moves along. A story added at the end without morals simply has no retellings.
 * A place is written without a full stop, because the shots answer adds one and then a sentence
 * about open ground and sky.
 */
export const STORIES: readonly [Story, ...Story[]] = [
  {
    title: 'The lantern on the hill road',
    suits: /kind|lantern|neighbou?r|light/i,
    idea: 'A man lights a lantern by his road every night, and learns only when he stops who was walking home by it.',
    subject: 'small help that somebody depends on',
    quote: 'No one is useless in this world who lightens the burden of it for any one else.',
    author: 'Charles Dickens',
    source: 'Our Mutual Friend, 1865',
    caption: 'Somebody is finding their way by a thing you hardly notice doing.',
    story: 'He lit the lantern for years and thought nobody noticed. Then came the night he left it dark.',
    tease: 'He thought nobody noticed the lantern.',
    tags: 'kindness storybook dickens smallthings',
    keyWord: 'lantern',
    keyWords: 'lantern nobody dark woman home years light road',
    world: 'A lake among northern hills from autumn to winter, slate blue and ochre',
    other: { role: 'an old woman', accents: [{ kind: 'shawl', color: '#4a6b8a' }] },
    beats: [
      {
        says: 'Every evening, Tom lit a lantern beside an empty road.',
        place: 'A hill path in autumn at dusk, a cottage on the left, a lantern on the right',
        poses: ['reach'],
        life: ['glow', 'smoke', 'leaves'],
        isCore: true,
      },
      {
        says: 'His father had done it, and his father before him.',
        place: 'A still lake under mountains in autumn at dawn, an old tree on the left',
        poses: ['sit'],
        life: ['shimmer', 'mist', 'leaves'],
      },
      {
        says: 'Nobody ever thanked him. Nobody even seemed to pass.',
        place: 'An empty path over bare hills in autumn at night, a lantern on the left',
        poses: ['sit_ground'],
        life: ['glow', 'fireflies', 'mist'],
      },
      {
        says: 'So one cold winter night, he left it dark.',
        place: 'Snow under mountains in winter at night, a cottage on the right',
        poses: ['stand_hunch'],
        life: ['snow', 'smoke', 'mist'],
        isCore: true,
      },
      {
        says: 'In the morning, an old woman stood at his door.',
        place: 'A snowy path in winter on a clear morning, a cottage on the left, a bare tree on the right',
        poses: ['stand', 'wave'],
        life: ['smoke', 'rays', 'snow'],
      },
      {
        says: 'She had been walking home by it for eleven years.',
        place: 'The far shore of a lake in winter at dusk, a small lantern on the right',
        poses: ['stand_lookup', 'reach'],
        life: ['glow', 'shimmer', 'snow'],
        isCore: true,
      },
      {
        says: 'She had only come to ask if he was well.',
        place: 'A bench in the snow under mountains in winter at dawn, a bare tree on the left',
        poses: ['sit_cup', 'sit'],
        life: ['mist', 'rays', 'dust'],
      },
      {
        says: 'Charles Dickens knew it. No one is useless in this world who lightens the burden of it for any one else.',
        place: 'A lake under mountains in spring on a bright morning, a tree on the right in blossom',
        poses: ['walk', 'walk'],
        life: ['petals', 'shimmer', 'rays'],
        isCore: true,
      },
      {
        says: 'You may never meet the person who walks by your light.',
        place: 'A long path under stars in summer at night, a lantern on the left, a tree on the right',
        poses: ['stand_lookup'],
        life: ['glow', 'fireflies', 'mist'],
      },
      {
        says: 'Go out tonight, and light it all the same.',
        place: 'A hill path in spring at dusk, a cottage on the left, a lantern on the right',
        poses: ['reach', 'wave'],
        life: ['glow', 'smoke', 'petals'],
      },
    ],
  },
  {
    title: 'The apple tree that would not hurry',
    suits: /patien|garden|slow|tree/i,
    idea: 'A woman measures her apple tree every day, until a child asks her to sit under it instead.',
    subject: 'letting good things take their time',
    quote: 'Adopt the pace of nature: her secret is patience.',
    author: 'Ralph Waldo Emerson',
    source: 'Education, 1883',
    caption: 'Some things only grow while you are looking the other way.',
    story: 'She measured the little tree every morning, and it never moved. Then she lost the ruler.',
    tease: 'She measured it every single morning.',
    tags: 'patience storybook emerson slowliving',
    keyWord: 'patience',
    keyWords: 'apple measured nothing ruler summer shade patience',
    world: 'An orchard valley by a lake through the seasons, moss green and ochre',
    other: { role: 'a girl', child: true, accents: [{ kind: 'bow', color: '#d6a437' }] },
    beats: [
      {
        says: 'Anna planted an apple tree, and measured it every morning.',
        place: 'A garden in spring on a clear morning, a cottage on the left, a sapling on the right',
        poses: ['kneel'],
        life: ['smoke', 'petals', 'rays'],
        isCore: true,
      },
      {
        says: 'She measured it in the rain, and again after supper.',
        place: 'A wet meadow under mountains in autumn at dusk, a sapling on the right',
        poses: ['crouch'],
        life: ['rain', 'mist', 'leaves'],
      },
      {
        says: 'All winter the ruler told her the very same thing.',
        place: 'Snow in winter at night, a lantern on the left, a sapling on the right',
        poses: ['stand_hunch'],
        life: ['snow', 'glow', 'mist'],
      },
      {
        says: 'Then a girl borrowed the ruler, and never brought it back.',
        place: 'A path in spring at dawn, a cottage on the right',
        poses: ['reach', 'hold'],
        life: ['smoke', 'mist', 'petals'],
        isCore: true,
      },
      {
        says: 'So Anna went down to the lake instead, and learned to swim.',
        place: 'A lake under mountains in summer on a warm morning',
        poses: ['sit_ground', 'wave'],
        life: ['shimmer', 'rays', 'dust'],
      },
      {
        says: 'She made friends, and stayed out late under the stars.',
        place: 'A lake shore in summer at night, a lantern on the left',
        poses: ['sit_lookup', 'sit_ground_lookup'],
        life: ['fireflies', 'glow', 'shimmer'],
      },
      {
        says: 'One summer she looked up, and was standing in shade.',
        place: 'A meadow in summer at dawn, a great apple tree on the right',
        poses: ['stand_lookup'],
        life: ['rays', 'mist', 'dust'],
        isCore: true,
      },
      {
        says: 'Emerson said it simply. Adopt the pace of nature: her secret is patience.',
        place: 'A path under mountains in autumn on a golden morning, an apple tree on the left',
        poses: ['carry', 'hold'],
        life: ['leaves', 'rays', 'dust'],
        isCore: true,
      },
      {
        says: 'Something you planted is growing right now, without your help.',
        place: 'A quiet lake in spring at dusk, a sapling on the left',
        poses: [],
        life: ['shimmer', 'petals', 'fireflies'],
      },
      {
        says: 'Give it some water, and go and live your day.',
        place: 'A garden in spring on a clear morning, a cottage on the left, a tree on the right in blossom',
        poses: ['sit', 'wave'],
        life: ['smoke', 'petals', 'rays'],
      },
    ],
  },
  {
    title: 'The slow way home',
    suits: /walk|wonder|notic|home/i,
    idea: 'A man who saves for a journey to a beautiful place has to walk home once, and finds that he lives in one.',
    subject: 'seeing the place where you already are',
    quote: 'Heaven is under our feet as well as over our heads.',
    author: 'Henry David Thoreau',
    source: 'Walden, 1854',
    caption: 'Somebody is saving up to see the view from your way home.',
    story: 'He had passed the lake for twenty years without seeing it. It took a missed bus and a stranger.',
    tease: 'It took one missed bus.',
    tags: 'wonder storybook thoreau slowdown',
    keyWord: 'heaven',
    keyWords: 'beautiful missed stranger ocean lake stars heaven home',
    world: 'A mountain lake in autumn, violet and gold',
    other: {
      role: 'a traveller',
      accents: [
        { kind: 'hat', color: '#2c5446' },
        { kind: 'bag', color: '#2c5446' },
      ],
    },
    beats: [
      {
        says: 'For twenty years, Sam saved up to see somewhere beautiful.',
        place: 'A yard in autumn at night, a cottage on the right, a lantern on the left',
        poses: ['sit_hunch'],
        life: ['glow', 'smoke', 'leaves'],
        isCore: true,
      },
      {
        says: 'He rode to work each day with his eyes on his phone.',
        place: 'A lake under mountains in autumn at dawn, a bench by the road',
        poses: ['sit_phone'],
        life: ['shimmer', 'mist', 'rays'],
      },
      {
        says: 'One evening he missed the bus, and had to walk.',
        place: 'A long path in autumn at dusk, a tree on the left',
        poses: ['walk'],
        life: ['leaves', 'mist', 'dust'],
      },
      {
        says: 'By the lake near his house, he met a stranger.',
        place: 'A lake under mountains in autumn at dusk, a tree on the right',
        poses: ['stand', 'stand_lookup'],
        life: ['shimmer', 'leaves', 'mist'],
        isCore: true,
      },
      {
        says: 'She had crossed an ocean, just to stand right there.',
        place: 'A lake shore in autumn at night, a lantern on the right',
        poses: ['stand_lookup', 'reach'],
        life: ['shimmer', 'glow', 'fireflies'],
        isCore: true,
      },
      {
        says: 'They sat until the water was full of stars.',
        place: 'A wide lake under mountains in summer at night, a tree on the left',
        poses: ['sit_ground_lookup', 'sit_ground'],
        life: ['shimmer', 'fireflies', 'mist'],
      },
      {
        says: 'After that, he missed the bus on purpose, even in snow.',
        place: 'A path through snow in winter on a bright morning, a bare tree on the right',
        poses: ['walk'],
        life: ['snow', 'rays', 'mist'],
      },
      {
        says: 'Thoreau wrote it beside a pond. Heaven is under our feet as well as over our heads.',
        place: 'A lake under mountains in spring at dawn, a tree on the left in blossom',
        poses: ['sit_cup'],
        life: ['petals', 'shimmer', 'rays'],
        isCore: true,
      },
      {
        says: 'Somebody far away is dreaming of a place like yours.',
        place: 'Hills under mountains in summer on a clear morning, a cottage on the left',
        poses: [],
        life: ['smoke', 'rays', 'dust'],
      },
      {
        says: 'Take the slow way home tonight, and have a look.',
        place: 'A path in spring at dusk, a cottage on the right, a lantern on the left',
        poses: ['stand_lookup'],
        life: ['glow', 'smoke', 'petals'],
      },
    ],
  },
]
