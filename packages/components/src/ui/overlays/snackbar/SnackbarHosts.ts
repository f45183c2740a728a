import {createContext, type Dispatch, type SetStateAction} from 'react'

type Hosts = {
  /** Ids of the mounted controllers. The last one covers the others and renders the snackbar. */
  ids: readonly string[]
  setIds: Dispatch<SetStateAction<readonly string[]>>
}

export const SnackbarHosts = createContext<Hosts>({ids: [], setIds: () => undefined})
