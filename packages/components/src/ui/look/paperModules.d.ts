/** Types for direct imports of these files: the package's index would load all of its components. */
declare module 'react-native-paper/lib/module/styles/themes/v3/LightTheme' {
  export {MD3LightTheme} from 'react-native-paper'
}

declare module 'react-native-paper/lib/module/components/Portal/PortalHost' {
  import type {Context, ReactNode} from 'react'
  import type {Portal} from 'react-native-paper'
  export type PortalMethods = {
    mount: (children: ReactNode) => number
    unmount: (key: number) => void
    update: (key: number, children: ReactNode) => void
  }
  export const PortalContext: Context<PortalMethods>
  const PortalHost: typeof Portal.Host
  export default PortalHost
}
