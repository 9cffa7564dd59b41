import type { WordTable } from '@vellora/records/core/words.ts'

/** Keeping a launch film's demo sign-in. */
export const DEMO_SIGN_IN_WORDS: WordTable = {
  'Vellora does not know which Pipeline this sign-in is for.':
    'Vellora לא יודעת לאיזה מסלול תוכן שייכים פרטי ההתחברות האלה.',
  "Vellora could not look in this computer's password store.":
    'Vellora לא הצליחה לבדוק במאגר הסיסמאות של המחשב הזה.',
  "Vellora could not keep the demo sign-in in this computer's password store, so nothing was kept. Try again.":
    'Vellora לא הצליחה לשמור את פרטי ההדגמה במאגר הסיסמאות של המחשב הזה, ולכן דבר לא נשמר. נסו שוב.',
  "Vellora could not remove the demo sign-in from this computer's password store. Try again.":
    'Vellora לא הצליחה להסיר את פרטי ההדגמה ממאגר הסיסמאות של המחשב הזה. נסו שוב.',
}
