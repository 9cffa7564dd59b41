export const AGENT_CHAT_CHANNELS = { openLink: 'agent-chat:open-link' } as const
