import {createContext, type Dispatch, type SetStateAction} from 'react'

type Hosts = {
  /** Who could draw the current snackbar; the last one does, as it covers the others. */
  ids: readonly string[]
  setIds: Dispatch<SetStateAction<readonly string[]>>
}

export const SnackbarHosts = createContext<Hosts>({ids: [], setIds: () => undefined})
