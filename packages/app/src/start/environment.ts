import 'react-native-gesture-handler'

// Timing calls of libraries cost time in release builds and say nothing to anybody there.
for (const name of ['time', 'timeLog', 'timeEnd', 'count', 'countReset'] as const) {
  console[name] = () => undefined
}
