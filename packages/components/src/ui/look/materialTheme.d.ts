/** By its file: the package's own index runs all of its controls. */
declare module 'react-native-paper/lib/module/styles/themes/v3/LightTheme' {
  export {MD3LightTheme} from 'react-native-paper'
}
