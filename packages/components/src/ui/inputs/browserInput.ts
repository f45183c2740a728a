import {Platform} from 'react-native'

/** Removes the browser's focus outline: the field's border shows the focus. */
export const browserInput: object | undefined = Platform.select({web: {outlineStyle: 'none'}})

/** Makes a multiline field grow with its text, as on iOS and Android. */
export const growingBrowserInput: object | undefined = Platform.select({
  web: {fieldSizing: 'content', outlineStyle: 'none', resize: 'none'},
})
