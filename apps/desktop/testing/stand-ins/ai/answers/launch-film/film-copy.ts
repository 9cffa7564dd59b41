/*
 * Holds the words of the launch film in English and in Hebrew, together with the steps to carry
 * out in the product for its features. The labels to press come from the product's own word list,
 * so film and product stay in step when a label changes. Three helpers build the steps for either
 * language from that list.
 */
import { PRODUCT_WORDS } from '../../../product/product-words.ts'
import type { PostCopy } from '../post-words.ts'

/** All the words of the launch film of the product in stand-ins/product, and what is pressed for it. */
export type FilmCopy = PostCopy & {
  readonly problem: string
  readonly meet: string
  /**
   * The line stays while the words take turns at its end: "Made for bakeries", then "Made for
   * cafes".
   */
  readonly swapping: { readonly line: string; readonly words: readonly string[] }
  readonly slogan: string
  /**
   * The order counts: the film's page looks up a feature's pill by its place in this list.
   */
  readonly features: readonly {
    readonly heading: string
    readonly shows: string
    /**
     * Carried out from first to last; an element is named by its role and its label.
     */
    readonly actions: readonly object[]
    /** Names the result. */
    readonly pill: string
  }[]
}

/**
 * The helpers take `typeof en`, so the compiler insists that the Hebrew words have the same keys.
 */
const { en, he } = PRODUCT_WORDS

export const ENGLISH_FILM: FilmCopy = {
  title: 'Loaflist: the order book for small bakeries',
  caption: 'Take orders, plan the ovens and tell people their bread is ready, all in one place.',
  story: 'We ran our bakery on sticky notes for years. Loaflist is the order book we wished for.',
  tease: 'No more sticky notes.',
  tags: 'bakery smallbusiness orders launch',
  problem: 'Forty orders. One sticky note.',
  meet: 'Meet',
  swapping: { line: 'Made for', words: ['bakeries', 'cafes', 'markets'] },
  slogan: 'Less paper. More bread.',
  features: [
    {
      heading: 'Take an order',
      shows: `Press "${en.newOrder}", type a name and save, and the order is at the top of the list.`,
      actions: takeOrder(en, 'Maya Levin'),
      pill: 'In the book in seconds',
    },
    {
      heading: 'Plan every oven',
      shows: `Open "${en.bakePlan}" and build it, and each oven has its batches.`,
      actions: planOvens(en),
      pill: 'The whole morning, in one press',
    },
    {
      heading: 'Say it is ready',
      shows: `Find a customer and press "${en.markReady}", and they get a message.`,
      actions: markReady(en, 'Noam'),
      pill: 'Noam is on his way',
    },
  ],
}

export const HEBREW_FILM: FilmCopy = {
  title: 'Loaflist: ספר ההזמנות למאפיות קטנות',
  caption: 'מקבלים הזמנות, מתכננים את התנורים ומודיעים שהלחם מוכן, הכול במקום אחד.',
  story: 'שנים ניהלנו את המאפייה על פתקים. זה ספר ההזמנות שחיכינו לו.',
  tease: 'די לפתקים.',
  tags: 'מאפייה עסקקטן הזמנות השקה',
  problem: 'ארבעים הזמנות. פתק אחד.',
  meet: 'הכירו',
  swapping: { line: 'נבנה בשביל', words: ['מאפיות', 'בתי קפה', 'שווקים'] },
  slogan: 'פחות נייר. יותר לחם.',
  features: [
    {
      heading: 'מקבלים הזמנה',
      shows: `לוחצים על "${he.newOrder}", מקלידים שם ושומרים, וההזמנה בראש הרשימה.`,
      actions: takeOrder(he, 'מאיה לוין'),
      pill: 'בספר תוך שניות',
    },
    {
      heading: 'מתכננים כל תנור',
      shows: `פותחים את "${he.bakePlan}" ובונים אותה, ולכל תנור יש סדר אפייה.`,
      actions: planOvens(he),
      pill: 'כל הבוקר בלחיצה אחת',
    },
    {
      heading: 'מודיעים שזה מוכן',
      shows: `מוצאים לקוח ולוחצים על "${he.markReady}", והוא מקבל הודעה.`,
      actions: markReady(he, 'נועם'),
      pill: 'נועם כבר בדרך',
    },
  ],
}

/**
 * A function declaration, like the two below, because the films above call it while the module
 * loads; a `const` would not be ready yet. The name is typed between opening the order and saving
 * it.
 */
function takeOrder(words: typeof en, customer: string) {
  return [
    { do: 'click', role: 'button', name: words.newOrder },
    { do: 'type', role: 'textbox', name: words.customer, text: customer },
    { do: 'click', role: 'button', name: words.saveOrder },
  ]
}

function planOvens(words: typeof en) {
  return [
    { do: 'click', role: 'link', name: words.bakePlan },
    { do: 'click', role: 'button', name: words.buildPlan },
  ]
}

/**
 * The search comes first, so that the button is pressed with the customer already looked up. The
 * third feature's pill mentions the same customer, so change both together.
 */
function markReady(words: typeof en, customer: string) {
  return [
    { do: 'type', role: 'searchbox', name: words.search, text: customer },
    { do: 'click', role: 'button', name: words.markReady, hug: { role: 'row', name: customer } },
  ]
}
