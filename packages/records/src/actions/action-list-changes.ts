import { CONNECT_CHANNELS_ACCESS } from '../people/page.ts'
import { changes, type ListedEntry, wordPair } from './action-list-entries.ts'
import { COMPUTER_ENTRIES, MEMBER_ENTRIES } from './action-list-people.ts'

const KEEP_IT = wordPair('Keep it', 'השאר')
const NOT_YET = wordPair('Not yet', 'עדיין לא')

/** What the agent may ask to do; each is done only by the Member's press on its card. */
export const CHANGES: readonly ListedEntry[] = [
  ...MEMBER_ENTRIES,
  ...changes('library', 'editor', {
    move_asset: {
      kind: 'change',
      calls: ['assets.move'],
      says: 'Moves files (Assets) of the Library into a Folder.',
      doing: wordPair('Moving files', 'להעביר קבצים'),
      card: {
        question: wordPair('Move these files to the Folder?', 'להעביר את הקבצים האלה לתיקייה?'),
        button: wordPair('Move', 'העבר'),
      },
      putBack: {
        way: 'undo',
        how: wordPair(
          'Undo puts each file back in the Folder it was in.',
          'ביטול מחזיר כל קובץ לתיקייה שהיה בה.',
        ),
      },
    },
    delete_asset: {
      kind: 'delete',
      calls: ['assets.remove'],
      says: 'Deletes one file of the Library, for good. One a call.',
      doing: wordPair('Deleting a file', 'למחוק קובץ'),
      card: {
        question: wordPair('Delete this file?', 'למחוק את הקובץ הזה?'),
        button: wordPair('Delete', 'מחק'),
        leave: KEEP_IT,
      },
      putBack: { way: 'cannot' },
    },
  }),
  ...changes('posts', 'editor', {
    delete_post: {
      kind: 'delete',
      calls: ['postSheet.pullBack'],
      says: 'Deletes a made Post that is not out yet, for good. One a call.',
      doing: wordPair('Deleting a Post', 'למחוק פוסט'),
      card: {
        question: wordPair('Delete this Post?', 'למחוק את הפוסט הזה?'),
        button: wordPair('Delete Post', 'מחק פוסט'),
        leave: KEEP_IT,
      },
      putBack: { way: 'cannot' },
    },
    approve_post: {
      kind: 'publish',
      calls: ['postSheet.approve'],
      says: "The sheet's Approve.",
      doing: wordPair('Approving a Post', 'לאשר פוסט'),
      card: {
        question: wordPair('Approve this Post?', 'לאשר את הפוסט הזה?'),
        button: wordPair('Approve', 'אשר'),
      },
      putBack: { way: 'cannot' },
    },
    post_now: {
      kind: 'publish',
      calls: ['postSheet.postNow'],
      says: "The sheet's Post now.",
      doing: wordPair('Posting now', 'לפרסם עכשיו'),
      card: {
        question: wordPair('Post now?', 'לפרסם עכשיו?'),
        button: wordPair('Post now', 'פרסם עכשיו'),
      },
      putBack: { way: 'cannot' },
    },
    redo_post: {
      kind: 'spend',
      calls: ['postSheet.redo'],
      says: "The sheet's Redo with notes.",
      doing: wordPair('Redoing a Post', 'לעשות פוסט מחדש'),
      card: {
        question: wordPair('Redo this Post with this note?', 'לעשות מחדש את הפוסט הזה עם ההערה הזו?'),
        button: wordPair('Redo', 'עשה מחדש'),
      },
      putBack: { way: 'cannot' },
    },
    edit_caption: {
      kind: 'change',
      calls: ['postSheet.saveCaptions'],
      says: 'Saves one caption, not approving.',
      doing: wordPair('Changing a caption', 'לשנות כיתוב'),
      card: {
        question: wordPair('Change this caption?', 'לשנות את הכיתוב הזה?'),
        button: wordPair('Save caption', 'שמור כיתוב'),
      },
      putBack: {
        way: 'undo',
        how: wordPair('Undo puts the caption it had before back.', 'ביטול מחזיר את הכיתוב שהיה קודם.'),
      },
    },
  }),
  ...changes('making', 'maker', {
    fix_post: {
      kind: 'spend',
      calls: ['postSheet.fix'],
      says: "The sheet's Fix it. The Maker's only.",
      doing: wordPair('Fixing a Post', 'לתקן פוסט'),
      card: {
        question: wordPair('Fix this Post?', 'לתקן את הפוסט הזה?'),
        button: wordPair('Fix it', 'תקן'),
      },
      putBack: { way: 'cannot' },
    },
    ok_cost: {
      kind: 'spend',
      calls: ['postSheet.costOk'],
      says: "The Maker's OK to a paused Post's extra cost.",
      doing: wordPair('Saying OK to a cost', 'לאשר עלות'),
      card: {
        question: wordPair('OK the extra cost?', 'לאשר את העלות הנוספת?'),
        button: wordPair('OK, carry on', 'בסדר, המשך'),
      },
      putBack: { way: 'cannot' },
    },
    manual_making_start: {
      kind: 'change',
      calls: ['manualMaking.open'],
      says: 'Opens a Post made by hand.',
      doing: wordPair('Making a Post by hand', 'ליצור פוסט ידנית'),
      card: {
        question: wordPair('Make this Post by hand?', 'ליצור את הפוסט הזה ידנית?'),
        button: wordPair('Start making', 'התחל ליצור'),
      },
      putBack: {
        way: 'by_hand',
        how: wordPair(
          'The steps made stay on the Post; change any of them in Manual making.',
          'השלבים שנוצרו נשארים בפוסט; אפשר לשנות כל אחד מהם ביצירה הידנית.',
        ),
      },
    },
    manual_making: {
      kind: 'change',
      calls: [
        'manualMaking.looksGood',
        'manualMaking.change',
        'manualMaking.tryAgain',
        'manualMaking.runChecks',
        'manualMaking.stop',
        'manualMaking.edit',
        'manualMaking.pick',
        'manualMaking.chooseVideo',
        'manualMaking.uploadVideo',
        'manualMaking.makeStepsInstead',
        'manualMaking.labelAiMade',
        'manualMaking.close',
      ],
      says: 'OKs the step; with note, remakes it.',
      doing: wordPair('Making a Post by hand', 'ליצור פוסט ידנית'),
      card: {
        question: wordPair('Go on with this step?', 'להמשיך עם השלב הזה?'),
        button: wordPair('Go on', 'המשך'),
      },
      putBack: {
        way: 'by_hand',
        how: wordPair(
          'A change on its card in Manual making has the step made again.',
          'שינוי בכרטיס של השלב ביצירה הידנית יוצר את השלב מחדש.',
        ),
      },
    },
    manual_making_paid: {
      kind: 'spend',
      calls: ['manualMaking.makePaid'],
      says: 'Makes the paid step.',
      doing: wordPair('Making a paid step', 'ליצור שלב בתשלום'),
      card: {
        question: wordPair('Make this paid step?', 'ליצור את השלב בתשלום?'),
        button: wordPair('Make it', 'צור'),
      },
      putBack: { way: 'cannot' },
    },
    manual_making_finish: {
      kind: 'publish',
      calls: ['manualMaking.finish'],
      says: 'Finishes and schedules it.',
      doing: wordPair('Finishing and scheduling a Post', 'לסיים ולתזמן פוסט'),
      card: {
        question: wordPair('Finish and schedule this Post?', 'לסיים ולתזמן את הפוסט הזה?'),
        button: wordPair('Finish and schedule', 'סיים ותזמן'),
      },
      putBack: { way: 'cannot' },
    },
  }),
  ...changes('calendar', 'editor', {
    move_post: {
      kind: 'change',
      calls: ['calendar.move'],
      says: 'Moves a Post to another time.',
      doing: wordPair('Moving a Post to another time', 'להעביר פוסט לזמן אחר'),
      card: {
        question: wordPair('Move this Post to another time?', 'להעביר את הפוסט הזה לזמן אחר?'),
        button: wordPair('Move Post', 'העבר את הפוסט'),
      },
      putBack: {
        way: 'undo',
        how: wordPair('Undo puts the Post back at the times it had.', 'ביטול מחזיר את הפוסט לזמנים שהיו לו.'),
      },
    },
    move_channel_time: {
      kind: 'change',
      calls: ['calendar.move'],
      says: "Gives a platform's Channels of a Post their own time.",
      doing: wordPair("Changing a Channel's time", 'לשנות את הזמן של ערוץ'),
      card: {
        question: wordPair('Move this Channel to another time?', 'להעביר את הערוץ הזה לזמן אחר?'),
        button: wordPair('Move', 'העבר'),
      },
      putBack: {
        way: 'undo',
        how: wordPair(
          'Undo puts the Channels back at the times they had.',
          'ביטול מחזיר את הערוצים לזמנים שהיו להם.',
        ),
      },
    },
  }),
  ...changes('posts', 'editor', {
    pull_back_post: {
      kind: 'change',
      calls: ['postSheet.pullBack'],
      says: 'Pulls an approved Post from the schedule.',
      doing: wordPair('Pulling a Post from the schedule', 'להוציא פוסט מהתזמון'),
      card: {
        question: wordPair('Pull this Post from the schedule?', 'להוציא את הפוסט הזה מהתזמון?'),
        button: wordPair('Pull from schedule', 'הוצא מהתזמון'),
      },
      putBack: {
        way: 'by_hand',
        how: wordPair(
          'Approving it again on its sheet puts it back on the schedule.',
          'אישור מחדש בדף הפוסט מחזיר אותו לתזמון.',
        ),
      },
    },
  }),
  ...changes('page', 'manager', {
    change_page: {
      kind: 'change',
      calls: ['pageSettings.change'],
      says: 'Renames or recolours the Page for every Member.',
      doing: wordPair("Changing the Page's name and look", 'לשנות את השם והמראה של העמוד'),
      card: {
        question: wordPair("Change the Page's name or colour?", 'לשנות את השם או הצבע של העמוד?'),
        button: wordPair('Change', 'שנה'),
      },
      putBack: {
        way: 'undo',
        how: wordPair(
          'Undo puts back the name and colour the Page had.',
          'ביטול מחזיר את השם והצבע שהיו לעמוד.',
        ),
      },
    },
    remove_page_logo: {
      kind: 'delete',
      calls: ['pageLogo.remove'],
      says: "Removes the Page's logo for good.",
      doing: wordPair("Removing the Page's logo", 'להסיר את הלוגו של העמוד'),
      card: {
        question: wordPair("Remove the Page's logo?", 'להסיר את הלוגו של העמוד?'),
        button: wordPair('Remove logo', 'הסר לוגו'),
        leave: KEEP_IT,
      },
      putBack: { way: 'cannot' },
    },
  }),
  ...changes('channels', CONNECT_CHANNELS_ACCESS, {
    connect_channel: {
      kind: 'change',
      calls: ['firstRun.connectChannel'],
      says: "Opens a platform's login for the Member to sign in.",
      doing: wordPair('Connecting Channels', 'לחבר ערוצים'),
      card: {
        question: wordPair('Connect this Channel?', 'לחבר את הערוץ הזה?'),
        button: wordPair('Open the login', 'פתח את ההתחברות'),
      },
      putBack: {
        way: 'by_hand',
        how: wordPair('Disconnecting it takes the login away again.', 'ניתוק הערוץ מסיר שוב את ההתחברות.'),
      },
    },
    disconnect_channel: {
      kind: 'delete',
      calls: ['channelsScreen.disconnect'],
      says: 'Disconnects a Channel for good.',
      doing: wordPair('Disconnecting a Channel', 'לנתק ערוץ'),
      card: {
        question: wordPair('Disconnect this Channel?', 'לנתק את הערוץ הזה?'),
        button: wordPair('Disconnect', 'נתק'),
        leave: KEEP_IT,
      },
      putBack: { way: 'cannot' },
    },
  }),
  ...changes('addons', 'self', {
    install_addon: {
      kind: 'change',
      calls: ['addons.installs.install', 'addons.installs.cancel'],
      says: 'Installs a download Add-on on this Computer.',
      doing: wordPair('Installing an Add-on', 'להתקין תוסף'),
      card: {
        question: wordPair('Install this Add-on?', 'להתקין את התוסף הזה?'),
        button: wordPair('Install', 'התקן'),
      },
      putBack: {
        way: 'undo',
        how: wordPair('Undo removes it from this Computer again.', 'ביטול מסיר אותו מהמחשב הזה שוב.'),
      },
    },
    update_addon: {
      kind: 'change',
      calls: ['addons.installs.update'],
      says: 'Updates an installed Add-on.',
      doing: wordPair('Updating an Add-on', 'לעדכן תוסף'),
      card: {
        question: wordPair('Update this Add-on?', 'לעדכן את התוסף הזה?'),
        button: wordPair('Update', 'עדכן'),
      },
      putBack: { way: 'cannot' },
    },
    remove_addon: {
      kind: 'delete',
      calls: ['addons.installs.remove'],
      says: 'Removes an Add-on from this Computer.',
      doing: wordPair('Removing an Add-on', 'להסיר תוסף'),
      card: {
        question: wordPair('Remove this Add-on from this Computer?', 'להסיר את התוסף הזה מהמחשב הזה?'),
        button: wordPair('Remove', 'הסר'),
        leave: KEEP_IT,
      },
      putBack: {
        way: 'undo',
        how: wordPair(
          'Undo installs it again, where Vellora still offers it.',
          'ביטול מתקין אותו שוב, כל עוד Vellora עדיין מציע אותו.',
        ),
      },
    },
  }),
  ...COMPUTER_ENTRIES,
  ...changes('pipelines', 'editor', {
    pause_pipeline: {
      kind: 'change',
      calls: ['pipelines.pause'],
      says: 'Pauses a live Pipeline: no new Posts; scheduled ones still go out, and the card names the Posts nobody picked up that go. Takes pipeline. It begins at once and lasts until somebody resumes it: it takes no dates, so tell who wants it for certain days.',
      doing: wordPair('Pausing a Pipeline', 'להשהות מסלול תוכן'),
      card: {
        question: wordPair('Pause this Pipeline?', 'להשהות את מסלול התוכן הזה?'),
        button: wordPair('Pause', 'השהה'),
      },
      putBack: {
        way: 'undo',
        how: wordPair(
          'Undo resumes it, and its next Slots get new Posts.',
          'ביטול ממשיך אותו, והמשבצות הבאות שלו מקבלות פוסטים חדשים.',
        ),
      },
    },
    resume_pipeline: {
      kind: 'change',
      calls: ['pipelines.resume'],
      says: 'Resumes a paused Pipeline. Takes pipeline.',
      doing: wordPair('Resuming a Pipeline', 'להמשיך מסלול תוכן'),
      card: {
        question: wordPair('Resume this Pipeline?', 'להמשיך את מסלול התוכן הזה?'),
        button: wordPair('Resume', 'המשך'),
      },
      putBack: { way: 'undo', how: wordPair('Undo pauses it again.', 'ביטול משהה אותו שוב.') },
    },
    save_cadence: {
      kind: 'change',
      calls: ['pipelines.saveCadence'],
      says: 'Saves a new Cadence; the card names the Posts nobody picked up whose Slot goes. Takes pipeline and set.cadence: every row, as read_pipelines has them ({period:"day"|"week"|"month", time:"HH:MM" on the Page\'s clock, days: "mon".."sun" or 1-31, channelTimes}).',
      doing: wordPair('Changing the Cadence', 'לשנות את הקצב'),
      card: {
        question: wordPair('Change the Cadence?', 'לשנות את הקצב?'),
        button: wordPair('Save Cadence', 'שמור קצב'),
      },
      putBack: {
        way: 'undo',
        how: wordPair(
          'Undo puts the Cadence back, and its Slots get new Posts.',
          'ביטול מחזיר את הקצב, והמשבצות שלו מקבלות פוסטים חדשים.',
        ),
      },
    },
    change_pipeline_settings: {
      kind: 'change',
      calls: ['pipelineSettings.change'],
      says: 'Changes a Pipeline\'s settings. Takes pipeline and set: only what changes, as read_pipeline_settings names it (autonomy "approve_first" or "manual", creditCaps, fixCap, ai, bestTime, format and its settings). Never Autopilot on.',
      doing: wordPair("Changing a Pipeline's settings", 'לשנות את ההגדרות של מסלול תוכן'),
      card: {
        question: wordPair("Change this Pipeline's settings?", 'לשנות את ההגדרות של מסלול התוכן הזה?'),
        button: wordPair('Save settings', 'שמור הגדרות'),
      },
      putBack: {
        way: 'undo',
        how: wordPair(
          'Undo puts back the settings it had, but never switches Autopilot on again.',
          'ביטול מחזיר את ההגדרות שהיו, אבל אף פעם לא מפעיל שוב טייס אוטומטי.',
        ),
      },
    },
    add_idea: {
      kind: 'change',
      calls: ['pipelines.addIdea'],
      says: 'Adds an idea to the end of the Idea list. Takes pipeline and set.text.',
      doing: wordPair('Adding an idea', 'להוסיף רעיון'),
      card: {
        question: wordPair('Add this idea?', 'להוסיף את הרעיון הזה?'),
        button: wordPair('Add idea', 'הוסף רעיון'),
      },
      putBack: {
        way: 'undo',
        how: wordPair('Undo takes the idea off the list.', 'ביטול מוריד את הרעיון מהרשימה.'),
      },
    },
    move_idea: {
      kind: 'change',
      calls: ['pipelines.moveIdea'],
      says: 'Moves an idea in the Idea list. Takes pipeline, set.idea (from read_ideas) and set.place (1 is the top, Up next).',
      doing: wordPair('Moving an idea', 'להזיז רעיון'),
      card: {
        question: wordPair('Move this idea?', 'להזיז את הרעיון הזה?'),
        button: wordPair('Move idea', 'הזז רעיון'),
      },
      putBack: {
        way: 'undo',
        how: wordPair('Undo puts the idea back where it was.', 'ביטול מחזיר את הרעיון למקום שבו היה.'),
      },
    },
    remove_idea: {
      kind: 'change',
      calls: ['pipelines.removeIdea', 'pipelines.restoreIdea'],
      says: 'Removes a waiting idea. Takes pipeline and set.idea (from read_ideas).',
      doing: wordPair('Removing an idea', 'להסיר רעיון'),
      card: {
        question: wordPair('Remove this idea?', 'להסיר את הרעיון הזה?'),
        button: wordPair('Remove idea', 'הסר רעיון'),
      },
      putBack: {
        way: 'undo',
        how: wordPair('Undo puts the idea back in its place.', 'ביטול מחזיר את הרעיון למקום שלו.'),
      },
    },
    go_live: {
      kind: 'publish',
      calls: ['pipelines.goLive'],
      says: 'Makes a tested Pipeline live (a Clip Pipeline from a draft too): its Cadence gets Posts, each made once it is picked up, for its Channels. Takes page and pipeline.',
      doing: wordPair('Turning a Pipeline on', 'להפעיל מסלול תוכן'),
      card: {
        question: wordPair('Turn this Pipeline on?', 'להפעיל את מסלול התוכן הזה?'),
        button: wordPair('Turn the Pipeline on', 'הפעל את מסלול התוכן'),
        leave: NOT_YET,
      },
      putBack: {
        way: 'by_hand',
        how: wordPair('Pausing the Pipeline stops it.', 'השהיית מסלול התוכן עוצרת אותו.'),
      },
    },
    switch_autopilot_on: {
      kind: 'spend',
      calls: ['autopilot.switchOn'],
      says: "Switches Autopilot on, with the cost OK Vellora works out itself (also the Maker's OK to a new cost). Takes page and pipeline, never an amount.",
      doing: wordPair('Switching Autopilot on', 'להפעיל טייס אוטומטי'),
      card: {
        question: wordPair('Turn on Autopilot?', 'להפעיל טייס אוטומטי?'),
        button: wordPair('OK, turn on', 'אישור, הפעל'),
      },
      putBack: {
        way: 'by_hand',
        how: wordPair(
          'Picking Approve first or Manual switches Autopilot off.',
          'בחירה באישור קודם או בידני מכבה את הטייס האוטומטי.',
        ),
      },
    },
    change_recipe_in_words: {
      kind: 'change',
      calls: ['pipelines.saveRecipe', 'recipeStart.addPart'],
      says: "Changes what a Pipeline's Posts are made of, as the Member said it: saved as a new Recipe version the next Posts use. Takes pipeline and set.words (the Member's sentence), with set.part and set.choice from the chart once Vellora has given it (ask with words alone first). How a Post is made is a Lesson: edit_lessons.",
      doing: wordPair('Changing the Recipe', 'לשנות את המתכון'),
      card: {
        question: wordPair('Change the chart?', 'לשנות את התרשים?'),
        button: wordPair('Save the change', 'שמור את השינוי'),
      },
      putBack: {
        way: 'undo',
        how: wordPair(
          'Undo saves the Recipe as it was, as a new version.',
          'ביטול שומר את המתכון כפי שהיה, כגרסה חדשה.',
        ),
      },
    },
    edit_lessons: {
      kind: 'change',
      calls: ['lessons.add', 'lessons.reword', 'lessons.remove', 'lessons.restore', 'lessons.check'],
      says: 'Adds, rewords or removes a Lesson (only how Posts are made). Takes pipeline and set: {edit:"add", text}, {edit:"reword", lesson, text} or {edit:"remove", lesson}; lesson ids from read_recipe, which also says what no Lesson changes, such as how large words are: read it before you add one.',
      doing: wordPair("Changing a Pipeline's Lessons", 'לשנות את הלקחים של מסלול תוכן'),
      card: {
        question: wordPair("Change this Pipeline's Lessons?", 'לשנות את הלקחים של מסלול התוכן הזה?'),
        button: wordPair('Change Lessons', 'שנה לקחים'),
      },
      putBack: {
        way: 'undo',
        how: wordPair(
          "Undo takes an added Lesson off, puts a reworded one's words back, and puts a removed one back where it stood.",
          'ביטול מוריד לקח שנוסף, מחזיר ללקח שנוסח מחדש את המילים שלו, ומחזיר לקח שהוסר למקום שבו היה.',
        ),
      },
    },
  }),
]
