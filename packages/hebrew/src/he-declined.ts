import type { WordTable } from '@vellora/records/core/words.ts'

/** What the agent says of a request that Vellora does not make: a no, a reason and an offer. */
export const HEBREW_DECLINED: WordTable = {
  "I can't make this one.": 'את זה אני לא יכול ליצור.',
  "I can't make that part.": 'את החלק הזה אני לא יכול ליצור.',
  "I can't use that music.": 'במוזיקה הזאת אני לא יכול להשתמש.',
  "I can't use that video.": 'בסרטון הזה אני לא יכול להשתמש.',
  "I can't use those pictures.": 'בתמונות האלה אני לא יכול להשתמש.',
  'Vellora never makes a real person say or do something they never did.':
    'Vellora לא יוצרת אנשים אמיתיים שאומרים או עושים דברים שהם לא אמרו או עשו.',
  'Vellora only uses music you have the right to use, and TikTok and Instagram let you add their own sounds only by hand, in their app.':
    'Vellora משתמשת רק במוזיקה שיש לכם זכות להשתמש בה. את הצלילים של TikTok ושל Instagram אפשר להוסיף רק ידנית, באפליקציה שלהן.',
  'Vellora only uses videos you have the right to use.':
    'Vellora משתמשת רק בסרטונים שיש לכם זכות להשתמש בהם.',
  'Vellora only uses pictures you have the right to use.':
    'Vellora משתמשת רק בתמונות שיש לכם זכות להשתמש בהן.',
  'Vellora only uses music, videos and pictures you have the right to use.':
    'Vellora משתמשת רק במוזיקה, בסרטונים ובתמונות שיש לכם זכות להשתמש בהם.',
  'It is on the list of what Vellora never makes.': 'זה ברשימת הדברים ש-Vellora לא יוצרת.',
  'I can make it in your own voice instead, or with a narrator saying it.':
    'במקום זה אפשר בקול שלכם, או עם קריין שאומר את זה.',
  'I can make it with your own videos instead.': 'במקום זה אפשר עם הסרטונים שלכם.',
  'I can make it with your own pictures instead.': 'במקום זה אפשר עם התמונות שלכם.',
  'I can use your own music instead, or free music from your Library.':
    'במקום זה אפשר עם המוזיקה שלכם, או עם מוזיקה בחינם מהספרייה.',
  'I can make it with your own videos instead, or with pictures Vellora makes.':
    'במקום זה אפשר עם הסרטונים שלכם, או עם תמונות ש-Vellora יוצרת.',
  'I can make it with your own pictures instead, or with pictures Vellora makes.':
    'במקום זה אפשר עם התמונות שלכם, או עם תמונות ש-Vellora יוצרת.',
  "Tell me what you'd like in its place, and I'll make that.": 'ספרו לי מה תרצו במקום זה, ואצור את זה.',
  'Yes, make it like that': 'כן, ככה זה טוב',
}
