import {createContext, type Dispatch, type ReactNode, type SetStateAction, useState} from 'react'
import {randomUuid} from '@/model/device/randomUuid'

export const CreateTopicFlowSteps = {
  CONFIRM: 'confirm',
  MESSAGE: 'message',
  SETTINGS: 'settings',
} as const

/** The topic that the steps fill in. */
export type CreateTopicDraft = {
  /** The image's URL, or ''. */
  chatImage: string
  chatName: string
  isPrivate: boolean
  message: string
  /** Shared by all steps and retries, so that only one topic is created. */
  requestId: string
  roleIds: readonly string[]
  /** The back end is generating a title. */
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
