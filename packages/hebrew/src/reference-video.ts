import type { WordTable } from '@vellora/records/core/words.ts'

/** A video that a new Pipeline's Posts are to look like. */
export const HEBREW_REFERENCE_VIDEO: WordTable = {
  '{name} is empty, so it was left out of your message.':
    'הקובץ \u2068{name}\u2069 ריק, ולכן הוא לא צורף להודעה שלכם.',
  'That is not a video file.': 'זה לא קובץ סרטון.',
  'Drop a video file, not a folder.': 'גררו לכאן קובץ סרטון, לא תיקייה.',
  'Vellora could not take that video: its name is not one it can keep.':
    'Vellora לא יכולה לשמור סרטון עם שם כזה. שנו את השם ונסו שוב.',
  'Vellora could not take that video. The folder it keeps them in could not be written.':
    'Vellora לא הצליחה לשמור את הסרטון, כי אי אפשר לכתוב בתיקייה שלה.',
  'Should I use this video in your Posts, or make Posts that look like it?':
    'להשתמש בסרטון הזה בפוסטים שלכם, או ליצור פוסטים שנראים כמוהו?',
  'Use it in my Posts': 'להשתמש בו בפוסטים שלי',
  'Make Posts that look like it': 'ליצור פוסטים שנראים כמוהו',
  'Should I use these videos in your Posts, or make Posts that look like them?':
    'להשתמש בסרטונים האלה בפוסטים שלכם, או ליצור פוסטים שנראים כמוהם?',
  'Use them in my Posts': 'להשתמש בהם בפוסטים שלי',
  'Make Posts that look like them': 'ליצור פוסטים שנראים כמוהם',
  'A Pipeline starts from one video you like, and this chat has one already. Start another Pipeline for this one.':
    'מסלול תוכן מתחיל מסרטון אחד שאהבתם, ובצ׳אט הזה כבר יש אחד. לסרטון הזה פתחו מסלול תוכן נוסף.',
  'A Pipeline starts from one video you like. Drop just the one you like best.':
    'מסלול תוכן מתחיל מסרטון אחד שאהבתם. גררו לכאן רק את זה שאהבתם יותר מכולם.',
  "I can't tell how long that video is. Save it as an MP4 or a MOV and drop it here.":
    'אני לא מצליח לדעת מה אורך הסרטון הזה. שמרו אותו כקובץ MP4 או MOV וגררו אותו לכאן.',
  'That video is {length} long, and a video you like can be up to 3 minutes. Trim it to 3 minutes or less and drop it here.':
    'אורך הסרטון הזה {length}, וסרטון שאהבתם יכול להיות באורך של עד 3 דקות. קצרו אותו וגררו אותו לכאן.',
  'a little over 3 minutes': 'קצת יותר מ-3 דקות',
  '{count} seconds': { one: 'שנייה', two: 'שתי שניות', other: '{count} שניות' },
  '{count} minutes': { one: 'דקה', two: 'שתי דקות', other: '{count} דקות' },
  "I can't open links yet. Save the video and drop it here.":
    'אני עוד לא יכול לפתוח קישורים. שמרו את הסרטון וגררו אותו לכאן.',

  // What Vellora read from it
  'Tell me in words how the Posts should look.': 'ספרו לי במילים איך הפוסטים צריכים להיראות.',
  'The video you like has no picture, so there is no style to take.':
    'אין תמונה בסרטון שאהבתם, ולכן אין סגנון לקחת ממנו.',
  'The video you like is longer than {minutes} minutes, so I did not read it.':
    'הסרטון שאהבתם ארוך מ-{minutes} דקות, ולכן לא הסתכלתי עליו.',
  'I could not open the video you like, so nothing was taken from it.':
    'לא הצלחתי לפתוח את הסרטון שאהבתם, ולכן לא לקחתי ממנו דבר.',
  'Vellora could not look at the video you like just now. Press Try again.':
    'Vellora לא הצליחה להסתכל עכשיו על הסרטון שאהבתם. לחצו על ״לנסות שוב״.',
}
