/** By their files: the package's own index runs all of its controls. */
declare module 'react-native-paper/lib/module/styles/themes/v3/LightTheme' {
  export {MD3LightTheme} from 'react-native-paper'
}

declare module 'react-native-paper/lib/module/components/Portal/PortalHost' {
  import type {Portal} from 'react-native-paper'
  const PortalHost: typeof Portal.Host
  export default PortalHost
}
