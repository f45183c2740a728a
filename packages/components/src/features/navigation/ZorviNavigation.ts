/** Where the app can go. */
export type ZorviNavigation = {
  goBack: () => void
  goToDeepLink: (link: string) => void
  /** Outside the app; only a browser knows windows. */
  goToExternalUri: (uri: string, inNewWindow?: boolean) => void
}
