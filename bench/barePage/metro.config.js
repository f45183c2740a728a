const {join} = require('node:path')
const {getDefaultConfig} = require('expo/metro-config')
const app = require('../../packages/app/metro.config.js')

const config = getDefaultConfig(__dirname)
config.resolver.resolveRequest = app.resolver.resolveRequest
config.transformer.getTransformOptions = app.transformer.getTransformOptions
config.watchFolders = [join(__dirname, '../../node_modules')]

module.exports = config
