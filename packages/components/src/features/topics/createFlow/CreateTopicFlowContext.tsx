import {createContext, type Dispatch, type ReactNode, type SetStateAction, useState} from 'react'

export const CreateTopicFlowSteps = {
  CONFIRM: 'confirm',
  MESSAGE: 'message',
  SETTINGS: 'settings',
} as const

/** What a new topic has so far. */
export type CreateTopicDraft = {
  /** Empty for none. */
  chatImage: string
  chatName: string
  isPrivate: boolean
  message: string
  roleIds: readonly string[]
  /** The back end is looking for one. */
  titlePending: boolean
}

const emptyDraft: CreateTopicDraft = {
  chatImage: '',
  chatName: '',
  isPrivate: false,
  message: '',
  roleIds: [],
  titlePending: false,
}

export const CreateTopicFlowContext = createContext<
  [CreateTopicDraft, Dispatch<SetStateAction<CreateTopicDraft>>]
>([emptyDraft, () => undefined])

export function CreateTopicFlowContextProvider({children}: {children: ReactNode}) {
  return <CreateTopicFlowContext value={useState(emptyDraft)}>{children}</CreateTopicFlowContext>
}
