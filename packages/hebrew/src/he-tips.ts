import type { WordTable } from '@vellora/records/core/words.ts'

/** Home's tips and its setup checklist. */
export const HEBREW_TIPS: WordTable = {
  'A tip from your Posts': 'טיפ מהפוסטים שלכם',
  'See the tip': 'לראות את הטיפ',
  'A tip is waiting': 'מחכה לכם טיפ',
  'One thing I noticed in your Posts since we last talked.':
    'דבר אחד ששמתי לב אליו בפוסטים שלכם מאז שדיברנו.',
  'Here is what keeps going wrong, from the last 10 Posts of {pipelineName}.':
    'זה מה שחוזר ומשתבש, לפי 10 הפוסטים האחרונים של {pipelineName}.',
  '{pipelineName} keeps needing you': '{pipelineName} צריך אתכם שוב ושוב',
  '{pipelineName} · what each Post needed, last 10 Posts':
    '{pipelineName} · מה כל פוסט דרש, 10 הפוסטים האחרונים',
  'Needed nothing from you': 'לא דרש מכם כלום',
  'Needed you': 'היה צריך אתכם',
  'The agent offers one change for it on a card. Nothing changes until you press its button.':
    'הסוכן מציע לזה שינוי אחד בכרטיס. שום דבר לא משתנה עד שלוחצים על הכפתור שלו.',
  'From the last 10 Posts of {pipelineName}': 'מ-10 הפוסטים האחרונים של {pipelineName}',
  'The same thing came up on {count} of the last 10 Posts': 'אותו דבר עלה ב-{count} מ-10 הפוסטים האחרונים',
  '“{note}” · {pipelineName}': '"{note}" · {pipelineName}',
  '“{note}”': '"{note}"',
  '{pipelineName} · what the Checks saw, last 10 Posts':
    '{pipelineName} · מה הבדיקות ראו, 10 הפוסטים האחרונים',
  Seen: 'נראה',
  'Not seen': 'לא נראה',
  'Make every later Post of {pipelineName} with this in mind?':
    'להתחשב בזה בכל הפוסטים הבאים של {pipelineName}?',
  'Do this from now on': 'לעשות כך מעכשיו',
  "It becomes one of the Pipeline's Lessons. Nothing else changes.":
    'זה יהפוך לאחד הלקחים של מסלול התוכן. שום דבר אחר לא משתנה.',
  'From the Checks of {pipelineName}': 'מהבדיקות של {pipelineName}',
  'Look at what keeps going wrong with the agent?': 'לבדוק עם הסוכן מה חוזר ומשתבש?',
  'Nothing changes until you press a button on a card.': 'שום דבר לא משתנה עד שלוחצים על כפתור בכרטיס.',
  'Vellora fixed {count} things by itself.': {
    one: 'Vellora תיקנה דבר אחד בעצמה.',
    other: 'Vellora תיקנה {count} דברים בעצמה.',
  },

  'Hide checklist': 'להסתיר את הרשימה',
  Hide: 'להסתיר',
  'Setup progress': 'התקדמות ההקמה',
  'To do': 'נותר לעשות',
  'Confirm your email': 'לאמת את האימייל',
  'Create your Page': 'ליצור את העמוד',
  'Accept the Invitation': 'לקבל את ההזמנה',
  'You manage this Page.': 'העמוד הזה בניהולכם.',
  'You joined as {accessWithArticle}.': 'הצטרפתם בתור {accessWithArticle}.',
  'All set up on {name}': 'הכול מוכן ב-{name}',
  'Finish setting up {name}': 'לסיים את ההקמה של \u2068{name}\u2069',
  '{role} {done} of {length} done.': '{role} בוצעו {done} מתוך {length}.',
  'Connect Channels': 'לחבר ערוצים',
  'Finish your first Pipeline': 'לסיים את מסלול התוכן הראשון',
  'Build your first Pipeline': 'לבנות את מסלול התוכן הראשון',
  Finish: 'לסיים',
  Start: 'להתחיל',
  'Invite your team': 'להזמין את הצוות',
}
