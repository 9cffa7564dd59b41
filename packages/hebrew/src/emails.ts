import type { WordTable } from '@vellora/records/core/words.ts'

/** The online service's emails and browser pages. */
export const HEBREW_EMAILS: WordTable = {
  '{title} · Vellora': '{title} · Vellora',
  'Your username or email': 'שם המשתמש או האימייל שלכם',
  'Send me a link': 'שלחו לי קישור',
  'Look at your email': 'בדקו את האימייל',
  'If that is somebody on Vellora, a link to choose a new password is on its way.':
    'אם יש חשבון כזה ב-Vellora, קישור לבחירת סיסמה חדשה כבר בדרך.',
  'Choose a new password': 'בחירת סיסמה חדשה',
  'New password': 'סיסמה חדשה',
  'Your password is changed': 'הסיסמה שלכם הוחלפה',
  'Sign in with it in Vellora.': 'התחברו איתה ל-Vellora.',
  '{email} becomes the address of @{username}. If that is not your account, close this page.':
    '{email} תהיה הכתובת של ⁦@{username}⁩. אם זה לא החשבון שלכם, סגרו את הדף הזה.',
  Confirm: 'אישור',
  'That is not the password of this account.': 'זו לא הסיסמה של החשבון הזה.',
  'Your email is confirmed': 'האימייל שלכם אושר',
  'Go back to Vellora to carry on.': 'חזרו ל-Vellora כדי להמשיך.',
  'This link does not work any more': 'הקישור הזה כבר לא עובד',
  'Ask for a new one.': 'בקשו קישור חדש.',
  'It is too old, or the online service restarted since it was mailed.':
    'הוא ישן מדי, או שהשירות המקוון הופעל מחדש מאז שנשלח.',
  'Send me a new link': 'שלחו לי קישור חדש',
  'A new link is on its way.': 'קישור חדש בדרך אליכם.',
  'Several links were mailed just now. Use the newest, or try again in 15 minutes.':
    'כמה קישורים כבר נשלחו עכשיו. פתחו את האחרון, או נסו שוב בעוד 15 דקות.',
  'Something went wrong': 'משהו השתבש',
  'This was tried too often just now. Wait a minute, then load this page again.':
    'היו יותר מדי ניסיונות ברגע האחרון. חכו דקה וטענו את הדף הזה מחדש.',
  'The online service made a mistake; its log says which.': 'בשירות המקוון קרתה תקלה. היומן שלו אומר איזו.',
  "You're invited": 'הוזמנתם',
  'Open Vellora, choose Sign up and paste the address of this page as your Invitation.':
    'פתחו את Vellora, בחרו ״הרשמה״ והדביקו את הכתובת של הדף הזה בשדה ״הזמנה״.',
  'If you have an account already, the Invitation is in the bell.':
    'אם כבר יש לכם חשבון, ההזמנה מחכה בפעמון.',
  "You're invited to {page}": 'הוזמנתם לעמוד ״{page}״',
  '@{username} invited you to join {page} as {access}.\n\nOpen Vellora: the Invitation is in the bell.':
    'הוזמנתם על ידי ⁦@{username}⁩ להצטרף לעמוד ״{page}״ בתור {access}.\n\nפתחו את Vellora: ההזמנה מחכה בפעמון.',
  '@{username} invited you to join {page} as {access}.\n\nOpen Vellora, choose Sign up and paste this as your Invitation:\n{link}':
    'הוזמנתם על ידי ⁦@{username}⁩ להצטרף לעמוד ״{page}״ בתור {access}.\n\nפתחו את Vellora, בחרו ״הרשמה״ והדביקו את זה בשדה ״הזמנה״:\n{link}',
  "You're invited to Vellora": 'הוזמנתם ל-Vellora',
  'Open Vellora, choose Sign up and paste this as your Invitation:\n{link}':
    'פתחו את Vellora, בחרו ״הרשמה״ והדביקו את זה בשדה ״הזמנה״:\n{link}',
  'Confirm your email for Vellora': 'אישור האימייל שלכם ל-Vellora',
  'Hello {username},\n\nOpen this link to confirm your email:\n{link}\n\nIt works for 3 days, or until the online service restarts. Its page then sends you a new one.':
    'שלום {username},\n\nכדי לאשר את האימייל, פתחו את הקישור:\n{link}\n\nהוא עובד שלושה ימים, או עד שהשירות המקוון יופעל מחדש. אז הדף שלו ישלח לכם קישור חדש.',
  'Choose a new password for Vellora': 'בחירת סיסמה חדשה ל-Vellora',
  'Hello {username},\n\nOpen this link to choose a new password:\n{link}\n\nIt works for an hour, or until the online service restarts. Its page then sends you a new one. If you did not ask for it, do nothing.':
    'שלום {username},\n\nכדי לבחור סיסמה חדשה, פתחו את הקישור:\n{link}\n\nהוא עובד שעה, או עד שהשירות המקוון יופעל מחדש. אז הדף שלו ישלח לכם קישור חדש. אם לא ביקשתם אותו, אין צורך לעשות דבר.',
}
