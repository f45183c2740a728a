const {getDefaultConfig} = require('expo/metro-config')

const config = getDefaultConfig(__dirname)

// A file runs when something of it is first used, so that the first screen waits for itself alone.
config.transformer.getTransformOptions = async () => ({
  transform: {experimentalImportSupport: false, inlineRequires: true},
})

module.exports = config
