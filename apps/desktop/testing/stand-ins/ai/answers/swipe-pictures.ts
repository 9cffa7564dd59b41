/*
 * Gives a ready-made carousel of pictures to swipe through: an opening hook, a run of points and
 * an ending, with the words of the Post around them. One carousel is chosen, and the schema then
 * decides how many of its points are used. The look goes through choiceOf with the schema, the
 * slides are turned from pairs into objects, and the remaining fields go to postWords.
 */
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { type AnswerKind, asksFor, choiceOf, propertiesOf } from './answer-kind.ts'
import { type PostCopy, postWords } from './post-words.ts'

/**
 * A pair keeps the long lists below readable; slide names the two parts when the answer is built.
 */
type Slide = readonly [text: string, detail: string]

/** No hook says how many points follow, and the best points come first: the Recipe decides how many are used. */
type Carousel = PostCopy & {
  readonly look: string
  readonly hook: Slide
  /**
   * The list is cut after any number of points, so each has to make sense without those behind it,
   * and none may refer to a later one. It may also be shorter than the number asked for, in which
   * case it starts again from the top.
   */
  readonly points: readonly Slide[]
  /**
   * Comes after the last point, whichever that is, so it must not lean on a particular one or say
   * how many there were.
   */
  readonly ending: Slide
}

/**
 * The first three carousels have eight points each and the Hebrew one has three. The Hebrew one
 * also has no suits pattern, so whatever chooses among them must cope without it.
 */
const CAROUSELS: readonly Carousel[] = [
  {
    look: 'paper',
    hook: ['Why is your bread stale by Tuesday?', 'It is probably not the bread.'],
    points: [
      ['Keep it out of the fridge', 'Cold makes a loaf go stale faster, not slower.'],
      ['Stand it cut side down', 'The crust is the best wrapper there is.'],
      ['Slice only what you eat', 'Every cut is another door for the air.'],
      ['Choose linen over plastic', 'Plastic keeps the damp in and softens the crust.'],
      ['Freeze half on day one', 'Sliced first, it goes straight into the toaster.'],
      ['Wake it up with water', 'A splash on the crust, then ten minutes in a hot oven.'],
      ['Let it cool before you cut', 'The steam inside is still finishing the crumb.'],
      ['Buy the bigger loaf', 'More crumb for its crust, so it dries more slowly.'],
    ],
    ending: ['Good bread deserves a whole week', 'Save this for your next loaf.'],
    suits: /keep|fresh|tip/i,
    title: 'How to keep a loaf fresh',
    caption: 'A few small habits, and the last slice is as good as the first.',
    story:
      'The question we hear most at the counter is how to keep a loaf. Here is what we do at home. None of it needs anything you do not already have.',
    tease: 'Your fridge is ruining your bread.',
    tags: 'breadtips sourdough nowaste kitchentips',
  },
  {
    look: 'midnight',
    hook: ['Can you tell a good loaf before you taste it?', 'Bakers can. Here is how.'],
    points: [
      ['Look for a dark crust', 'Deep brown is where most of the flavour lives.'],
      ['Knock on the bottom', 'A loaf that is baked through sounds hollow.'],
      ['Squeeze it and listen', 'A fresh crust crackles, then springs back.'],
      ['Read the label', 'Flour, water and salt are all it needs.'],
      ['Find the tiny blisters', 'They are the mark of a long, cool night.'],
      ['Smell the cut', 'It should be sweet and nutty, with a little tang.'],
      ['Check the ear', 'A lifted edge means the dough went in at its peak.'],
      ['Hold a slice to the light', 'A well-risen crumb has a faint shine.'],
    ],
    ending: ['Now come and test ours', 'Send this to whoever buys the bread.'],
    suits: /good|craft|sourdough/i,
    title: 'How to spot a good loaf',
    caption: 'Your eyes, ears and hands know before your mouth does.',
    story:
      'You do not have to be a baker to pick the best loaf on the shelf. These are the checks we make on every batch. Try them on ours any morning.',
    tease: 'Bakers check this before they take a bite.',
    tags: 'realbread sourdough bakerytips crust',
  },
  {
    look: 'clay',
    hook: ["Don't throw out yesterday's bread", 'Some dishes have been waiting for it.'],
    points: [
      ['Tear it into a tomato salad', 'It drinks up the juice and keeps its bite.'],
      ['Soak it for French toast', 'A dry slice takes more egg and holds together.'],
      ['Fry the crumbs with garlic', 'Scatter them over pasta in place of cheese.'],
      ['Stir it into soup', 'It thickens a pot better than flour does.'],
      ['Roast it into croutons', 'Olive oil, salt, and twelve hot minutes.'],
      ['Bake a pudding', 'Milk, eggs and raisins do the rest.'],
      ['Put it under a roast', 'It catches everything that the chicken drops.'],
      ['Slice it thin for crisps', 'Dried in a low oven, they keep for a week.'],
    ],
    ending: ['Not a crumb wasted', 'Save this for the end of the loaf.'],
    suits: /recipe|waste|old|cook/i,
    title: "What to make with yesterday's bread",
    caption: 'The end of the loaf is the start of dinner.',
    story:
      'Half the best dishes in Europe began as a way to use up old bread. These are the ones we cook most. Which one did your grandmother make?',
    tease: 'Stale bread is an ingredient.',
    tags: 'nowaste leftovers breadrecipes homecooking',
  },
  {
    look: 'forest',
    hook: ['למה הלחם מתייבש כל כך מהר?', 'כנראה שזה לא הלחם.'],
    points: [
      ['לא שמים במקרר', 'הקור רק מזרז את ההתיישנות.'],
      ['מניחים על הצד החתוך', 'הקרום הוא העטיפה הכי טובה.'],
      ['פורסים רק מה שאוכלים', 'כל חתך הוא עוד פתח לאוויר.'],
    ],
    ending: ['לחם טוב מחזיק שבוע', 'שמרו לכיכר הבאה.'],
    title: 'איך שומרים על לחם טרי',
    caption: 'כמה הרגלים קטנים, והפרוסה האחרונה טובה כמו הראשונה.',
    story: 'זו השאלה שהכי שואלים אותנו בדלפק. הנה מה שאנחנו עושים בבית.',
    tease: 'המקרר הורס לכם את הלחם.',
    tags: 'לחם מחמצת טיפים מאפייה',
  },
]

export const SWIPE_PICTURES: AnswerKind = {
  name: 'swipe pictures',
  fits: asksFor('hook', 'points', 'ending'),
  answer({ schema, choose }) {
    // The fields that make slides are taken out here, so copy holds just the wording of the Post:
    // title, caption, story, tease, tags and, where there is one, suits.
    const { look, hook, points, ending, ...copy } = choose(CAROUSELS)
    // The smallest number of points that the schema accepts is also the number given, and three
    // when it sets no minimum. A minimum of five takes the first five of eight points, but turns
    // the three Hebrew ones into first, second, third, first, second.
    const count = Number(fieldsOf(propertiesOf(schema).points).minItems ?? 3)
    // An empty list of points would make the remainder NaN and the lookup undefined, and the hook
    // would then stand in for each point. The words from postWords are spread last, so a field of
    // the same name would win over the ones above it.
    return {
      look: choiceOf(schema, 'look', look),
      hook: slide(hook),
      points: Array.from({ length: count }, (_, at) => slide(points[at % points.length] ?? hook)),
      ending: slide(ending),
      mood: 'warm',
      ...postWords(copy),
    }
  },
}

function slide([text, detail]: Slide) {
  return { text, detail }
}
