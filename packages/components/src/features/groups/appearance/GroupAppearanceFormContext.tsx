import {
  createContext,
  type Dispatch,
  type ReactNode,
  type SetStateAction,
  useContext,
  useState,
} from 'react'

export const GroupAppearanceFormState = {
  OPEN: 0,
  SAVING: 1,
  NAME_ERROR: 2,
  UNKNOWN_ERROR: 3,
  VANITY_URL_ALREADY_IN_USE: 4,
} as const
export type GroupAppearanceFormState =
  (typeof GroupAppearanceFormState)[keyof typeof GroupAppearanceFormState]

type EditorState = {hasChanges: boolean; uiState: GroupAppearanceFormState}

const initialState: EditorState = {hasChanges: false, uiState: GroupAppearanceFormState.OPEN}

export const GroupAppearanceFormContext = createContext<
  readonly [EditorState, Dispatch<SetStateAction<EditorState>>]
>([initialState, () => undefined])

export const useGroupAppearanceForm = () => useContext(GroupAppearanceFormContext)

/** Gives each open form its own state. */
export function GroupAppearanceFormContextProvider({children}: {children: ReactNode}) {
  const value = useState(initialState)
  return <GroupAppearanceFormContext value={value}>{children}</GroupAppearanceFormContext>
}
