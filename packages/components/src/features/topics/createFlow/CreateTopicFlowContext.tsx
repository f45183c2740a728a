import {createContext, type Dispatch, type ReactNode, type SetStateAction, useState} from 'react'
import {randomUuid} from '@/model/device/randomUuid'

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
  /** The steps come and go; what they make stays one topic. */
  requestId: string
  roleIds: readonly string[]
  /** The back end is looking for one. */
  titlePending: boolean
}

const emptyDraft: CreateTopicDraft = {
  chatImage: '',
  chatName: '',
  isPrivate: false,
  message: '',
  requestId: '',
  roleIds: [],
  titlePending: false,
}

export const CreateTopicFlowContext = createContext<
  [CreateTopicDraft, Dispatch<SetStateAction<CreateTopicDraft>>]
>([emptyDraft, () => undefined])

export function CreateTopicFlowContextProvider({children}: {children: ReactNode}) {
  const draft = useState(() => ({...emptyDraft, requestId: randomUuid()}))
  return <CreateTopicFlowContext value={draft}>{children}</CreateTopicFlowContext>
}
