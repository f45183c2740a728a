import {createContext, type ReactNode, useContext, useState} from 'react'
import {useSelector} from 'react-redux'
import {
  selectActiveUserEmail,
  selectActiveUserFullName,
} from '@/model/auth/settings/userSettingsSelectors'
import {useContactsPermissions} from '@/model/invites/contacts/useContactsPermissions'

export type NewGroupFlowState = {
  /** Empty until the group has been created. */
  communityId: string
  communityName: string
  communityPhotoUri: string
  email: string
  fullName: string
  hasContactsPermissions: boolean
}

type UpdateNewGroupFlowState = (change: Partial<NewGroupFlowState>) => void

const initialState: NewGroupFlowState = {
  communityId: '',
  communityName: '',
  communityPhotoUri: '',
  email: '',
  fullName: '',
  hasContactsPermissions: false,
}

export const NewGroupFlowContext = createContext<
  readonly [NewGroupFlowState, UpdateNewGroupFlowState]
>([initialState, () => undefined])

export const useNewGroupFlowState = () => useContext(NewGroupFlowContext)

/** Shares the entered data between the steps, together with the founder's account data. */
export function NewGroupFlowContextProvider({children}: {children: ReactNode}) {
  const [entered, setEntered] = useState(initialState)
  const {isMissing} = useContactsPermissions({enabled: true})
  const state = {
    ...entered,
    email: useSelector(selectActiveUserEmail),
    fullName: useSelector(selectActiveUserFullName),
    hasContactsPermissions: !isMissing,
  }
  const update: UpdateNewGroupFlowState = change => setEntered(current => ({...current, ...change}))
  return <NewGroupFlowContext value={[state, update]}>{children}</NewGroupFlowContext>
}
