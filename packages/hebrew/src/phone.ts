import type { WordTable } from '@vellora/records/core/words.ts'

/** The Phone page. */
export const HEBREW_PHONE: WordTable = {
  'Needs you': 'מחכה לכם',
  'This phone is not signed in. In Vellora on your computer, open Settings, then This computer, and scan a new code. Or sign in here.':
    'הטלפון הזה לא מחובר. ב-Vellora שבמחשב, פתחו את ההגדרות, עברו אל המחשב הזה וסרקו קוד חדש. אפשר גם להתחבר כאן.',
  'Vellora cannot be reached just now. This page keeps trying.': 'אין כרגע חיבור ל-Vellora. הדף ממשיך לנסות.',
  'Look at it and approve it here:\n{link}': 'אפשר לראות אותו ולאשר אותו כאן:\n{link}',
  'Nothing needs you right now.': 'שום דבר לא מחכה לכם כרגע.',
  'It needs a closer look. Open it in Vellora on your computer.':
    'צריך להסתכל עליו מקרוב. פתחו אותו ב-Vellora שבמחשב.',
  '{computer} is picking it up.': 'המחשב {computer} אוסף אותו.',
  'Asking {computer} what it costs.': 'שואלים את המחשב {computer} כמה זה עולה.',
  'None of your computers is on and making Posts for this Page.':
    'אף מחשב שלכם לא פועל ויוצר פוסטים לעמוד הזה.',
  'Start on {computer}': 'להתחיל במחשב {computer}',
  'This computer could not pick it up.': 'המחשב הזה לא הצליח לאסוף אותו.',
  'read what the phone asked to pick up': 'לקרוא מה הטלפון ביקש לאסוף',
  'tell the phone what the Post costs': 'לומר לטלפון כמה הפוסט עולה',
}
