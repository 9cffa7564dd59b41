import { type ListedEntry, reads, wordPair } from './action-list-entries.ts'

/** What the agent may read for a Member: never more than the Member sees on a screen. */
export const READS: readonly ListedEntry[] = [
  ...reads('library', 'self', {
    list_pages: {
      calls: ['library.pages'],
      says: 'The Pages the person is a Member of, with their access on each.',
      doing: wordPair('Seeing your Pages', 'לראות את העמודים שלך'),
    },
  }),
  ...reads('library', 'viewer', {
    read_library: {
      calls: ['library.view', 'library.thumbnail', 'library.keepThumbnail'],
      says: "A Page's Library: its Folders, its Assets and the storage it uses.",
      doing: wordPair('Seeing the Library', 'לראות את הספרייה'),
    },
  }),
  ...reads('library', 'editor', {
    read_text_asset: {
      calls: ['library.text'],
      says: 'The words of a text Asset in the Library (the first 256 KiB; says when there was more).',
      doing: wordPair('Reading the words of a file', 'לקרוא את המילים של קובץ'),
    },
  }),
  ...reads('calendar', 'viewer', {
    read_calendar: {
      calls: ['calendar.read', 'calendar.onChanged'],
      says: "The Posts and open Slots of the person's Pages over a span of days.",
      doing: wordPair('Seeing the Calendar', 'לראות את לוח השנה'),
    },
  }),
  ...reads('stats', 'viewer', {
    read_stats: {
      calls: ['stats.headline', 'stats.posts'],
      says: "How a Page's Posts did over the last 7, 28 or 90 days: Posts published, Views, the Engagement rate, Followers gained and the watch time, each with its change on the days before, and the best Post. It is the Page as a whole: for one Post's numbers, the posts tool's read_post.",
      doing: wordPair('Seeing the Stats', 'לראות את הנתונים'),
    },
    read_stats_posts: {
      calls: ['stats.posts'],
      says: "A Page's Posts with their Stats, best first.",
      doing: wordPair('Seeing the Stats', 'לראות את הנתונים'),
    },
    read_best_times: {
      calls: ['stats.bestTimes'],
      says: "The best times to post, from the Page's Stats.",
      doing: wordPair('Seeing the best times to post', 'לראות את הזמנים הטובים לפרסום'),
    },
    read_stats_pipelines: {
      calls: ['stats.pipelines'],
      says: "A Page's Stats for each of its Pipelines.",
      doing: wordPair('Seeing the Stats', 'לראות את הנתונים'),
    },
  }),
  ...reads('pipelines', 'viewer', {
    read_pipelines: {
      calls: ['pipelines.list'],
      says: "A Page's Pipelines and the state of each.",
      doing: wordPair('Seeing the Pipelines', 'לראות את מסלולי התוכן'),
    },
    read_test_post: {
      calls: [
        'pipelines.trialPost',
        'buildResult.read',
        'buildResult.onEnded',
        'buildTakes.read',
        'buildTakes.onChange',
      ],
      says: "A draft Pipeline's test Post, and what its Build made on this Computer: the finished test reel and what was fixed, or the closest it got and what is still not right.",
      doing: wordPair('Seeing the test Post', 'לראות את פוסט הבדיקה'),
    },
    read_ideas: {
      calls: ['pipelines.ideas'],
      says: "A Pipeline's Idea list in its order, Up next first.",
      doing: wordPair('Seeing the Idea list', 'לראות את רשימת הרעיונות'),
    },
    read_pipeline_settings: {
      calls: ['pipelineSettings.read'],
      says: "A Pipeline's Autonomy and credits: Approve first or Manual, the Credit cap, Model and effort, the Format.",
      doing: wordPair("Seeing a Pipeline's settings", 'לראות את ההגדרות של מסלול תוכן'),
    },
    read_recipe: {
      calls: ['pipelines.recipe', 'recipeStart.sources', 'lessons.read'],
      says: "A Pipeline's Recipe: its steps, what each uses, what it can start from, and its Lessons with their ids.",
      doing: wordPair('Seeing the Recipe', 'לראות את המתכון'),
    },
  }),
  ...reads('pipelines', 'self', {
    read_step_tools: {
      calls: ['recipeStart.options', 'recipeStart.advice', 'standIn.lacking'],
      says: 'The tools a Recipe step could use, the advice on them, and which tools this Computer lacks.',
      doing: wordPair("Seeing a step's tools", 'לראות את הכלים של שלב'),
    },
  }),
  ...reads('pipelines', 'viewer', {
    read_rules_look: {
      calls: ['rulesLook.read', 'textStyle.read'],
      says: "A Pipeline's rules and look: the AI-made label, the platform choices, Fonts and animations.",
      doing: wordPair("Seeing a Pipeline's rules and look", 'לראות את הכללים והמראה של מסלול תוכן'),
    },
  }),
  ...reads('pipelines', 'editor', {
    read_test_post_cost: {
      calls: ['costOk.forTrial'],
      says: "What making a draft Pipeline's test Post would cost on this Computer.",
      doing: wordPair('Seeing what the test Post costs', 'לראות כמה עולה פוסט הבדיקה'),
    },
    read_autopilot_cost: {
      calls: ['costOk.forAutopilot', 'autopilot.isOpen'],
      says: 'Whether Autopilot can be switched on for a Pipeline, and what it costs per Post.',
      doing: wordPair('Seeing what Autopilot costs', 'לראות כמה עולה טייס אוטומטי'),
    },
  }),
  ...reads('posts', 'viewer', {
    read_home: {
      calls: ['home.state', 'home.onChange', 'home.refresh'],
      says: "Home: the person's Pages, the cards waiting for them and the counts.",
      doing: wordPair('Seeing Home', 'לראות את הבית'),
    },
    read_post: {
      calls: [
        'postSheet.read',
        'postSheet.readCover',
        'postSheet.readPictures',
        'postSheet.readMusic',
        'stats.posts',
      ],
      says: 'A Post: its Channels, Versions and Checks, its Cover, its pictures and its music, and once it went out how it did: its own Views, Engagement rate and other numbers on each platform, as Stats shows them. For how one Post did, read this, not read_stats.',
      doing: wordPair('Seeing a Post', 'לראות פוסט'),
    },
  }),
  ...reads('posts', 'editor', {
    read_tiktok_allows: {
      calls: ['postSheet.readTiktokCreator'],
      says: 'What TikTok allows the account a Post goes to.',
      doing: wordPair('Seeing what TikTok allows', 'לראות מה TikTok מאפשר'),
    },
  }),
  ...reads('making', 'editor', {
    read_making_cost: {
      calls: ['costOk.forPost', 'costOk.forTakeOver'],
      says: 'What picking a Post up, or taking it over, would cost on this Computer.',
      doing: wordPair('Seeing what making a Post costs', 'לראות כמה עולה ליצור פוסט'),
    },
    read_making_plan: {
      calls: ['postMaking.read', 'stepTimes.learned'],
      says: "A Post's making plan, the steps it saved, and how long its steps usually take.",
      doing: wordPair('Seeing how a Post is made', 'לראות איך פוסט נוצר'),
    },
  }),
  ...reads('making', 'self', {
    read_making_here: {
      calls: ['makingProgress.current', 'makingProgress.onChange', 'builds.current', 'builds.onChange'],
      says: 'The Posts being made on this Computer and how far each one is, and its Builds of new Pipelines: the try each is on and how it ended.',
      doing: wordPair('Seeing what this Computer is making', 'לראות מה המחשב הזה יוצר'),
    },
    read_autopilot_asks: {
      calls: ['autopilot.asks', 'autopilot.onAsksChange'],
      says: "Autopilot's questions to this Computer's Maker about a Post that now costs more.",
      doing: wordPair("Seeing Autopilot's questions", 'לראות את השאלות של הטייס האוטומטי'),
    },
  }),
  ...reads('pipelines', 'viewer', {
    read_evening_ok: {
      calls: ['autopilot.evening'],
      says: "Who said OK to a Grok Pipeline's Posts being picked up by themselves the evening before (and on which Computer), or that nobody did.",
      doing: wordPair('Seeing the evening OK', 'לראות את האישור לערב'),
    },
  }),
  ...reads('making', 'self', {
    read_manual_making: {
      calls: ['manualMaking.state', 'manualMaking.held', 'manualMaking.onChange', 'manualMaking.recheck'],
      says: 'Where a Post being made by hand stands, step by step.',
      doing: wordPair('Seeing Manual making', 'לראות את היצירה הידנית'),
    },
  }),
  ...reads('channels', 'viewer', {
    read_channels: {
      calls: ['channelsScreen.read', 'firstRun.channels', 'channelPicker.pageChannels'],
      says: "A Page's Channels: their login state, the last and next Post, the Pipelines on each.",
      doing: wordPair('Seeing the Channels', 'לראות את הערוצים'),
    },
  }),
  ...reads('page', 'manager', {
    read_page: {
      calls: ['pageSettings.read'],
      says: 'The Page at a glance: name, colour, time zone, who made it, and its counts.',
      doing: wordPair("Seeing the Page's settings", 'לראות את הגדרות העמוד'),
    },
  }),
  ...reads('page', 'viewer', {
    read_page_logo: {
      calls: ['pageLogo.read'],
      says: "The Page's logo.",
      doing: wordPair("Seeing the Page's logo", 'לראות את הלוגו של העמוד'),
    },
  }),
  ...reads('members', 'viewer', {
    read_members: {
      calls: ['members.read', 'userPhoto.read'],
      says: 'Who is on the Page and with what access, and for a Manager its Invitations.',
      doing: wordPair('Seeing the Members', 'לראות את החברים'),
    },
    read_computers: {
      calls: ['computers.read'],
      says: "The Page's Computers: whose, last seen, and whether each makes the Page's Posts.",
      doing: wordPair("Seeing the Page's Computers", 'לראות את המחשבים של העמוד'),
    },
  }),
  ...reads('addons', 'self', {
    read_addons: {
      calls: [
        'addons.catalogue',
        'addons.copy',
        'addons.notNow',
        'addons.vulkan',
        'addons.installs.state',
        'addons.installs.onChange',
        'computers.graphicsCard',
      ],
      says: 'The Add-ons catalogue, what is installed on this Computer, and its graphics card.',
      doing: wordPair('Seeing the Add-ons', 'לראות את התוספים'),
    },
  }),
  ...reads('connections', 'self', {
    read_ai_accounts: {
      calls: ['aiAccounts.state', 'aiAccounts.onChange', 'aiAccounts.refresh', 'aiAccounts.rescan'],
      says: 'The AI Accounts on this Computer, the default one, and its Model and effort.',
      doing: wordPair('Seeing the AI Accounts', 'לראות את חשבונות ה-AI'),
    },
    read_tool_accounts: {
      calls: ['toolAccounts.state', 'toolAccounts.onChange', 'toolAccounts.refresh', 'toolAccounts.rescan'],
      says: 'The Tool Accounts on this Computer and whether each is signed in.',
      doing: wordPair('Seeing the Tool Accounts', 'לראות את חשבונות הכלים'),
    },
  }),
  ...reads('you', 'self', {
    read_notification_settings: {
      calls: ['settings.notificationChoices'],
      says: 'Which Notifications come by email, as a Pop-up or to the phone.',
      doing: wordPair('Seeing the Notification settings', 'לראות את הגדרות ההתראות'),
    },
    read_phones_and_computers: {
      calls: ['settings.phones', 'settings.otherComputers'],
      says: "The person's phones and other Computers that are signed in.",
      doing: wordPair('Seeing your phones and Computers', 'לראות את הטלפונים והמחשבים שלך'),
    },
    read_signed_in: {
      calls: ['session.state', 'session.onChange', 'session.retry'],
      says: 'Who is signed in on this Computer.',
      doing: wordPair('Seeing who is signed in', 'לראות מי מחובר'),
    },
    read_changes: {
      calls: ['agentChanges.record'],
      says: 'What the agent changed for the person today, from Vellora\'s record of the changes they pressed the button for on its card: what, when, where, and whether each can still be undone. For "what did you change today?", and for "undo that".',
      doing: wordPair('Seeing what the agent changed', 'לראות מה הסוכן שינה'),
    },
  }),
  ...reads('bell', 'self', {
    read_bell: {
      calls: ['notifications.state', 'notifications.onChange', 'notifications.refresh'],
      says: "The bell: the person's Notifications and the Invitations waiting for them.",
      doing: wordPair('Seeing the Notifications', 'לראות את ההתראות'),
    },
  }),
  ...reads('computer', 'self', {
    read_computer_settings: {
      calls: [
        'settings.computer',
        'settings.hasTray',
        'settings.handoff',
        'settings.handoffChoices',
        'macAccess.loginItemNeedsApproval',
      ],
      says: "This Computer's settings: the look, the language, starting with the system, the Handoff folder.",
      doing: wordPair("Seeing this Computer's settings", 'לראות את ההגדרות של המחשב הזה'),
    },
    read_updates: {
      calls: ['updates.read', 'updates.onChanged', 'updates.check'],
      says: "Vellora's version, and whether an update is downloading or ready.",
      doing: wordPair('Seeing the updates', 'לראות את העדכונים'),
    },
  }),
]
