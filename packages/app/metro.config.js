const {getDefaultConfig} = require('expo/metro-config')

const config = getDefaultConfig(__dirname)

// A file runs when something of it is first used, so that the first screen waits for itself alone.
config.transformer.getTransformOptions = async () => ({
  transform: {experimentalImportSupport: false, inlineRequires: true},
})

// In a browser nothing of ours animates with them; the gesture library takes them if they are there.
const phoneOnly = ['react-native-reanimated', 'react-native-worklets']

config.resolver.resolveRequest = (context, name, platform) => {
  if (platform === 'web' && phoneOnly.includes(name)) throw new Error(`${name} is for phones only`)
  return context.resolveRequest(context, name, platform)
}

module.exports = config
