import type { WordTable } from '@vellora/records/core/words.ts'

/** Why a step of a Post's making failed, where a person can do something about it. Making says it in English. */
export const HEBREW_STEP_FAILURES: WordTable = {
  // What comes before the reason
  'Step "{id}":': 'שלב ״{id}״:',
  '{What} ({path}) cannot be used:': 'יש בעיה עם {What} (\u2068{path}\u2069):',
  '{What} ({path}) cannot be checked:': 'אי אפשר לבדוק את {What} (\u2068{path}\u2069):',

  "the Post's words": 'המילים של הפוסט',
  "the pictures' manifest": 'רשימת התמונות',
  "the Checks' report": 'דוח הבדיקות',
  'the list of what is in the film': 'רשימת מה שיש בסרט',
  'the beat sheet': 'תוכנית הקצב',
  "the music's beat": 'הקצב של המוזיקה',
  'the line plan': 'תוכנית השורות',
  'the quote': 'המשפט',
  "the Story's words": 'המילים של הסטורי',
  'the carousel': 'הקרוסלה',
  'the brief': 'התקציר',
  'the word timings': 'תזמון המילים',
  'the scene plan': 'תוכנית הסצנות',
  'the layout': 'הפריסה',
  'the words for the pictures': 'המילים לתמונות',
  'wrote a script that breaks the rules:': 'כתב תסריט שלא עומד בכללים:',

  // Words that are drawn
  "The quote has no letters Vellora's font can draw, so there is nothing to set on the picture.":
    'בגופן של Vellora אין אף אחת מהאותיות של המשפט, ולכן אין מה לכתוב על התמונה.',
  "The Story's words have no letters Vellora's font can draw, so there is nothing to set on the Story.":
    'בגופן של Vellora אין אף אחת מהאותיות של המילים, ולכן אין מה לכתוב בסטורי.',

  // Music and songs
  "There's no music to put under this Post: this Pipeline has no Music folder. Link your Library's Music folder to it, with a few songs (mp3 or wav files) in it.":
    'אין מוזיקה לפוסט הזה, כי למסלול התוכן לא מקושרת תיקיית מוזיקה. קשרו אליו את תיקיית המוזיקה מהספרייה, עם כמה שירים (קובצי mp3 או wav).',
  'A launch film has one licensed instrumental track under it, and no Music Folder is linked to this Pipeline. Link a Music Folder with a track you may use (an mp3 or wav file, about 108 to 124 BPM) and make the Post again.':
    'סרט השקה צריך מוזיקה בלי מילים שמותר לכם להשתמש בה, ולמסלול התוכן לא מקושרת תיקיית מוזיקה. קשרו תיקייה עם קטע כזה (קובץ mp3 או wav, בערך 108 עד 124 BPM) וצרו את הפוסט שוב.',
  'A launch film has one licensed instrumental track under it, and the Music Folder has no audio file. Put a track you may use in it (an mp3 or wav file, about 108 to 124 BPM) and make the Post again.':
    'סרט השקה צריך מוזיקה בלי מילים שמותר לכם להשתמש בה, ובתיקיית המוזיקה אין קובץ שמע. הוסיפו אליה קטע כזה (קובץ mp3 או wav, בערך 108 עד 124 BPM) וצרו את הפוסט שוב.',
  'No track in the Music Folder fits this film. Add a track you may use that is about {bpm} BPM, steady, and at least {seconds} seconds long, and make the Post again. {problems}':
    'אף קטע בתיקיית המוזיקה לא מתאים לסרט הזה. הוסיפו קטע שמותר לכם להשתמש בו, עם קצב יציב של בערך {bpm} BPM ובאורך של {seconds} שניות לפחות, וצרו את הפוסט שוב.',
  'The part of {track} that plays under the film is silent.':
    'הקטע של \u2068{track}\u2069 שמתנגן בסרט שקט לגמרי.',
  '{name} has no picture with a length, so the sound cannot be made as long as the film.':
    'ב-\u2068{name}\u2069 אין תמונה שאפשר למדוד את האורך שלה, ולכן אי אפשר להתאים את הצליל לסרט.',
  'No track of the Music Folder can be cut to a launch film. Put a track you may use in the Music Folder (a steady beat of about 108 to 124 BPM, as long as the film, which is 60 to 100 seconds) and make the Post again. {problems}':
    'אף קטע בתיקיית המוזיקה לא מתאים לסרט השקה. הוסיפו אליה קטע שמותר לכם להשתמש בו, עם קצב יציב של בערך 108 עד 124 BPM ובאורך הסרט (60 עד 100 שניות), וצרו את הפוסט שוב.',
  'This Pipeline links no song to make a Post with.': 'למסלול התוכן לא מקושר שיר שאפשר ליצור ממנו פוסט.',
  'To make a lyric video, the Pipeline must link the lyrics (a .txt or .lrc file) beside the song.':
    'כדי ליצור סרטון מילים צריך לקשר למסלול התוכן גם את מילות השיר (קובץ txt או lrc), ליד השיר.',
  'The song ({song}) has no sound in it.': 'בשיר (\u2068{song}\u2069) אין צליל.',
  'The footage ({footage}) has no picture in it.': 'בצילומים (\u2068{footage}\u2069) אין תמונה.',

  'One of the files is not the picture, sound or video that its name says, so Vellora did not open it. Put the real file in its place and make the Post again.':
    'אחד הקבצים הוא לא תמונה, צליל או סרטון כמו שכתוב בשם שלו, ולכן Vellora לא פתחה אותו. החליפו אותו בקובץ האמיתי וצרו את הפוסט שוב.',

  // The product of a film
  'The product asks for a sign-in, and no demo sign-in is saved for this Pipeline. Type the demo sign-in under the web address on the Screens step, and make the Post again.':
    'המוצר מבקש להתחבר, ולמסלול התוכן לא שמורים פרטי כניסה להדגמה. הקלידו אותם מתחת לכתובת בשלב ״מסכים״, וצרו את הפוסט שוב.',
  'The product asks for its sign-in on {host}, another site than the demo sign-in was saved for, so Vellora did not type it there. If your product signs in on {host}, allow that under the demo sign-in on the Screens step, and make the Post again.':
    'המוצר מבקש להתחבר באתר \u2066{host}\u2069, ופרטי הכניסה להדגמה נשמרו לאתר אחר, ולכן Vellora לא הקלידה אותם שם. אם המוצר שלכם באמת מתחבר שם, אשרו את האתר מתחת לפרטי הכניסה בשלב ״מסכים״, וצרו את הפוסט שוב.',
  "{host} is on this computer or its own network, and a Recipe may be another Member's. So Vellora opens it only once a demo sign-in is saved for it on this computer, under the web address on the Screens step. Any will do when the product asks for none.":
    'הכתובת \u2066{host}\u2069 היא של המחשב הזה או של הרשת שלו, ואולי חבר צוות אחר כתב את המתכון. לכן Vellora פותחת אותה רק אחרי ששמרתם לה במחשב הזה פרטי כניסה להדגמה, מתחת לכתובת בשלב ״מסכים״. אם המוצר לא מבקש להתחבר, כל פרטים יתאימו.',
  'The product leads on to {host}, which is on this computer or its own network, so Vellora shows nothing of it. Check the web address on the Screens step.':
    'המוצר מוביל אל \u2066{host}\u2069, שהוא של המחשב הזה או של הרשת שלו, ולכן Vellora לא מראה ממנו דבר. בדקו את הכתובת בשלב ״מסכים״.',
  'The product did not accept the demo sign-in: its sign-in form was still showing {seconds} seconds after the sign-in was sent. Check the demo sign-in on the Screens step.':
    'המוצר לא קיבל את פרטי הכניסה להדגמה. בדקו אותם בשלב ״מסכים״.',
  "The film has no screens of the product to show. Type the product's web address on the Screens step, or add screenshots of the product to the Pipeline's Library, and make the Post again.":
    'אין לסרט מסכים של המוצר להראות. הקלידו את כתובת האתר של המוצר בשלב ״מסכים״, או הוסיפו צילומי מסך שלו לקבצים של מסלול התוכן, וצרו את הפוסט שוב.',
  "None of the pictures in the Pipeline's Library could be read as a screenshot. Add screenshots of the product (PNG or JPEG) and make the Post again.":
    'אף תמונה מהקבצים של מסלול התוכן לא נפתחה כצילום מסך. הוסיפו צילומי מסך של המוצר (PNG או JPEG) וצרו את הפוסט שוב.',
  'Vellora could not start a browser to go through the product with. Install Google Chrome or Microsoft Edge on this computer, or install Vellora again, and make the Post again.':
    'Vellora לא הצליחה לפתוח דפדפן כדי לעבור על המוצר. התקינו במחשב הזה Google Chrome או Microsoft Edge, או התקינו את Vellora מחדש, וצרו את הפוסט שוב.',

  'The self-check found {things} still wrong after {fixes}, so the film was not drawn.':
    'אחרי {fixes} הבדיקה העצמית עדיין מצאה בדף של הסרט {things}, ולכן הסרט לא צויר.',
  '{count} things': { one: 'תקלה אחת', other: '{count} תקלות' },
  'no fix': 'אפס תיקונים',
  '{count} fixes': { one: 'תיקון אחד', two: 'שני תיקונים', other: '{count} תיקונים' },
  'And {count} more.': 'ועוד {count}.',
  'The whole list is in {file}. Make the Build step again to have the page made anew.':
    'הרשימה המלאה נמצאת ב-\u2068{file}\u2069. צרו שוב את השלב ״בנייה״ כדי שהדף ייכתב מחדש.',
  'The page the Build step made ({page}) has no HTML in it, so there is {purpose}. Make the Build step again.':
    'הדף שהוכן בשלב ״בנייה״ ריק, ולכן אי אפשר לצייר את הסרט. צרו שוב את השלב ״בנייה״.',
  'The plan ({plan}) cannot be used to {purpose}: {faults} Make the Plan step again.':
    'יש תקלות בתוכנית של הסרט, ולכן אי אפשר לצייר אותו: {faults} צרו שוב את השלב ״תכנון״.',
  'The film was drawn at {size} and a launch film is {wanted}. {faults} Make the Build step again.':
    'הסרט צויר בגודל \u2066{size}\u2069, וסרט השקה צריך להיות בגודל \u2066{wanted}\u2069. {faults} צרו שוב את השלב ״בנייה״.',
  "The film's page could not be drawn: a script in it failed before its timeline started, or the page is not one HyperFrames can read. Make the Build step again.":
    'לא היה אפשר לצייר את הדף של הסרט: סקריפט בדף נכשל לפני שהוא התחיל, או ש-HyperFrames לא יכול לקרוא את הדף. צרו שוב את השלב ״בנייה״.',

  // Accounts and programs
  'Codex finished without an answer.': 'Codex סיים בלי לענות.',
  'Codex finished without an answer ({said}).': 'Codex סיים בלי לענות (\u2068{said}\u2069).',
  'Claude finished without an answer.': 'Claude סיים בלי לענות.',
  "Claude answered, but not in the structured form the step's schema asks for.":
    'Claude ענה, אבל לא בצורה שהשלב צריך.',
  "Claude Code does not take the Model this step names: change the step's Model in the Recipe.":
    'Claude Code לא מקבל את המודל של השלב הזה. בחרו לשלב מודל אחר במתכון.',
  "Codex answered, but not in the JSON form the step's schema asks for.":
    'Codex ענה, אבל לא בצורה שהשלב צריך.',
  "Codex does not take the Model this step names: change the step's Model in the Recipe.":
    'Codex לא מקבל את המודל של השלב הזה. בחרו לשלב מודל אחר במתכון.',
  'Vellora is not signed in to {name}. Sign in to {name} first.': 'Vellora לא מחוברת ל-{name}. התחברו קודם.',
  "Vellora's sign-in to {name} has expired or ends too soon to wait for the job. Sign in to {name} again.":
    'החיבור של Vellora ל-{name} פג או עומד לפוג. התחברו שוב.',
  'Chatterbox is not installed on this Computer, so Vellora cannot make the voice with it. Install it from Add-ons, then make this step again.':
    'Chatterbox לא מותקן במחשב הזה, ולכן אי אפשר ליצור איתו את הקול. התקינו אותו במסך התוספים ונסו שוב.',
  'Chatterbox would not start on this Computer. Installing it again from Add-ons usually fixes it, then make this step again.':
    'Chatterbox לא נפתח במחשב הזה. בדרך כלל מספיק להתקין אותו מחדש במסך התוספים ולנסות שוב.',
  'Chatterbox could not speak the narration. What it said is in the making log. Making this step again may fix it.':
    'Chatterbox לא הצליח להקריא את הטקסט. אולי ניסיון נוסף יעזור.',
  'The FFmpeg that comes with Vellora is missing from this computer, and {problem} Installing Vellora again puts it back.':
    'FFmpeg, שמגיע עם Vellora, חסר במחשב הזה. התקינו את Vellora מחדש כדי להחזיר אותו.',
  "Vellora's built-in transcriber is missing from this computer, so it cannot hear the voice. Installing Vellora again puts it back.":
    'המתמלל של Vellora חסר במחשב הזה. התקינו את Vellora מחדש כדי להחזיר אותו.',
  "Vellora's built-in transcriber cannot hear {name} yet: it hears English and 24 other European languages. A voice in {name} cannot get its word timings here.":
    'המתמלל של Vellora עוד לא מבין את השפה הזאת. הוא מבין אנגלית ועוד 24 שפות אירופיות.',
  'The transcriber stopped before it had heard the voice. Making this step again usually fixes it.':
    'המתמלל נעצר באמצע. בדרך כלל ניסיון נוסף מספיק.',
  'Vellora stopped hearing the song before it was done. Making this step again usually fixes it.':
    'ההאזנה לשיר נעצרה באמצע. בדרך כלל ניסיון נוסף מספיק.',
  'Vellora stopped hearing the speech before it was done. Making this step again usually fixes it.':
    'ההאזנה לדיבור נעצרה באמצע. בדרך כלל ניסיון נוסף מספיק.',
  'Making stopped three times before this step was done. Making this step again usually fixes it.':
    'היצירה נעצרה שלוש פעמים לפני שהשלב הזה הסתיים. בדרך כלל ניסיון נוסף מספיק.',
  'Recipe version {version} has no Upload step, so a Post made with it could never be handed in. Add the Upload step in the builder.':
    'בגרסה {version} של המתכון אין שלב העלאה, ולכן אי אפשר למסור פוסט שנוצר לפיה. הוסיפו את שלב ההעלאה במתכון.',
  'Recipe version {version} cannot run: {problems}': 'גרסה {version} של המתכון לא יכולה לפעול: {problems}',
  'Making was stopped before the video was ready.': 'היצירה נעצרה לפני שהסרטון היה מוכן.',
  'Making was stopped before the plates were ready.': 'היצירה נעצרה לפני שהתמונות היו מוכנות.',

  // Handing the Post in
  "Someone else began sending this Post's video and has not finished, so Vellora cannot send it for now.":
    'מישהו אחר התחיל לשלוח את הסרטון של הפוסט הזה ועוד לא סיים, ולכן Vellora לא יכולה לשלוח אותו כרגע.',
  'The video or its cover is larger than the online service takes (a video may be 500 MB).':
    'הסרטון או תמונת השער שלו גדולים ממה שהשירות המקוון מקבל (סרטון יכול להיות עד 500 MB).',
  'A picture is larger than the online service takes (20 MB).':
    'אחת התמונות גדולה ממה שהשירות המקוון מקבל (20 MB).',

  // The person's own videos and Clips
  'The clip is no longer in the Library.': 'הסרטון כבר לא בספרייה.',
  "This Clip's video is not on this computer. Vellora keeps its own copy of each Clip it takes, on the computer that took it, and this one has none. A Post cannot be made without the video, so it can only be let go.":
    'הסרטון של הקליפ לא נמצא במחשב הזה. Vellora שומרת עותק שלו רק במחשב שקלט אותו. אי אפשר ליצור את הפוסט בלי הסרטון, ולכן אפשר רק לשחרר אותו.',
  "This Clip's video ends after {endsAt} of its {length}, so it may not have been copied whole. Put the whole video into the Clip's folder and try again, or let this Post go.":
    'הסרטון של הקליפ נגמר אחרי {endsAt} מתוך {length}, אז אולי הוא לא הועתק בשלמותו. שימו את הסרטון השלם בתיקייה של הקליפ ונסו שוב, או שחררו את הפוסט.',
  "Vellora's copy of this Clip's video cannot be read as a video, so the Post cannot be made from it. It may be damaged.":
    'העותק של Vellora לסרטון של הקליפ לא נפתח, ולכן אי אפשר ליצור ממנו את הפוסט. אולי הוא פגום.',

  // What a step fetches when it first needs it. The files have English names, and the advice differs
  'The download was stopped.': 'ההורדה נעצרה.',
  'make this step again': 'נסו שוב את השלב',
  'Vellora has nowhere to keep the files this step needs to get, so it cannot make this step. Installing Vellora again usually fixes it.':
    'ל-Vellora אין איפה לשמור את הקבצים שהשלב הזה צריך. בדרך כלל מספיק להתקין את Vellora מחדש.',
  'There is not enough room on this computer to get {name}: it needs about {needed} free on the drive Vellora keeps its files on, and {free} is free. Free some space, then {again}.':
    'אין במחשב מספיק מקום לקבצים שצריך להוריד: צריך בערך \u2066{needed}\u2069, ופנויים \u2066{free}\u2069. פנו מקום ונסו שוב.',
  'There is no room left on this computer to keep {name}. Free some space, then {again}.':
    'לא נשאר במחשב מקום לקבצים שצריך להוריד. פנו מקום ונסו שוב.',
  'Vellora could not get {name}: this computer could not reach the site it comes from, or the connection dropped. Check that it is online, then {again}. What arrived is kept, and the download goes on from there.':
    'ההורדה לא הצליחה, כי המחשב לא הגיע לאתר או שהחיבור נותק. בדקו שהמחשב מחובר לאינטרנט ונסו שוב. ההורדה תמשיך מהמקום שבו נעצרה.',
  'Vellora could not get {name}: nothing more arrived for {minutes} minutes, so Vellora stopped it. Check that this computer is online, then {again}. What arrived is kept, and the download goes on from there.':
    'ההורדה נעצרה, כי כבר כמה דקות לא מגיע שום דבר. בדקו שהמחשב מחובר לאינטרנט ונסו שוב. ההורדה תמשיך מהמקום שבו נעצרה.',
  'Vellora could not get {name}: the site no longer has the file Vellora knows it by. A newer Vellora will know where to find it.':
    'הקבצים שצריך להוריד כבר לא נמצאים באתר. גרסה חדשה יותר של Vellora תדע איפה למצוא אותם.',
  'Vellora did not use {name}: what arrived was not the file Vellora expected (its fingerprint did not match), so Vellora threw it away and kept nothing of it. {Again} to fetch it afresh. If this keeps happening, a network that changes what it carries may be the cause.':
    'הגיע קובץ אחר מזה ש-Vellora ציפתה לו, ולכן היא מחקה אותו. נסו שוב. אם זה חוזר, אולי הרשת שלכם משנה קבצים בדרך.',
  'The network refused the download of {name}: a company network or firewall is the usual reason. Ask whoever looks after it to allow the download, then {again}.':
    'הרשת חסמה את ההורדה, בדרך כלל בגלל רשת של חברה או חומת אש. בקשו ממי שאחראי עליה לאפשר את ההורדה ונסו שוב.',
  'The connection for {name} failed a security check, which a company network that inspects traffic often causes. Ask whoever looks after the network to allow the download, then {again}.':
    'החיבור לא עבר בדיקת אבטחה, בדרך כלל בגלל רשת של חברה. בקשו ממי שאחראי עליה לאפשר את ההורדה ונסו שוב.',
  'The site {name} comes from had a problem and did not send it. Try again in a few minutes: then {again}.':
    'יש בעיה באתר שמורידים ממנו. נסו שוב בעוד כמה דקות.',
  'This computer would not let Vellora save {name}: a security program is the usual reason. Allow Vellora in it, then {again}.':
    'המחשב לא נתן ל-Vellora לשמור את מה שהורד, בדרך כלל בגלל תוכנת אבטחה. אשרו בה את Vellora ונסו שוב.',
  'Vellora has no safe way to get {name} yet: the file it would fetch has no fingerprint to check it by, so it fetches nothing. A newer Vellora will have one.':
    'ל-Vellora עוד אין דרך בטוחה להוריד את מה שצריך. בגרסה חדשה יותר תהיה.',
  'Vellora cannot get {name} on this computer: it does not come for its system. Nothing was fetched.':
    'מה שצריך להוריד לא קיים למערכת של המחשב הזה, ולכן שום דבר לא הורד.',
  'Vellora got {name} but could not set it up on this computer: a security program may be blocking it. {Again}; if it keeps failing, allow Vellora in the security program.':
    'ההורדה הסתיימה, אבל ההתקנה לא הצליחה. אולי תוכנת אבטחה חוסמת אותה. נסו שוב, ואם זה חוזר, אשרו בה את Vellora.',
}
