import type { WordTable } from '@vellora/records/core/words.ts'

/** Talking Posts: their steps, and how their captions and pictures look and move. */
export const HEBREW_TALKING: WordTable = {
  // The steps
  'Take the clip': 'בחירת הקליפ',
  "Takes the clip that waited longest from the Pipeline's clips and fits it upright. Free, on your Computer.":
    'לוקח מהקליפים של מסלול התוכן את זה שמחכה הכי הרבה זמן, ומתאים אותו לאורך. בחינם, במחשב שלכם.',
  'Hear it': 'האזנה',
  'Writes down every word with its time, and finds your face so the words and pictures stay clear of it. Free, on your Computer.':
    'כותב כל מילה עם הזמן שלה, ומוצא את הפנים שלכם כדי שהמילים והתמונות לא יכסו אותן. בחינם, במחשב שלכם.',
  'Plan the edit': 'תכנון העריכה',
  'Picks the best part, the repeated takes and fillers to cut, the key words, the 3D pictures and a hook. Your AI Account does it.':
    'בוחר את החלק הטוב ביותר, מה לחתוך, את מילות המפתח, את תמונות התלת-ממד ואת הפתיחה. חשבון ה-AI שלכם עושה את זה.',
  'Cuts the clip to the plan and shortens long pauses to a breath. Free, on your Computer.':
    'חותך את הקליפ לפי התוכנית ומקצר הפסקות ארוכות. בחינם, במחשב שלכם.',
  '3D pictures': 'תמונות תלת-ממד',
  'Takes a 3D picture for each topic: a free 3D icon, a free 3D model, or one Higgsfield makes after your OK. Only that one costs.':
    'לוקח תמונת תלת-ממד לכל נושא: סמל או דגם בחינם, או תמונה ש-Higgsfield יוצר אחרי שתאשרו. רק היא עולה כסף.',
  'Captions and render': 'כתוביות והפקה',
  "Draws the moving captions in the Pipeline's look and the 3D pictures, and puts quiet music under your voice. Free, on your Computer.":
    'מצייר את הכתוביות הנעות במראה של מסלול התוכן ואת תמונות התלת-ממד, ושם מוזיקה שקטה מתחת לקול שלכם. בחינם, במחשב שלכם.',
  Words: 'מילים',
  "Writes the title and each platform's caption and hashtags from what you say. Your AI Account does it.":
    'כותב ממה שאתם אומרים את הכותרת, ולכל רשת כיתוב והאשטאגים. חשבון ה-AI שלכם עושה את זה.',
  Checks: 'בדיקות',
  "Checks the finished video's length, size and sound. Free.":
    'בודק את האורך, הגודל והקול של הסרטון המוכן. בחינם.',
  Upload: 'העלאה',
  'Sends the video and its cover to the online service, and the Post waits for your approval. Free.':
    'שולח את הסרטון ואת תמונת השער לשירות המקוון, והפוסט מחכה לאישור שלכם. בחינם.',
  'The clip {file} could not be used. {why}': 'אי אפשר היה להשתמש בקליפ \u2068{file}\u2069. {why}',
  'This Pipeline has no other clip left. Add more clips of you talking to the camera.':
    'לא נשאר למסלול התוכן הזה קליפ אחר. הוסיפו עוד קליפים שבהם אתם מדברים למצלמה.',
  'This Post is made from another part of that clip, so no other clip can take its place.':
    'הפוסט הזה נוצר מחלק אחר של אותו קליפ, ולכן קליפ אחר לא יכול לבוא במקומו.',

  // How the captions show
  'Whole sentence': 'משפט שלם',
  'Word by word': 'מילה אחרי מילה',
  Typewriter: 'מכונת כתיבה',
  'Key words stand out': 'מילות המפתח בולטות',

  // How they look
  'Lit word': 'מילה מוארת',
  'Brand box': 'תיבה בצבע המותג',
  Calm: { by: 'sense', when: { card: 'רגועה' }, other: 'רגוע' },
  Capitals: 'אותיות גדולות',
  Highlighter: 'מרקר',
  Elegant: 'אלגנטי',
  Underline: 'קו תחתון',
  'Big key word': 'מילת מפתח גדולה',
  Glow: 'זוהר',
  Pills: 'תוויות',
  Offset: 'צל צבעוני',
  Typed: 'מוקלד',

  // How they come in
  Fade: 'הופעה הדרגתית',
  Rise: 'עלייה',
  'Scale in': 'גדילה',
  Slide: 'החלקה',
  'Blur in': 'מטשטוש לחדות',
  'At once': 'בבת אחת',

  // How the 3D pictures move
  'Float in': 'מרחפת פנימה',
  'Slide in': 'מחליקה פנימה',
  'Turn slowly': 'מסתובבת לאט',
  'Rise up': 'עולה מלמטה',

  // A look that does not read
  'The look is not an object.': 'המראה לא נשמר כמו שצריך.',
  'How the captions show, {given}, is not one Vellora has.': 'ב-Vellora אין דרך כזאת להציג כתוביות: {given}.',
  'The caption look {given} is not one Vellora has.': 'ב-Vellora אין מראה כזה לכתוביות: {given}.',
  'The word animation {given} is not one Vellora has.': 'ב-Vellora אין תנועה כזאת למילים: {given}.',
  "The 3D pictures' source {given} is not icons, models, made or off.":
    'אין מקור כזה לתמונות תלת-ממד: {given}.',
  'The 3D picture movement {given} is not one Vellora has.':
    'ב-Vellora אין תנועה כזאת לתמונות תלת-ממד: {given}.',
  'Music is not true or false.': 'לא כתוב אם יש מוזיקה.',
  'The font {given} is not one Vellora has.': 'ב-Vellora אין גופן כזה: {given}.',
  "The words' colour {given} is not a colour like #ffc83d.":
    'הצבע של המילים, {given}, אינו צבע כמו \u2066#ffc83d\u2069.',
  "The key words' colour {given} is not a colour like #ffc83d.":
    'הצבע של מילות המפתח, {given}, אינו צבע כמו \u2066#ffc83d\u2069.',
}
