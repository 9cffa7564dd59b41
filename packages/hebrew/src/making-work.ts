import type { WordTable } from '@vellora/records/core/words.ts'

/** What a step is at, as a failure names it, and what the programs that it works with say. */
export const HEBREW_MAKING_WORK: WordTable = {
  // What a step was at
  'Asking FFmpeg which filters it has': 'בירור אילו מסננים יש ל-FFmpeg',
  "Counting the clip's pictures": 'ספירת התמונות של הקליפ',
  'Covering a painting': 'כיסוי חלק מציור',
  'Cutting the Reel for its Story': 'חיתוך הריל לסטורי שלו',
  'Cutting the clip': 'חיתוך הקליפ',
  'Drawing a picture of the Reel': 'ציור תמונה של הריל',
  'Drawing the picture': 'ציור התמונה',
  'FFmpeg framing the Clip': 'מסגור הקליפ ב-FFmpeg',
  'FFmpeg reading the picture': 'קריאת התמונה ב-FFmpeg',
  'FFmpeg saving the plate': 'שמירת התמונה ב-FFmpeg',
  "FFmpeg setting the Clip's loudness": 'כיוון עוצמת הקול של הקליפ ב-FFmpeg',
  'FFmpeg taking a frame to look for faces in': 'לקיחת תמונה לחיפוש פנים ב-FFmpeg',
  'FFmpeg taking the background out': 'הסרת הרקע ב-FFmpeg',
  "FFmpeg's ffprobe": 'ffprobe של FFmpeg',
  "Finding the footage's cuts": 'חיפוש החיתוכים בצילומים',
  'Finding the pauses': 'חיפוש ההפסקות',
  'Finishing the video': 'סיום הסרטון',
  'Getting the footage ready to see': 'הכנת הצילומים לצפייה',
  'Getting the song ready for Lyric timing': 'הכנת השיר לתזמון המילים',
  'Getting the song ready to hear': 'הכנת השיר להאזנה',
  'Hearing how loud the music is': 'בדיקת עוצמת המוזיקה',
  "Hearing the music's beat": 'האזנה לקצב של המוזיקה',
  'Laying a silent bed under the narration': 'הנחת רקע שקט מתחת לקריינות',
  'Levelling the music under the narration': 'כיוון עוצמת המוזיקה מתחת לקריינות',
  "Looking at a picture's edge": 'בדיקת שולי התמונה',
  'Looking at the footage': 'צפייה בצילומים',
  'Looking for black frames': 'חיפוש תמונות שחורות',
  "Looking where the cut's subject is": 'חיפוש הנושא של הקטע',
  "Making Vellora's own beat": 'יצירת המקצב של Vellora',
  "Making Vellora's own bed": 'יצירת הרקע המוזיקלי של Vellora',
  'Making a slow shot smooth': 'החלקת שוט בהילוך איטי',
  'Making the contact sheet of the plates': 'הכנת גיליון התמונות',
  'Making the frames sheet': 'הכנת גיליון הפריימים',
  'Making the key taps': 'יצירת צלילי ההקשה',
  'Making the sheet of frames the cover is picked from': 'הכנת גיליון הפריימים לבחירת תמונת השער',
  'Making the song a WAV': 'המרת השיר ל-WAV',
  'Making the video smaller (the first pass)': 'הקטנת הסרטון (הסבב הראשון)',
  'Making the video smaller (the second pass)': 'הקטנת הסרטון (הסבב השני)',
  'Making the picture for {name}': 'יצירת התמונה של \u2068{name}\u2069',
  'Moving the picture for {name}': 'הזזת התמונה של \u2068{name}\u2069',
  'Measuring the loudness': 'מדידת עוצמת הקול',
  'Measuring the picture': 'מדידת התמונה',
  "Measuring the song's loudness": 'מדידת עוצמת השיר',
  'Measuring the sound of a stretch': 'מדידת הצליל של קטע',
  'Measuring the sound': 'מדידת הצליל',
  'Putting the pictures back together as a video': 'חיבור התמונות בחזרה לסרטון',
  'Putting the song under the picture': 'הנחת השיר מתחת לתמונה',
  'Reading a frame of the picture': 'קריאת פריים של התמונה',
  'Reading a painting': 'קריאת ציור',
  'Reading a picture': 'קריאת תמונה',
  'Reading a screenshot': 'קריאת צילום מסך',
  'Reading how fast the clip plays': 'בדיקת המהירות של הקליפ',
  "Reading the track's tags": 'קריאת הפרטים של קטע המוזיקה',
  "Setting Chatterbox's voice to its pace": 'התאמת הקול של Chatterbox לקצב שלו',
  'Setting the loudness': 'כיוון עוצמת הקול',
  'Taking a frame the cover can be': 'לקיחת פריים לתמונת השער',
  'Taking a slow shot from the footage': 'לקיחת שוט איטי מהצילומים',
  'Taking the clip apart into pictures': 'פירוק הקליפ לתמונות',
  'Taking the cover from the video': 'לקיחת תמונת השער מהסרטון',
  "Taking the reel's frames to measure": 'לקיחת פריימים מהריל למדידה',
  'Taking the sound out of the video': 'הוצאת הצליל מהסרטון',
  'The Remotion render': 'הציור ב-Remotion',
  'The transcriber': 'המתמלל',

  // Programs that a step works with
  '{what} could not be started ({command}): {problem}':
    '{what}: התוכנה לא נפתחה (\u2068{command}\u2069): \u2068{problem}\u2069',
  '{what} had not finished after {minutes} minutes, so Vellora stopped it.':
    '{what}: זה לא הסתיים אחרי {minutes} דקות, ולכן Vellora עצרה את זה.',
  'code {number}': 'קוד {number}',
  'signal {name}': 'סיגנל {name}',
  '{what} failed (ended with {code}): {detail}': '{what}: זה לא הצליח ({code}): \u2068{detail}\u2069',
  'Reading a picture failed (ended with {code}).': 'קריאת התמונה לא הצליחה ({code}).',
  'Reading a picture failed: {file} is in use by another program, or cannot be opened for now (FFmpeg said: {said}).':
    'קריאת התמונה לא הצליחה: תוכנה אחרת משתמשת בקובץ \u2068{file}\u2069, או שאי אפשר לפתוח אותו כרגע (FFmpeg אמר: \u2068{said}\u2069).',
  '{name} is not on the PATH.': '\u2068{name}\u2069 לא נמצא ב-PATH.',
  'Only {script} was found, a script that cannot be started directly, and {name}.exe is not on the PATH.':
    'נמצא רק \u2068{script}\u2069, סקריפט שאי אפשר להפעיל ישירות, ו-\u2068{name}.exe\u2069 לא נמצא ב-PATH.',
  'FFmpeg is needed to put the sound on the video, and {problem} Install FFmpeg (it comes with ffprobe) and add it to the PATH.':
    'צריך את FFmpeg כדי לשים את הצליל בסרטון. {problem} התקינו את FFmpeg (הוא מגיע עם ffprobe) והוסיפו אותו ל-PATH.',
  'There is no installer tool called {id}.': 'אין כלי של Vellora בשם \u2068{id}\u2069.',
  "Vellora's built-in {name} could not be started on this computer: a security program may be blocking it. Make this step again; if it keeps failing, installing Vellora again puts its files back.":
    'הכלי המובנה של Vellora ({name}) לא נפתח במחשב הזה. אולי תוכנת אבטחה חוסמת אותו. צרו את השלב שוב, ואם זה חוזר, התקינו את Vellora מחדש כדי להחזיר את הקבצים שלו.',
  "Vellora's built-in {name} needs this computer's graphics card, and the card would not start for it. Updating the graphics card's driver (Intel, AMD and NVIDIA each offer one) usually fixes this.":
    'הכלי המובנה של Vellora ({name}) צריך את כרטיס המסך של המחשב, והכרטיס לא הופעל. בדרך כלל עוזר לעדכן את הדרייבר של כרטיס המסך (אפשר להוריד אותו מ-Intel, מ-AMD או מ-NVIDIA).',
  "Vellora's built-in {name} stopped before it had finished. Making this step again usually fixes it.":
    'הכלי המובנה של Vellora ({name}) נעצר לפני שסיים. בדרך כלל מספיק ליצור את השלב שוב.',
  "Vellora's built-in {name} is missing from this computer, so this step cannot be made. Installing Vellora again puts it back.":
    'הכלי המובנה של Vellora ({name}) חסר במחשב הזה, ולכן אי אפשר ליצור את השלב. התקינו את Vellora מחדש כדי להחזיר אותו.',
  'silence cutter': 'חיתוך שתיקות',
  'slow motion': 'הילוך איטי',
  upscaler: 'הגדלת תמונות',
  'the song hearer': 'מודל לשמיעת שירים',
  'the footage seer': 'מודל לזיהוי צילומים דומים',
  "The part of Vellora that runs voices and pictures on this computer would not start. A security program blocking it is the usual reason, or this computer missing Microsoft's Visual C++ runtime (it is a free download from Microsoft). Allow Vellora in the security program or install the runtime, then make this step again.":
    'החלק של Vellora שמפעיל קולות ותמונות במחשב הזה לא נפתח. בדרך כלל תוכנת אבטחה חוסמת אותו, או שחסר במחשב Visual C++ Runtime של Microsoft (הורדה חינם מ-Microsoft). אשרו את Vellora בתוכנת האבטחה או התקינו את מה שחסר, ואז צרו את השלב שוב.',
  'it cannot open a model or has no tensors': 'הוא לא יכול לפתוח מודל',
  'Blender ended with {code}: {output}': 'Blender נעצר ({code}): \u2068{output}\u2069',
  "Blender is not in the 3D Add-on's folder.": 'Blender לא נמצא בתיקייה של תוסף התלת-ממד.',
  'Blender took too long to draw the model.': 'ל-Blender לקח יותר מדי זמן לצייר את המודל.',
  'The 3D Add-on is not installed on this computer.': 'תוסף התלת-ממד לא מותקן במחשב הזה.',

  // How a making runs
  'The making process ended ({kind}) before {before}.': 'היצירה הסתיימה (\u2068{kind}\u2069) מוקדם מדי.',
  '{name} spends credits, looks at the finished video or schedules the Post, so it is not made as a step of Manual making by itself. It is made with its own button, which shows what it costs first. Nothing was spent.':
    'השלב ״{name}״ עולה קרדיטים, בודק את הסרטון המוכן או מתזמן את הפוסט, ולכן הוא לא נוצר לבד ביצירה ידנית. יוצרים אותו בכפתור שלו, שמראה קודם כמה זה עולה. שום דבר לא שולם.',
  'Step "{id}" pays for {tool}, and a try uses free tools only; it has no free Stand-in here.':
    'השלב ״{id}״ צריך תשלום על \u2068{tool}\u2069. ניסיון משתמש רק בכלים בחינם, ולשלב הזה אין תחליף בחינם כאן.',
  'Step "{id}" is a Tool step, and nothing here makes it.':
    'השלב ״{id}״ הוא שלב של כלי, וכאן אין מה שייצור אותו.',
  'Step "{id}" is a {kind} step, which this runner cannot run yet.':
    'השלב ״{id}״ הוא מסוג \u2068{kind}\u2069, ש-Vellora עוד לא יכולה ליצור כאן.',
  'Step "{id}" calls {tool}, which this runner cannot call.':
    'השלב ״{id}״ פונה אל \u2068{tool}\u2069, ו-Vellora לא יכולה לפנות אליו כאן.',
  'Step "{id}" is not one of the Recipe\'s steps, so nothing can be made again after it.':
    'השלב ״{id}״ לא נמצא במתכון, ולכן אי אפשר ליצור מחדש את מה שאחריו.',
  'Step "{id}" is not one of the Recipe\'s steps, so the Post cannot be sent back to it.':
    'השלב ״{id}״ לא נמצא במתכון, ולכן אי אפשר להחזיר אליו את הפוסט.',
  'Step "{id}" is not one of the Recipe\'s steps, so the run cannot stop after it.':
    'השלב ״{id}״ לא נמצא במתכון, ולכן אי אפשר לעצור אחריו.',
  'Step "{id}" {problems}': 'שלב ״{id}״: {problems}',
  'Step "{id}" {problem}': 'שלב ״{id}״: {problem}',
  'Step "{id}": {problems}': 'שלב ״{id}״: {problems}',
  'Step "{id}" needs a text in its settings.': 'לשלב ״{id}״ חסר טקסט בהגדרות.',
  'Step "{id}" copies exactly one file, and reads {count}.':
    'השלב ״{id}״ מעתיק בדיוק קובץ אחד, וקיבל {count}.',
  'A Redo asks the AI which step its note is about, and this runner has no AI step executor.':
    'כדי לדעת לאיזה שלב ההערה מתכוונת צריך לשאול את ה-AI, וכאן אין AI לשאול.',
  'Needs "{file}", which is not there.': 'חסר הקובץ ״\u2068{file}\u2069״, שהשלב צריך.',
  'Finished without writing "{file}".': 'השלב הסתיים בלי לכתוב את ״\u2068{file}\u2069״.',
  '{why} Making was stopped before it tried again.': '{why} היצירה נעצרה לפני הניסיון הבא.',
  'Vellora could not tell which step the note is about: {problem}':
    'Vellora לא הצליחה להבין לאיזה שלב ההערה מתכוונת: {problem}',
  'Cannot read {what} ({file}): {problem}':
    'Vellora לא הצליחה לקרוא את {what} (\u2068{file}\u2069): \u2068{problem}\u2069',
  'The journal {file} cannot be read: {why}':
    'Vellora לא הצליחה לקרוא את היומן של היצירה (\u2068{file}\u2069): \u2068{why}\u2069',
  'begin the Post': 'להתחיל את הפוסט',
  "Only the Post's Maker's computer can say that a Redo's note needs a Recipe change":
    'רק המחשב של יוצר הפוסט יכול לדווח שההערה דורשת שינוי במתכון',
  "Only the Post's Maker's computer can say that it waits for a Tool Account":
    'רק המחשב של יוצר הפוסט יכול לדווח שהוא מחכה לחשבון של כלי',
  "Only the Post's Maker's computer can say that its AI usage is back":
    'רק המחשב של יוצר הפוסט יכול לדווח שאפשר שוב להשתמש ב-AI',
  "Only the Post's Maker's computer can say that its AI usage ran out":
    'רק המחשב של יוצר הפוסט יכול לדווח שנגמר השימוש ב-AI',
  "Only the Post's Maker's computer can say that making stopped":
    'רק המחשב של יוצר הפוסט יכול לדווח שהיצירה נעצרה',
  "Only the Post's Maker's computer can say that the test Post is made":
    'רק המחשב של יוצר הפוסט יכול לדווח שפוסט הבדיקה מוכן',
  "Only the Post's Maker's computer can say what a Post waits for":
    'רק המחשב של יוצר הפוסט יכול לדווח למה הפוסט מחכה',
  "Only the Post's Maker's computer can say what a Redo waits for":
    'רק המחשב של יוצר הפוסט יכול לדווח למה היצירה מחדש מחכה',
  "Only the Post's Maker's computer can say which step it is at":
    'רק המחשב של יוצר הפוסט יכול לדווח באיזה שלב הוא',

  // Sending the Post and keeping its files online
  'Vellora could not read {name} to send it: {problem}':
    'Vellora לא הצליחה לקרוא את {name} כדי לשלוח: \u2068{problem}\u2069',
  '{What} changed while Vellora was reading it to send it.': 'הקובץ השתנה בזמן ש-Vellora שלחה אותו: {What}.',
  'The Post is not there any more.': 'הפוסט כבר לא קיים.',
  "The online service did not accept what Vellora told it about the Post's video.":
    'השירות המקוון לא קיבל את מה ש-Vellora מסרה לו על הסרטון של הפוסט.',
  "The online service did not accept what Vellora told it about the Post's pictures.":
    'השירות המקוון לא קיבל את מה ש-Vellora מסרה לו על התמונות של הפוסט.',
  "This Pipeline does not make pictures, so Vellora cannot send the Post's pictures.":
    'מסלול התוכן הזה לא יוצר תמונות, ולכן Vellora לא יכולה לשלוח את התמונות של הפוסט.',
  'The online service did not find the whole {file} in storage, so the Post is not waiting for approval yet.':
    'השירות המקוון לא מצא באחסון את כל הקובץ ({file}), ולכן הפוסט עוד לא מחכה לאישור.',
  'The online service has no upload begun for the {file}.':
    'בשירות המקוון לא התחילה העלאה של הקובץ ({file}).',
  'The {file} the online service holds is not the size Vellora sent it as, so it was thrown away.':
    'הגודל של הקובץ ({file}) בשירות המקוון שונה ממה ש-Vellora שלחה, ולכן הוא נמחק שם.',
  'The online service found that {file} is not a JPEG, so it did not keep it.':
    'השירות המקוון מצא שהקובץ ({file}) אינו JPEG, ולכן לא שמר אותו.',
  cover: 'תמונת השער',
  'send a frame the cover can be chosen from': 'לשלוח פריים שאפשר לבחור כתמונת שער',
  'The online service has no link for {path}.': 'לשירות המקוון אין קישור ל-\u2068{path}\u2069.',
  'The Pipeline has an id the online service would not take, so Vellora cannot learn how long its steps take.':
    'השירות המקוון לא מקבל את המזהה של מסלול התוכן, ולכן Vellora לא יכולה ללמוד כמה זמן נמשכים השלבים שלו.',
  'The Pipeline is not there any more, so Vellora cannot learn how long its steps take.':
    'מסלול התוכן כבר לא קיים, ולכן Vellora לא יכולה ללמוד כמה זמן נמשכים השלבים שלו.',
  "read the results of the Post's steps kept online": 'לקרוא את תוצאות השלבים של הפוסט מהשירות המקוון',
  "keep the results of the Post's steps online": 'לשמור בשירות המקוון את תוצאות השלבים של הפוסט',
  "keep the files of the Post's steps online": 'לשמור בשירות המקוון את הקבצים של שלבי הפוסט',
  "find the files of the Post's steps kept online": 'למצוא בשירות המקוון את הקבצים של שלבי הפוסט',
  'A step of the Recipe has an id the online service would not take, so the results of its steps are not kept online.':
    'השירות המקוון לא מקבל את המזהה של אחד השלבים במתכון, ולכן תוצאות השלבים לא נשמרות בו.',
  'A step of the Recipe has an id the online service would not take, so its files are not kept online.':
    'השירות המקוון לא מקבל את המזהה של אחד השלבים במתכון, ולכן הקבצים שלו לא נשמרים בו.',
  'The online service does not hold the files of a step whole, so its result is not kept online yet.':
    'בשירות המקוון חסרים קבצים של אחד השלבים, ולכן התוצאה שלו עוד לא נשמרת בו.',
  'The Post is not there any more, so the results of its steps cannot be read.':
    'הפוסט כבר לא קיים, ולכן אי אפשר לקרוא את תוצאות השלבים שלו.',
  'The Post is not there any more, so the results of its steps are not kept online.':
    'הפוסט כבר לא קיים, ולכן תוצאות השלבים שלו לא נשמרות בשירות המקוון.',
  'The Post is not there any more, so the files of its steps cannot be found.':
    'הפוסט כבר לא קיים, ולכן אי אפשר למצוא את הקבצים של השלבים שלו.',
  'The step {id} left the file {path}, and there is nothing to download it with.':
    'השלב \u2068{id}\u2069 השאיר את הקובץ \u2068{path}\u2069, ואין במה להוריד אותו.',
  "{what} is outside the Post's folder, so it is not restored.":
    '{what} נמצא מחוץ לתיקייה של הפוסט, ולכן Vellora לא מחזירה אותו.',
  'The step {id} writes a file that': 'הקובץ שכותב השלב \u2068{id}\u2069',
  'The file {path} of the step {id}': 'הקובץ \u2068{path}\u2069 של השלב \u2068{id}\u2069',
  'Vellora could not download {path} from {storage}. The download broke off. Try again.':
    'Vellora לא הצליחה להוריד את \u2068{path}\u2069 מ{storage}. ההורדה נקטעה. נסו שוב.',
  "There is no room left on this computer's disk for {path}. Free some space, then try again.":
    'לא נשאר בדיסק של המחשב מקום ל-\u2068{path}\u2069. פנו מקום ונסו שוב.',
  "Vellora cannot send the Post's video as the Version's: {why}":
    'Vellora לא יכולה לשלוח את הסרטון של הפוסט כסרטון של הגרסה: {why}',
  '{path} came from {storage} as {came} bytes, not the {size} it should be.':
    'הקובץ \u2068{path}\u2069 הגיע מ{storage} בגודל {came} בתים במקום {size}.',
  "The online service sent {what}, which Vellora cannot use to keep the Post's files.":
    'השירות המקוון שלח {what}, ו-Vellora לא יכולה לשמור כך את הקבצים של הפוסט.',
  "something that is not the list of the Post's files": 'משהו שהוא לא רשימת הקבצים של הפוסט',
  'a file that is not described': 'קובץ בלי תיאור',
  "The Post's file {path} changed while Vellora was getting ready to send it.":
    'הקובץ \u2068{path}\u2069 של הפוסט השתנה בזמן ש-Vellora התכוננה לשלוח אותו.',
  "Vellora could not read the Post's file {path} to send it: {problem}":
    'Vellora לא הצליחה לקרוא את הקובץ \u2068{path}\u2069 של הפוסט כדי לשלוח אותו: \u2068{problem}\u2069',
  "The online service did not find the whole of {file} in storage, so the step's files are not kept online yet.":
    'השירות המקוון לא מצא באחסון את כל הקובץ \u2068{file}\u2069, ולכן הקבצים של השלב עוד לא נשמרים בו.',
  'The online service has no upload begun for {file}.':
    'בשירות המקוון לא התחילה העלאה של \u2068{file}\u2069.',
  "{file} in the online service's storage is not the size Vellora sent it as, so it was thrown away.":
    'הגודל של \u2068{file}\u2069 באחסון של השירות המקוון שונה ממה ש-Vellora שלחה, ולכן הוא נמחק שם.',
  'The online service did not accept what Vellora sent to {what}.':
    'השירות המקוון לא קיבל את מה ש-Vellora שלחה כדי {what}.',
  'The files the step {name} left cannot be kept online: {problem}':
    'אי אפשר לשמור בשירות המקוון את הקבצים של השלב ״{name}״: {problem}',
  'Vellora could not read what the step {name} wrote to keep it online: {problem}':
    'Vellora לא הצליחה לקרוא את מה שכתב השלב ״{name}״ כדי לשמור אותו בשירות המקוון: \u2068{problem}\u2069',
  'What the step {name} wrote is not JSON, so it is not kept online: {problem}':
    'מה שכתב השלב ״{name}״ אינו JSON, ולכן הוא לא נשמר בשירות המקוון: \u2068{problem}\u2069',
  'What the step {name} wrote is not an object, so it is not kept online.':
    'מה שכתב השלב ״{name}״ אינו אובייקט, ולכן הוא לא נשמר בשירות המקוון.',
  '{name} is no longer in the Library.': '\u2068{name}\u2069 כבר לא בספרייה.',
  "take the Pipeline's next {thing} for this Post": 'לקחת את ה{thing} הבא של מסלול התוכן לפוסט הזה',
  idea: 'רעיון',
  '{reason} The plates were not saved.': '{reason} התמונות לא נשמרו.',
  "Vellora could not read the folder of the Post's plates to save them to the Library: {why}":
    'Vellora לא הצליחה לקרוא את תיקיית התמונות של הפוסט כדי לשמור אותן בספרייה: \u2068{why}\u2069',
  'The Library has a Folder called Plates that Vellora cannot save plates to.':
    'בספרייה יש תיקייה בשם Plates ש-Vellora לא יכולה לשמור בה תמונות.',

  // Plates that Grok and klein paint
  'The Post is not there any more, so its plates are not sent to Grok.':
    'הפוסט כבר לא קיים, ולכן בקשת התמונות שלו לא נשלחת ל-Grok.',
  'The Post is not there any more, so its plates are not collected from Grok.':
    'הפוסט כבר לא קיים, ולכן התמונות שלו לא נאספות מ-Grok.',
  'The online service did not accept the plates request Vellora built, so nothing was sent to Grok.':
    'השירות המקוון לא קיבל את בקשת התמונות ש-Vellora הכינה, ולכן שום דבר לא נשלח ל-Grok.',
  'The online service sent something that is not the file Grok left.':
    'השירות המקוון שלח משהו שהוא לא הקובץ ש-Grok השאיר.',
  "The Plates step names a repository that Vellora does not write to. Only the Pipeline's plates repository can be named.":
    'בשלב התמונות המצוירות רשום מאגר ש-Vellora לא כותבת אליו. אפשר לרשום רק את מאגר התמונות של מסלול התוכן.',
  "Vellora's GitHub App is not installed on the plates repository yet, so the request cannot be left there. Ask Tavik to install it.":
    'אפליקציית ה-GitHub של Vellora עוד לא מותקנת במאגר התמונות, ולכן אי אפשר להשאיר בו את הבקשה. בקשו מ-Tavik להתקין אותה.',
  "Vellora's online service did not say which day this reel is for, so the request to Grok cannot be named. Update Vellora and try again. Nothing was sent.":
    'השירות המקוון של Vellora לא אמר לאיזה יום הריל הזה, ולכן אי אפשר לתת שם לבקשה ל-Grok. עדכנו את Vellora ונסו שוב. שום דבר לא נשלח.',
  'Step "{id}": {problems} Nothing was sent.': 'שלב ״{id}״: {problems} שום דבר לא נשלח.',
  'The online service did not accept the plate Vellora asked klein to paint.':
    'השירות המקוון לא קיבל את התמונה ש-Vellora ביקשה מ-klein לצייר.',
  'This Post is not one this computer is making, so klein is not asked to paint its plates.':
    'הפוסט הזה לא נוצר במחשב הזה, ולכן Vellora לא מבקשת מ-klein לצייר את התמונות שלו.',
  'The Post is not there any more, so klein is not asked to paint its plates.':
    'הפוסט כבר לא קיים, ולכן Vellora לא מבקשת מ-klein לצייר את התמונות שלו.',
  'klein is asked for only by a computer that makes Posts, and this is not one.':
    'רק מחשב שיוצר פוסטים יכול לפנות אל klein, והמחשב הזה לא יוצר פוסטים.',
  'This Post is not being made any more, so klein is not asked to paint its plates.':
    'הפוסט הזה כבר לא בהכנה, ולכן Vellora לא מבקשת מ-klein לצייר את התמונות שלו.',
  "This Post's Maker is not on this Page any more, so klein is not asked to paint its plates.":
    'מי שיצר את הפוסט הזה כבר לא בעמוד, ולכן Vellora לא מבקשת מ-klein לצייר את התמונות שלו.',
  'The online service sent something that is not the picture klein painted.':
    'השירות המקוון שלח משהו שהוא לא התמונה ש-klein צייר.',
  'send the plates request to Grok': 'לשלוח ל-Grok את הבקשה לתמונות',
  "collect Grok's plates": 'לאסוף את התמונות מ-Grok',
  'have klein paint a plate': 'לבקש מ-klein לצייר תמונה',
  'No plates were asked of Grok for this Post, so klein does not know the hero.':
    'לא התבקשו מ-Grok תמונות לפוסט הזה, ולכן klein לא מכיר את הגיבור.',
  "The hero's picture is not in the plates repository.": 'התמונה של הגיבור לא נמצאת במאגר התמונות.',
  'The plate list cannot be read, so klein cannot paint the plates Grok left.':
    'אי אפשר לקרוא את רשימת התמונות, ולכן klein לא יכול לצייר את מה ש-Grok השאיר.',
  "klein cannot be given the hero's picture, so it is not asked to paint him.":
    'אי אפשר לתת ל-klein את התמונה של הגיבור, ולכן Vellora לא מבקשת ממנו לצייר אותו.',
  'The plate list has no shot {shot}, so klein cannot paint the plate Grok left for it. Make the Visual script step again.':
    'ברשימת התמונות אין שוט {shot}, ולכן klein לא יכול לצייר את התמונה ש-Grok השאיר לו. צרו שוב את שלב התסריט החזותי.',
  'The plate list is not the one the request to Grok was made from (shot {shot} is not the same), so klein is not asked to paint from it. Make the Visual script step again.':
    'רשימת התמונות השתנתה מאז הבקשה ל-Grok (שוט {shot} שונה), ולכן Vellora לא מבקשת מ-klein לצייר לפיה. צרו שוב את שלב התסריט החזותי.',
  "klein's safety check refused shot {shot} with three different seeds, so it cannot paint it. Change what that shot shows in the Visual script and make the Post again.":
    'בדיקת הבטיחות של klein דחתה את שוט {shot} שלוש פעמים, ולכן הוא לא יכול לצייר אותו. שנו בתסריט החזותי את מה שרואים בשוט הזה, וצרו את הפוסט שוב.',
  'this reel has used its {count} extra plates': 'הריל הזה ניצל את {count} התמונות הנוספות שלו',
  "Cloudflare says today's free painting is used up": 'לפי Cloudflare הציור בחינם להיום נגמר',
  '{shots} is not painted: klein has painted all it may today, and {why}. Make the Plates step again after 00:00 UTC. What klein has painted is kept, and it paints the rest then.':
    '{shots} לא צויר: klein צייר היום את כל מה שמותר לו, ו{why}. צרו שוב את שלב התמונות המצוירות אחרי 00:00 UTC. מה ש-klein צייר נשמר, ואז הוא יצייר את השאר.',
  '{shots} are not painted: klein has painted all it may today, and {why}. Make the Plates step again after 00:00 UTC. What klein has painted is kept, and it paints the rest then.':
    '{shots} לא צוירו: klein צייר היום את כל מה שמותר לו, ו{why}. צרו שוב את שלב התמונות המצוירות אחרי 00:00 UTC. מה ש-klein צייר נשמר, ואז הוא יצייר את השאר.',
  "{shots} is not painted again yet: klein has painted all it may today, and a new painting never goes past today's free allowance. klein can paint again after 00:00 UTC.":
    '{shots} עוד לא צויר שוב: klein צייר היום את כל מה שמותר לו, וציור חדש אף פעם לא חורג מהמכסה בחינם. klein יוכל לצייר שוב אחרי 00:00 UTC.',
  "{shots} are not painted again yet: klein has painted all it may today, and a new painting never goes past today's free allowance. klein can paint again after 00:00 UTC.":
    '{shots} עוד לא צוירו שוב: klein צייר היום את כל מה שמותר לו, וציור חדש אף פעם לא חורג מהמכסה בחינם. klein יוכל לצייר שוב אחרי 00:00 UTC.',
  'Shot {shot}': 'שוט {shot}',
  'Shots {shots} and {last}': 'השוטים {shots} ו-{last}',
  "The list of who painted each plate is not in the Plates step's folder, so no plate is painted again. Make the Plates step again.":
    'בתיקייה של שלב התמונות המצוירות חסרה הרשימה של מי צייר כל תמונה, ולכן אף תמונה לא מצוירת שוב. צרו שוב את שלב התמונות המצוירות.',
  'it is not a PNG, JPEG or WebP picture': 'היא לא תמונת PNG, JPEG או WebP',
  "the Pipeline's Library has no picture by that name": 'בספרייה של מסלול התוכן אין תמונה בשם הזה',
  'There are no plates to make a contact sheet of.': 'אין תמונות להכין מהן גיליון.',
  "Shot {shot}'s plate {file}": 'התמונה \u2068{file}\u2069 של שוט {shot}',
  '{named} is not in the plates folder.': '{named} לא נמצאת בתיקיית התמונות.',
  '{named} could not be read as a picture.': '{named} לא נפתחת כתמונה.',
  'FFmpeg gave the picture in a form Vellora does not know.':
    'FFmpeg החזיר את התמונה בצורה ש-Vellora לא מכירה.',
  'FFmpeg gave {length} bytes for a picture of {width} by {height}, which takes {size}.':
    'FFmpeg החזיר {length} בתים לתמונה בגודל {width} על {height}, שצריכה {size}.',

  // Why a Post was not made
  'Nobody is signed in on this computer, so it cannot make a Post.':
    'במחשב הזה אף אחד לא מחובר ל-Vellora, ולכן אי אפשר ליצור בו פוסט.',
  'This build of Vellora has no address for the online service, so it cannot make Posts.':
    'בגרסה הזאת של Vellora אין כתובת של השירות המקוון, ולכן היא לא יכולה ליצור פוסטים.',
  'The process making the Post ended (exit code {code}) before it said how it went. Making carries on from the first unfinished step when Vellora starts again.':
    'התהליך שיצר את הפוסט נסגר (קוד יציאה {code}) לפני שדיווח איך זה הסתיים. היצירה תמשיך מהשלב הראשון שלא הסתיים כש-Vellora תיפתח שוב.',
  'The process making the Post ended with an answer that Vellora cannot read.':
    'התהליך שיצר את הפוסט הסתיים בתשובה ש-Vellora לא יכולה לקרוא.',
  '{what} cannot run: {problems}': 'אי אפשר ליצור פוסט עם {what}: {problems}',
  'The steps for the video you uploaded': 'השלבים של הסרטון שהעליתם',
  'Making ended before the Post was handed in.': 'היצירה הסתיימה לפני שהפוסט נמסר.',

  // What the online service does not know yet
  'The online service could not be told: {why}': 'אי אפשר היה לעדכן את השירות המקוון: {why}',
  '{news}, but the online service could not be told: {why}':
    '{news}, אבל אי אפשר היה לעדכן את השירות המקוון: {why}',
  'Making paused at {step} for a Tool Account': 'היצירה מחכה בשלב {step} לחשבון של כלי',
  "The Post waits for the Maker's OK to an extra cost": 'הפוסט מחכה לאישור של היוצר לעלות נוספת',
  "The Redo waits for the Maker's OK": 'היצירה מחדש מחכה לאישור של היוצר',
  "The Redo's note needs a Recipe change": 'ההערה ליצירה מחדש דורשת שינוי במתכון',
  'The test Post was made': 'פוסט הבדיקה נוצר',
  'The Post waits for AI usage': 'הפוסט מחכה למכסת ה-AI',
  "The Post's AI usage ran out": 'נגמרה מכסת ה-AI של הפוסט',
  "The Post's AI usage is back": 'מכסת ה-AI של הפוסט התחדשה',
}
