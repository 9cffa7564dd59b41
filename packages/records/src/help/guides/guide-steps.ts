import type { MemberAccess } from '../../people/page.ts'

// All notes are keys of the word tables.

export type GuideStep = {
  /** The guide's id, a full stop and the name of the marked thing on the screen. */
  readonly target: string
  readonly note: string
  /** Who gets the step; everyone when absent. */
  readonly access?: readonly MemberAccess[]
  /** Another note for people of an access. */
  readonly noteByAccess?: Readonly<Partial<Record<MemberAccess, string>>>
  /** Another note while Autopilot is open. */
  readonly whenAutopilot?: string
  readonly parts?: readonly GuideStepPart[]
}

/** A small note beside its step, with an arrow of its own. */
export type GuideStepPart = { readonly note: string; readonly target?: string; readonly whenAutopilot?: true }

export const AUTONOMY_GUIDE_LEAD = 'How much it does without you:'
export const AUTONOMY_GUIDE_LINES = {
  approve_first: 'Approve first: an Editor approves.',
  manual: 'Manual: an Editor makes it by hand.',
  autopilot: 'Autopilot: Vellora makes and publishes.',
} as const

const EDITORS: readonly MemberAccess[] = ['manager', 'editor']

export const GUIDE_STEPS = {
  home: [
    { target: 'home.switcher', note: 'This is your Page. Switch Pages here, or pick All Pages.' },
    {
      target: 'home.waiting',
      note: 'Posts waiting for your OK land here first.',
      noteByAccess: { viewer: 'Posts waiting for the team’s OK. You can look; Editors approve.' },
    },
    { target: 'home.pickup', note: 'Pick up a Post to make it on your Computer.', access: EDITORS },
    { target: 'home.setup', note: 'Your setup list. It goes away once all is done.', access: ['manager'] },
    { target: 'home.help', note: 'Every screen has its own guide. Press ? to see it again.' },
  ],
  calendar: [
    { target: 'calendar.views', note: 'Week, Month or Day.' },
    {
      target: 'calendar.post',
      note: 'Drag a Post to a new time. Click it to open it.',
      noteByAccess: { viewer: 'Click a Post to open it.' },
    },
    { target: 'calendar.slot', note: 'A dashed box is a Slot: a time a Pipeline will fill.' },
    { target: 'calendar.filters', note: 'Show only some Channels, Pipelines or states.' },
  ],
  'post-sheet': [
    { target: 'post-sheet.preview', note: 'The Post plays muted. Full screen plays it with sound.' },
    {
      target: 'post-sheet.captions',
      note: 'One caption per platform. Click one to change it.',
      noteByAccess: { viewer: 'One caption per platform.' },
    },
    { target: 'post-sheet.times', note: 'Each Channel can go out at its own time.' },
    { target: 'post-sheet.status', note: 'How it is going on each Channel.', access: ['viewer'] },
    {
      target: 'post-sheet.approve',
      note: 'Approve, and it goes out on time. Redo sends it back with your notes.',
      access: EDITORS,
    },
  ],
  'manual-making': [
    {
      target: 'manual-making.steps',
      note: 'Your Recipe’s steps. You go through them one by one.',
      access: EDITORS,
    },
    { target: 'manual-making.card', note: 'Each step comes as cards, one at a time.', access: EDITORS },
    {
      target: 'manual-making.approve',
      note: 'Right? Approve it, and the next card comes in.',
      access: EDITORS,
    },
    { target: 'manual-making.change', note: 'Not right? Tell the agent what to change.', access: EDITORS },
    { target: 'manual-making.agent', note: 'The agent works next to you the whole way.', access: EDITORS },
  ],
  pipelines: [
    { target: 'pipelines.card', note: 'A Pipeline is one kind of content on repeat.' },
    {
      target: 'pipelines.autonomy',
      note: AUTONOMY_GUIDE_LEAD,
      parts: [
        { note: AUTONOMY_GUIDE_LINES.approve_first },
        { note: AUTONOMY_GUIDE_LINES.manual },
        { note: AUTONOMY_GUIDE_LINES.autopilot, whenAutopilot: true },
      ],
    },
    { target: 'pipelines.slots', note: 'How many of the next Slots already have a Post.' },
    { target: 'pipelines.new', note: 'Start a new one here. The agent helps you draft it.', access: EDITORS },
  ],
  builder: [
    {
      target: 'builder.channels',
      note: 'The Channels it posts to. Open it to tick them.',
      noteByAccess: { viewer: 'The Channels it posts to.' },
    },
    {
      target: 'builder.rows',
      note: 'When it posts. Open a row to pick its days and time.',
      noteByAccess: { viewer: 'The days it posts on, and the time.' },
    },
    { target: 'builder.slots', note: 'The next Slots, and when each Channel posts.' },
    {
      target: 'builder.ideas',
      note: 'Add ideas. The next Post takes the top one.',
      noteByAccess: { viewer: 'The next Post takes the top idea.' },
    },
    {
      target: 'builder.assets',
      note: 'Link what the agent may use from the Library.',
      noteByAccess: { viewer: 'What the agent may use from the Library.' },
    },
    {
      target: 'builder.autonomy',
      note: AUTONOMY_GUIDE_LEAD,
      parts: [
        { target: 'builder.autonomy-autopilot', note: AUTONOMY_GUIDE_LINES.autopilot, whenAutopilot: true },
        { target: 'builder.autonomy-approve-first', note: AUTONOMY_GUIDE_LINES.approve_first },
        { target: 'builder.autonomy-manual', note: AUTONOMY_GUIDE_LINES.manual },
      ],
    },
    { target: 'builder.fixes', note: 'What Vellora may spend fixing a Post by itself.' },
    {
      target: 'builder.cap',
      note: 'The most a Post may spend on this tool. Open it to change it.',
      noteByAccess: { viewer: 'The most a Post may spend on this tool.' },
    },
    { target: 'builder.balances', note: "Does each tool's balance cover the next 30 days?" },
    { target: 'builder.goal', note: 'What this Pipeline is for.' },
    { target: 'builder.recipe', note: 'Each step names the tool it uses.' },
    { target: 'builder.needs', note: 'Needs lists accounts a step still misses.' },
    { target: 'builder.cadence', note: 'How often it posts, and when.' },
    { target: 'builder.trial', note: 'Make a test first. Happy? Turn the Pipeline on.', access: EDITORS },
    { target: 'builder.pause', note: 'Pause stops new Posts. Scheduled ones still go out.', access: EDITORS },
    { target: 'builder.resume', note: 'Resume makes Posts again.', access: EDITORS },
    { target: 'builder.restart', note: 'Restart it with a new end date.', access: EDITORS },
  ],
  library: [
    { target: 'library.views', note: 'All shows every Asset. Folders keep them tidy.' },
    { target: 'library.kinds', note: 'Show only one kind: videos, pictures or sounds.' },
    { target: 'library.search', note: 'Search looks only in the view you are in.' },
    { target: 'library.drop', note: 'Add files here, or drop them anywhere on the screen.', access: EDITORS },
  ],
  stats: [
    { target: 'stats.headline', note: 'The big numbers. n/a means the platform does not give it.' },
    { target: 'stats.posts', note: 'Every Post, best first. Click one to open it.' },
    { target: 'stats.pipelines', note: 'How each Pipeline is doing.' },
    { target: 'stats.best', note: 'When your posts do best. Stronger colour is better.' },
  ],
  members: [
    { target: 'members.list', note: 'Everyone on this Page.' },
    {
      target: 'members.access',
      note: 'What each person can do. Click to change it.',
      noteByAccess: forOthersThanManagers('What each person can do.'),
    },
    { target: 'members.invite', note: 'Invite someone by username or email.', access: ['manager'] },
    { target: 'members.pending', note: 'Invitations not accepted yet.', access: ['manager'] },
  ],
  'page-settings': [
    { target: 'page-settings.rename', note: 'Rename the Page here.', access: ['manager'] },
    {
      target: 'page-settings.delete',
      note: 'Deleting asks you to type the Page’s name first.',
      access: ['manager'],
    },
  ],
  connections: [
    { target: 'connections.tiles', note: 'Each platform this Page posts to.' },
    { target: 'connections.count', note: 'The heading counts the ones that work.' },
    {
      target: 'connections.expired',
      note: 'Signed out? Reconnect it here.',
      noteByAccess: forOthersThanManagers('Your Manager reconnects these.'),
    },
    {
      target: 'connections.connect',
      note: 'Connect once. Vellora posts there by itself.',
      access: ['manager'],
    },
    { target: 'connections.ai', note: 'The AI Account Vellora makes your Posts with.' },
    { target: 'connections.default', note: 'The default one is used first.' },
  ],
  settings: [
    { target: 'settings.profile', note: 'Your name, email and password.' },
    { target: 'settings.notifications', note: 'Pick what you hear about. Some can be muted.' },
    { target: 'settings.appearance', note: 'Light or dark.' },
    { target: 'settings.guides', note: 'Turn these guides off, or see them all again.' },
  ],
  bell: [
    { target: 'bell.count', note: 'This number is the notifications you have not read yet.' },
    { target: 'bell.group', note: 'Grouped by Page, newest first. Click one to open it.' },
    { target: 'bell.done', note: 'Greyed out: someone else already did it.' },
  ],
  agent: [
    { target: 'agent.context', note: 'It knows the screen you are on.' },
    { target: 'agent.ask', note: 'Ask it to do things: make a Pipeline, move a Post, explain a number.' },
  ],
} as const satisfies Record<string, readonly GuideStep[]>

/** A step's note and parts, as they are with Autopilot open or closed. */
export function stepWithAutopilot(
  step: GuideStep,
  autopilotOpen: boolean,
): { readonly note: string; readonly parts: readonly GuideStepPart[] } {
  return {
    note: (autopilotOpen && step.whenAutopilot) || step.note,
    parts: step.parts?.filter(part => autopilotOpen || !part.whenAutopilot) ?? [],
  }
}

function forOthersThanManagers(note: string): GuideStep['noteByAccess'] {
  return { editor: note, viewer: note }
}
