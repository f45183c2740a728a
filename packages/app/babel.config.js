module.exports = api => {
  api.cache(true)
  return {
    // React Native Paper's plugin: imports only the components that are used.
    plugins: ['react-native-paper/babel'],
    presets: ['babel-preset-expo'],
  }
}
