/** One entry of a conversation with the group's assistant. */
export type GroupAssistantMessage = {
  content?: string
  /** Milliseconds. */
  createdAt?: number
  /** Stays in the conversation, and is never drawn. */
  hidden?: boolean
  role?: 'assistant' | 'user'
  userId?: string
}

/** The key names the entry on this device alone. */
export type ShownEntry = GroupAssistantMessage & {key: string}
