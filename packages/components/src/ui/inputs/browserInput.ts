import {Platform} from 'react-native'

/** The frame shows the focus. */
export const browserInput: object | undefined = Platform.select({web: {outlineStyle: 'none'}})

/** A field of several lines grows with its text, as phones' do. */
export const growingBrowserInput: object | undefined = Platform.select({
  web: {fieldSizing: 'content', outlineStyle: 'none', resize: 'none'},
})
