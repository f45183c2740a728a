const {join} = require('node:path')
const {getDefaultConfig} = require('expo/metro-config')
const {isUnused} = require('./plugins/lighterLibraries.cjs')

const config = getDefaultConfig(__dirname)

// A file runs when something of it is first used, so that the first screen waits for itself alone.
config.transformer.getTransformOptions = async () => ({
  transform: {experimentalImportSupport: false, inlineRequires: true},
})

config.transformer.babelTransformerPath = require.resolve('./plugins/lighterLibraries.cjs')

// In a browser nothing of ours animates with them; the gesture library takes them if they are there.
const phoneOnly = ['react-native-reanimated', 'react-native-worklets']

const ownGlyphs = join(__dirname, '../components/src/ui/icons/MaterialIcon.ts')
const replaced = {
  // The control kit tries them in turn; each would bring the names of a whole font.
  '@expo/vector-icons/MaterialCommunityIcons': ownGlyphs,
  '@react-native-vector-icons/material-design-icons': ownGlyphs,
  'react-native-vector-icons/MaterialCommunityIcons': ownGlyphs,
  // The rest of it watches servers.
  '@sentry/core': '@sentry/core/browser',
}

/** Asked for by this name from outside its package, its browser's half would come on phones as well. */
const nativeClients = '@react-native-firebase/app/dist/module/internal/nativeModule'

config.resolver.resolveRequest = (context, name, platform) => {
  if (name === nativeClients)
    return context.resolveRequest(context, `${name}.${platform}`, platform)
  if (platform === 'web' && phoneOnly.includes(name)) throw new Error(`${name} is for phones only`)
  const found = context.resolveRequest(context, replaced[name] ?? name, platform)
  return isUnused(found.filePath ?? '') ? {type: 'empty'} : found
}

module.exports = config
