import type { WordTable } from '@vellora/records/core/words.ts'

/** Why a step that an AI answers, or one that speaks or hears, failed. What a program said stands in it as it is. */
export const HEBREW_AI_STEP_FAILURES: WordTable = {
  // The AI's program
  'Could not start {name} ({command}): {problem}':
    'Vellora לא הצליחה להפעיל את {name} (\u2068{command}\u2069): {problem}',
  'Could not start {name} ({file}): {problem}. {notInstalled}':
    'Vellora לא הצליחה להפעיל את {name} (\u2068{file}\u2069): \u2068{problem}\u2069. {notInstalled}',
  'There is no {file} in the folders the {name} app installs into ({folders}) either.':
    'גם בתיקיות שהאפליקציה של {name} מותקנת בהן (\u2068{folders}\u2069) אין \u2068{file}\u2069.',
  'Is Claude Code installed and signed in on this computer?': 'בדקו ש-Claude Code מותקן ומחובר במחשב הזה.',
  'Is Codex installed and signed in on this computer?': 'בדקו ש-Codex מותקן ומחובר במחשב הזה.',
  'Codex does not seem to be installed on this computer. Codex steps are off for now in any case, until Codex can hold its reading to one folder, which Vellora needs to be sure the AI reads only what the step gives it: use Claude as the AI Account.':
    'נראה ש-Codex לא מותקן במחשב הזה. שלבים של Codex כבויים כרגע בכל מקרה, עד ש-Codex יוכל להגביל את הקריאה לתיקייה אחת. Vellora צריכה את זה כדי שה-AI יקרא רק את מה שהשלב נותן לו. השתמשו ב-Claude כחשבון ה-AI.',
  'Install the native Claude Code with "claude install", which puts {command}.exe on the PATH.':
    'התקינו את גרסת ה-native של Claude Code עם ״\u2068claude install\u2069״: היא שמה את \u2068{command}.exe\u2069 ב-PATH.',
  'Vellora starts {command}.exe itself, and a script from npm cannot be started that way.':
    'Vellora מפעילה את \u2068{command}.exe\u2069 ישירות, וסקריפט של npm אי אפשר להפעיל כך.',
  'Codex stopped: {reason}': 'Codex נעצר: \u2068{reason}\u2069',
  '{name} had not answered after {time}, so Vellora stopped it.':
    '{name} לא ענה אחרי {time}, ולכן Vellora עצרה אותו.',
  '{name} ended with an error after answering': '{name} נעצר עם שגיאה אחרי שענה',
  '{trouble} ({name} exited with {code})': '{trouble} ({name} נסגר, {code})',
  '{trouble} ({name} exited with {code}: {said})': '{trouble} ({name} נסגר, {code}: \u2068{said}\u2069)',
  'Making was stopped before {name} answered.': 'היצירה נעצרה לפני ש{name} ענה.',
  '{name}\'s answer does not match the schema of step "{id}": {problems}':
    'התשובה של {name} לא מתאימה למה שהשלב צריך: {problems}',
  'Codex is not signed in on this computer. Sign in with "{login}" and make again.':
    'Codex לא מחובר במחשב הזה. התחברו עם ״\u2068{login}\u2069״ וצרו שוב.',
  'Codex is not signed in on this computer (Codex said: {said}). Sign in with "{login}" and make again.':
    'Codex לא מחובר במחשב הזה (Codex אמר: \u2068{said}\u2069). התחברו עם ״\u2068{login}\u2069״ וצרו שוב.',
  'Codex is signed in with an API key, so its calls would bill the API and not the Maker\'s ChatGPT plan. Sign in with ChatGPT ("{login}") and make again.':
    'Codex מחובר עם מפתח API, ולכן השימוש בו יחויב ב-API ולא במנוי ה-ChatGPT שלכם. התחברו עם ChatGPT (״\u2068{login}\u2069״) וצרו שוב.',
  "Vellora did not start Codex, because Codex's sandbox had not answered after {time}, which Vellora needs to be sure the AI reads only what the step gives it.":
    'Vellora לא הפעילה את Codex, כי ארגז החול שלו לא ענה אחרי {time}. Vellora צריכה אותו כדי שה-AI יקרא רק את מה שהשלב נותן לו.',
  "Vellora did not start Codex, because Codex's sandbox could not run a command with reading held to one folder, which Vellora needs to be sure the AI reads only what the step gives it.":
    'Vellora לא הפעילה את Codex, כי ארגז החול שלו לא הצליח להגביל את הקריאה לתיקייה אחת. Vellora צריכה את זה כדי שה-AI יקרא רק את מה שהשלב נותן לו.',
  "Vellora did not start Codex, because Codex's sandbox could not run a command with reading held to one folder, which Vellora needs to be sure the AI reads only what the step gives it (Codex said: {said}).":
    'Vellora לא הפעילה את Codex, כי ארגז החול שלו לא הצליח להגביל את הקריאה לתיקייה אחת. Vellora צריכה את זה כדי שה-AI יקרא רק את מה שהשלב נותן לו (Codex אמר: \u2068{said}\u2069).',
  "Vellora did not start Codex, because Codex's sandbox let a command read a file outside the AI's folder. Use Claude as the AI Account until a Codex that holds reading to one folder is installed.":
    'Vellora לא הפעילה את Codex, כי ארגז החול שלו איפשר לקרוא קובץ מחוץ לתיקייה של ה-AI. השתמשו ב-Claude כחשבון ה-AI עד שתותקן גרסה של Codex שמגבילה את הקריאה לתיקייה אחת.',
  'If Windows is waiting for an administrator to approve the sandbox setup, approve it, or run "{setup}" yourself, and make again. Otherwise use Claude as the AI Account.':
    'אם Windows מחכה שמנהל המחשב יאשר את הגדרת ארגז החול, אשרו אותה, או הריצו בעצמכם את ״\u2068{setup}\u2069״, וצרו שוב. אם לא, השתמשו ב-Claude כחשבון ה-AI.',
  'If the Windows sandbox is not set up for Codex yet, run "{setup}" (Windows asks an administrator to approve it) and make again. Codex 0.162 on Windows refuses to hold reading to one folder even then ("elevated Windows sandbox requires effective `:root` read access"); until a Codex that can is installed, use Claude as the AI Account.':
    'אם ארגז החול של Windows עוד לא הוגדר ל-Codex, הריצו את ״\u2068{setup}\u2069״ (Windows תבקש אישור ממנהל המחשב) וצרו שוב. ב-Windows, Codex 0.162 לא מגביל את הקריאה לתיקייה אחת גם אחרי זה. עד שתותקן גרסה שיודעת, השתמשו ב-Claude כחשבון ה-AI.',
  'Make again, or use Claude as the AI Account.': 'צרו שוב, או השתמשו ב-Claude כחשבון ה-AI.',
  'Use Claude as the AI Account until a Codex that can hold reading to one folder is installed.':
    'השתמשו ב-Claude כחשבון ה-AI עד שתותקן גרסה של Codex שמגבילה את הקריאה לתיקייה אחת.',
  "Vellora will not give Codex {input}, which is not in the Post's folder.":
    'Vellora לא נותנת ל-Codex את \u2068{input}\u2069, כי הקובץ לא נמצא בתיקייה של הפוסט.',
  'more than {most} links on the way to {file}': 'יותר מ-{most} קישורים בדרך אל \u2068{file}\u2069',

  // What an AI step needs, and what it answered
  'This step writes a HyperFrames page, and Vellora was not told where its motion presets are on this computer. Installing Vellora again puts them back.':
    'השלב הזה כותב דף HyperFrames, ו-Vellora לא יודעת איפה תבניות התנועה שלה במחשב הזה. התקינו את Vellora מחדש כדי להחזיר אותן.',
  'Vellora\'s motion presets, "{name}", are missing from this computer. Installing Vellora again puts them back.':
    'תבניות התנועה של Vellora, ״\u2068{name}\u2069״, חסרות במחשב הזה. התקינו את Vellora מחדש כדי להחזיר אותן.',
  "the agent's words": 'המילים של הסוכן',
  "the agent's answer": 'התשובה של הסוכן',
  "the agent's review": 'הביקורת של הסוכן',
  "the agent's pick of the cover": 'הבחירה של הסוכן בתמונת השער',
  'the edit plan': 'תוכנית העריכה',
  'the cut list': 'רשימת החיתוכים',
  'the look at the video': 'מה שהסוכן ראה בסרטון',
  'the plan': 'התוכנית',
  'the script': 'התסריט',
  'the visual script': 'התסריט החזותי',
  'the track': 'קטע המוזיקה',
  'the transcript': 'התמלול',
  'what Vellora kept': 'מה ש-Vellora השאירה',
  'what was said in the clip': 'מה שנאמר בקליפ',
  'what was said in the Clip': 'מה שנאמר בקליפ',
  'the Beat grid': 'רשת הקצב',
  'Step "{id}" has clip {mark}, which is not "clip".':
    'בשלב ״{id}״ הערך של clip הוא \u2068{mark}\u2069 ולא "clip".',
  'Step "{id}" has launch_film {mark}, which is not "{known}".':
    'בשלב ״{id}״ הערך של launch_film הוא \u2068{mark}\u2069 ולא \u2068"{known}"\u2069.',
  'Step "{id}" has storybook {mark}, which is not {known}.':
    'בשלב ״{id}״ הערך של storybook הוא \u2068{mark}\u2069, והוא צריך להיות אחד מאלה: \u2068{known}\u2069.',
  'Step "{id}" has uploaded {mark}, which is not "words".':
    'בשלב ״{id}״ הערך של uploaded הוא \u2068{mark}\u2069 ולא "words".',
  'Step "{id}" writes the words of a Clip, and this Post was not made from one: it has no Creator to credit.':
    'השלב ״{id}״ כותב את המילים לקליפ, והפוסט הזה לא נוצר מקליפ: אין יוצר תוכן לתת לו קרדיט.',
  'Step "{id}" wrote words the Upload cannot read: {problems}':
    'השלב ״{id}״ כתב מילים ששלב ההעלאה לא יכול לקרוא: {problems}',
  'Step "{id}" wrote words that break the Pipeline\'s rules: {problems}':
    'השלב ״{id}״ כתב מילים שלא עומדות בכללים של מסלול התוכן: {problems}',
  'Step "{id}": the beat sheet cannot be drawn. {problems}':
    'שלב ״{id}״: אי אפשר לצייר את תוכנית הקצב. {problems}',
  // They follow the step's name
  "wrote about a worn subject the page has done too often ({subjects}): it is written again about today's subject.":
    'כתב על נושא שכבר חזר בעמוד יותר מדי ({subjects}): הוא כותב שוב, על הנושא של היום.',
  'used the quote "{quote}", which an earlier Post used: it is written again with a quote no Post has used.':
    'בחר ציטוט שכבר היה בפוסט קודם (״{quote}״): הוא כותב שוב, עם ציטוט חדש.',
  'wrote about "{subject}", the lesson an earlier Post taught ("{taught}"): it is written again about a lesson no Post has taught.':
    'כתב על ״{subject}״, שפוסט קודם כבר לימד (״{taught}״): הוא כותב שוב, על משהו חדש.',
  'wrote a narration of {words} words, too short for a reel: it is written again with {min} to {max}.':
    'כתב קריינות של {words} מילים, קצרה מדי לריל: הוא כותב שוב, עם {min} עד {max}.',
  'got a script answer without its script and hashtags.': 'קיבל תשובה שחסרים בה התסריט וההאשטאגים.',
  'got an answer with a lane that is not in the calendar.':
    'קיבל תשובה עם מסלול (lane) שלא נמצא בלוח הנושאים.',
  'got a plan with no shot that covers a line of the script.': 'קיבל תוכנית בלי אף שוט לשורות של התסריט.',
  'got a line plan that cannot be drawn: {problems}': 'קיבל תוכנית שורות שאי אפשר לצייר: {problems}',
  'wrote lines that cannot be drawn: {problems}': 'כתב שורות שאי אפשר לצייר: {problems}',
  'cannot use the lyric timings: {problems}': 'לא יכול להשתמש בתזמון של מילות השיר: {problems}',
  'cannot tell how long the song is: the Sources step did not measure it. Make the Post again from Sources.':
    'לא יודע מה אורך השיר, כי שלב המקורות לא מדד אותו. צרו את הפוסט שוב משלב המקורות.',
  'reads a brief that is not an object.': 'קיבל תקציר שאינו אובייקט.',
  'reads a brief without {key}.': 'קיבל תקציר שחסר בו {key}.',
  'reads a script without its sentences.': 'קיבל תסריט בלי המשפטים שלו.',
  'reads a visual script without shots.': 'קיבל תסריט חזותי בלי שוטים.',
  'reads shot {number} of the visual script, which is not an object.':
    'קיבל תסריט חזותי ששוט {number} בו אינו אובייקט.',
  'reads shot {number} of the visual script without {key}.': 'קיבל תסריט חזותי שחסר בו {key} בשוט {number}.',
  'reads shot {number} of the visual script with a plate that is not a file name in the plates folder.':
    'קיבל תסריט חזותי שהתמונה של שוט {number} בו אינה קובץ בתיקיית התמונות.',
  'reads word timings that cannot be used: {problems}': 'קיבל תזמון מילים עם בעיה: {problems}',
  'reads word timings with no words in them.': 'קיבל תזמון מילים שאין בו מילים.',
  'reads {files}, and a {kind} step needs {needed}.': 'קיבל מספר קבצים לא מתאים, והוא צריך {needed}.',
  'has no contact sheet of the plates to show the AI.': 'לא קיבל את גיליון התמונות שצריך להראות ל-AI.',
  'has no text for the structure "{structure}".': 'לא מצא בהגדרות טקסט למבנה ״{structure}״.',
  'has no structures.{structure} text.': 'לא מצא בהגדרות טקסט למבנה ״{structure}״.',
  'has no usable settings.{key}: {what}.': 'לא מצא בהגדרות ערך מתאים ל-\u2068settings.{key}\u2069.',
  'has no usable writer.{key}: {what}.': 'לא מצא בהגדרות ערך מתאים ל-\u2068writer.{key}\u2069.',
  'has no usable director.{key}: {what}.': 'לא מצא בהגדרות ערך מתאים ל-\u2068director.{key}\u2069.',
  'has no usable text.{key}: {what}.': 'לא מצא בהגדרות ערך מתאים ל-\u2068text.{key}\u2069.',
  'has a lane "{lane}" without a look and a voice.': 'לא מצא בהגדרות את המראה והקול של ״{lane}״.',
  'has a calendar without lanes.': 'לא מצא מסלולים (lanes) בלוח הנושאים.',
  'has a prompt with a field {field} that this step does not fill (it fills {known}).':
    'לא יכול למלא את \u2068{field}\u2069 שבהנחיה (אפשר רק \u2068{known}\u2069).',
  'The prompt has a "{" that is never closed.': 'בהנחיה יש "{" שלא נסגר.',
  'The prompt has a single "}".': 'בהנחיה יש "}" בלי פתיחה.',
  'The prompt has a field {field} that Vellora cannot read.':
    'Vellora לא מכירה את \u2068{field}\u2069 שבהנחיה.',
  'The prompt has a field "{name}" that was given no value.': 'אין מה שימלא את ״{name}״ שבהנחיה.',
  'The prompt formats "{name}" as a number, and it is not a number.':
    'בהנחיה ״{name}״ אמור להיות מספר, והוא לא.',
  'Step "{id}" planned a film the sound cannot use: {problems}':
    'השלב ״{id}״ תכנן סרט שהצליל לא מתאים לו: {problems}',
  'Step "{id}" needs track in its settings: which of its reads is the track the film is cut to.':
    'בהגדרות של השלב ״{id}״ חסר track: איזה מהקבצים שהוא קורא הוא המוזיקה שהסרט נחתך לפיה.',
  'Step "{id}": the track file ({path}) is not one the Plan can be made from. Make the step that hears the track again.':
    'שלב ״{id}״: אי אפשר ליצור את התוכנית מקובץ המוזיקה (\u2068{path}\u2069). צרו שוב את השלב שמאזין למוזיקה.',
  'Step "{id}": The Shop page step\'s product.json has no name, price and where to buy.':
    'שלב ״{id}״: בקובץ המוצר של שלב דף החנות חסרים השם, המחיר או המקום לקנות.',
  'Step "{id}": the word timings cannot be used:': 'שלב ״{id}״: יש בעיה בתזמון המילים:',
  'Step "{id}" planned {what}: {problems}': 'השלב ״{id}״ תכנן {what}: {problems}',
  'scenes the video cannot use': 'סצנות שלא מתאימות לסרטון',
  'text the video cannot set': 'טקסט שלא נכנס בסרטון',
  'needs words in its settings: which of its reads is the word timings.':
    'חסר words בהגדרות: איזה מהקבצים שהשלב קורא הוא תזמון המילים.',
  "needs text_width in its settings: the width in pixels the Render sets its text across (the safe area's width).":
    'חסר text_width בהגדרות: הרוחב בפיקסלים של הטקסט בציור (רוחב האזור הבטוח).',
  'Step "{id}" shows the AI the paintings on a contact sheet, and only Claude can look at one: Vellora does not pass pictures to Codex yet. Make this Post with Claude as the AI Account.':
    'השלב ״{id}״ מראה ל-AI את הציורים, ורק Claude יכול להסתכל עליהם: Vellora עוד לא מעבירה תמונות ל-Codex. צרו את הפוסט הזה עם Claude כחשבון ה-AI.',
  'Step "{id}" shows the AI the pictures of the Post, and only Claude can look at one: Vellora does not pass pictures to Codex yet. Make this Post with Claude as the AI Account.':
    'השלב ״{id}״ מראה ל-AI את התמונות של הפוסט, ורק Claude יכול להסתכל עליהן: Vellora עוד לא מעבירה תמונות ל-Codex. צרו את הפוסט הזה עם Claude כחשבון ה-AI.',
  'Step "{id}" shows the AI sheets of frames of the finished video, and only Claude can look at one: Vellora does not pass pictures to Codex yet. Make this Post with Claude as the AI Account.':
    'השלב ״{id}״ מראה ל-AI פריימים מהסרטון המוכן, ורק Claude יכול להסתכל עליהם: Vellora עוד לא מעבירה תמונות ל-Codex. צרו את הפוסט הזה עם Claude כחשבון ה-AI.',
  'Nobody speaks in this video, and the agent would have only its pictures to go on: only Claude can look at one (Vellora does not pass pictures to Codex yet). Use Claude as your AI Account in Connections, or make this Post with the steps.':
    'אף אחד לא מדבר בסרטון הזה, ולסוכן יש רק את התמונות שלו. רק Claude יכול להסתכל על תמונות (Vellora עוד לא מעבירה אותן ל-Codex). בחרו ב-Claude כחשבון ה-AI במסך החיבורים, או צרו את הפוסט עם השלבים.',
  'What was said in the clip cannot be used:': 'יש בעיה במה שנאמר בקליפ:',
  'The edit plan cannot be used:': 'יש בעיה בתוכנית העריכה:',
  'Step "{id}" reads what was said in the video, and reads nothing.':
    'השלב ״{id}״ צריך את מה שנאמר בסרטון, ולא קיבל כלום.',
  'Step "{id}" reads what was said in the clip, and reads nothing.':
    'השלב ״{id}״ צריך את מה שנאמר בקליפ, ולא קיבל כלום.',
  'Step "{id}" reads the clip, what was said in it and the edit plan.':
    'השלב ״{id}״ צריך את הקליפ, את מה שנאמר בו ואת תוכנית העריכה.',
  'Step "{id}" reads the edit plan, and reads nothing.': 'השלב ״{id}״ צריך את תוכנית העריכה, ולא קיבל כלום.',
  'Step "{id}" reads the clip, and reads nothing.': 'השלב ״{id}״ צריך את הקליפ, ולא קיבל כלום.',
  'Step "{id}" reads the video, and reads nothing.': 'השלב ״{id}״ צריך את הסרטון, ולא קיבל כלום.',
  'Cannot read what was said in the video: {problem}':
    'Vellora לא הצליחה לקרוא את מה שנאמר בסרטון: {problem}',
  'Step "{id}": the AI\'s edit plan broke the plan\'s rules twice: {problems}':
    'שלב ״{id}״: תוכנית העריכה של ה-AI לא עמדה בכללים פעמיים: {problems}',
  'This Post is made from words {from} to {to} of its video, and the video has {count} words when heard again, so the part is not there.':
    'הפוסט הזה נוצר ממילים {from} עד {to} של הסרטון, ובהאזנה חוזרת נשמעו בסרטון רק {count} מילים, ולכן החלק הזה לא נמצא.',
  'No words were heard in this clip, so there is nothing to cut to. A Talking Post is made from a clip of someone talking; a voice in a language Vellora cannot hear yet comes out with no words too.':
    'לא נשמעו מילים בקליפ הזה, ולכן אין לפי מה לחתוך. פוסט מדבר נוצר מקליפ שמישהו מדבר בו. גם דיבור בשפה ש-Vellora עוד לא מבינה יוצא בלי מילים.',
  'The edit plan keeps no words, so there is nothing to cut.':
    'תוכנית העריכה לא משאירה אף מילה, ולכן אין מה לחתוך.',

  // Voices and hearing
  'Chatterbox finished but made no voice. Making this step again may fix it.':
    'Chatterbox סיים בלי ליצור קול. אולי יעזור ליצור את השלב שוב.',
  'Chatterbox had not finished after {time}, so Vellora stopped it. It is slow on a Computer without a strong graphics card.':
    'Chatterbox לא סיים אחרי {time}, ולכן Vellora עצרה אותו. הוא איטי במחשב בלי כרטיס מסך חזק.',
  'Chatterbox spoke the narration, but FFmpeg could not set it to its pace. What it said is in the making log. Making this step again may fix it.':
    'Chatterbox הקריא את הטקסט, אבל FFmpeg לא הצליח להתאים את הקצב. מה שהוא אמר רשום ביומן היצירה. אולי יעזור ליצור את השלב שוב.',
  'eSpeak NG had not finished after 2 minutes, so Vellora stopped it.':
    'eSpeak NG לא סיים אחרי שתי דקות, ולכן Vellora עצרה אותו.',
  'eSpeak NG could not turn the words into sounds. Making this step again usually fixes it.':
    'eSpeak NG לא הצליח להפוך את המילים לצלילים. בדרך כלל מספיק ליצור את השלב שוב.',
  "The part of Vellora's voice that turns words into sounds (eSpeak NG, a small separate program) would not start on this computer. A security program blocking it is the usual reason, or this computer missing Microsoft's Visual C++ runtime (a free download from Microsoft). Allow it in the security program or install the runtime, then make this step again.":
    'החלק בקול של Vellora שהופך מילים לצלילים (eSpeak NG, תוכנה קטנה נפרדת) לא נפתח במחשב הזה. בדרך כלל תוכנת אבטחה חוסמת אותו, או שחסר במחשב Visual C++ Runtime של Microsoft (הורדה חינם מ-Microsoft). אשרו אותו בתוכנת האבטחה או התקינו את מה שחסר, ואז צרו את השלב שוב.',
  "The voice's vocabulary file has no vocabulary in it.": 'בקובץ אוצר המילים של הקול אין מילים.',
  "The voice's vocabulary is empty.": 'אוצר המילים של הקול ריק.',
  'The voice file is not the size of a Kokoro voice.': 'הגודל של קובץ הקול לא מתאים לקול של Kokoro.',
  'There is nothing in the narration that the voice can say.': 'בקריינות אין שום דבר שהקול יכול לומר.',
  'The sounds eSpeak NG gave do not match the words it was given.':
    'הצלילים ש-eSpeak NG נתן לא מתאימים למילים שקיבל.',
  'The voice model gave no waveform.': 'מודל הקול לא יצר צליל.',
  'Vellora could not get {model}. {cause}': 'Vellora לא הצליחה להוריד את {model}. {cause}',
  'Vellora could not get {model}. It stopped arriving: nothing more came for {minutes} minutes, so Vellora stopped it. Check that this computer is online, then make this step again.':
    'Vellora לא הצליחה להוריד את {model}. ההורדה נתקעה: במשך {minutes} דקות לא הגיע שום דבר, ולכן Vellora עצרה אותה. בדקו שהמחשב מחובר לאינטרנט וצרו את השלב שוב.',
  'the speech model its transcriber hears with (about 640 MB, fetched once from huggingface.co)':
    'מודל הדיבור שהמתמלל שלה שומע איתו (בערך \u2068640 MB\u2069, הורדה חד-פעמית מ-huggingface.co)',
  'The connection failed a security check, which a company network that inspects traffic often causes. Ask whoever looks after the network to allow huggingface.co, then make this step again.':
    'החיבור לא עבר בדיקת אבטחה, בדרך כלל בגלל רשת של חברה שבודקת את התעבורה. בקשו ממי שאחראי על הרשת לאשר את huggingface.co, ואז צרו את השלב שוב.',
  'The network refused the download: a company network or firewall is the usual reason. Ask whoever looks after it to allow huggingface.co, then make this step again.':
    'הרשת חסמה את ההורדה, בדרך כלל בגלל רשת של חברה או חומת אש. בקשו ממי שאחראי עליה לאשר את huggingface.co, ואז צרו את השלב שוב.',
  'There is no room left on this computer to keep it. Free some space, then make this step again.':
    'לא נשאר במחשב מקום לשמור אותו. פנו מקום וצרו את השלב שוב.',
  'This computer could not reach the site, or the connection dropped. Check that it is online, then make this step again.':
    'המחשב לא הגיע לאתר, או שהחיבור נותק. בדקו שהוא מחובר לאינטרנט וצרו את השלב שוב.',
  'This computer would not let Vellora save it: a security program is the usual reason. Allow Vellora in it, then make this step again.':
    'המחשב לא נתן ל-Vellora לשמור אותו, בדרך כלל בגלל תוכנת אבטחה. אשרו בה את Vellora וצרו את השלב שוב.',
  'What arrived was damaged, so Vellora threw it away. Make this step again to fetch it afresh.':
    'מה שהגיע היה פגום, ולכן Vellora מחקה אותו. צרו את השלב שוב כדי להוריד מחדש.',
  'There is not enough room on this computer to get the speech model its transcriber hears with: it needs about {needed} free on the drive Vellora keeps its files on, and {free} is free. Free some space, then make this step again.':
    'אין במחשב מספיק מקום למודל הדיבור שהמתמלל שומע איתו: צריך בערך \u2068{needed}\u2069 פנויים בכונן של הקבצים של Vellora, ופנויים \u2068{free}\u2069. פנו מקום וצרו את השלב שוב.',
  "The part of Vellora's built-in transcriber that does the listening would not start on this computer, so it cannot hear the voice. A security program blocking it is the usual reason. Installing Vellora again puts it back.":
    'החלק במתמלל של Vellora שמקשיב לא נפתח במחשב הזה, ולכן הוא לא יכול לשמוע את הקול. בדרך כלל תוכנת אבטחה חוסמת אותו. התקינו את Vellora מחדש כדי להחזיר אותו.',
  "Vellora's built-in transcriber could not be started on this computer: a security program may be blocking it. Make this step again; if it keeps failing, installing Vellora again puts the transcriber's files back.":
    'המתמלל המובנה של Vellora לא נפתח במחשב הזה. אולי תוכנת אבטחה חוסמת אותו. צרו את השלב שוב, ואם זה חוזר, התקינו את Vellora מחדש כדי להחזיר את הקבצים של המתמלל.',
  'The transcriber this computer was set to use is not there.': 'המתמלל שהוגדר במחשב הזה לא נמצא.',
  'The transcriber ended well but wrote no transcript.json, so there are no word timings.':
    'המתמלל סיים בלי לכתוב תמלול, ולכן אין תזמון מילים.',
  "The transcriber's transcript cannot be used: {problems}": 'יש בעיה בתמלול של המתמלל: {problems}',
  'The transcript is not JSON: {problem}': 'התמלול אינו JSON: \u2068{problem}\u2069',
  "Whisper's transcript cannot be used: {problems}": 'יש בעיה בתמלול של Whisper: {problems}',
  'The voice ({voice}) has no sound for the transcriber to hear.':
    'בקובץ הקול (\u2068{voice}\u2069) אין צליל שהמתמלל יכול לשמוע.',
  'The song ({song}) has no sound for the transcriber to hear.':
    'בשיר (\u2068{song}\u2069) אין צליל שהמתמלל יכול לשמוע.',
  'The lyrics ({name}) cannot be used:': 'יש בעיה במילות השיר (\u2068{name}\u2069):',
  'Cannot read the lyrics ({name}): {problem}':
    'Vellora לא הצליחה לקרוא את מילות השיר (\u2068{name}\u2069): \u2068{problem}\u2069',
  "The words do not match the script's narration: {problems} The same voice heard by the same model gives the same words, so trying again will not change this: make the voice again, or set a different model on the Word timings step.":
    'המילים לא מתאימות לקריינות שבתסריט: {problems} אותו קול עם אותו מודל נותן אותן מילים, ולכן ניסיון נוסף לא יעזור: צרו את הקול שוב, או בחרו מודל אחר בשלב תזמון המילים.',
  'The words do not match the voice: {problems} The same voice heard by the same model gives the same words, so trying again will not change this: set a different model on the Word timings step, or make the voice again.':
    'המילים לא מתאימות לקול: {problems} אותו קול עם אותו מודל נותן אותן מילים, ולכן ניסיון נוסף לא יעזור: בחרו מודל אחר בשלב תזמון המילים, או צרו את הקול שוב.',
  'The word timings have no words in them, so the plan cannot be held to the narration.':
    'בתזמון המילים אין מילים, ולכן אי אפשר להשוות את התוכנית לקריינות.',
  'Lyric timing stopped before it was done. Making this step again usually fixes it.':
    'תזמון מילות השיר נעצר לפני שהסתיים. בדרך כלל מספיק ליצור את השלב שוב.',

  // Music
  "{why}. Vellora would take a track from the Pipeline's Music Folder instead, but {reason}":
    '{why}. Vellora רצתה לקחת במקום זה קטע מתיקיית המוזיקה של מסלול התוכן, אבל {reason}',
  "this Recipe takes its music from the Page's Library": 'המתכון הזה לוקח את המוזיקה מהספרייה של העמוד',
  "this Recipe makes its music from the Page's Library": 'המתכון הזה יוצר את המוזיקה מהספרייה של העמוד',
  '{name} is not on this computer: the Library cache does not hold it.':
    '\u2068{name}\u2069 לא נמצא במחשב הזה: אין לו עותק מהספרייה.',
  '{name} is silent all through.': '\u2068{name}\u2069 שקט מתחילתו ועד סופו.',
  "FFmpeg could not make the music from {name} in the Pipeline's Music Folder, which Vellora took because {why}. Replace that file, or take it out of the folder. ({said})":
    'FFmpeg לא הצליח ליצור את המוזיקה מהקובץ \u2068{name}\u2069 בתיקיית המוזיקה של מסלול התוכן. Vellora לקחה אותו כי {why}. החליפו את הקובץ או הוציאו אותו מהתיקייה. (\u2068{said}\u2069)',
  'Making the music failed: {file} has no sound.': 'יצירת המוזיקה לא הצליחה: ב-\u2068{file}\u2069 אין צליל.',
  'has motion_promo {given}, which is not {known}.': 'motion_promo הוא {given}, והוא צריך להיות {known}.',
  'needs {key} once in its prompt, the place where the narration goes.':
    'הסימן {key} צריך להופיע פעם אחת בהנחיה, במקום של הקריינות.',
}
