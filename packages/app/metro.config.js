const {join} = require('node:path')
const {getDefaultConfig} = require('expo/metro-config')
const {isUnused} = require('./plugins/lighterLibraries.cjs')

const config = getDefaultConfig(__dirname)

// Inline requires: a module runs when it is first used, so that the first screen doesn't wait for the others.
config.transformer.getTransformOptions = async () => ({
  transform: {experimentalImportSupport: false, inlineRequires: true},
})

config.transformer.babelTransformerPath = require.resolve('./plugins/lighterLibraries.cjs')

// Optional dependencies of react-native-gesture-handler that the app doesn't need on the web.
const nativeOnly = ['react-native-reanimated', 'react-native-worklets']

const ownIconModule = join(__dirname, '../components/src/ui/icons/MaterialIcon.ts')
const aliases = {
  // React Native Paper tries these modules one after the other. Each would add the glyph map of a whole font.
  '@expo/vector-icons/MaterialCommunityIcons': ownIconModule,
  '@react-native-vector-icons/material-design-icons': ownIconModule,
  'react-native-vector-icons/MaterialCommunityIcons': ownIconModule,
  // The rest of the package is for servers.
  '@sentry/core': '@sentry/core/browser',
}

/** Without the platform suffix, Metro would resolve this module to its web version on iOS and Android too. */
const firebaseNativeModule = '@react-native-firebase/app/dist/module/internal/nativeModule'

config.resolver.resolveRequest = (context, name, platform) => {
  if (name === firebaseNativeModule)
    return context.resolveRequest(context, `${name}.${platform}`, platform)
  if (platform === 'web' && nativeOnly.includes(name))
    throw new Error(`${name} is not available on the web`)
  const found = context.resolveRequest(context, aliases[name] ?? name, platform)
  return isUnused(found.filePath ?? '') ? {type: 'empty'} : found
}

module.exports = config
