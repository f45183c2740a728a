import type {ReactNode} from 'react'

/** Waits for the invitations area: there is no link yet that leads to the app, so none is offered. */
export const canGetTheApp: boolean = false

export const useAppDownloadLinkGenerator = (_link: {
  context: string
  enabled: boolean
  locationPath: string
}) => noLink
const noLink = {busy: false, isLoading: false, onInstallPress: (): void => undefined}

export const DownloadZorviApp: () => ReactNode = () => null
