import {Appearance} from 'react-native'

export type Palette = {
  bg: string
  black: string
  clear: string
  disabled: string
  error: {base: string}
  fg: string
  grey: {100: string; 200: string; 500: string; 950: string; 990: string}
  primary: ColorLadder
  secondary: ColorLadder
  white: string
}

type ColorLadder = {base: string; dark: string; darkest: string; light: string; lightest: string}

export const LightPalette: Palette = {
  bg: '#ffffff',
  black: '#1a1a1a',
  clear: '#ffffff00',
  disabled: '#d4c2ff',
  error: {base: '#EE4A5E'},
  fg: '#1a1a1a',
  grey: {100: '#f0f0f0', 200: '#dedede', 500: '#808080', 950: '#595959', 990: '#333333'},
  primary: {
    base: '#31C783',
    dark: '#346E53',
    darkest: '#1E3329',
    light: '#A1E8C8',
    lightest: '#E3FFF3',
  },
  secondary: {
    base: '#7237ff',
    dark: '#3e1899',
    darkest: '#220F50',
    light: '#b08fff',
    lightest: '#ece3ff',
  },
  white: '#ffffff',
}

/** Each shade has a similar contrast to the background as in the light palette, so styles work with both. */
export const DarkPalette: Palette = {
  bg: '#1a1a1a',
  black: '#1a1a1a',
  clear: '#1a1a1a00',
  disabled: '#d4c2ff',
  error: {base: '#EE4A5E'},
  fg: '#ffffff',
  grey: {100: '#333333', 200: '#595959', 500: '#808080', 950: '#dedede', 990: '#f0f0f0'},
  primary: {
    base: '#31C783',
    dark: '#A1E8C8',
    darkest: '#E3FFF3',
    light: '#346E53',
    lightest: '#1E3329',
  },
  secondary: {
    base: '#9466ff',
    dark: '#b08fff',
    darkest: '#ece3ff',
    light: '#3e1899',
    lightest: '#220F50',
  },
  white: '#ffffff',
}

/** Read at start-up: a change of the colour scheme takes effect after a restart. */
export const NewPalette = Appearance.getColorScheme() === 'dark' ? DarkPalette : LightPalette

export const isDarkPalette = NewPalette === DarkPalette
