module.exports = api => {
  api.cache(true)
  return {
    // Paper's own: an import takes the control it names instead of all of them.
    plugins: ['react-native-paper/babel'],
    presets: ['babel-preset-expo'],
  }
}
