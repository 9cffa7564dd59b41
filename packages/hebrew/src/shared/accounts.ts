import type { WordTable } from '@vellora/records/core/words.ts'

/** The Member's own accounts at outside tools. */
export const HEBREW_ACCOUNTS: WordTable = {
  // The HeyGen key
  'Paste your HeyGen key.': 'הדביקו את המפתח של HeyGen.',
  'That is too long to be a HeyGen key. Paste only the key.':
    'זה ארוך מדי בשביל מפתח של HeyGen. הדביקו רק את המפתח.',
  'A HeyGen key has no spaces in it. Paste only the key.': 'במפתח של HeyGen אין רווחים. הדביקו רק את המפתח.',
  "HeyGen's answer about the key had no details in it.": 'בתשובה של HeyGen על המפתח לא היו פרטים.',
  "HeyGen's answer about the key did not list its scopes.": 'בתשובה של HeyGen על המפתח לא היו ההרשאות שלו.',
  'there is no HeyGen key on this computer': 'אין במחשב הזה מפתח של HeyGen',
  'HeyGen is not accepting the HeyGen key on this computer': 'HeyGen לא מקבל את המפתח שבמחשב הזה',
  '{step} needs HeyGen, but ': 'השלב {step} צריך את HeyGen, אבל ',
  '{sentence}. Add a new HeyGen key on Connections: making carries on by itself.':
    '{sentence}. הוסיפו מפתח חדש של HeyGen במסך החיבורים, והיצירה תמשיך לבד.',
  'HeyGen did not accept this key. Copy the whole key from HeyGen again, or make a new one.':
    'HeyGen לא קיבל את המפתח הזה. העתיקו שוב את כל המפתח מ-HeyGen, או צרו מפתח חדש.',
  'Vellora could not reach HeyGen to check the key. Try again in a moment.':
    'Vellora לא הצליחה להגיע ל-HeyGen כדי לבדוק את המפתח. נסו שוב עוד רגע.',
  "Vellora could not read HeyGen's answer about the key, so the key was not added. Try again in a moment.":
    'Vellora לא הצליחה לקרוא את התשובה של HeyGen על המפתח, ולכן המפתח לא נוסף. נסו שוב עוד רגע.',
  'This key does not allow {missing}. Make a new key in HeyGen that allows {scopesWords}, and paste that one.':
    'למפתח הזה חסרות הרשאות: {missing}. צרו ב-HeyGen מפתח חדש עם ההרשאות {scopesWords}, והדביקו אותו.',
  today: 'היום',
  tomorrow: 'מחר',
  'in {days} days': { by: 'days', when: { '2': 'בעוד יומיים' }, other: 'בעוד {days} ימים' },
  'Your HeyGen key expires {inDays}. Make a new key in HeyGen and use Change key on Connections before then, or Posts that use HeyGen will wait.':
    'התוקף של מפתח HeyGen שלכם נגמר {inDays}. צרו מפתח חדש ב-HeyGen והחליפו אותו במסך החיבורים לפני כן, אחרת פוסטים שצריכים את HeyGen יחכו.',

  // Tool Accounts
  '{value} is not a Tool Account. The Tool Accounts are {value2}.':
    '{value} אינו חשבון כלי. חשבונות הכלים הם {value2}.',
  "{toolName} isn't letting Vellora in right now": '{toolName} לא נותן ל-Vellora להתחבר כרגע',
  'Steps that would use {toolName} are made the free Built-in way, and your Posts carry on.':
    'שלבים שצריכים את {toolName} ייווצרו בדרך המובנית, בחינם, והפוסטים שלכם ימשיכו.',
}
