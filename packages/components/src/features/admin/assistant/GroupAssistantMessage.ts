/** One entry of a conversation with the group's assistant. */
export type GroupAssistantMessage = {
  content?: string
  /** Milliseconds. */
  createdAt?: number
  /** Part of the conversation, but not shown. */
  hidden?: boolean
  role?: 'assistant' | 'user'
  userId?: string
}

/** Adds a list key, which only exists on this device. */
export type ConversationEntry = GroupAssistantMessage & {key: string}
